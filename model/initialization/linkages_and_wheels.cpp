#include "body/vehicle_motion.h"
#include "corners.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "driving.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "wheels/wheel.h"

// wheel 1: checks
void initializationBlock031(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.wheel_1.check(); });
}

// driver: limits of the look-ahead points
void initializationBlock032(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.driver.planning.lateralPlanning.checkDistances(); });
}

// chassis: move; driver: where am I (system 1), steer
void initializationBlock033(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.motion.move();
        startSteering(car, call);
    });
}

// steering: turn; front left: place (relations 4 to 6); wheel 1: start
void initializationBlock034(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.frontAxle.steering.turn(car.vehicle.driverEnvironment.steeringConverter.position);
        placeOnRoad(car, 1);
    });
}

// wheel 2: checks and start; front right: place (7 to 9)
void initializationBlock038(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.wheel_2.check();
        placeOnRoad(car, 2);
    });
}

// wheel 3: checks and start; rear left: place (10 to 12)
void initializationBlock044(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.wheel_3.check();
        placeOnRoad(car, 3);
    });
}

// wheel 4: checks and start; rear right: place (13 to 15)
void initializationBlock050(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.wheel_4.check();
        placeOnRoad(car, 4);
    });
}
