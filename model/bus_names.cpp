/*
 * Gives values from all over the car further names, grouped as on the control bus: wheels,
 * suspension, chassis, driver, powertrain and environment. The function signals gathers the
 * groups, and joinSystemsToBus repeats that set for each listed connector and once for the bus
 * itself. Sensors of the body get the chassis group alone. A signal added to a group function thus
 * appears at every connector that uses the group. Nothing is computed here apart from a change of
 * sign, so the car must be built before its values can be named.
 */
#include "bus_names.h"
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "brakes/brakes.h"
#include "car.h"
#include "control_bus.h"
#include "driveline/driveline.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "engine/engine.h"
#include "road/road.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "system/atmosphere.h"
#include "system/total_mass.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"

// Each function names its signals below the given part of the bus.
static void wheelSignals(const Name&, const Wheel& wheel, const Brake& brake) {
    // The unnamed Name parameter does its work by existing: the text given by the caller becomes a
    // Name that lives until the call returns, and the names below lie under it.
    alsoNamed("hubData.r_0", wheel.carrier.r_0);
    // Only the name is built by der(1); the value is the derivative stored beside the position.
    alsoNamed(Label("hubData.r_0").der(1), wheel.carrier.r_0.der);
    alsoNamed(Label("hubData.w").der(1), wheel.rim.mass.w.der);
    const FindContactPoint& contact = wheel.contact.findContactPoint;
    alsoNamed("contactPoint.s", contact.s);
    alsoNamed("contactPoint.w", contact.w);
    alsoNamed("contactPoint.r_0", contact.rG_0);
    alsoNamed("contactPoint.n_z", contact.n_z);
    alsoNamed("tyreForces.inflationPressure", wheel.inflationPressure);
    alsoNamed("airForces.fDrag", wheel.summary.fDrag);
    alsoNamed("airForces.fLat", wheel.summary.fLat);
    alsoNamed("airForces.fLift", wheel.summary.fLift);
    // Force and torque are references into the summary of Brakes, so for wheel_1 this is the same
    // value as brakeForce1.
    alsoNamed("brakeData.force", brake.connection.force);
    alsoNamed("brakeData.torque", brake.connection.torque);
    // Brake::show writes this value, whereas the force comes from press and the torque from
    // applyForces. It is therefore as old as the last call of show.
    alsoNamed("brakeData.lossPower", brake.brake.lossPower);
}

// One side of an axle. The rocker belongs to the linkage, damper and spring to the inboard
// suspension, so all three are passed.
static void strutSignals(const Name&, const SuspensionLinkage& linkage, const Damper& damper,
                         const Spring& spring) {
    alsoNamed("rockerSpeed", linkage.rockerPushrod.pushrod.revolute.w);
    alsoNamed("damperSpeed", damper.damperModel.v_rel);
    alsoNamed("damperForce", damper.damperModel.f);
    alsoNamed("springLength", spring.motion.length);
    alsoNamed("springForce", spring.motion.f);
}
// Both sides of an axle, told from the overload above by its number of arguments. The names nest:
// the rocker's speed at the front left ends up as frontSuspensionBus.quarterCarBus_L.rockerSpeed.
static void strutSignals(const Name&, const Axle& axle, const InboardSuspension& inboard) {
    strutSignals("quarterCarBus_L", axle.leftLinkage, inboard.leftDamper, inboard.leftSpring);
    strutSignals("quarterCarBus_R", axle.rightLinkage, inboard.rightDamper, inboard.rightSpring);
}

// Takes the whole car because the group also draws on the driver and the total mass, which lie
// outside the vehicle. ChassisConnector uses it on its own as well.
static void chassisSignals(const Name&, const Car& car) {
    const Vehicle& vehicle = car.vehicle;
    const Driver& driver = car.driver;
    alsoNamed("r_0", vehicle.chassisFrame.r_0);
    alsoNamed(Label("r_0").der(1), vehicle.chassisFrame.r_0.der);
    alsoNamed("w", vehicle.chassisFrame.R.w);
    alsoNamed("z", vehicle.motion.z_a);
    alsoNamed("v", vehicle.driverEnvironment.absoluteSensor.v);
    alsoNamed(Label("v").der(1), vehicle.driverEnvironment.absoluteSensor.v.der);
    alsoNamed("s", driver.summary.sDriver);
    alsoNamed("s_w", driver.gearClutchControl.sensedState.w);
    // The cut load is named with its sign reversed: a component of 100 N in airCut reads -100 N on
    // the bus. The torque follows the same rule, so the two must be changed together.
    alsoNamed("airForce", "Force of the air, resolved in chassisFrame [N]", vehicle.body.airCut.f, -1);
    alsoNamed("airTorque", "Torque of the air, resolved in chassisFrame [N.m]", vehicle.body.airCut.t, -1);
    alsoNamed("m", car.totalMass.m);
    alsoNamed("r_cm", car.totalMass.r_cm);
}

// The demands come from the driver, the state of levers, pedals and gear from the driver's
// environment. So gearDemand and gearEngaged are separate values, and one must not be used for the
// other.
static void driverSignals(const Name&, const Driver& driver, const DriverEnvironment& environment) {
    alsoNamed("steeringDemand", driver.summary.steering);
    alsoNamed("acceleratorDemand", driver.summary.accelerator);
    alsoNamed("brakeDemand", driver.summary.brake);
    alsoNamed("targetVelocity", driver.summary.targetVelocity);
    alsoNamed("gearDemand", driver.gearClutchControl.gear);
    alsoNamed("gearLever", environment.shiftConnector.intoGear);
    alsoNamed("gearLeverGate", environment.shiftConnector.crossGate);
    alsoNamed("gearEngaged", environment.inGear);
    alsoNamed("clutchPedalPosition", environment.clutchPedalConverter.position.position);
    alsoNamed("steeringWheelSpeed", environment.steeringConverter.position.speed);
    alsoNamed("sLap", driver.senses.lap.sLap);
    alsoNamed("nLap", driver.senses.lap.nLap);
}

// Has no Name parameter because it fills three groups; each label spells out its own, and the
// caller's prefix stays in force.
static void powertrainSignals(const Vehicle& vehicle) {
    const Engine& engine = vehicle.engine;
    alsoNamed("engineBus.crankAngle", engine.flywheel.rotatingBody.phi);
    alsoNamed(Label("engineBus.speed").der(1), engine.flywheel.rotatingBody.w.der);
    alsoNamed("engineBus.combustionTorque", engine.engineMaps.torque);
    alsoNamed("engineBus.frictionTorque", engine.friction.reaction);
    alsoNamed("engineBus.fuelCutOff", engine.fuelCutOff);
    alsoNamed("engineBus.BSFC", engine.BSFC);
    // A description is passed along here, worded for the bus: the value is the input of the
    // starter's filters, a torque that is asked for.
    alsoNamed("engineBus.starterDemand", "Torque that the starter is to give [N.m]",
              engine.starterMotor.filters.u);

    const Transmission& transmission = vehicle.transmission;
    alsoNamed("transmissionBus.inputSpeed", transmission.gearset.inputShaft.w);
    alsoNamed("transmissionBus.clutchSlip", transmission.clutch.clutchPlates.w_rel);
    alsoNamed("transmissionBus.ratio", transmission.gearset.ratio_calculated);
    alsoNamed("transmissionBus.clutchForce", transmission.summary.fClutch);
    alsoNamed("transmissionBus.clutchTorque", transmission.summary.tauClutch);
    alsoNamed("transmissionBus.outputTorque", transmission.summary.tauOut);
    alsoNamed("transmissionBus.lostTorque", transmission.gearset.gearLosses.tauLoss);

    const Driveline& driveline = vehicle.driveline;
    // The speed is that of the rear propshaft, ahead of the differential, not of a wheel.
    alsoNamed("drivelineBus.speed", driveline.rearPropshaft.w);
    alsoNamed("drivelineBus.inputTorque", driveline.summary.driveShaftTorque);
    alsoNamed("drivelineBus.carrierTorque", driveline.rearDifferential.carrierTorque);
    alsoNamed("drivelineBus.leftTorque", driveline.summary.rearLeftTorque);
    alsoNamed("drivelineBus.rightTorque", driveline.summary.rearRightTorque);
}

// Road and atmosphere belong to the car object rather than to the vehicle, so they are passed on
// their own.
static void environmentSignals(const Name&, const Road& road, const Atmosphere& atmosphere) {
    alsoNamed("airDensity", atmosphere.rho);
    alsoNamed("airPressure", atmosphere.ambientPressure);
    alsoNamed("airTemperature", atmosphere.T);
    alsoNamed("roadBanking", road.banking);
    alsoNamed("roadLength", road.length);
    alsoNamed("roadFriction", road.mue);
}

// The prefix given here decides where the whole set lands: below controlBus for the bus itself, or
// below a connector when BusConnector calls it.
static void signals(const Name&, const Car& car) {
    const Vehicle& vehicle = car.vehicle;
    // Wheel and brake are paired by hand. The four share their types, so a wrong pair would
    // compile and put a brake's data under another wheel.
    wheelSignals("wheel_1", vehicle.wheel_1, vehicle.brakes.brake_1);
    wheelSignals("wheel_2", vehicle.wheel_2, vehicle.brakes.brake_2);
    wheelSignals("wheel_3", vehicle.wheel_3, vehicle.brakes.brake_3);
    wheelSignals("wheel_4", vehicle.wheel_4, vehicle.brakes.brake_4);
    strutSignals("frontSuspensionBus", vehicle.frontAxle, vehicle.frontAxle.inboardSuspension);
    strutSignals("rearSuspensionBus", vehicle.rearAxle, vehicle.rearAxle.inboardSuspension);
    const Rack& rack = vehicle.frontAxle.steering.steeringLinkage;
    alsoNamed("brakesBus.frontLineForce", vehicle.brakes.frontLine);
    alsoNamed("brakesBus.rearLineForce", vehicle.brakes.rearLine);
    // The group is written out in these labels because the prefix set for strutSignals ended with
    // that call.
    alsoNamed("frontSuspensionBus.pinionTorque", rack.pinionTorque);
    alsoNamed("frontSuspensionBus.rackTravel", rack.s);
    alsoNamed("frontSuspensionBus.rackSpeed", rack.v);
    chassisSignals("chassisBus", car);
    driverSignals("driverBus", car.driver, vehicle.driverEnvironment);
    powertrainSignals(vehicle);
    environmentSignals("environmentBus", car.road, car.atmosphere);
}

// The results hold them on request only: the bus itself has the same signals.
struct BusConnector : Component {
    BusConnector(const Name& name, const Car& car) : Component(name) {
        storeOnRequest();
        // Two sources are joined: what the bus object holds itself, and the signals gathered from
        // the rest of the car.
        alsoNamed("", car.controlBus);
        signals("", car);
    }
};

// Each sensor of the chassis writes to its part of the bus.
struct ChassisConnector : Component {
    // Works like BusConnector but is confined to the chassis part, so a sensor does not repeat the
    // signals of wheels or engine.
    ChassisConnector(const Name& name, const Car& car) : Component(name) {
        storeOnRequest();
        alsoNamed("", car.controlBus.chassisBus);
        chassisSignals("", car);
    }
};

// Names are given while the objects for their prefix exist, so each connector is finished before
// the next begins.
void joinSystemsToBus(const Car& car) {
    for (const char* sensor : {"velocitySensor", "accelerationSensor", "bodyAngles", "yawRate", "rideHeight1",
                               "rideHeight2", "rideHeight3", "rideHeight4"}) {
        // The order matters: the sensor's name must be opened inside that of the sensors to lie
        // below it. Both end with each pass, so the next sensor does not nest in the last one.
        const Inside sensors(car.vehicle.body.sensors);
        const Name component(sensor);
        // The object is temporary; its constructor does all the work.
        ChassisConnector("chassisBus", car);
    }
    // Full paths from the car downwards, each ending in its connector. A further subsystem with a
    // connector to the bus needs its path in this list.
    for (const char* connector : {"vehicle.controlBus",
                                  "vehicle.driverEnvironment.controlBus",
                                  "vehicle.brakes.controlBus",
                                  "vehicle.frontAxle.controlBus",
                                  "vehicle.frontAxle.steering.controlBus",
                                  "vehicle.frontAxle.inboardSuspension.controlBus",
                                  "vehicle.rearAxle.controlBus",
                                  "vehicle.rearAxle.inboardSuspension.controlBus",
                                  "vehicle.rearAxle.inboardSuspension.antiRoll.controlBus",
                                  "vehicle.body.controlBus",
                                  "vehicle.body.sensors.controlBus",
                                  "vehicle.wheel_1.controlBus",
                                  "vehicle.wheel_2.controlBus",
                                  "vehicle.wheel_3.controlBus",
                                  "vehicle.wheel_4.controlBus",
                                  "vehicle.engine.controlBus",
                                  "vehicle.transmission.controlBus",
                                  "vehicle.engineController.controlBus",
                                  "vehicle.fuelTank.controlBus",
                                  "vehicle.engineCoolantSystem.controlBus",
                                  "driver.controlBus",
                                  "driver.senses.controlBus",
                                  "driver.longitudinalControl.controlBus"})
        BusConnector(connector, car);
    // Called directly rather than through a BusConnector, so this set is not marked for storing on
    // request.
    signals("controlBus", car);
}
