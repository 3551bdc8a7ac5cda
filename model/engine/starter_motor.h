/*
 * Describes a motor that drives the crank through a gear, with its housing on the block. The
 * demand passes a first-order filter, whose state start sets and changeStates feeds; turnCrank
 * reads the filter and derives the torques on crank and block from it. move keeps the housing's
 * orientation, which start and show read.
 */
#pragma once
#include "controllers/signals.h"
#include "mechanics/fixed_rotation.h"
#include "mechanics/mount.h"
#include "mechanics/world.h"

// Turns the crank through a gear while the key is in its start position.
struct StarterMotor : Component {
    using Component::Component;

    // given
    Real motorTorqueOn{"motorTorqueOn", "Torque of the motor [N.m]", parameter(3)};
    FixedRotation fixedRotation{"fixedRotation", parameter(0)};
    // Scales the torque as well: 3 N.m at the motor are 30 N.m at the crank.
    Real gearRatio{"gearRatio", "Turns of the motor per turn of the crank [1]", parameter(10)};
    RealVector r{"fixedRotation.r", "Vector from frame_a to frame_b [m]", parameter(0, 0.3, 0.55)};
    Real length{"fixedRotation.length", "Length of shape [m]"};

    // computed
    FirstOrderFilter filters{"filters"};
    // Copied from motorTorqueOn in dependentParameters; the demand is taken from this copy.
    Real torqueOn{"booleanToReal.realTrue", "Torque of the motor [N.m]"};
    struct FrameOfMotor : Component {
        using Component::Component;
        RealMatrix T{"T", "Transformation matrix from world frame to local frame"};
        RealMatrix der_T{Label("T").der(1), "Transformation matrix from world frame to local frame"};
        RealVector w{"w", frameTurning};
    } frame{"fixedRotation.frame_b.R"};
    RealVector r_0{"fixedRotation.frame_b.r_0", "Position of the motor, resolved in world frame [m]"};
    Real shaftAngle{"torque.flange.phi", "Angle of the motor's shaft, in front of the gear [rad|deg]"};
    Mount mounting1D{"mounting1D", "Angle of the motor's mount [rad|deg]"};

    // The negative of the filtered motor torque, because the housing is pushed against the way the
    // shaft is driven.
    Real reaction{"fixedRotation.frame_b.t[1]", "Torque on the housing, about the motor's axis [N.m]"};
    Real torqueOnCrank{"flange.flange.tau", "Torque of the crank on the motor, behind the gear [N.m]"};
    RealVector torqueOnBlock{"frame.t", "Torque on the block, resolved in its axes [N.m]"};

    void dependentParameters(const World& world);
    // Passes frame.T on to the mount, so the orientation has to be set beforehand.
    void start(bool engineStart);    // at its demand, turned as it stands
    void changeStates(bool engineStart);
    void turnCrank();
    void move(const RealMatrix& chassis, const RealMatrix& der_chassis);
    void show(const Frame& block, double crank);
};
