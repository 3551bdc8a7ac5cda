/*
 * Moves the front of the car, from the body's motion and the steering out to the wheels. By block
 * number, the linkage of corner 1 moves before wheel 1 rolls on the road, and corner 2 follows in
 * the same way.
 */
#include "body/vehicle_motion.h"
#include "corners.h"
#include "driver/driver_environment.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "wheels/wheel.h"

void simulationBlock001(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // One filter serves both calls, so the steering turns and moves on the same input.
        const PositionFilter& hands = car.vehicle.driverEnvironment.steeringConverter.position;
        car.vehicle.motion.move();
        car.vehicle.frontAxle.steering.turn(hands);
        car.vehicle.frontAxle.steering.move(hands);
    });
}

void simulationBlock002(Car& car, ModelCallArguments& call) {
    equations(call, [&] { moveLinkage(car, 1); });
}

void simulationBlock003(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.wheel_1.roll(call, car.road); });
}

void simulationBlock005(Car& car, ModelCallArguments& call) {
    equations(call, [&] { moveLinkage(car, 2); });
}

void simulationBlock007(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.wheel_2.roll(call, car.road); });
}
