/*
 * Runs start-up steps for wheels, planning, body motion and steering, each inside its own
 * equations() call. Corners 2 to 4 are checked and placed on the road in one step, while wheel 1
 * is checked separately from its placing.
 */
#include "body/vehicle_motion.h"
#include "corners.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "driving.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "wheels/wheel.h"

void initializationBlock031(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.wheel_1.check(); });
}

void initializationBlock032(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.driver.planning.lateralPlanning.checkDistances(); });
}

void initializationBlock033(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // The body moves before the steering starts.
        car.vehicle.motion.move();
        startSteering(car, call);
    });
}

void initializationBlock034(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // The steering takes the converter's position before corner 1 is placed, so the order of
        // these two calls matters if the corner depends on it.
        car.vehicle.frontAxle.steering.turn(car.vehicle.driverEnvironment.steeringConverter.position);
        placeOnRoad(car, 1);
    });
}

void initializationBlock038(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.wheel_2.check();
        placeOnRoad(car, 2);
    });
}

void initializationBlock044(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.wheel_3.check();
        placeOnRoad(car, 3);
    });
}

void initializationBlock050(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.wheel_4.check();
        placeOnRoad(car, 4);
    });
}
