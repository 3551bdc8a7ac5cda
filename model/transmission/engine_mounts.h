#pragma once
#include "variables/variables.h"

// Angles of a turned part, which its holder hands over.
struct GivenAngles : Component {
    using Component::Component;
    Real angle{"angle", "Angle about the axis [rad|deg]", given()};
    RealVector angles{"angles", "Angles about the axes [deg]", given()};
};

// Where engine and transmission rest on the chassis.
struct EngineMounts : Component {
    using Component::Component;

    RealVector offset{"offset", "Position of the mounts, resolved in chassisFrame [m]",
                      parameter(-1.2, -0.05, 0.02)};
    RealVector localOffset{"localXYZ.offset", "Position of the mounts, resolved in chassisFrame [m]"};
    GivenAngles turn{"", parameter()};
    GivenAngles fromDatum{"fromDatum"};

    struct Joint : Component {
        using Component::Component;
        Real diameter{"diameter", "Diameter of joint [m]", parameter(0.03)};
        GivenAngles turn{"", parameter()};
        Real guessAngle1{"relativeAngles.guessAngle1", "Guess of the first angle [rad|deg]", parameter(0)};
        RealVector velocity{Label("frame_a.r_0").der(1), "Velocity of joint, resolved in world frame [m/s]"};

        struct Side : Component {
            using Component::Component;
            Real width{"width", "Width of shape [m]"};
            Real height{"height", "Height of shape [m]"};
        };
        Side toJoint_a{"toJoint_a"};
        Side toJoint_b{"toJoint_b"};
        GivenAngles fixedRotation{"fixedRotation"};
        Real itsGuessAngle1{"relativeAngles.relativeAngles.guessAngle1",
                            "Guess of the first angle [rad|deg]"};
    } jointF{"jointF"};

    void dependentParameters();
};
