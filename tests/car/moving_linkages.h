/*
 * Moves the chassis, the rack and the four suspension linkages of a whole car along a smooth ride
 * given as functions of time. rideTo() writes the states with their exact rates and then calls
 * moveCar(), which derives all else from them. Tests that take differences over time rely on each
 * speed being the derivative of its place.
 */
#pragma once
#include "body/vehicle_motion.h"
#include "mechanics/kinematics.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "whole_car.h"

// The four linkages on a chassis and a rack that the tests move.
struct MovingLinkages : WholeCar {
    const std::array<SuspensionLinkage*, 4>& corners = car.vehicle.linkages;
    double rack = 0, rackSpeed = 0;    // to the left

    MovingLinkages() {
        parameters();
        for (SuspensionLinkage* corner : corners) corner->startValues();
    }

    void parameters() {
        // The base sets its parameters first, so that the start at the origin without rotation set
        // below prevails.
        WholeCar::parameters();
        car.vehicle.motion.r0_start = {0, 0, 0};
        car.vehicle.motion.startFrame = nullRotation().T;
    }
    void moveCar(Branch choice = Branch::known) {
        VehicleMotion& motion = car.vehicle.motion;
        motion.place();
        motion.move();
        // The front linkages need the rack's place and speed before they are moved themselves.
        for (SuspensionLinkage* corner : {corners[0], corners[1]}) {
            corner->moveRack({0, rack, 0}, {0, rackSpeed, 0});
        }
        for (SuspensionLinkage* corner : corners) {
            corner->move(choice);
            corner->upright.upright.hubBearing_2.start();
            corner->upright.upright.hubBearing_2.changeStates();
        }
    }

    // A ride in which everything moves.
    void rideTo(double t) {
        VehicleMotion& motion = car.vehicle.motion;
        const auto turn = [&](VehicleMotion::Rotation& joint, double amplitude, double frequency) {
            joint.phi = amplitude * std::sin(frequency * t);
            joint.w = amplitude * frequency * std::cos(frequency * t);
        };
        turn(motion.revolute_x, 0.1, 3);
        turn(motion.revolute_y, -0.08, 2);
        turn(motion.revolute_z, 0.5, 1);
        motion.prismatic_x.s = 3 * t;
        motion.prismatic_x.v = 3;
        motion.prismatic_z.s = 0.1 * t * t;
        motion.prismatic_z.v = 0.2 * t;
        rack = 0.02 * std::sin(2 * t);
        rackSpeed = 0.04 * std::cos(2 * t);
        // Each corner swings at its own frequency, 2 to 5, so no two move alike. For the last one
        // the speed reaches 0.06 * 5 = 0.3.
        for (int i = 0; i < 4; i++) {
            MountJoint& joint = corners[i]->lowerControlArmMounts.joint_1;
            joint.motion.phi = joint.phi_start + 0.06 * std::sin((2 + i) * t);
            joint.motion.w = 0.06 * (2 + i) * std::cos((2 + i) * t);
        }
        moveCar();
    }
};
