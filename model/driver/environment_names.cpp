/*
 * Gives further names to the values between the driver and the car: pedals, by-wire signals, shift
 * lever, steering wheel and motion sensor. DriverEnvironment::nameJoints is the entry and calls
 * nameSensors and nameLever first. As the names are bound to existing variables and joints,
 * nothing is computed. Frames that only measure or pass on a position are named through
 * carriesNothing().
 */
#include "control_bus.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"

// Shared by the pedal and by-wire helpers, so equal quantities have equal descriptions.
static constexpr Description demand{"Demand of the driver [1]"}, way{"Position of the pedal [m]"};

// The unnamed Name is used for its lifetime: the temporary made at the call lasts until the call
// is over, so the names below fall under the converter given there.
static void pedal(const Name&, const PedalConverter& converter) {
    alsoNamed("gainApplication.u", demand, converter.demand);
    // The gain's output is the way before limiting; the limiter turns it into the demanded
    // position, which the pedal's flange then has as its own position.
    alsoNamed("limiterNoEvent.u", way, converter.gainOutput);
    alsoNamed("limiterNoEvent.y", way, converter.position.demand);
    alsoNamed("flange.s", way, converter.position.position);
    alsoNamed("position.flange.s", way, converter.position.position);
    // The support does not move, so the position relative to it is the flange's position.
    alsoNamed("position.s_support", way, 0);
    alsoNamed("position.a", "Relative acceleration of flange and support [m/s2]",
              converter.position.speed.der);
}
// Without a flange to move, the converter's output is at once the position that goes to the bus.
static void byWire(const Name&, const Real& byDriver, const Real& position) {
    alsoNamed("gainApplication.y", position);
    alsoNamed("y", position);
    alsoNamed("gainApplication.u", demand, byDriver);
    alsoNamed("u", demand, byDriver);
}

void DriverEnvironment::nameSensors(const Joint& chassis) const {
    // One joint without load stands for the frames of the sensor and of the blocks nested in it,
    // since measuring puts no force on the chassis.
    const Joint free = chassis.carriesNothing();
    // The velocity must be set before this call, as the pointer is followed without a test.
    const RealVector& velocity = *chassis.v_0;
    const Inside inside(absoluteSensor);
    connector("frame_a", free);
    connector("velocity.frame_a", free);
    connector("velocity.tansformAbsoluteVector.frame_a", free);
    connector("velocity.tansformAbsoluteVector.frame_resolve", free);
    connector("velocity.tansformAbsoluteVector.basicTransformVector.frame_a", free);
    connector("velocity.tansformAbsoluteVector.basicTransformVector.frame_resolve", free);
    connector("transformVector_a.frame_a", free);
    connector("transformVector_a.frame_resolve", free);
    connector("transformVector_a.basicTransformVector.frame_a", free);
    connector("transformVector_a.basicTransformVector.frame_resolve", free);

    alsoNamed("velocity.v", absoluteSensor.v);
    // The input is the chassis velocity as the joint has it, the output the same vector as the
    // sensor gives it.
    alsoNamed("velocity.tansformAbsoluteVector.r_in", velocity);
    alsoNamed("velocity.tansformAbsoluteVector.r_out", absoluteSensor.v);
    alsoNamed("velocity.tansformAbsoluteVector.basicTransformVector.r_out", absoluteSensor.v);
    alsoNamed("transformVector_a.r_in", absoluteSensor.a_0);
    alsoNamed("transformVector_a.r_out", absoluteSensor.a);
    alsoNamed("transformVector_a.basicTransformVector.r_out", absoluteSensor.a);
    // Each element differentiates one component: 1, 2 and 3 are x, y and z.
    alsoNamed("der1[1].u", velocity.x);
    alsoNamed("der1[2].u", velocity.y);
    alsoNamed("der1[3].u", velocity.z);
    alsoNamed("der1[1].y", absoluteSensor.a_0.x);
    alsoNamed("der1[2].y", absoluteSensor.a_0.y);
    alsoNamed("der1[3].y", absoluteSensor.a_0.z);
    // The derivative of a block's input equals its output, so both names lead to the same
    // component of a_0.
    alsoNamed(Label("der1[1].u").der(1), absoluteSensor.a_0.x);
    alsoNamed(Label("der1[2].u").der(1), absoluteSensor.a_0.y);
    alsoNamed(Label("der1[3].u").der(1), absoluteSensor.a_0.z);
    alsoCopied(Label("velocity.tansformAbsoluteVector.basicTransformVector.r_in").der(1), nullptr,
               absoluteSensor.a_0);
}

// Follows the gear from the lever through a delay to the engaged gear, and to the signal that
// tells whether a gear is in.
void DriverEnvironment::nameLever() const {
    const Integer& gear = shiftActuation.shiftInput.gear;
    const Inside inside(shiftActuation);
    alsoNamed("gear", gear);
    alsoNamed("integerToReal.u", gear);
    alsoNamed("integerToReal.y", gear);
    alsoNamed("isEqualInteger.u2", gear);
    alsoNamed("fixedDelay.u", gear);
    // The value after the delay is a real number; converting it back to a whole one gives the
    // engaged gear.
    alsoNamed("realToInteger.u", shiftActuation.delayedGear);
    alsoNamed("realToInteger.y", shiftActuation.engagedGear);
    alsoNamed("isEqualInteger.y", inGear);
    alsoNamed("gearEngaged", inGear);
    // The outer connector and the one of the shift input are joined, so they share both positions.
    for (const char* part : {"shiftConnector", "shiftInput.shiftConnector"}) {
        const Name connector(part);
        alsoNamed("intoGear.s", shiftConnector.intoGear);
        alsoNamed("crossGate.s", shiftConnector.crossGate);
    }
}

void DriverEnvironment::nameJoints(const Joint& chassis, const Joint& steeringWheel, const Driver& driver,
                                   const DriverBus& bus) const {
    // These two open their own scopes and so come before the guard for the whole environment.
    nameSensors(chassis);
    nameLever();
    const Inside inside(*this);
    for (const char* frame : {"chassisFrame", "a_y.frame_a", "a_y.frame_resolve"})
        connector(frame, chassis.carriesNothing());
    connectors("fixedTranslation", chassis.carriesNothing(), chassis.carriesNothing());
    for (const char* flange :
         {"steeringWheel", "steeringConverter.flange", "steeringConverter.position.flange"}) {
        // Lives for one pass, which puts a bearing frame under each of the three flanges.
        const Name end(flange);
        connector("bearingFrame", steeringWheel.carriesNothing().copies(members::frame));
    }
    alsoNamed("steeringWheel.flange.phi", flangeAngle, steeringConverter.position.position);
    pedal("brakePedalConverter", brakePedalConverter);
    pedal("clutchPedalConverter", clutchPedalConverter);
    // The driver's demand goes in, and the pedal position on the bus comes out.
    byWire("AcceleratorByWireConverter", driver.summary.accelerator, bus.acceleratorPedalPosition);
    byWire("BrakeByWireConverter", driver.summary.brake, bus.brakePedalPosition);
    alsoNamed("steeringConverter.gainApplication.y", steeringConverter.position.demand);
    alsoNamed("steeringConverter.flange.phi", steeringConverter.position.position);
    alsoNamed("summary.ignition", bus.ignition);
    // The summary and this output use components of the sensor's acceleration in the car's axes: y
    // is sideways, x is along the car.
    alsoNamed("a_y.a_yOutput", "Lateral acceleration [m/s2]", absoluteSensor.a.y);
    alsoNamed("summary.longitudinalAccel", "Longitudinal acceleration [m/s2]", absoluteSensor.a.x);
}
