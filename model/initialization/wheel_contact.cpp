#include "body/body.h"
#include "body/vehicle_motion.h"
#include "corners.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

// front right damper, spring (45 to 47); wheel 2: contact (system 3; 48, 49)
void initializationBlock096(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        InboardSuspension& suspension = car.vehicle.frontAxle.inboardSuspension;
        suspension.pushRight(call.time);
        suspension.loadChassis();
        car.vehicle.wheel_2.roll(call, car.road);
    });
}

// wheel 2: forces; brake 2; front left pushrod (50); wheel 1: contact (system 4; 51, 52)
void initializationBlock097(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        loadCarrier(car, 2);
        car.vehicle.frontAxle.leftLinkage.rods();
        car.vehicle.wheel_1.roll(call, car.road);
    });
}

// wheel 1: forces; brake 1; steering column (53); road and air load the chassis
void initializationBlock098(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        loadCarrier(car, 1);
        car.vehicle.frontAxle.steering.placeColumn();
        car.vehicle.frontAxle.steering.moveColumn();
        car.vehicle.motion.passOnLoads();
        car.vehicle.body.resistAir(car.atmosphere, car.vehicle.chassisFrame);
    });
}

// rear left pushrod (54); wheel 4: contact (system 5; 55, 56)
void initializationBlock099(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.leftLinkage.rockerPushrod.move();
        car.vehicle.rearAxle.leftLinkage.rods();
        car.vehicle.wheel_4.roll(call, car.road);
    });
}

// wheel 4: slip forces; rear right rocker and pushrod (57); anti-roll bar: left joint (58)
void initializationBlock100(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.rightLinkage.rockerPushrod.move();
        car.vehicle.rearAxle.rightLinkage.rods();
    });
}
