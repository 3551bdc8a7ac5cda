#include "powertrain.h"
#include "control_bus.h"
#include "controllers/engine_controller.h"
#include "controllers/engine_supplies.h"
#include "driveline/driveline.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "engine/engine.h"
#include "mechanics/mount.h"
#include "system/total_mass.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"

// Initialization

void powertrainTables(Car& car) {
    car.vehicle.engine.readTableLimits();
    car.vehicle.transmission.readTableLimits();
    car.vehicle.engineController.lookUpSpeeds(car.vehicle.engineCoolantSystem.T);
}

void startSpeeds(Car& car) {
    Vehicle& vehicle = car.vehicle;
    vehicle.transmission.startSpeed(car.controlBus.currentGear);
    vehicle.engine.startSpeed(vehicle.transmission.w_start, car.controlBus.engineControlBus.ignitionOn);
}

void startThrottle(Car& car) {
    Engine& engine = car.vehicle.engine;
    car.vehicle.engineController.start(car.controlBus, engine.flywheel.rotatingBody.w);
    engine.starterMotor.start(car.controlBus.engineControlBus.engineStart);
}
void startClutch(Car& car) {
    slipClutch(car);
    car.vehicle.transmission.clutch.startLining();
}

void startMountsAndIdleControl(Car& car) {
    Vehicle& vehicle = car.vehicle;
    const RealMatrix& T = car.totalMass.T;
    vehicle.engineController.startIdleControl();
    vehicle.engine.friction.phi = mountAngle(T);
    vehicle.engine.engineMaps.phi = mountAngle(T);
    vehicle.transmission.gearset.phi = mountAngle(T);
    vehicle.engine.starterMotor.place(T, car.totalMass.rates.der);
    vehicle.engine.starterMotor.phi = mountAngle(vehicle.engine.starterMotor.frame.T);
}

// Torques

void turnKey(Car& car) {
    car.controlBus.driverBus.ignition = car.driver.ignition.turn();
    car.vehicle.engineController.readKey(car.controlBus.driverBus.ignition, car.controlBus.engineControlBus);
}

void slipClutch(Car& car) {
    Transmission& transmission = car.vehicle.transmission;
    transmission.slip(car.vehicle.driverEnvironment.clutchPedalConverter.position.position,
                      car.vehicle.engine.flywheel.rotatingBody.w);
    car.controlBus.engineBus.torque = -transmission.clutch.torque;
}

void useFuel(Car& car) {
    car.controlBus.fuelFlow = car.vehicle.engine.fuelFlow(car.controlBus.engineBus.torque);
}

void shiftAndTurn(Car& car) {
    Vehicle& vehicle = car.vehicle;
    Gearset& gearset = vehicle.transmission.gearset;
    vehicle.driveline.turn(vehicle.wheel_3.rim.mass.w, vehicle.wheel_4.rim.mass.w);
    gearset.variator.shift();
    gearset.turn(vehicle.driveline.rearPropshaft.w, mountSpeed(car.totalMass.T, car.totalMass.rates.der));
}

void burnFuel(Car& car) {
    Engine& engine = car.vehicle.engine;
    const EngineControlBus& bus = car.controlBus.engineControlBus;
    car.vehicle.engineController.throttleAndFuelCut(car.controlBus.engineControlBus);
    engine.friction.phi.der = mountSpeed(car.totalMass.T, car.totalMass.rates.der);
    engine.burn(bus.throttleAngle_1, bus.fuelCutOffReal, car.vehicle.fuelTank.noFuel);
}

// Derivatives

void controlEngine(Car& car) {
    car.vehicle.engine.starterMotor.follow(car.controlBus.engineControlBus.engineStart);
    car.vehicle.engineController.control(car.controlBus, car.vehicle.engine.flywheel.rotatingBody.w);
}

void driveAnglesAndLosses(Car& car) {
    SpinningBody& flywheel = car.vehicle.engine.flywheel.rotatingBody;
    flywheel.phi.der = flywheel.w;
    car.vehicle.transmission.gearset.turnAnglesAndLose();
}

void turnMounts(Car& car) {
    Engine& engine = car.vehicle.engine;
    const RealMatrix &T = car.totalMass.T, &der_T = car.totalMass.rates.der;
    engine.starterMotor.place(T, der_T);
    engine.starterMotor.phi.der = mountSpeed(engine.starterMotor.frame.T, engine.starterMotor.frame.der_T);
    engine.engineMaps.phi.der = mountSpeed(T, der_T);
}
