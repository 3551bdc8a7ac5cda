/*
 * Works out the places, axes and forces that results display, in one block under shown. It goes
 * from the linkages and drop links to the wheels, then to the axes of the bodies and sensors, and
 * ends with the air force and the torques.
 */
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "driver/driver_environment.h"
#include "equation_blocks.h"
#include "masses.h"
#include "powertrain.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

static void axesOfSensors(Vehicle& vehicle) {
    BodySensors& sensors = vehicle.body.sensors;
    const Orientation chassis = vehicle.chassisFrame.R;
    sensors.velocitySensor.turnWith(chassis, vehicle.motion.z_a);
    sensors.accelerationSensor.showAxes(chassis, vehicle.motion.z_a);
    // Copied from the acceleration sensor, so showAxes has to run first.
    vehicle.body.der_zChassis = sensors.accelerationSensor.rates.z_a;
}

static void forces(Car& car) {
    Vehicle& vehicle = car.vehicle;
    const Frame& chassis = vehicle.chassisFrame;
    Aerodynamics& air = vehicle.body.aerodynamics;
    vehicle.body.showAir(car.atmosphere);
    // The pressure centre moves as a fixed point of the chassis, at the offset r0CP.
    vehicle.body.pressureCentre.moveWith(
        chassis, {vehicle.driverEnvironment.absoluteSensor.a_0, vehicle.motion.z_a}, air.centre.r0CP);
    // The arrow starts at the pressure centre and shows the cut force with its sign turned round.
    air.aeroForceXYZ.point(position(chassis, air.centre.r0CP), chassis.R, -1 * vehicle.body.airCut.f);
    vehicle.motion.showTorques();
    showShaftTorques(car);
}

void simulationBlock053(Car& car, ModelCallArguments& call) {
    shown(call, [&] {
        Vehicle& vehicle = car.vehicle;
        for (SuspensionLinkage* linkage : vehicle.linkages) linkage->display();
        vehicle.rearAxle.inboardSuspension.antiRoll.moveDropLinks();
        for (Wheel* wheel : vehicle.wheels) wheel->display();
        placeAxesOfBodies(car);
        axesOfSensors(vehicle);
        vehicle.body.sensors.display({vehicle.driverEnvironment.absoluteSensor.a_0, vehicle.motion.z_a});
        forces(car);
    });
}
