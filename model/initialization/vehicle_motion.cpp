/*
 * Sizes the way to the start point and finds the car on the road; the next block turns the key and
 * starts the speeds.
 */
#include "body/vehicle_motion.h"
#include "equation_blocks.h"
#include "powertrain.h"

void initializationBlock055(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.motion.toStartPoint.sizes(car.world);
        car.vehicle.motion.findOnRoad(call, car.road);
    });
}

void initializationBlock056(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        turnKey(car);
        startSpeeds(car);
    });
}
