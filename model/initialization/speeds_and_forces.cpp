#include "body/vehicle_motion.h"
#include "brakes/brakes.h"
#include "corners.h"
#include "driver/driver_environment.h"
#include "driving.h"
#include "equation_blocks.h"
#include "powertrain.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"

// start values of the states; driver: accelerate and brake; chassis, rack, front right: move
void initializationBlock090(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        DriverEnvironment& driver = car.vehicle.driverEnvironment;
        startPedals(car);
        car.vehicle.brakes.press(driver.brakePedalConverter.position.position);
        car.vehicle.motion.move();
        car.vehicle.frontAxle.steering.move(driver.steeringConverter.position);
        car.vehicle.frontAxle.rightLinkage.move();
    });
}

// brake 2: start (22 to 24); front left: move
void initializationBlock091(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        startBrake(car, 2);
        car.vehicle.frontAxle.leftLinkage.move();
    });
}

// brake 1: start (25 to 27); rear left: move
void initializationBlock092(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        startBrake(car, 1);
        car.vehicle.rearAxle.leftLinkage.move();
    });
}

// rear right: move; brakes 3 and 4: start (28 to 33); gearset shifts (34, 35, 67, 68); driveline; idle
// control; clutch (36 to 38); starter
void initializationBlock093(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        startBrake(car, 3);
        car.vehicle.rearAxle.rightLinkage.move();
        startBrake(car, 4);
        shiftAndTurn(car);
        car.vehicle.transmission.gearset.startInputShaft();
        startThrottle(car);
        startClutch(car);
    });
}

// front left rocker, damper, spring (39 to 42)
void initializationBlock094(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.frontAxle.leftLinkage.rockerPushrod.place(Branch::nearestToGuess);
        car.vehicle.frontAxle.leftLinkage.rockerPushrod.move();
        car.vehicle.frontAxle.inboardSuspension.pushLeft(call.time);
    });
}

// rack: acceleration; front right rocker, pushrod (43, 44)
void initializationBlock095(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.frontAxle.steering.accelerate(car.vehicle.driverEnvironment.steeringConverter.position);
        car.vehicle.frontAxle.rightLinkage.rockerPushrod.place(Branch::nearestToGuess);
        car.vehicle.frontAxle.rightLinkage.rockerPushrod.move();
        car.vehicle.frontAxle.rightLinkage.rods();
    });
}
