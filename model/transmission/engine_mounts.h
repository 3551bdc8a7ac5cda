/*
 * Describes the mounts as a joint at an offset from the chassis' origin, with bars leading there
 * and back. Position, velocity and angles of the joint are derived from the chassis, since the
 * powertrain does not turn against it. Loads run the other way: what the powertrain exerts is
 * recorded at the joint and at both ends, and then handed on to the chassis unchanged. The
 * parameters must have been passed on beforehand, because these calculations use localOffset.
 */
#pragma once
#include "dsmodel/model_error.h"
#include "mechanics/cut_load.h"
#include "mechanics/fixed_translation.h"

// Angles of a turned part, which its holder hands over.
struct GivenAngles : Component {
    using Component::Component;
    Real angle{"angle", "Angle about the axis [rad|deg]", given()};
    RealVector angles{"angles", "Angles about the axes [deg]", given()};
};

// The angles are for those who draw the mounts. What rests on them has the axes of the chassis.
struct MountRotation : GivenAngles {
    using GivenAngles::GivenAngles, GivenAngles::operator=;
    // Fixed to the world's axes whatever the angles say, so changing the angles does not turn the
    // powertrain.
    RealOrientation R_rel{"R_rel", worldAxes};
    // The inverse of no rotation is again no rotation, hence the three unit rows.
    RealMatrix R_rel_inv{"R_rel_inv.T", "Transformation matrix from frame_b to frame_a [1]",
                         constant(1, 0, 0), constant(0, 1, 0), constant(0, 0, 1)};
};

// Where engine and transmission rest on the chassis.
struct EngineMounts : Component {
    using Component::Component;

    RealVector offset{"offset", "Position of the mounts, resolved in chassisFrame [m]",
                      parameter(-1.2, -0.05, 0.02)};
    // Set from offset in dependentParameters; position, velocity, acceleration and torque of the
    // joint use this copy.
    RealVector localOffset{"localXYZ.offset", "Position of the mounts, resolved in chassisFrame [m]"};
    GivenAngles turn{"", parameter()};
    MountRotation fromDatum{"fromDatum"};
    RealOrientation toDatum{"toDatum.R_rel", worldAxes};
    Bar transform_1{"transform_1"}, transform_2{"transform_2"};    // from the chassis' origin, and back to it

    struct Joint : Component {
        using Component::Component;
        Real diameter{"diameter", "Diameter of joint [m]", parameter(0.03)};
        GivenAngles turn{"", parameter()};
        Real guessAngle1{"relativeAngles.guessAngle1", "Guess of the first angle [rad|deg]", parameter(0)};
        RealVector r_0{"frame_a.r_0", "Position of joint, resolved in world frame [m]"};
        // Holds the first derivative of r_0, in m/s, although it repeats that variable's
        // description.
        RealVector velocity{Label("frame_a.r_0").der(1), "Position of joint, resolved in world frame [m]"};

        PointAcceleration acceleration{"frame_a.r_0"};
        RealVector torque{"frame_a.t", cutTorque};

        // Both bars have no length, so the joint's two sides lie in one point.
        Bar toJoint_a{"toJoint_a", {.r = constant(0)}};
        Bar toJoint_b{"toJoint_b", {.r = constant(0)}};
        MountRotation fixedRotation{"fixedRotation"};
        Real itsGuessAngle1{"relativeAngles.relativeAngles.guessAngle1",
                            "Guess of the first angle [rad|deg]"};
        // Turns about x, then y, then z. The bounds keep an entry within the three axes.
        IntegerVector sequence{"relativeAngles.relativeAngles.sequence", "Axes of the angles",
                               constant(1, 2, 3, {.min = 1, .max = 3})};
        RealOrientation R_rel{"relativeAngles.relativeAngles.R_rel"};    // of the powertrain in the chassis
        RealVector angles{"relativeAngles.relativeAngles.angles",
                          "Angles of the powertrain against the chassis [rad|deg]"};

        void showAngles(const Orientation& chassis) {
            // The same orientation on both sides gives the identity, in whatever way the chassis
            // is turned.
            R_rel = relativeRotation(chassis, chassis);    // it does not turn
            const Running call(
                "Brakmor.Mechanics.MultiBody.Frames.TransformationMatrices.axesRotationsAngles(%1.T, %2, %3)",
                R_rel, sequence, itsGuessAngle1);
            angles = axesRotationsAngles(Orientation(R_rel).T, sequence, itsGuessAngle1);
        }
    } jointF{"jointF"};

    CutLoad cut_a{"frame_a"};    // at the chassis' origin, frame_b likewise
    RealVector torque_b{"frame_b.t", cutTorque};

    void dependentParameters(const World& world);
    void show(const Frame& chassis) {
        // The joint is rigid in the chassis: its place is the chassis' origin plus localOffset
        // turned into the world's axes.
        jointF.r_0 = position(chassis, localOffset);
        jointF.velocity = velocity(chassis, localOffset);
        jointF.showAngles(chassis.R);
    }

    // Hands on what engine and transmission need.
    template <class T>
    Load<T> load(const Frame& chassis, const FrameAcceleration<T>& a, const Load<T>& powertrain) {
        // Uses the same offset as position and velocity in show, so that the three describe one
        // point.
        store(jointF.acceleration, acceleration(chassis, a, localOffset));
        // The opposite sign makes this the reaction to the powertrain's torque.
        store(torque_b, -1 * powertrain.t);
        // The load is given at the chassis' origin. Moving it back by localOffset takes the
        // force's lever arm into account at the joint.
        store(jointF.torque, powertrain.at(-1 * localOffset).t);
        // Goes through unchanged, because the two bars cancel: {-1.2, -0.05, 0.02} and {1.2, 0.05,
        // -0.02} add up to zero. If they no longer did, the force would add a torque here.
        return store(cut_a, powertrain);
    }
};
