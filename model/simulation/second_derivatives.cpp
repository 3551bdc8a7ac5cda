#include "body/vehicle_motion.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

// chassis on the road (system 19)
void simulationBlock067(Car& car, ModelCallArguments& call) {
    equations(call, [&] {    // others to be written
        if (!car.vehicle.motion.findOnRoad(call, car.road)) return;
        car.vehicle.motion.anglesToRoad();
    });
}

// driver: planned points
void simulationBlock068(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        const Vehicle& vehicle = car.vehicle;
        vehicle.driverEnvironment.absoluteSensor.measure(vehicle.chassisFrame, vehicle.motion.a_0);
        car.driver.planning.showPoints(car.road);
    });
}

// linkages: second derivatives
void simulationBlock069(Car& car, ModelCallArguments& call) {
    equations(call, [&] {    // others to be written
        car.vehicle.motion.accelerate();
        car.vehicle.frontAxle.leftLinkage.rates.accelerate(car.vehicle.motion.z_a);
        car.vehicle.rearAxle.rightLinkage.rates.accelerate(car.vehicle.motion.z_a);
        car.vehicle.rearAxle.leftLinkage.rates.accelerate(car.vehicle.motion.z_a);
        car.vehicle.frontAxle.rightLinkage.rates.accelerate(car.vehicle.motion.z_a);
    });
}

// anti-roll bar, dampers and springs: second derivatives (113 to 116)
void simulationBlock072(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// brakes and differential
void simulationBlock075(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
