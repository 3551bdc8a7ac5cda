/*
 * Runs one pass of the car model, at the start of a run or in motion, as far as the call asks.
 * equationsOfCar takes parameters and start values first. A start then closes the loops near their
 * guesses and solves systemAtStart, while motion goes through up to four levels: the step, the
 * state changes, watching with showing, and the idle integral. Both share the helpers that place
 * the parts and apply the forces, but hand on a different Branch and solve a different system.
 * Results stay in the Car, where later calls read what earlier ones left, so the order of calls
 * matters.
 */
#include "equations.h"
#include "body/body.h"
#include "body/vehicle_motion.h"
#include "brakes/brakes.h"
#include "car_system.h"
#include "connections.h"
#include "control_bus.h"
#include "controllers/engine_controller.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "driving.h"
#include "dsmodel/section_end.h"
#include "engine/engine.h"
#include "functions/limits.h"
#include "masses.h"
#include "mechanics/world.h"
#include "powertrain.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "transmission/transmission.h"
#include "variables/declarations.h"
#include "wanted.h"
#include "wheels/wheel.h"

// ---- The same at the start and later ----

static void moveChassis(Vehicle& vehicle) {
    vehicle.motion.place();
    vehicle.motion.move();
}

// Places and speeds, from the driver's hands to the road. At the start all loops close near their guesses.
static void moveSuspension(Car& car, ModelCallArguments& call, Branch choice = Branch::known) {
    Vehicle& vehicle = car.vehicle;
    // The steering goes first, then at each corner the linkage before its wheel. Of all these, the
    // linkages alone need to know which branch to take.
    vehicle.frontAxle.steering.move(vehicle.driverEnvironment.steeringConverter.position);
    for (int i = 0; i < 4; i++) {
        vehicle.linkages[i]->move(choice);
        vehicle.wheels[i]->move(call, car.road);
    }
    vehicle.brakes.press(vehicle.driverEnvironment.brakePedalConverter.position.position);
}

// Forces on all that moves. The driver's hands say how the rack accelerates.
static void applyForces(Car& car, double time, Branch choice = Branch::known) {
    Vehicle& vehicle = car.vehicle;
    vehicle.frontAxle.steering.accelerate(vehicle.driverEnvironment.steeringConverter.position);
    for (InboardSuspension* inboard : vehicle.inboardSuspensions) inboard->applyForces(time, choice);
    for (int i = 0; i < 4; i++) {
        vehicle.wheels[i]->applyForces(car.road, car.atmosphere);
        // A brake takes the linkage and the wheel of its own corner, so the three arrays must list
        // the corners in the same order.
        vehicle.brakes.all[i]->applyForces(*vehicle.linkages[i], *vehicle.wheels[i]);
    }
    vehicle.motion.applyForces();
    vehicle.body.applyForces(car.atmosphere);
    runPowertrain(car);
}

// ---- Initialization ----

static void check(Car& car) {
    const DriverEnvironment& environment = car.vehicle.driverEnvironment;
    checkMasses(car);
    for (const PedalConverter* pedal : {&environment.brakePedalConverter, &environment.clutchPedalConverter})
        checkLimits(pedal->uMax, pedal->uMin);
    car.driver.check();
    for (const Wheel* wheel : car.vehicle.wheels) wheel->check();
    car.world.checkGravity();
}

static void startCorners(Vehicle& vehicle) {
    for (int i = 0; i < 4; i++) {
        vehicle.wheels[i]->contact.enterRoad();
        vehicle.linkages[i]->upright.upright.hubBearing_2.start();
        vehicle.brakes.all[i]->start(*vehicle.linkages[i], *vehicle.wheels[i]);
    }
}

// The driver's hands steer the wheels, the wheels turn the shafts, and the motion of all gives the forces.
static void start(Car& car, ModelCallArguments& call) {
    Vehicle& vehicle = car.vehicle;
    // Checks come first, so that a wrong mass or limit is reported before a place or a force is
    // worked out from it.
    check(car);
    moveChassis(vehicle);
    startDriving(car, call);
    vehicle.frontAxle.steering.findTurns();
    // No earlier step tells which way a loop closes, so the branch nearest to the guess is taken
    // here and again in applyForces. Steps in motion use Branch::known.
    moveSuspension(car, call, Branch::nearestToGuess);
    startCorners(vehicle);
    startPowertrain(car);
    applyForces(car, call.time, Branch::nearestToGuess);
    // Places, speeds and forces all stand before the solve. The driver's integrator starts after
    // it.
    car.systemAtStart->solve(call);
    car.driver.longitudinalControl.accelBrakeDistribution.limIntegrator.start(call);
}

// ---- Motion ----

static FrameAcceleration<double> chassisAcceleration(const Vehicle& vehicle) {
    // Pairs a_0 of the driver environment's sensor with z_a of the motion. Body, sensors, inboard
    // suspensions and powertrain all get it from here, so they work with the same acceleration.
    return {vehicle.driverEnvironment.absoluteSensor.a_0, vehicle.motion.z_a};
}

static void publish(Car& car) {
    Vehicle& vehicle = car.vehicle;
    ControlBus& bus = car.controlBus;
    publishPowertrain(car);
    bus.frontSuspensionBus.steeredAngle = vehicle.driverEnvironment.steeringConverter.position.position;
    for (int i = 0; i < 4; i++) {
        // Corners 0 and 1 are the struts of inboard suspension 0, corners 2 and 3 those of
        // suspension 1. Corner 3 gives 3 / 2 = 1 and 3 % 2 = 1: the second strut of the second
        // suspension.
        bus.corners[i]->damperLength = vehicle.inboardSuspensions[i / 2]->struts[i % 2]->summary.damperLength;
        *bus.brakesBus.wheelSpeeds[i] = vehicle.wheels[i]->rim.mass.w;
        vehicle.wheels[i]->publish(car.road);
    }
}

static void measure(Car& car, ModelCallArguments& call) {
    Vehicle& vehicle = car.vehicle;
    vehicle.connections.sum(vehicle);
    vehicle.body.sensors.speedAndAcceleration(chassisAcceleration(vehicle));
    car.controlBus.driverBus.steeringWheelTorque =
        vehicle.frontAxle.steering.handTorque(vehicle.driverEnvironment.steeringConverter.position);
    // Looking at the road is left out unless the call wants it. The readings above are taken in
    // each step.
    if (wantsSensorsOnRoad(call)) vehicle.body.sensors.lookAtRoad(call, car.road);
}

// Forces need the places and speeds of this moment, and the system needs the forces, so the solve
// stands between applyForces and measure. Publishing comes last and passes on what the step has
// found.
static void step(Car& car, ModelCallArguments& call) {
    moveChassis(car.vehicle);
    moveSuspension(car, call);
    drive(car, call);
    applyForces(car, call.time);
    car.systemInMotion->solve(call);
    measure(car, call);
    publish(car);
}

static void changeStates(Car& car) {
    Vehicle& vehicle = car.vehicle;
    vehicle.driverEnvironment.changeStates();
    car.driver.changeStates();
    vehicle.motion.changeStates(vehicle.driverEnvironment.absoluteSensor.a_0);
    for (SuspensionLinkage* linkage : vehicle.linkages) linkage->changeStates();
    for (int front : {0, 1}) vehicle.wheels[front]->spin(*vehicle.brakes.all[front]);    // others are driven
    for (Wheel* wheel : vehicle.wheels) wheel->changeStates();
    changePowertrain(car);
}

// ---- Beside the motion ----

// What may become an event, and the places on the road that each step looks for near those of the last one.
static void watch(Car& car, ModelCallArguments& call) {
    Vehicle& vehicle = car.vehicle;
    vehicle.engineController.watch();
    vehicle.engine.friction.bearingFrictionVariableInput.watch();
    for (SuspensionLinkage* linkage : vehicle.linkages) linkage->trackrod.trackrod.checkDirection();
    for (Wheel* wheel : vehicle.wheels) wheel->contact.watch();
    vehicle.transmission.watch(vehicle.chassisFrame, vehicle.engine.crankEndOnChassis());
    for (InboardSuspension* inboard : vehicle.inboardSuspensions)
        inboard->watch(chassisAcceleration(vehicle));
    // The driver's watch below is handed this sensor's v.der.x, so the sensor measures first.
    vehicle.driverEnvironment.absoluteSensor.measure(vehicle.chassisFrame);
    vehicle.motion.watch(call, car.road);
    car.driver.watch(call, car.road, vehicle.chassisFrame, vehicle.driverEnvironment.absoluteSensor.v.der.x);
}

// What only results show. Steps may leave it out, so nothing here may search or remember: that takes the
// call.
static void show(Car& car) {
    Vehicle& vehicle = car.vehicle;
    vehicle.motion.show();
    vehicle.frontAxle.steering.show(vehicle.driverEnvironment.steeringConverter.position);
    for (InboardSuspension* inboard : vehicle.inboardSuspensions) inboard->show();
    for (int i = 0; i < 4; i++) {
        vehicle.linkages[i]->show(vehicle.motion.z_a);
        vehicle.linkages[i]->upright.upright.hubBearing_2.show(vehicle.wheels[i]->rim.mass);
        vehicle.brakes.all[i]->show(*vehicle.wheels[i]);
        // The wheel is handed z_a of the caliper, so the brake of the same corner is shown before
        // it.
        vehicle.wheels[i]->show(vehicle.brakes.all[i]->caliper.body.z_a);
    }
    vehicle.body.show(car.atmosphere, chassisAcceleration(vehicle));
    showPowertrain(car, chassisAcceleration(vehicle));
    car.driver.show(car.road, vehicle.chassisFrame, vehicle.engine.flywheel.rotatingBody.w);
    weigh(car);
    placeAxesOfBodies(car);
    car.shapes.place();
    car.declarations.move();
}

// ---- The whole pass ----

void equationsOfCar(Car& car, ModelCallArguments& call) {
    SpeedController& speedControl = car.driver.longitudinalControl.controller;
    sections(call, [&] {
        takeParameters(car, call);
        takeStartValues(car, call);
        if (openInitialEquations(call)) start(car, call);
        if (openInitialPass(call)) modelPreUpdate(call, SectionEnd::initialization);
        // While the start is not finished, the pass ends here and control goes back to sections.
        // Once endOfInitialization agrees, the same pass runs on into the levels of motion. Where
        // openInitialEquations is false, endOfInitialization is not asked at all.
        if (openInitialEquations(call) && !endOfInitialization(call)) return;

        // A level that is not open is skipped, and its part of the car keeps what it held before.
        if (openLevel(call, 1)) step(car, call);
        if (openLevel(call, 2)) changeStates(car);
        if (openLevel(call, 3)) {
            watch(car, call);
            // A call that looks for crossings needs what watch finds, but not the results.
            if (call.demandLevel != Demand::crossings) showOnly(call, [&] { show(car); });
        }
        if (openLevel(call, 4)) car.vehicle.engineController.restartIdleIntegral();
        // This check and the last modelPreUpdate stand outside the levels, so they run in each
        // pass that gets beyond the return above, whichever levels are open.
        speedControl.checkContinuity(call);
        modelPreUpdate(call, SectionEnd::simulation);
    });
}
