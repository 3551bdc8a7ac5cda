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

// chassis on the road (system 19)
void simulationBlock067(Car& car, ModelCallArguments& call) {
    shown(call, [&] {
        if (!car.vehicle.motion.findOnRoad(call, car.road)) return;
        car.vehicle.motion.anglesToRoad();
        car.vehicle.motion.heightAboveRoad();
    });
}

// driver: planned points
void simulationBlock068(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.driverEnvironment.absoluteSensor.measure(car.vehicle.chassisFrame);
        car.driver.planning.showPoints(car.road);
    });
}

// linkages: second derivatives
void simulationBlock069(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        showDriveAngles(car);
        car.vehicle.motion.moveJoints();
        car.vehicle.motion.accelerate();
        if (!followRoad(car, call)) return;
        car.vehicle.frontAxle.leftLinkage.rates.accelerate(car.vehicle.motion.z_a);
        car.vehicle.rearAxle.rightLinkage.rates.accelerate(car.vehicle.motion.z_a);
        car.vehicle.rearAxle.leftLinkage.rates.accelerate(car.vehicle.motion.z_a);
        car.vehicle.frontAxle.rightLinkage.rates.accelerate(car.vehicle.motion.z_a);
    });
}

// anti-roll bar, dampers and springs: second derivatives (113 to 116)
void simulationBlock072(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Vehicle& vehicle = car.vehicle;
        const FrameAcceleration<double> chassis{vehicle.driverEnvironment.absoluteSensor.a_0,
                                                vehicle.motion.z_a};
        InboardSuspension& front = vehicle.frontAxle.inboardSuspension;
        RearInboardSuspension& rear = vehicle.rearAxle.inboardSuspension;
        rear.antiRoll.accelerate(chassis);
        for (Strut* strut : {&front.leftStrut, &front.rightStrut, &rear.leftStrut, &rear.rightStrut})
            strut->accelerate(chassis);
    });
}

// brakes, wheels and differential
void simulationBlock075(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Vehicle& vehicle = car.vehicle;
        Brakes& brakes = vehicle.brakes;
        const std::pair<Brake&, Wheel&> corners[] = {{brakes.brake_1, vehicle.wheel_1},
                                                     {brakes.brake_2, vehicle.wheel_2},
                                                     {brakes.brake_3, vehicle.wheel_3},
                                                     {brakes.brake_4, vehicle.wheel_4}};
        for (const auto& [brake, wheel] : corners) {
            brake.outputs(wheel);
            wheel.accelerate(brake.caliper.body.z_a);
        }
    });
}
