/*
 * Takes the powertrain from key and wheel speeds to torques, starts it, and reports its results.
 * Speeds run from the wheels up to the gearset, the clutch joins them to the flywheel, and its
 * torque then goes over the control bus to the fuel computation. The bus and the members of the
 * vehicle carry the values between the steps, so a step called too early works with old ones. At
 * initialization the same steps for key, shafts and clutch are used again, between calls that set
 * start speeds and angles.
 */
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
#include "transmission/engine_mounts.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"

// ---- Torques ----

void turnKey(Car& car) {
    // The controller reads the key back from the bus, so the bus must be written first.
    car.controlBus.driverBus.ignition = car.driver.ignition.key();
    car.vehicle.engineController.readKey(car.controlBus.driverBus.ignition, car.controlBus.engineControlBus);
}

// Works from the rear wheels upward: the driveline gets both rim speeds, the gearset the propshaft
// speed that results. The variator shifts before the gearset moves, so the motion uses the new
// ratio. T and der_T are references into the vehicle, not copies.
void turnShafts(Vehicle& vehicle) {
    const RealMatrix &T = vehicle.chassisFrame.R.T, &der_T = vehicle.motion.rates.der;
    Gearset& gearset = vehicle.transmission.gearset;
    vehicle.driveline.move(vehicle.wheel_3.rim.mass.w, vehicle.wheel_4.rim.mass.w);
    gearset.variator.shift();
    gearset.move(vehicle.driveline.rearPropshaft.w, T, der_T);
    vehicle.engine.move(T, der_T);
}

void slipClutch(Car& car) {
    Transmission& transmission = car.vehicle.transmission;
    transmission.slip(car.vehicle.driverEnvironment.clutchPedalConverter.position.position,
                      car.vehicle.engine.flywheel.rotatingBody.w);
    // The engine feels the reaction to the clutch, hence the sign: a clutch torque of -200 is 200
    // on the bus. burnFuel and publishPowertrain read this value.
    car.controlBus.engineBus.torque = -transmission.clutch.torque;
}

void resistTurning(Vehicle& vehicle) {
    const Vector torque = vehicle.transmission.gearset.resist(inPowertrain(Vector(vehicle.chassisFrame.R.w)));
    // The axes change between gearset and engine: a torque of (0, 3, 5) gives x = 3 and z = -5.
    // The y part is not set here; it depends on an acceleration and follows in showPowertrain.
    vehicle.engine.gearsetTorque.x = torque.y;
    vehicle.engine.gearsetTorque.z = -torque.z;
}

void burnFuel(Car& car) {
    Engine& engine = car.vehicle.engine;
    EngineControlBus& bus = car.controlBus.engineControlBus;
    // Uses the torque that slipClutch has put on the bus, so the clutch must come first.
    car.controlBus.fuelFlow = engine.fuelFlow(car.controlBus.engineBus.torque);
    // Fills the bus whose throttle angle and fuel cut the next line hands to the engine; swapped,
    // the engine would burn by the previous values.
    car.vehicle.engineController.throttleAndFuelCut(bus);
    engine.burn(bus.throttleAngle_1, bus.fuelCutOffReal, car.vehicle.fuelTank.noFuel);
}

void runPowertrain(Car& car) {
    turnKey(car);
    turnShafts(car.vehicle);
    slipClutch(car);
    resistTurning(car.vehicle);
    burnFuel(car);
    car.vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect.connect();
}

// ---- Initialization ----

void startSpeeds(Car& car) {
    Transmission& transmission = car.vehicle.transmission;
    // Must come before the engine's start speed, which takes w_start from the gearbox together
    // with the ignition state, and that state needs turnKey first.
    transmission.startSpeed();
    car.vehicle.engine.startSpeed(transmission.w_start, car.controlBus.engineControlBus.ignitionOn);
    turnShafts(car.vehicle);
    // The input shaft starts from the motion that turnShafts has just worked out.
    transmission.gearset.startInputShaft();
}

void startControls(Car& car) {
    Vehicle& vehicle = car.vehicle;
    const RealMatrix& T = vehicle.chassisFrame.R.T;
    vehicle.engineController.start(car.controlBus, vehicle.engine.flywheel.rotatingBody.w);
    vehicle.engine.start(car.controlBus.engineControlBus.engineStart, T);
    // Needs the flywheel speed and the pedal position, and gives the clutch the state from which
    // startLining goes on.
    slipClutch(car);
    vehicle.transmission.clutch.startLining();
    // Places the propshaft by the angles of the rear wheels; the next line reads its phi.
    vehicle.driveline.place(vehicle.wheel_3.rim.mass.phi, vehicle.wheel_4.rim.mass.phi);
    vehicle.transmission.gearset.startAngles(vehicle.driveline.rearPropshaft.phi, T);
}

void startPowertrain(Car& car) {
    turnKey(car);
    startSpeeds(car);
    startControls(car);
}

// ---- Behind the accelerations ----

void changePowertrain(Car& car) {
    Engine& engine = car.vehicle.engine;
    engine.changeStates(car.controlBus.engineControlBus.engineStart);
    car.vehicle.engineController.changeStates(car.controlBus, engine.flywheel.rotatingBody.w);
    car.vehicle.transmission.gearset.changeStates();
}

void publishPowertrain(Car& car) {
    const Engine& engine = car.vehicle.engine;
    Transmission& transmission = car.vehicle.transmission;
    ControlBus& bus = car.controlBus;
    bus.engineBus.speed = engine.flywheel.rotatingBody.w;
    // Power is the product of the two values above it on the bus, so speed is written first: 300
    // times 200 gives 60000. It is positive when the engine drives the clutch forward.
    bus.engineBus.power = bus.engineBus.speed * bus.engineBus.torque;
    bus.engineBus.coolantTemperature = car.vehicle.engineCoolantSystem.T;
    bus.engineBus.wRedLine = car.vehicle.engineController.revLimiter.redLineSource;
    bus.fuelLevel = car.vehicle.fuelTank.level;
    bus.noFuel = car.vehicle.fuelTank.noFuel;
    bus.clutchLocked = transmission.clutchLocked();
    bus.outputSpeed = transmission.angularVelocity.shown(transmission.gearset.outputShaft.w);
    engine.engineBlock.warn(car.vehicle.engineCoolantSystem.T);
}

void showPowertrain(Car& car, const FrameAcceleration<double>& ofChassis) {
    Vehicle& vehicle = car.vehicle;
    const Frame& chassis = vehicle.chassisFrame;
    Engine& engine = vehicle.engine;
    Transmission& transmission = vehicle.transmission;
    EngineCoolantSystem& coolant = vehicle.engineCoolantSystem;

    vehicle.mounts.show(chassis);
    vehicle.fuelTank.show(chassis);
    // Repeated here because the propshaft angle is needed further down, by transmission.show.
    vehicle.driveline.place(vehicle.wheel_3.rim.mass.phi, vehicle.wheel_4.rim.mass.phi);
    vehicle.driveline.show(chassis, ofChassis);
    // Completes gearsetTorque, whose x and z come from resistTurning. It has to be set before
    // engine.show.
    engine.gearsetTorque.y = -transmission.gearset.resistAcceleration(engine.engineBlock.body.z_a.x);
    engine.show(chassis, car.controlBus.fuelFlow, coolant.T);
    // Both kinds of heat end in the coolant: 3000 of friction and 12000 of burning give a flow of
    // 15000. The sum is taken after engine.show.
    coolant.heatFlow = engine.engineBlock.heatOfFriction + engine.engineBlock.heatOfBurning;
    transmission.show(chassis, ofChassis, vehicle.driveline.rearPropshaft.phi, engine);

    // One angle serves all the flange transforms, since they sit in the same chassis; it is
    // computed once and handed to each.
    const double bend = bendAngle(chassis.R.T);
    for (FlangeTransform* transform :
         {&vehicle.fead.engineFlangeTransform, &engine.transform_1, &engine.transform_2,
          &transmission.transform_1, &transmission.transform_2})
        transform->bendAngle = bend;
}
