#include "body/vehicle_motion.h"
#include "equation_blocks.h"
#include "powertrain.h"

// chassis on the road (system 2)
void initializationBlock055(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.motion.toStartPoint.sizes(car.world);
        car.vehicle.motion.findOnRoad(call, car.road);
    });
}

// speeds and angles at the start; ignition key; gear lever
void initializationBlock056(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        turnKey(car);
        startSpeeds(car);
    });
}
