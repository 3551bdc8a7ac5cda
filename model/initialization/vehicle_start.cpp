#include "body/vehicle_motion.h"
#include "equation_blocks.h"

// chassis: start, place
void initializationBlock015(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.motion.place(); });    // others to be written
}

// steering column: signs of the joints
void initializationBlock016(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
