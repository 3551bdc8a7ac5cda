/*
 * Late steps of the initialization: the rear anti-roll twist, the pushes of the rear inboard
 * suspension, the loads on carriers 4 and 3, then turning resistance, fuel and clutch slip. Each
 * block passes its work to equations as a lambda, and the results stay in the shared car.
 */
#include "corners.h"
#include "equation_blocks.h"
#include "powertrain.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

void initializationBlock101(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.inboardSuspension.antiRoll.twist(call.time, Branch::nearestToGuess);
    });
}

void initializationBlock102(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.inboardSuspension.pushRight(call.time);
        loadCarrier(car, 4);
        car.vehicle.wheel_3.roll(call, car.road);
    });
}

void initializationBlock103(Car& car, ModelCallArguments& call) {
    equations(call, [&] { loadCarrier(car, 3); });
}

void initializationBlock104(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        RearInboardSuspension& suspension = car.vehicle.rearAxle.inboardSuspension;
        suspension.pushLeft(call.time);
        // Both sides have their push by here when the blocks run in number order: right in block
        // 102, left just above.
        suspension.loadChassis();
        resistTurning(car);
        burnFuel(car);
    });
}

void initializationBlock105(Car& car, ModelCallArguments& call) {
    equations(call, [&] { slipClutch(car); });
}
