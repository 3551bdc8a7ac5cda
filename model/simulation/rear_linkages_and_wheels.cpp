#include "equation_blocks.h"
#include "road/road.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

// rear left: place, move (10 to 12)
void simulationBlock009(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.leftLinkage.place();
        car.vehicle.rearAxle.leftLinkage.move();
    });
}

// wheel 3: contact and slip forces (system 10; 62, 63)
void simulationBlock011(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        if (!car.vehicle.wheel_3.roll(call, car.road)) return;
        car.vehicle.wheel_3.tyreForces.slipForces.forces(car.road.mue);
    });
}

// rear right: place, move (13 to 15)
void simulationBlock013(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.rightLinkage.place();
        car.vehicle.rearAxle.rightLinkage.move();
    });
}

// wheel 4: contact and slip forces (system 11; 55, 56)
void simulationBlock015(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        if (!car.vehicle.wheel_4.roll(call, car.road)) return;
        car.vehicle.wheel_4.tyreForces.slipForces.forces(car.road.mue);
    });
}
