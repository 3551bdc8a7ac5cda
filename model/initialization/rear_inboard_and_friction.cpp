#include "brakes/brakes.h"
#include "equation_blocks.h"
#include "powertrain.h"
#include "road/road.h"
#include "suspension/rear_axle.h"
#include "system/atmosphere.h"
#include "wheels/wheel.h"

// rear left rocker: move; anti-roll bar: move, torque, forces
void initializationBlock101(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        AntiRollBar& bar = car.vehicle.rearAxle.inboardSuspension.antiRoll;
        bar.move();
        bar.twist(call.time);
        bar.push();
    });
}

// rear right damper, spring (59 to 61); wheel 4: force application; brake 4; wheel 3: contact
// (system 6; 62, 63)
void initializationBlock102(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        RearInboardSuspension& suspension = car.vehicle.rearAxle.inboardSuspension;
        suspension.rightStrut.move();
        suspension.rightStrut.push(call.time, suspension.antiRoll.rightRockerFrame);
        car.vehicle.wheel_4.applyForces();
        car.vehicle.wheel_4.air(car.atmosphere);
        car.vehicle.brakes.brake_4.grip(car.vehicle.rearAxle.rightLinkage, car.vehicle.wheel_4);
        car.vehicle.wheel_3.roll(call, car.road);
    });
}

// wheel 3: forces; brake 3
void initializationBlock103(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.wheel_3.tyreForces.slipForces.forces(car.road.mue);
        car.vehicle.wheel_3.applyForces();
        car.vehicle.wheel_3.air(car.atmosphere);
        car.vehicle.brakes.brake_3.grip(car.vehicle.rearAxle.leftLinkage, car.vehicle.wheel_3);
    });
}

// rear left damper, spring (64 to 66); throttle; engine burns
void initializationBlock104(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        RearInboardSuspension& suspension = car.vehicle.rearAxle.inboardSuspension;
        suspension.leftStrut.move();
        suspension.leftStrut.push(call.time, suspension.antiRoll.leftRockerFrame);
        suspension.loadChassis(suspension.antiRoll.chassisFrame);
        resistTurning(car);
        burnFuel(car);
    });
}

// clutch slips
void initializationBlock105(Car& car, ModelCallArguments& call) {
    equations(call, [&] { slipClutch(car); });
}
