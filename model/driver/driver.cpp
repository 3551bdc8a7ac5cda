/*
 * Steers, accelerates and brakes the car along the road. sense finds the car's place and forward
 * speed, steer and comparePlannedSpeeds compare them with the road ahead, and accelerateAndBrake
 * turns the speed comparison into pedal demands. changeStates and watch then handle the rates, and
 * show fills values that are only displayed. The results meet in summary and
 * gearClutchControl.sensedState, so sense has to run before the steps that read them.
 */
#include "driver/driver.h"
#include "dsmodel/guards.h"
#include "dsmodel/time_events.h"
#include "functions/conversions.h"
#include "functions/limits.h"
#include "functions/smooth_sign.h"
#include "mechanics/kinematics.h"

Driver::Driver(const Name& name) : Component(name) {
    // sense fills groundCoordinates, while steer and the planning read summary.sDriver. No line
    // copies one to the other, so they rely on this connection.
    connect(senses.groundCoordinates.s, summary.sDriver);
    connect(senses.groundCoordinates.der_s, summary.sDriver.der);
    connect(senses.groundCoordinates.w, gearClutchControl.sensedState.w);
    connect(senses.groundCoordinates.der_w, gearClutchControl.sensedState.w.der);
    for (auto& error : planning.lateralPlanning.headingErrorCalc)
        connect(error.groundNormal, senses.groundNormal);
}

// Hands the driver's settings down to its parts. Each part gets its gear, clutch or drive cycle
// before its own dependentParameters runs, so keep that order.
void Driver::dependentParameters(int gear, const Road& road) {
    initialGear = gear;
    gearboxModeSubstitute = gearboxModeOff;
    gearClutchControl.initialGear = initialGear;
    gearClutchControl.initialClutch = initialClutch;
    gearClutchControl.dependentParameters(driverProfile);
    longitudinalControl.dependentParameters(driverProfile);
    lateralControl.dependentParameters(driverProfile);
    planning.initialGear = initialGear;
    planning.driveCycle = driveCycle;
    planning.looks = looks;
    planning.speedPointLooks = speedPointLooks;
    planning.dependentParameters(driverProfile);
    senses.accuracy(wDriverHighAccuracy);
    senses.enterRoad();

    LateralPlanning& lateral = planning.lateralPlanning;
    // Set once here; steer only reads it.
    summary.headingErrorDemand = lateralControl.curvatureGain * lateral.noCurvature;
    // Lifts each point by the height that the banking gives to its sideways distance: 2 m at 0.1
    // rad is about 0.2 m.
    for (int i = 0; i < 4; i++)
        lateral.positions[i].r0.z = lateral.pathDeviation[i].k * std::sin(road.banking);
}

void Driver::check() {
    const AccelBrakeDistribution& pedals = longitudinalControl.accelBrakeDistribution;
    for (const AccelBrakeDistribution::Limiter* pedal : {&pedals.accelerator, &pedals.brake})
        checkLimits(pedal->uMax, pedal->uMin);
    planning.lateralPlanning.checkDistances();
    longitudinalControl.controller.table_SpeedWeighting.checkPeriod();
}

void Driver::startValues(const Road& road) {
    senses.startValues(road);
    longitudinalControl.startValues();
    lateralControl.startValues();
}

int Driver::Ignition::key() {
    // The last answer goes in, so the key stays turned between events.
    int reached = isTurned != 0;
    isTurned = modelTimeEvent(startTime, reached);
    // With an offset of 0 and a height of 2 the key is 0 before startTime and 2 after it. The sum
    // is a double, so that it can't overflow before the check. The check comes before the cast, as
    // a double beyond the range of int has no defined result there.
    const double key = double(offset) + (isTurned != 0 ? int(height) : 0);
    modelAssert(std::abs(key) < 2147483648., Expression("abs(%1+%2) < 2^31", offset, height),
                "The ignition key can't be turned so far");
    return int(key);
}

// ---- Steering ----

void Driver::sense(ModelCallArguments& call, const Road& road, Frame& chassis) {
    // The part of the velocity along the car's own x axis, so sliding sideways does not count.
    gearClutchControl.sensedState.v_x = dot(chassis.R.T.e_x, chassis.r_0.der);
    senses.groundCoordinates.find(call, road, chassis.r_0, chassis.R.T.e_y);
}

// Between two directions over the ground. Its sign changes smoothly.
static double headingError(const Vector& road, const Vector& car, const Vector& n_z) {
    const double turn = cross(road, car).z;
    // For a flat road along x and a car turned 0.1 rad to the left, the result is -0.1. atan2 gets
    // the turn without its sign and gives 0 to pi; smoothSign adds the sign without a jump when
    // the car points along the road.
    return -smoothSign(n_z.z * turn, 100'000) * std::atan2(std::abs(turn), dot(road, car));
}

double LateralPlanning::LateralError::of(const Vector& line, const Vector& car, const Vector& left) {
    const double length = squareRoot(dot(left, left), "n_y*n_y");
    const double scale = reciprocal(length, "sqrt(n_y*n_y)");
    n_y = scale * left;
    return dot(line - car, left) * scale;
}

void Driver::steer(const Road& road, const Frame& chassis) {
    const double v_x = gearClutchControl.sensedState.v_x;
    const Vector n_z = senses.groundNormal;
    senses.across = cross(n_z, chassis.R.T.e_x);
    // The car's x axis laid into the plane of the road. It gets shorter than 1 when the car
    // pitches, which the angle of atan2 and the scaling in LateralError::of allow for.
    const Vector ahead = cross(senses.across, n_z);

    LateralPlanning& line = planning.lateralPlanning;
    line.headingErrorCalc[0].vehicleHeading = ahead;
    line.look(summary.sDriver, v_x);
    // The direction is compared at all four distances, the sideways error below only at the first.
    for (int i = 0; i < 4; i++)
        summary.headingError[i] = headingError(road.at(line.pathDistance[i].y, 0).along, ahead, n_z);
    const RoadPoint next = road.at(line.pathDistance[0].y, line.pathDeviation[0].k);
    summary.lateralError[0] = line.lateralErrorCalc[0].of(next.r_0, chassis.r_0, cross(n_z, ahead));

    summary.lateralErrorDemand = lateralControl.byHeading(summary.headingError, v_x);
    summary.curvatureDemand = lateralControl.lateralPID[0].output(summary.lateralError[0]);
    summary.steering = lateralControl.demand(summary.headingErrorDemand, summary.lateralErrorDemand,
                                             summary.curvatureDemand);
}

// ---- Speed ----

void Driver::comparePlannedSpeeds(const Road& road) {
    const double v_x = gearClutchControl.sensedState.v_x;
    planning.longitudinalPlanning.look(road, summary.sDriver, v_x);
    auto& targets = planning.longitudinalPlanning.followRoadProfile.targets;
    // Takes the three targets after look has been called for the current place and speed.
    longitudinalControl.controller.compare({targets[0].u, targets[1].u, targets[2].u}, v_x);
}

void Driver::accelerateAndBrake() {
    // demand builds on the last compare, so comparePlannedSpeeds has to run before this.
    const PedalDemands pedals =
        longitudinalControl.accelBrakeDistribution.press(longitudinalControl.controller.demand());
    summary.accelerator = pedals.accelerator;
    summary.brake = pedals.brake;
}

// ---- Rates ----

void Driver::changeStates() {
    longitudinalControl.accelBrakeDistribution.limIntegrator.changeStates();
    longitudinalControl.controller.changeStates();
    // Uses the heading errors of the last steer.
    lateralControl.changeStates(summary.headingError);
}

void Driver::watch(ModelCallArguments& call, const Road& road, Frame& chassis, double der_v_x) {
    longitudinalControl.controller.rememberRates(call);
    // The car's y axis turns with the body, so the rate of the place on the road needs the
    // derivative of that axis as well as the velocity.
    const Matrix der_T = derivative(chassis.R.T, chassis.R.w);
    senses.der_rG_0 =
        senses.groundCoordinates.follow(call, road, chassis.r_0.der, chassis.R.T.e_y, der_T.e_y);

    RealWithDer& v_x = gearClutchControl.sensedState.v_x;
    // Set before the planning follows, which gets v_x together with its derivative.
    v_x.der = der_v_x;
    planning.longitudinalPlanning.follow(road, summary.sDriver.der, v_x);
    senses.lap.count(call, road, chassis.r_0);
}

// ---- Display ----

void Driver::show(const Road& road, const Frame& chassis, double engineTurns) {
    planning.showPoints(road);
    senses.show(chassis);
    senses.engineSpeed = to_rpm(engineTurns);
    const auto& targets = planning.longitudinalPlanning.followRoadProfile.targets;
    // Divides the first target by the profile's factor: a target of 33 m/s with a factor of 1.1 is
    // shown as 30 m/s.
    summary.targetVelocity = reciprocal(driverProfile.speeds.speedAddMod) * targets[0].u;
    longitudinalControl.controller.engineSpeedModifier_Speed.compare(senses.engineSpeed);
    AccelBrakeDistribution& pedals = longitudinalControl.accelBrakeDistribution;
    double sum = 0;
    // With shares of 0.5, 0.3 and 0.2 and targets of 30, 28 and 25 m/s the sum is 28.4 m/s.
    for (int i = 0; i < 3; i++) sum += pedals.targetSpeedShares[i] * targets[i].u;
    pedals.sumOfTargetSpeeds = sum;
}
