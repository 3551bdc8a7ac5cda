#pragma once
#include "body/vehicle_motion.h"
#include "mechanics/kinematics.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "system/total_mass.h"
#include "whole_car.h"

// The four linkages on a chassis and a rack that the tests move.
struct MovingLinkages : WholeCar {
    std::array<SuspensionLinkage*, 4> corners{
        &car.vehicle.frontAxle.leftLinkage, &car.vehicle.frontAxle.rightLinkage,
        &car.vehicle.rearAxle.leftLinkage, &car.vehicle.rearAxle.rightLinkage};
    double rack = 0, rackSpeed = 0;    // to the left

    MovingLinkages() {
        parameters();
        car.vehicle.motion.r0_start = {0, 0, 0};
        car.vehicle.motion.startFrame = nullRotation().T;
        for (SuspensionLinkage* corner : corners) corner->lowerControlArmMounts.joint_1.startAngle();
    }

    void moveCar(Branch choice = Branch::known) {
        VehicleMotion& motion = car.vehicle.motion;
        motion.place();
        motion.move();
        for (SuspensionLinkage* corner : {corners[0], corners[1]}) {
            const Vector r = corner->trackrod.r0A + Vector{0, rack, 0};
            place(corner->steeringFrame, car.vehicle.chassisFrame, r, nullRotation().T);
            move(corner->steeringFrame, car.vehicle.chassisFrame, r, nullRotation());
            corner->steeringFrame.r_0.der = corner->steeringFrame.r_0.der +
                                            transpose(car.vehicle.chassisFrame.R.T) * Vector{0, rackSpeed, 0};
        }
        car.totalMass.rates.turn(car.vehicle.chassisFrame.R);
        for (SuspensionLinkage* corner : corners) {
            corner->place(choice);
            corner->move();
            corner->rockerPushrod.place(choice);
            corner->rockerPushrod.move();
            corner->rockerPushrod.placePushrod();
            corner->rockerPushrod.movePushrod();
            corner->levers();
            corner->rates.turn();
            corner->upright.upright.hubBearing_2.start();
            corner->upright.upright.hubBearing_2.turn();
        }
    }
};
