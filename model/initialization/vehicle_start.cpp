/*
 * Places the vehicle's motion in one block and finds the turns of the front steering in the next.
 */
#include "body/vehicle_motion.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"

void initializationBlock015(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.motion.place(); });
}

void initializationBlock016(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.frontAxle.steering.findTurns(); });
}
