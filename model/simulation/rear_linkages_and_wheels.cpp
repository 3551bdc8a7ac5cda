#include "corners.h"
#include "equation_blocks.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

// rear left: place, move (10 to 12)
void simulationBlock009(Car& car, ModelCallArguments& call) {
    equations(call, [&] { moveLinkage(car, 3); });
}

// wheel 3: contact and slip forces (system 10; 62, 63)
void simulationBlock011(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.wheel_3.roll(call, car.road); });
}

// rear right: place, move (13 to 15)
void simulationBlock013(Car& car, ModelCallArguments& call) {
    equations(call, [&] { moveLinkage(car, 4); });
}

// wheel 4: contact and slip forces (system 11; 55, 56)
void simulationBlock015(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.wheel_4.roll(call, car.road); });
}
