/*
 * Brings the car into motion and begins its forces: pedals, brakes, steering, the four linkages,
 * gearbox input shaft, throttle and clutch, then the front rockers with their pushrods. Positions
 * of the driver's controls feed the brakes and the steering. Work is spread over six blocks that
 * share state only through the car.
 */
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

void initializationBlock090(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        DriverEnvironment& driver = car.vehicle.driverEnvironment;
        startPedals(car);
        // Reads the brake pedal position, so it stands after startPedals.
        car.vehicle.brakes.press(driver.brakePedalConverter.position.position);
        car.vehicle.motion.move();
        car.vehicle.frontAxle.steering.move(driver.steeringConverter.position);
        car.vehicle.frontAxle.rightLinkage.move();
    });
}

void initializationBlock091(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        startBrake(car, 2);
        car.vehicle.frontAxle.leftLinkage.move();
    });
}

void initializationBlock092(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        startBrake(car, 1);
        car.vehicle.rearAxle.leftLinkage.move();
    });
}

void initializationBlock093(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // The four brakes start over three blocks: 2 in block 091, 1 in 092, 3 and 4 here.
        startBrake(car, 3);
        car.vehicle.rearAxle.rightLinkage.move();
        startBrake(car, 4);
        shiftAndTurn(car);
        car.vehicle.transmission.gearset.startInputShaft();
        startThrottle(car);
        startClutch(car);
    });
}

void initializationBlock094(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // Place comes before move, since a velocity depends on the position. The branch argument
        // asks for the solution nearest to the guess.
        car.vehicle.frontAxle.leftLinkage.rockerPushrod.place(Branch::nearestToGuess);
        car.vehicle.frontAxle.leftLinkage.rockerPushrod.move();
        car.vehicle.frontAxle.inboardSuspension.pushLeft(call.time);
    });
}

void initializationBlock095(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // Takes the same steering position that block 090 passed to move.
        car.vehicle.frontAxle.steering.accelerate(car.vehicle.driverEnvironment.steeringConverter.position);
        car.vehicle.frontAxle.rightLinkage.rockerPushrod.place(Branch::nearestToGuess);
        car.vehicle.frontAxle.rightLinkage.rockerPushrod.move();
        car.vehicle.frontAxle.rightLinkage.rods();
    });
}
