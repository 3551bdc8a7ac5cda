#pragma once
#include "mechanics/rigid_body.h"

// Housing with a mass of its own, such as that of an engine or a gearbox.
struct Casing : Component {
    Casing(const Name& name, double mass, const GivenVector& r_CM);

    Real m;
    Inertia inertia{"", parameter(0)};
    Real lengthOriginFrame{"lengthOriginFrame", "Length of the axes at the origin of the mass [m]",
                           parameter(0.1)};
    RigidBody body;

    void dependentParameters(const SystemMass& system, const World& world);
};
