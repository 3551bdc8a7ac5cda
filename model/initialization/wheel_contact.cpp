/*
 * Carries forces between suspension, wheels and chassis: inboard suspension pushes, carrier loads,
 * rod forces and wheel rolling, followed by the steering column and air resistance. The wheels
 * roll against the shared road, and the body meets the shared atmosphere.
 */
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "corners.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

void initializationBlock096(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        InboardSuspension& suspension = car.vehicle.frontAxle.inboardSuspension;
        suspension.pushRight(call.time);
        // Needs the push of both sides; the left one is done in block 094, the right one just
        // above.
        suspension.loadChassis();
        car.vehicle.wheel_2.roll(call, car.road);
    });
}

void initializationBlock097(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        loadCarrier(car, 2);
        car.vehicle.frontAxle.leftLinkage.rods();
        car.vehicle.wheel_1.roll(call, car.road);
    });
}

void initializationBlock098(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        loadCarrier(car, 1);
        car.vehicle.frontAxle.steering.placeColumn();
        car.vehicle.frontAxle.steering.moveColumn();
        // Stands after the front chassis load of block 096 and the carrier loads of blocks 097 and
        // 098.
        car.vehicle.motion.passOnLoads();
        car.vehicle.body.resistAir(car.atmosphere, car.vehicle.chassisFrame);
    });
}

void initializationBlock099(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // The rocker and pushrod move before the rods are worked out, here and in block 100.
        car.vehicle.rearAxle.leftLinkage.rockerPushrod.move();
        car.vehicle.rearAxle.leftLinkage.rods();
        car.vehicle.wheel_4.roll(call, car.road);
    });
}

void initializationBlock100(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.rightLinkage.rockerPushrod.move();
        car.vehicle.rearAxle.rightLinkage.rods();
    });
}
