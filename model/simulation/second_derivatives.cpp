/*
 * Takes accelerations from the chassis out to the parts that hang on it. By block number, the
 * absolute sensor measures the chassis first, then the joints and linkages accelerate, then the
 * inboard suspensions, and the brakes and wheels last. The first block stands apart and shows how
 * the car lies on the road.
 */
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "brakes/brakes.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "driving.h"
#include "equation_blocks.h"
#include "powertrain.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

void simulationBlock067(Car& car, ModelCallArguments& call) {
    shown(call, [&] {
        // Angles and height refer to the place found on the road, so without one the block ends.
        if (!car.vehicle.motion.findOnRoad(call, car.road)) return;
        car.vehicle.motion.anglesToRoad();
        car.vehicle.motion.heightAboveRoad();
    });
}

void simulationBlock068(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // Gives a_0, which block 72 joins with z_a to the acceleration of the chassis frame.
        car.vehicle.driverEnvironment.absoluteSensor.measure(car.vehicle.chassisFrame);
        car.driver.planning.showPoints(car.road);
    });
}

void simulationBlock069(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        showDriveAngles(car);
        car.vehicle.motion.moveJoints();
        car.vehicle.motion.accelerate();
        // A false result ends the block before any of the four linkages is accelerated.
        if (!followRoad(car, call)) return;
        car.vehicle.frontAxle.leftLinkage.rates.accelerate(car.vehicle.motion.z_a);
        car.vehicle.rearAxle.rightLinkage.rates.accelerate(car.vehicle.motion.z_a);
        car.vehicle.rearAxle.leftLinkage.rates.accelerate(car.vehicle.motion.z_a);
        car.vehicle.frontAxle.rightLinkage.rates.accelerate(car.vehicle.motion.z_a);
    });
}

void simulationBlock072(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Vehicle& vehicle = car.vehicle;
        const FrameAcceleration<double> chassis{vehicle.driverEnvironment.absoluteSensor.a_0,
                                                vehicle.motion.z_a};
        vehicle.frontAxle.inboardSuspension.accelerate(chassis);
        vehicle.rearAxle.inboardSuspension.accelerate(chassis);
    });
}

void simulationBlock075(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Vehicle& vehicle = car.vehicle;
        for (int i = 0; i < 4; i++) {
            Brake& brake = *vehicle.brakes.all[i];
            Wheel& wheel = *vehicle.wheels[i];
            // The brake comes before its wheel, which takes over the angular acceleration of the
            // caliper body. One index serves both lists, so their orders must agree.
            brake.outputs(wheel);
            wheel.accelerate(brake.caliper.body.z_a);
        }
    });
}
