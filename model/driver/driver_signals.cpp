/*
 * Gives the driver's quantities further names, one for each block input or output that carries the
 * same value, and computes nothing. Driver::nameSignals is the entry; it calls one helper for each
 * area, and these follow the signal from block to block, so that the output of one and the input
 * of the next name one variable. An Inside or Name object sets the part under which the following
 * names fall, until its scope ends. The place of such an object among the calls therefore decides
 * the full names.
 */
#include "car.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "engine/engine.h"

// What the parts of the driver hand to each other.

// Steering

static void controllerSignals(const DriverPID& pid, const Real& error) {
    // The guard must exist before the first name is given; it ends with the function, so the
    // caller's own scope is back afterwards.
    const Inside inside(pid);
    alsoNamed("gain_Proportional.u", error);
    alsoNamed("add_PID.u1", pid.proportional);
    alsoNamed("add_PID.y", pid.y);
}
// Adds the derivative path to what all controllers share. The guard of controllerSignals is gone
// when that call returns, so this function opens its own.
static void headingSignals(const HeadingPID& pid, const Real& error) {
    controllerSignals(pid, error);
    const Inside inside(pid);
    alsoNamed("u", error);
    alsoNamed("derivative.u", error);
    alsoNamed("add_PID.u3", pid.rate);
}

// Follows the steering from the errors through the controllers and the sum to the limited demand.
// Four points have a heading controller, while the lateral error has one at the first point alone.
static void steeringSignals(const LateralControl& control, const Driver& driver) {
    const Driver::Summary& summary = driver.summary;
    for (int i = 0; i < 4; i++) headingSignals(control.headingPID[i], summary.headingError[i]);
    controllerSignals(control.lateralPID[0], summary.lateralError[0]);

    const Inside inside(control);
    alsoNamed("sumHeading.y", summary.lateralErrorDemand);
    // The input of the curvature gain is the constant noCurvature of the lateral planning, which
    // constantSignals names as well.
    alsoNamed("curvatureGain.u", driver.planning.lateralPlanning.noCurvature);
    alsoNamed("curvatureGain.y", summary.headingErrorDemand);
    // The inputs u1, u2 and u3 belong to the factors k1, k2 and k3 in LateralControl::demand, so
    // keep their order when changing either place.
    alsoNamed("add3.u1", summary.headingErrorDemand);
    alsoNamed("add3.u2", summary.lateralErrorDemand);
    alsoNamed("add3.u3", summary.curvatureDemand);
    alsoNamed("filters.u", control.add3.y);
    // The filter is a plain gain here, itsFilterGain times the sum, so its inner gain and its own
    // output are the same value.
    alsoNamed("filters.gain.y", control.unlimited);
    alsoNamed("filters.y", control.unlimited);
    // The steering of the summary is the demand after the limiter, whereas unlimited is the value
    // before it.
    alsoNamed("limiter.y", summary.steering);
    alsoNamed("steeringDemand", summary.steering);
}

// Speed

static void speedSignals(const SpeedPID& pid) {
    // A speed controller has its error as a member, u, so no separate error needs to be passed in.
    controllerSignals(pid, pid.u);
    const Inside inside(pid);
    alsoNamed("integral.u", pid.u);
    // The integral exists twice: yToLim before its limiter and y after it. The delay below takes
    // the limited one.
    alsoNamed("integral.limiter.u", pid.integral.yToLim);
    alsoNamed("integral.limiter.y", pid.integral.y);
    // The delay is nested, and its three levels share one input.
    for (const char* input :
         {"delay_Integral.u", "delay_Integral.derU.u", "delay_Integral.continuousDelay.u"})
        alsoNamed(input, pid.integral.y);
    alsoNamed("delay_Integral.continuousDelay.y", pid.delay_Integral.y);
}

// Serves blocks with two inputs, such as the speed errors, their weightings and the distances
// along the road.
static void bothInputs(const Component& part, const Real& u1, const Real& u2) {
    const Inside inside(part);
    alsoNamed("u1", u1);
    alsoNamed("u2", u2);
}
// Follows three parallel paths from target speed to error, weighted error and controller, then
// their sum up to the control demand.
static void speedControlSignals(const SpeedController& control, const Driver& driver) {
    const Real& v_x = driver.gearClutchControl.sensedState.v_x;
    const auto& targets = driver.planning.longitudinalPlanning.followRoadProfile.targets;
    // Puts the present controller first and the two look-ahead ones after it, so that i picks the
    // matching target, error, weight and controller: 0 is the present, 1 and 2 lie ahead.
    const SpeedPID* const pids[] = {&control.currentPID, &control.LookAheadPID[0], &control.LookAheadPID[1]};
    for (int i = 0; i < 3; i++) {
        speedSignals(*pids[i]);
        bothInputs(control.speedError[i], targets[i].u, v_x);
        bothInputs(control.weightedError[i], control.speedError[i].y, control.table_SpeedWeighting.y[i]);
        // Declared in the loop body, so the part is left again before the next pass names other
        // parts.
        const Inside inside(control.addEngineSpeedDemand[i]);
        alsoNamed("u1", control.weightedError[i].y);
        // The output of this sum is itself the error that the controller works on.
        alsoNamed("y", pids[i]->u);
    }

    // Opened only after the loop; otherwise the names made there would fall under the controller a
    // second time.
    const Inside inside(control);
    alsoNamed("currentPID.derivative.u", control.currentPID.u);
    alsoNamed("currentPID.add_PID.u3", control.currentPID.rate);
    // Elements count from 1 in names and from 0 in C++, so element 1 is LookAheadPID[0].
    alsoNamed(Label("sumLookAheadPID.u").element(1), control.LookAheadPID[0].y);
    alsoNamed(Label("sumLookAheadPID.u").element(2), control.LookAheadPID[1].y);
    alsoNamed("addLookAheadCurrent.u1", control.lookAheadDemand);
    alsoNamed("addLookAheadCurrent.u2", control.currentPID.y);
    alsoNamed("addLookAheadCurrent.y", control.controlDemand);
}

// Names the three target speeds as elements 1 to 3 of any array label, since several parts show
// the same targets.
static void targetSpeeds(const Label& label, const Driver& driver) {
    for (int i = 0; i < 3; i++)
        alsoNamed(label.element(i + 1), driver.planning.longitudinalPlanning.followRoadProfile.targets[i].u);
}
static void pedalSignals(const AccelBrakeDistribution& pedals, const Driver& driver) {
    const Inside inside(pedals);
    // One control demand drives both pedals; the accelerator and the brake differ by their gains
    // and limiters.
    for (const char* input : {"controlDemand", "gain_accelerator.u", "gain_Brake.u"})
        alsoNamed(input, driver.longitudinalControl.controller.controlDemand);
    alsoNamed("gain_accelerator.y", pedals.accelerator.u);
    // The limited accelerator demand times the share of the throttle is what the summary shows. A
    // demand of 0.8 with a share of 0.5 gives 0.4.
    alsoNamed("product_AccelDemandThrottleDown.u1", pedals.accelerator.y);
    alsoNamed("product_AccelDemandThrottleDown.y", driver.summary.accelerator);
    alsoNamed("limIntegrator.y", pedals.throttleShare);
    alsoNamed("gain_Brake.y", pedals.brake.u);
    // The switch passes on either the brake for pulling away or the limited brake demand, and its
    // output is the brake of the summary.
    alsoNamed("PullAwaySwitch.u1", pedals.pullAwayBrake);
    alsoNamed("PullAwaySwitch.u3", pedals.brake.y);
    alsoNamed("PullAwaySwitch.y", driver.summary.brake);
    alsoNamed("throttleDownSwitch.u1", pedals.fallRate);
    alsoNamed("throttleDownSwitch.u3", pedals.riseRate);
    // Whichever rate the switch picks is the input of the integrator whose output is the share of
    // the throttle.
    alsoNamed("throttleDownSwitch.y", pedals.limIntegrator.u);
    targetSpeeds("targets.v_x", driver);
    targetSpeeds("sum_TargetSpeeds.u", driver);
}

// Planning

static void pointSignals(const LateralPlanning& line, int i, const Driver& driver) {
    // References, not copies: the names must belong to the variables themselves.
    const Real &ahead = line.distanceAhead.sAhead[i], &s = line.pathDistance[i].y;
    const Real& w = line.pathDeviation[i].k;
    bothInputs(line.pathDistance[i], ahead, driver.summary.sDriver);
    // Opens and closes a scope with each call, so calls in a row can name different parts without
    // nesting them.
    const auto also = [&](const Component& part, const char* signal, const auto& variable) {
        const Inside inside(part);
        alsoNamed(signal, variable);
    };
    // Speed goes into the distance ahead, that into the limiter, and the limiter's output is the
    // distance that is added to the driver's place.
    also(line.distanceAhead.distanceAhead[i], "u", driver.gearClutchControl.sensedState.v_x);
    also(line.distanceAhead.distanceLimiter[i], "u", line.distanceAhead.distanceAhead[i].y);
    also(line.distanceAhead.distanceLimiter[i], "y", ahead);
    also(line.pathDeviation[i], "y", w);
    also(line.positions[i], "s", s);
    also(line.positions[i], "w", w);
    also(line.positions[i], "r_0", line.positions[i].r0);
    also(line.headingErrorCalc[i], "headingError", driver.summary.headingError[i]);
    also(line.arrow[i], "length", line.arrow[i].arrowLine.axes.abs_n_x);

    // Both guards are alive for the next two names, which thus fall under one element of headings
    // within the lateral planning.
    const Inside inside(line);
    const Name heading("headings", i + 1);
    alsoNamed("s", s);
    alsoNamed("n_x", line.headingErrorCalc[i].pathHeading);
}
// The overload for the speed plan is chosen by the type of the plan. It has three points where the
// steering has four.
static void pointSignals(const LongitudinalPlanning::FollowRoadProfile& plan, int i, const Driver& driver) {
    // The distance comes straight from the table here, without a limiter in between.
    const Real &ahead = plan.distanceAhead.lookupTable.y[i], &s = plan.pathDistance[i].y;
    bothInputs(plan.pathDistance[i], ahead, driver.summary.sDriver);
    const auto also = [&](const Component& part, const Label& signal, const auto& variable) {
        const Inside inside(part);
        alsoNamed(signal, variable);
    };
    {
        // The braces end this guard before the calls below, which open scopes of their own.
        const Inside inside(plan.distanceAhead);
        alsoNamed(Label("sAhead").element(i + 1), "Distance to the point [m]", ahead);
    }
    also(plan.velocities[i], "s", s);
    also(plan.drivingLineCoordinates[i], "s", s);
    also(plan.drivingLineCoordinates[i], "r_0", plan.drivingLineCoordinates[i].r0);
    // The road's speed goes through this gain and leaves it as the target that the speed
    // controller uses.
    also(plan.speedModificationGain[i], "u", plan.velocities[i].v);
    also(plan.speedModificationGain[i], "y", plan.targets[i].u);
}

// Three tables share one input, the speed along the car: the weights of the steering, those of the
// speed errors and the distances ahead.
static void tableInputs(const Driver& driver) {
    for (const Component* table : std::initializer_list<const Component*>{
             &driver.lateralControl.weightingTable,
             &driver.longitudinalControl.controller.table_SpeedWeighting,
             &driver.planning.longitudinalPlanning.followRoadProfile.distanceAhead.lookupTable}) {
        const Inside inside(*table);
        alsoNamed("u", driver.gearClutchControl.sensedState.v_x);
    }
}

// Senses

static void senseSignals(const Senses& senses, const Vehicle& vehicle) {
    const Inside inside(senses);
    const Frame& chassis = vehicle.chassisFrame;
    // The three senses start from the same point, the origin of the chassis frame.
    for (const char* point : {"groundCoordinates.r0", "drivingLineCoordinates.r0", "lap.r0"})
        alsoNamed(point, chassis.r_0);
    alsoNamed("headingVector.R_vehicle", chassis.R);
    alsoNamed("gearEngagedRouting.gearEngagedInput", vehicle.driverEnvironment.inGear);
    alsoNamed("gearEngagedRouting.booleanToReal.u", vehicle.driverEnvironment.inGear);
    // The input is a truth value; this output is its converted form, which the sensed state uses
    // as gearEngaged.
    alsoNamed("gearEngagedRouting.booleanToReal.y", senses.gearEngagedRouting.output);
}

// What a part of the driver knows of the car.
static void sensedState(const Driver& driver, const Component& part, const Vehicle& vehicle) {
    // Called once for each part that has a sensed state. The record itself lives in
    // GearClutchControl, and the other parts refer to it.
    const Inside inside(part);
    const GearClutchControl& gears = driver.gearClutchControl;
    // The owner is left out, because its record already has this name.
    if (&part != &gears) alsoNamed("sensedState", gears.sensedState);
    // From here on the names fall under sensedState within the part.
    const Name state("sensedState");
    if (&part == &gears)
        alsoNamed("a_x", "Acceleration along the car [m/s2]", vehicle.driverEnvironment.absoluteSensor.a.x);
    alsoNamed("s", driver.summary.sDriver);
    alsoNamed(Label("s").der(1), driver.summary.sDriver.der);
    alsoNamed("n_y", vehicle.chassisFrame.R.T.e_y);
    alsoNamed("groundNormal", driver.senses.groundNormal);
    alsoNamed("engineSpeed", driver.senses.engineSpeed);
    alsoNamed("gearEngaged", driver.senses.gearEngagedRouting.output);
}

// Blocks whose output is one constant.
static void constantSignals(const Driver& driver) {
    // Takes the base type Variable, so whole numbers such as the gear and real ones such as the
    // clutch position both fit.
    const auto also = [&](const Component& part, const char* signal, const Variable& constant) {
        const Inside inside(part);
        alsoNamed(signal, constant);
    };
    const GearClutchControl& gears = driver.gearClutchControl;
    const AccelBrakeDistribution& pedals = driver.longitudinalControl.accelBrakeDistribution;
    also(gears, "integerConstant_GearOut.y", gears.gear);
    also(gears, "const_ClutchPosition.y", gears.clutchPosition);
    also(gears, "antiStallToRefrence.uSubstitute.y", gears.antiStallSubstitute);
    also(driver, "gearboxModeToRefrence.uSubstitute.y", driver.gearboxModeSubstitute);
    also(driver.planning.gearPlanning, "gearConst.y", driver.planning.gearPlanning.gear);
    also(driver.planning.lateralPlanning, "noCurvature.y", driver.planning.lateralPlanning.noCurvature);
    // The same rates are inputs of the switch in pedalSignals; constant and input are one
    // variable.
    also(pedals, "downFallConst.y", pedals.fallRate);
    also(pedals, "downRiseConst.y", pedals.riseRate);
    also(pedals, "noHandbrake.y", pedals.noHandbrake);
    also(pedals, "PullAwayZero.y", pedals.pullAwayBrake);
}

// Completes the summary with values that other parts of the driver own.
static void summarySignals(const Driver& driver) {
    const Inside inside(driver.summary);
    const GearClutchControl& gears = driver.gearClutchControl;
    alsoNamed("v_x", gears.sensedState.v_x);
    alsoNamed("w", gears.sensedState.w);
    alsoNamed("engineSpeed", driver.senses.engineSpeed);
    alsoNamed("gear", gears.gear);
    alsoNamed("clutch", gears.clutchPosition);
    alsoNamed("controlDemand", driver.longitudinalControl.controller.controlDemand);
    alsoNamed("nLap", driver.senses.lap.nLap);
    alsoNamed("sLap", driver.senses.lap.sLap);
    targetSpeeds("v_xTargets", driver);
}

// The helpers leave no scope open when they return, so each starts from the scope in which this
// method was called.
void Driver::nameSignals(const Vehicle& vehicle) const {
    summarySignals(*this);
    steeringSignals(lateralControl, *this);
    speedControlSignals(longitudinalControl.controller, *this);
    pedalSignals(longitudinalControl.accelBrakeDistribution, *this);
    for (int i = 0; i < 4; i++) pointSignals(planning.lateralPlanning, i, *this);
    for (int i = 0; i < 3; i++) pointSignals(planning.longitudinalPlanning.followRoadProfile, i, *this);
    tableInputs(*this);
    senseSignals(senses, vehicle);
    constantSignals(*this);
    // The gear and clutch control is in the list too, although it owns the record, since the
    // single members still need their names there.
    for (const Component* part : std::initializer_list<const Component*>{
             &senses, &gearClutchControl, &lateralControl, &longitudinalControl,
             &longitudinalControl.controller, &longitudinalControl.accelBrakeDistribution, &planning,
             &planning.gearPlanning, &planning.lateralPlanning, &planning.longitudinalPlanning,
             &planning.longitudinalPlanning.followRoadProfile})
        sensedState(*this, *part, vehicle);

    // Stands after the loop so that the sensed states do not end up under the longitudinal
    // control.
    const Inside inside(longitudinalControl);
    alsoNamed("accelDemand", summary.accelerator);
    alsoNamed("brakeDemand", summary.brake);
}
