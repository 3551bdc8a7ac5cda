/*
 * Carries the loads from the suspension inwards to the body and then deals with the powertrain. By
 * block number, rockers are placed and moved before the anti-roll bar and struts push on them, and
 * the chassis is loaded once both sides of an axle have pushed. The steering, the brakes, the
 * carriers and the rods follow. The body passes on its loads after the last carrier, and the
 * engine comes at the end.
 */
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "brakes/brakes.h"
#include "corners.h"
#include "driver/driver_environment.h"
#include "driving.h"
#include "equation_blocks.h"
#include "powertrain.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"

// Both rear rockers are dealt with here because the anti-roll bar, twisted in the next block,
// joins the two sides.
void simulationBlock016(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.rightLinkage.rockerPushrod.place();
        car.vehicle.rearAxle.rightLinkage.rockerPushrod.move();
        car.vehicle.rearAxle.inboardSuspension.antiRoll.placeRight();
        car.vehicle.rearAxle.leftLinkage.rockerPushrod.place();
        car.vehicle.rearAxle.leftLinkage.rockerPushrod.move();
    });
}

void simulationBlock017(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        RearInboardSuspension& suspension = car.vehicle.rearAxle.inboardSuspension;
        // The bar is twisted before the left side pushes.
        suspension.antiRoll.twist(call.time);
        suspension.pushLeft(call.time);
    });
}

void simulationBlock018(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.frontAxle.leftLinkage.rockerPushrod.place();
        car.vehicle.frontAxle.leftLinkage.rockerPushrod.move();
        car.vehicle.frontAxle.inboardSuspension.pushLeft(call.time);
    });
}

void simulationBlock019(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.frontAxle.rightLinkage.rockerPushrod.place();
        car.vehicle.frontAxle.rightLinkage.rockerPushrod.move();
        InboardSuspension& suspension = car.vehicle.frontAxle.inboardSuspension;
        suspension.pushRight(call.time);
        // The left side has pushed in the block before and the right side just now, so the chassis
        // gets the load of both.
        suspension.loadChassis();
    });
}

void simulationBlock020(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // When steer returns false the block ends: the steering is not accelerated and the right
        // rods are left out.
        if (!steer(car, call)) return;
        car.vehicle.frontAxle.steering.accelerate(car.vehicle.driverEnvironment.steeringConverter.position);
        car.vehicle.frontAxle.rightLinkage.rods();
    });
}

void simulationBlock021(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // The brakes are pressed before the first carrier is loaded.
        car.vehicle.brakes.press(car.vehicle.driverEnvironment.brakePedalConverter.position.position);
        loadCarrier(car, 2);
        car.vehicle.frontAxle.leftLinkage.rods();
    });
}

void simulationBlock022(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        loadCarrier(car, 1);
        // The column is placed before it is moved, since its speeds build on its position.
        car.vehicle.frontAxle.steering.placeColumn();
        car.vehicle.frontAxle.steering.moveColumn();
    });
}

void simulationBlock023(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        RearInboardSuspension& suspension = car.vehicle.rearAxle.inboardSuspension;
        suspension.pushRight(call.time);
        // As at the front, this waits for both sides: the left one pushed in block 17.
        suspension.loadChassis();
        car.vehicle.rearAxle.rightLinkage.rods();
    });
}

void simulationBlock024(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        loadCarrier(car, 4);
        car.vehicle.rearAxle.leftLinkage.rods();
    });
}

void simulationBlock025(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        loadCarrier(car, 3);
        // Corner 3 is the last of the four carriers, after 2, 1 and 4, so the body passes on its
        // loads here and no earlier.
        car.vehicle.motion.passOnLoads();
        car.vehicle.body.resistAir(car.atmosphere, car.vehicle.chassisFrame);
        shiftAndTurn(car);
        resistTurning(car);
    });
}

void simulationBlock026(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        turnKey(car);
        burnFuel(car);
        car.vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect.connect();
    });
}
