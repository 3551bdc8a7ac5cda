/*
 * Runs the parts of a call that are sorted into sections and levels. Outputs go to the control bus
 * first, then come the derivatives, spread over two blocks, and then the discrete states. Later
 * blocks check rods, contacts and distances and give the warnings. The active flag of the call and
 * openLevel decide which of the sections run, so a piece of work moved between them would run at
 * other times.
 */
#include "body/vehicle_motion.h"
#include "brakes/brakes.h"
#include "controllers/engine_controller.h"
#include "driver/driver_environment.h"
#include "driving.h"
#include "engine/engine.h"
#include "equation_blocks.h"
#include "masses.h"
#include "powertrain.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"

// The bus holds copies, so controllers that read it see the steering position and the damper
// lengths as they were when this last ran.
static void suspensionOutputs(Car& car) {
    FrontSuspensionBus& front = car.controlBus.frontSuspensionBus;
    RearSuspensionBus& rear = car.controlBus.rearSuspensionBus;
    const InboardSuspension &ofFront = car.vehicle.frontAxle.inboardSuspension,
                            &ofRear = car.vehicle.rearAxle.inboardSuspension;
    front.steeredAngle = car.vehicle.driverEnvironment.steeringConverter.position.position;
    front.quarterCarBus_L.damperLength = ofFront.leftStrut.summary.damperLength;
    front.quarterCarBus_R.damperLength = ofFront.rightStrut.summary.damperLength;
    rear.quarterCarBus_L.damperLength = ofRear.leftStrut.summary.damperLength;
    rear.quarterCarBus_R.damperLength = ofRear.rightStrut.summary.damperLength;
}

static void endOfOutputs(Car& car, ModelCallArguments& call) {
    powertrainOutputs(car);
    suspensionOutputs(car);
    for (Wheel* wheel : car.vehicle.wheels) wheel->publish(car.road);
    BrakesBus& speeds = car.controlBus.brakesBus;
    speeds.wheelSpeed_1 = car.vehicle.wheel_1.rim.mass.w;
    speeds.wheelSpeed_2 = car.vehicle.wheel_2.rim.mass.w;
    speeds.wheelSpeed_3 = car.vehicle.wheel_3.rim.mass.w;
    speeds.wheelSpeed_4 = car.vehicle.wheel_4.rim.mass.w;
    // The driver is checked last, when the bus has its powertrain, suspension and wheel values.
    checkDriver(car, call);
}

// The mechanics turn the rear wheels, which are driven.
static void turnWheels(Vehicle& vehicle) {
    Brakes& brakes = vehicle.brakes;
    vehicle.wheel_1.spin(brakes.brake_1, brakes.summary.brakeTorque1);
    vehicle.wheel_2.spin(brakes.brake_2, brakes.summary.brakeTorque2);
    // All four wheels pass through here, the driven ones too: their speed becomes the rate of
    // their angle, and their tyres deflect.
    for (Wheel* wheel : vehicle.wheels) {
        wheel->rim.mass.phi.der = wheel->rim.mass.w;
        wheel->tyreForces.slipForces.deflect();
    }
}

// Linkages are paired with nothing here and turn first; the wheels turn last, after the
// powertrain.
static void firstDerivatives(Car& car) {
    for (SuspensionLinkage* linkage : car.vehicle.linkages) {
        linkage->lowerControlArmMounts.joint_1.turn();
        linkage->upright.upright.hubBearing_2.turn();
    }
    moveClutchAndSpeedControl(car);
    controlEngine(car);
    driveAnglesAndLosses(car);
    turnWheels(car.vehicle);
}

void simulationBlock030(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        // The outputs belong to the section that is active on entry. They come before openLevel,
        // which settles whether level 2 follows.
        if (call.instance.sectionActiveFlag) endOfOutputs(car, call);
        if (openLevel(call, 2)) firstDerivatives(car);
    });
}

static void otherDerivatives(Car& car) {
    moveBrakeAndHeadingControl(car);
    car.vehicle.motion.advance();
    // Uses the acceleration that the absolute sensor measured in block 68.
    car.vehicle.motion.accelerateWay(car.vehicle.driverEnvironment.absoluteSensor.a_0);
    turnMounts(car);
    car.vehicle.engineController.countTimes();
}

static void discreteStates(Car& car) {
    // The controller decides before the bearing friction changes its mode.
    car.vehicle.engineController.decide();
    car.vehicle.engine.friction.bearingFrictionVariableInput.updateMode();
}

void simulationBlock031(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        // Goes on with the derivatives that block 30 began, before level 3 is asked for.
        if (call.instance.sectionActiveFlag) otherDerivatives(car);
        if (openLevel(call, 3)) discreteStates(car);
    });
}

// Track rods are checked at all linkages, drop links only at the rear anti-roll bar.
static void checkRods(Vehicle& vehicle) {
    for (SuspensionLinkage* linkage : vehicle.linkages) linkage->trackrod.trackrod.checkDirection();
    vehicle.rearAxle.inboardSuspension.antiRoll.checkDropLinks();
}

void simulationBlock032(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        checkRods(car.vehicle);
        for (Wheel* wheel : car.vehicle.wheels) wheel->contact.checkAgain();
        placeHousings(car);
        car.vehicle.transmission.checkDistances();
    });
}

void simulationBlock037(Car& car, ModelCallArguments& call) {
    // The warning is part of the equations, while the weighing after it is just for show and so
    // has a wrapper of its own.
    equations(call, [&] { car.vehicle.transmission.warnOfDistances(); });
    shown(call, [&] { weigh(car); });
}
