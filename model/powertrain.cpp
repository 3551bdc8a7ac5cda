#include "powertrain.h"
#include "body/vehicle_motion.h"
#include "control_bus.h"
#include "controllers/engine_controller.h"
#include "controllers/engine_supplies.h"
#include "driveline/driveline.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "engine/accessory_drive.h"
#include "engine/engine.h"
#include "mechanics/mount.h"
#include "system/total_mass.h"
#include "transmission/engine_mounts.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"

static void mountAngles(Car& car) {
    const RealMatrix& T = car.totalMass.T;
    Engine& engine = car.vehicle.engine;
    engine.friction.phi_frame = mountAngle(T);
    engine.engineMaps.phi_frame = mountAngle(T);
    car.vehicle.transmission.gearset.phi_frame = mountAngle(T);
    engine.starterMotor.place(T, car.totalMass.rates.der);
    engine.starterMotor.phi_frame = mountAngle(engine.starterMotor.frame.T);
}

// Torques

void turnKey(Car& car) {
    car.controlBus.driverBus.ignition = car.driver.ignition.key();
    car.vehicle.engineController.readKey(car.controlBus.driverBus.ignition, car.controlBus.engineControlBus);
}

void turnShafts(Car& car) {
    Vehicle& vehicle = car.vehicle;
    Gearset& gearset = vehicle.transmission.gearset;
    vehicle.driveline.move(vehicle.wheel_3.rim.mass.w, vehicle.wheel_4.rim.mass.w);
    gearset.variator.shift();
    gearset.move(vehicle.driveline.rearPropshaft.w, mountSpeed(car.totalMass.T, car.totalMass.rates.der));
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

void resistTurning(Car& car) {
    Gearset& gearset = car.vehicle.transmission.gearset;
    const Vector w = inPowertrain(Vector(car.vehicle.chassisFrame.R.w));
    gearset.inputShaft.resist(w);
    gearset.outputShaft.resist(w);
    const Vector torque = gearset.inputShaft.torque + gearset.outputShaft.torque;
    car.vehicle.engine.gearsetTorque.x = torque.y;
    car.vehicle.engine.gearsetTorque.z = -torque.z;
}

void burnFuel(Car& car) {
    Engine& engine = car.vehicle.engine;
    const EngineControlBus& bus = car.controlBus.engineControlBus;
    car.vehicle.engineController.throttleAndFuelCut(car.controlBus.engineControlBus);
    engine.friction.phi.der = mountSpeed(car.totalMass.T, car.totalMass.rates.der);
    engine.burn(bus.throttleAngle_1, bus.fuelCutOffReal, car.vehicle.fuelTank.noFuel);
}

void runPowertrain(Car& car) {
    turnKey(car);
    turnShafts(car);
    slipClutch(car);
    useFuel(car);
    resistTurning(car);
    burnFuel(car);
    car.vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect.connect();
}

// Initialization

void startSpeeds(Car& car) {
    Transmission& transmission = car.vehicle.transmission;
    transmission.startSpeed();
    car.vehicle.engine.startSpeed(transmission.w_start, car.controlBus.engineControlBus.ignitionOn);
    turnShafts(car);
    transmission.gearset.startInputShaft();
}

void startControls(Car& car) {
    Vehicle& vehicle = car.vehicle;
    Engine& engine = vehicle.engine;
    Gearset& gearset = vehicle.transmission.gearset;
    vehicle.engineController.start(car.controlBus, engine.flywheel.rotatingBody.w);
    engine.starterMotor.start(car.controlBus.engineControlBus.engineStart);
    slipClutch(car);
    vehicle.transmission.clutch.startLining();

    mountAngles(car);
    engine.friction.phi = engine.friction.phi_frame;
    engine.engineMaps.phi = engine.engineMaps.phi_frame;
    engine.starterMotor.phi = engine.starterMotor.phi_frame;
    gearset.phi = gearset.phi_frame;
    vehicle.driveline.place(vehicle.wheel_3.rim.mass.phi, vehicle.wheel_4.rim.mass.phi);
    gearset.startAngles(vehicle.driveline.rearPropshaft.phi);
}

// Derivatives

void changePowertrain(Car& car) {
    Engine& engine = car.vehicle.engine;
    SpinningBody& flywheel = engine.flywheel.rotatingBody;
    engine.starterMotor.changeStates(car.controlBus.engineControlBus.engineStart);
    car.vehicle.engineController.changeStates(car.controlBus, flywheel.w);
    flywheel.phi.der = flywheel.w;
    car.vehicle.transmission.gearset.changeStates();

    const RealMatrix &T = car.totalMass.T, &der_T = car.totalMass.rates.der;
    engine.starterMotor.place(T, der_T);
    engine.starterMotor.phi.der = mountSpeed(engine.starterMotor.frame.T, engine.starterMotor.frame.der_T);
    engine.engineMaps.phi.der = mountSpeed(T, der_T);
}

// Displayed

void publishPowertrain(Car& car) {
    const Engine& engine = car.vehicle.engine;
    Transmission& transmission = car.vehicle.transmission;
    ControlBus& bus = car.controlBus;
    bus.engineBus.speed = engine.flywheel.rotatingBody.w;
    bus.engineBus.power = bus.engineBus.speed * bus.engineBus.torque;
    bus.engineBus.coolantTemperature = car.vehicle.engineCoolantSystem.T;
    bus.engineBus.wRedLine = car.vehicle.engineController.revLimiter.redLineSource;
    bus.fuelLevel = car.vehicle.fuelTank.level;
    bus.noFuel = car.vehicle.fuelTank.noFuel;
    bus.clutchLocked = transmission.clutchLocked();
    bus.outputSpeed = transmission.angularVelocity.shown(transmission.gearset.outputShaft.w);
    engine.engineBlock.warn(car.vehicle.engineCoolantSystem.T);
}

void showDriveAngles(Car& car) {
    Vehicle& vehicle = car.vehicle;
    mountAngles(car);
    vehicle.driveline.place(vehicle.wheel_3.rim.mass.phi, vehicle.wheel_4.rim.mass.phi);
    vehicle.transmission.place(vehicle.driveline.rearPropshaft.phi, vehicle.engine.flywheel.rotatingBody);
    vehicle.engine.place();
}

// r is resolved in the chassis, whose axes the part does not have.
static void place(Frame& part, const Frame& chassis, const Vector& r) {
    part.r_0 = position(chassis, r);
    part.r_0.der = velocity(chassis, r);
    part.R = inPowertrain(Orientation(chassis.R));
}

void placeHousings(Car& car) {
    Vehicle& vehicle = car.vehicle;
    const Frame& chassis = vehicle.chassisFrame;
    EngineMounts& mounts = vehicle.mounts;
    mounts.jointF.r_0 = position(chassis, mounts.localOffset);
    mounts.jointF.velocity = velocity(chassis, mounts.localOffset);
    mounts.jointF.showAngles(chassis.R, chassis.R);
    vehicle.fuelTank.place = position(chassis, vehicle.fuelTank.localOffset);

    Engine& engine = vehicle.engine;
    const Vector crankEnd = engine.localOffset + inChassis(Vector{engine.engineMaps.crankLength, 0, 0});
    place(engine.engineBlock.body.frame_a, chassis, engine.localOffset);
    place(engine.crankEnd, chassis, crankEnd);
    engine.flywheel.v_0 = engine.crankEnd.r_0.der;

    Transmission& transmission = vehicle.transmission;
    Gearset& gearset = transmission.gearset;
    const Vector input = crankEnd + inChassis(Vector(transmission.clutch.fixedTranslation.r));
    place(transmission.housing.body.frame_a, chassis, transmission.localOffset);
    place(gearset.inputFrame, chassis, input);
    place(transmission.outputFrame, chassis,
          input + inChassis(Vector(gearset.fixedTranslation_InputToOutput.r)));
}

// About their own axis, when the chassis turns faster.
static void showShaftTorques(Car& car) {
    Engine& engine = car.vehicle.engine;
    Gearset& gearset = car.vehicle.transmission.gearset;
    const double z = engine.engineBlock.body.z_a.x;
    for (Rotor* shaft : {&gearset.inputShaft, &gearset.outputShaft}) shaft->torque.x = -shaft->nJ.x * z;
    engine.gearsetTorque.y = -(gearset.inputShaft.torque.x + gearset.outputShaft.torque.x);
}

// Of the points that only the results need.
static void accelerateShafts(Vehicle& vehicle) {
    const Frame& chassis = vehicle.chassisFrame;
    const FrameAcceleration<double> a{vehicle.driverEnvironment.absoluteSensor.a_0, vehicle.motion.z_a};
    const auto at = [&](const Frame& part) {
        return acceleration(chassis, a, chassis.R.T * (part.r_0 - chassis.r_0));
    };
    Transmission& transmission = vehicle.transmission;
    store(transmission.gearset.inputAcceleration, at(transmission.gearset.inputFrame));
    store(transmission.outputAcceleration, at(transmission.outputFrame));
    store(vehicle.driveline.rearDifferential.mountAcceleration,
          acceleration(chassis, a, vehicle.driveline.rearDiffTranslation.r));
}

void showHeatAndBearings(Car& car) {
    Vehicle& vehicle = car.vehicle;
    Engine& engine = vehicle.engine;
    EngineCoolantSystem& coolant = vehicle.engineCoolantSystem;
    engine.heat(car.controlBus.fuelFlow, coolant.T);
    coolant.heatFlow = engine.engineBlock.heatOfFriction + engine.engineBlock.heatOfBurning;
    engine.loadBearing();
    accelerateShafts(vehicle);
    engine.starterMotor.show(engine.engineBlock.body.frame_a, engine.flywheel.rotatingBody.phi);

    const double bend = bendAngle(car.totalMass.T);
    for (FlangeTransform* transform :
         {&vehicle.fead.engineFlangeTransform, &engine.transform_1, &engine.transform_2,
          &vehicle.transmission.transform_1, &vehicle.transmission.transform_2})
        transform->bendAngle = bend;
}

void showPowertrain(Car& car) {
    Vehicle& vehicle = car.vehicle;
    showShaftTorques(car);
    showDriveAngles(car);
    showHeatAndBearings(car);
    vehicle.driveline.showTorque(vehicle.chassisFrame);
    vehicle.engine.turnShapes();
    vehicle.transmission.turnShapes(vehicle.engine.crankEnd, vehicle.engine.flywheel.rotatingBody);
}
