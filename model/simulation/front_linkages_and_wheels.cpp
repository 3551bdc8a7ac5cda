#include "body/vehicle_motion.h"
#include "corners.h"
#include "driver/driver_environment.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "wheels/wheel.h"

// chassis: move; steering: turn
void simulationBlock001(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        const PositionFilter& hands = car.vehicle.driverEnvironment.steeringConverter.position;
        car.vehicle.motion.move();
        car.vehicle.frontAxle.steering.turn(hands);
        car.vehicle.frontAxle.steering.move(hands);
    });
}

// front left: place, move (4 to 6)
void simulationBlock002(Car& car, ModelCallArguments& call) {
    equations(call, [&] { moveLinkage(car, 1); });
}

// wheel 1: contact and slip forces (system 8; 51, 52)
void simulationBlock003(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.wheel_1.roll(call, car.road); });
}

// front right: place, move (7 to 9)
void simulationBlock005(Car& car, ModelCallArguments& call) {
    equations(call, [&] { moveLinkage(car, 2); });
}

// wheel 2: contact and slip forces (system 9; 48, 49)
void simulationBlock007(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.wheel_2.roll(call, car.road); });
}
