#include "corners.h"
#include "equation_blocks.h"
#include "powertrain.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

// rear left rocker: move; anti-roll bar: move, torque, forces
void initializationBlock101(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.inboardSuspension.antiRoll.twist(call.time, Branch::nearestToGuess);
    });
}

// rear right damper, spring (59 to 61); wheel 4: force application; brake 4; wheel 3: contact
// (system 6; 62, 63)
void initializationBlock102(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.inboardSuspension.pushRight(call.time);
        loadCarrier(car, 4);
        car.vehicle.wheel_3.roll(call, car.road);
    });
}

// wheel 3: forces; brake 3
void initializationBlock103(Car& car, ModelCallArguments& call) {
    equations(call, [&] { loadCarrier(car, 3); });
}

// rear left damper, spring (64 to 66); throttle; engine burns
void initializationBlock104(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        RearInboardSuspension& suspension = car.vehicle.rearAxle.inboardSuspension;
        suspension.pushLeft(call.time);
        suspension.loadChassis();
        resistTurning(car);
        burnFuel(car);
    });
}

// clutch slips
void initializationBlock105(Car& car, ModelCallArguments& call) {
    equations(call, [&] { slipClutch(car); });
}
