#pragma once
#include "mechanics/rigid_shaft.h"

struct Steering;

// Part of the steering wheel that is only drawn. It turns with the wheel.
struct WheelShape : Component {
    struct Sizes {
        Given length = computed(), width = computed(), height = computed(), offset_z = parameter(0);
        GivenVector color = parameter(155, 155, 155);
    };
    WheelShape(const Name& name, const Sizes& given);

    Real phiOffset{"phiOffset", "Angle of shape against the wheel [rad]", parameter(0)};
    RealVector phi_shape{"phi_shape", "Orientation of shape [rad]", parameter(0)};
    RealVector r_shape;
    Real length, width, height;
    Colour color;
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.7)};
};

// Steering wheel with the upper steering column.
struct SteeringWheel : Component {
    SteeringWheel(const Name& name, const Steering& steering);
    const Steering& steering;

    // given
    Real mColumn{"mColumn", "Mass of upper steering column [kg]", parameter(0.5)};
    Real I_Column{"I_Column", "Moment of inertia of upper steering column about its axis [kg.m2]",
                  parameter(5e-5)};
    Real mSW{"mSW", "Mass of steering wheel [kg]"};
    Real I_SW{"I_SW", "Moment of inertia of steering wheel about its axis [kg.m2]"};
    Real diameterSW{"diameterSW", "Diameter of steering wheel [m]"};
    Real L{"L", "Length of upper steering column [m]"};

    // components
    RotatingBody wheelCentre;
    Colour centreColour{"wheelCentre.color", "Colour of wheel centre", parameter(155, 155, 155)};
    Real centreSpecularCoefficient{"wheelCentre.specularCoefficient", "Reflection of ambient light",
                                   parameter(0.7)};
    WheelShape wheelRim{"wheelRim", {.color = parameter(40, 40, 40)}};
    WheelShape spokes_1{"spokes[1]", {.length = parameter(0.01), .height = parameter(0.03)}};
    WheelShape spokes_2{"spokes[2]",
                        {.length = parameter(0.01), .width = parameter(0.03), .offset_z = computed()}};
    RigidShaft steeringColumn;

    void wheel();
    void rimAndSpokes();
    void column();
};
