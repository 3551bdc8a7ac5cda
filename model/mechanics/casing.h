#pragma once
#include "mechanics/rigid_body.h"

// Housing with a mass of its own, such as that of an engine or a gearbox.
struct Casing : Component {
    Casing(const Name& name, double mass, const GivenVector& r_CM);

    Real m;
    Inertia inertia{"", parameter(0)};
    Real sphereRatio{"sphereRatio", "Diameter of the body's sphere per that of its cylinder [1]",
                     parameter(3)};
    RigidBody body;

    void dependentParameters(const SystemMass& system, const World& world);
};
