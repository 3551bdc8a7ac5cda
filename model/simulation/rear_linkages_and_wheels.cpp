/*
 * Moves the rear corners as the front ones are moved: by block number, linkage 3 comes before
 * wheel 3 and linkage 4 before wheel 4, and the wheels roll on the car's road.
 */
#include "corners.h"
#include "equation_blocks.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

void simulationBlock009(Car& car, ModelCallArguments& call) {
    equations(call, [&] { moveLinkage(car, 3); });
}

void simulationBlock011(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.wheel_3.roll(call, car.road); });
}

void simulationBlock013(Car& car, ModelCallArguments& call) {
    equations(call, [&] { moveLinkage(car, 4); });
}

void simulationBlock015(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.wheel_4.roll(call, car.road); });
}
