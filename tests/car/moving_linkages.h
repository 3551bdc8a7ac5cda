#pragma once
#include "body/vehicle_motion.h"
#include "mechanics/kinematics.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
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
        for (SuspensionLinkage* corner : corners) corner->start();
    }

    void moveCar(Branch choice = Branch::known) {
        VehicleMotion& motion = car.vehicle.motion;
        motion.place();
        motion.move();
        for (SuspensionLinkage* corner : {corners[0], corners[1]}) {
            corner->placeRack({0, rack, 0});
            corner->moveRack({0, rack, 0}, {0, rackSpeed, 0});
        }
        for (SuspensionLinkage* corner : corners) {
            corner->place(choice);
            corner->move();
            corner->rockerPushrod.place(choice);
            corner->rockerPushrod.move();
            corner->rods();
            corner->upright.upright.hubBearing_2.start();
            corner->upright.upright.hubBearing_2.turn();
        }
    }
};
