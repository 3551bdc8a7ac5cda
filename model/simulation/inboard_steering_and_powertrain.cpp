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

// rear right rocker (16); anti-roll bar: right joint (17); rear left rocker (18)
void simulationBlock016(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.rightLinkage.rockerPushrod.place();
        car.vehicle.rearAxle.rightLinkage.rockerPushrod.move();
        car.vehicle.rearAxle.inboardSuspension.antiRoll.placeRight();
        car.vehicle.rearAxle.leftLinkage.rockerPushrod.place();
        car.vehicle.rearAxle.leftLinkage.rockerPushrod.move();
    });
}

// anti-roll bar: left joint, torque, forces (58); rear left damper, spring (64 to 66)
void simulationBlock017(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        RearInboardSuspension& suspension = car.vehicle.rearAxle.inboardSuspension;
        suspension.antiRoll.twist(call.time);
        suspension.pushLeft(call.time);
    });
}

// front left rocker, damper, spring (39 to 42)
void simulationBlock018(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.frontAxle.leftLinkage.rockerPushrod.place();
        car.vehicle.frontAxle.leftLinkage.rockerPushrod.move();
        car.vehicle.frontAxle.inboardSuspension.pushLeft(call.time);
    });
}

// front right rocker, damper, spring (43, 45 to 47)
void simulationBlock019(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.frontAxle.rightLinkage.rockerPushrod.place();
        car.vehicle.frontAxle.rightLinkage.rockerPushrod.move();
        InboardSuspension& suspension = car.vehicle.frontAxle.inboardSuspension;
        suspension.pushRight(call.time);
        suspension.loadChassis();
    });
}

// driver: where am I (system 12), steer; rack: acceleration; front right pushrod (44)
void simulationBlock020(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        if (!steer(car, call)) return;
        car.vehicle.frontAxle.steering.accelerate(car.vehicle.driverEnvironment.steeringConverter.position);
        car.vehicle.frontAxle.rightLinkage.rods();
    });
}

// front right levers; brake 2; wheel 2: force application; front left pushrod (50)
void simulationBlock021(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.brakes.press(car.vehicle.driverEnvironment.brakePedalConverter.position.position);
        loadCarrier(car, 2);
        car.vehicle.frontAxle.leftLinkage.rods();
    });
}

// front left levers; brake 1; wheel 1: force application; steering column (53)
void simulationBlock022(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        loadCarrier(car, 1);
        car.vehicle.frontAxle.steering.placeColumn();
        car.vehicle.frontAxle.steering.moveColumn();
    });
}

// rear right damper, spring (59 to 61), pushrod (57)
void simulationBlock023(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        RearInboardSuspension& suspension = car.vehicle.rearAxle.inboardSuspension;
        suspension.pushRight(call.time);
        suspension.loadChassis();
        car.vehicle.rearAxle.rightLinkage.rods();
    });
}

// rear right levers; brake 4; wheel 4: force application; rear left pushrod (54)
void simulationBlock024(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        loadCarrier(car, 4);
        car.vehicle.rearAxle.leftLinkage.rods();
    });
}

// rear left levers; brake 3; wheel 3: force application; road and air load the chassis; gearset shifts (67,
// 68); driveline; speed sensor
void simulationBlock025(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        loadCarrier(car, 3);
        car.vehicle.motion.passOnLoads();
        car.vehicle.body.resistAir(car.atmosphere, car.vehicle.chassisFrame);
        shiftAndTurn(car);
        resistTurning(car);
    });
}

// ignition key; throttle and fuel cut; engine burns; neutral (clauses 0 to 2)
void simulationBlock026(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        turnKey(car);
        burnFuel(car);
        car.vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect.connect();
    });
}
