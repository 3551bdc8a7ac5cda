#include "body/vehicle_motion.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"

// chassis: start, place
void initializationBlock015(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.motion.place(); });
}

// steering column: signs of the joints
void initializationBlock016(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.frontAxle.steering.findTurns(); });
}
