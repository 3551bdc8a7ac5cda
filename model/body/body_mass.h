#pragma once
#include "mechanics/body_shape.h"

// Masses of body and driver, each with its centre in the chassis frame.
struct BodyMass : Component {
    explicit BodyMass(const Name& name);

    // given
    Real m{"m", "Mass of body without driver [kg]", parameter()};
    Real I_11{"I_11", "(1,1) element of body's inertia tensor [kg.m2]", parameter()};
    Real I_22{"I_22", "(2,2) element of body's inertia tensor [kg.m2]", parameter()};
    Real I_33{"I_33", "(3,3) element of body's inertia tensor [kg.m2]", parameter()};
    RealVector r_CM{"r_CM", "Centre of mass of body, resolved in chassisFrame [m]", parameter()};
    Real mDriver{"mDriver", "Mass of driver [kg]", parameter()};
    Real IDriver_11{"IDriver_11", "(1,1) element of driver's inertia tensor [kg.m2]", parameter()};
    Real IDriver_22{"IDriver_22", "(2,2) element of driver's inertia tensor [kg.m2]", parameter()};
    Real IDriver_33{"IDriver_33", "(3,3) element of driver's inertia tensor [kg.m2]", parameter()};
    RealVector rCMDriver{"rCMDriver", "Centre of mass of driver, resolved in chassisFrame [m]", parameter()};

    // displayed
    Colour colourBodyMass{"colourBodyMass", "Colour of body's mass", parameter(0, 0, 255)};
    Colour colourOccupants{"colourOccupants", "Colour of driver's mass", parameter(255, 128, 0)};

    // components
    BodyShape body;
    Bar bodyPosition{"bodyPosition"};
    RigidBody driver;
    Real driverLength{"driver.length", "Length of driver's shape [m]", parameter(0.1)};
    Real driverWidth{"driver.width", "Width of driver's shape [m]", parameter(0.1)};
    Real driverHeight{"driver.height", "Height of driver's shape [m]", parameter(0.1)};
    Real driverExtra{"driver.extra", "Additional parameter depending on shapeType", parameter(0)};
    Bar driverPosition{"driverPosition"};

    void bodyParameters(const SystemMass& system, const World& world);
    void driverParameters(const SystemMass& system, const World& world);
};
