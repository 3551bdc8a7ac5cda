/*
 * Turns three speed errors into one demand and splits that demand into accelerator and brake.
 * Settings travel downwards first: dependentParameters copies the profile's records into the parts
 * before the parts derive their own values. In a step, compare writes the inputs of the three
 * controllers, demand sums their outputs, and press scales and limits the sum for both pedals. The
 * share of the throttle comes from a limited integrator whose start, output and rate are worked
 * out at the end.
 */
#include "driver/longitudinal_control.h"
#include "dsmodel/guards.h"
#include "dsmodel/relations.h"

void LongitudinalControl::dependentParameters(const DriverProfile& profile) {
    weights = profile.longWeights;
    weights.wholeColumns();
    controller.weights = weights;
    speed = profile.speed;
    controller.gains = speed;
    controller.dependentParameters();
    pedals = profile.pedals;
    kFinal = profile.kFinal;
    accelBrakeDistribution.settings = pedals;
    accelBrakeDistribution.dependentParameters();
}

void AccelBrakeDistribution::dependentParameters() {
    // The sign makes a negative demand press the brake: with a setting of 0.5 a demand of -0.6
    // gives 0.3, while 0.4 gives -0.2, which the limiter's default range raises to 0.
    brakeGain = -settings.brakeGain;
    acceleratorGain = settings.acceleratorGain;
    limIntegrator.outMin = settings.throttleDownCoefficient;
    fallRate = settings.throttleDownFallRate;
    riseRate = settings.throttleDownRiseRate;

    PullAwaySwitch.input(0);
    throttleDownSwitch.input(0);
    // The switch's u weighs the two rates, so it needs its input first: 1 gives fallRate, 0 gives
    // riseRate.
    limIntegrator.u = fallRate * throttleDownSwitch.u + riseRate * (1 - throttleDownSwitch.u);
}

void SpeedController::dependentParameters() {
    table_SpeedWeighting.take(weights);
    currentPID.gains(gains.kProportionalCur, gains.kIntegralCur, gains.tIntegralCur, gains.kDerivativeCur,
                     gains.tDerivativeCur);
    currentPID.derivative.gains(currentPID.kDerivative, currentPID.tDerivative);
    currentPID.integrate();
    for (SpeedPID& pid : LookAheadPID) {
        pid.gains(gains.kProportionalLA, gains.kIntegralLA, gains.tIntegralLA, gains.kDerivativeLA,
                  gains.tDerivativeLA);
        pid.integrate();
    }
    EngineSpeedModifier& modifier = engineSpeedModifier_Speed;
    modifier.pullawayEngineSpeed = gains.pullawayEngineSpeed;
    modifier.kEngine = gains.kEngine;
    modifier.target = modifier.pullawayEngineSpeed;
    modifier.gain = modifier.kEngine;
}

void LongitudinalControl::startValues() {
    accelBrakeDistribution.throttleShare = accelBrakeDistribution.limIntegrator.y_start;
    controller.currentPID.derivative.x = controller.currentPID.derivative.x_start;
}

// ---- From speeds to one demand ----

void SpeedController::compare(const std::array<double, 3>& targets, double v_x) {
    table_SpeedWeighting.lookUp(v_x);
    // The controllers have the present speed last, the errors have it first, so controller 2 takes
    // point 0. With target 20, speed 18, weight 0.5 and k1 = 1, currentPID gets (20 - 18) * 0.5 =
    // 1.
    constexpr int points[] = {1, 2, 0};
    for (int i = 0; i < 3; i++) {
        const int point = points[i];
        speedError[point].y = targets[point] - v_x;
        weightedError[point].y = speedError[point].y * table_SpeedWeighting.y[point];
        pids[i]->u = addEngineSpeedDemand[point].k1 * weightedError[point].y;
    }
}

double SpeedController::demand() {
    lookAheadDemand =
        lookAheadShares[0] * LookAheadPID[0].output() + lookAheadShares[1] * LookAheadPID[1].output();
    return controlDemand = lookAheadShare * lookAheadDemand + currentShare * currentPID.output();
}

// ---- What the controllers remember ----

void SpeedController::startIntegrals() {
    for (SpeedPID* pid : pids) pid->startIntegral();
}
void SpeedController::rememberIntegrals(ModelCallArguments& call) {
    // The slot is the index in pids, so the order of pids also decides which history belongs to
    // which controller.
    for (int i = 0; i < 3; i++) pids[i]->rememberIntegral(call, Delays::integrals + i);
}
void SpeedController::rememberRates(ModelCallArguments& call) {
    for (int i = 0; i < 3; i++) pids[i]->rememberRate(call, Delays::rates + i);
}

void SpeedController::changeStates() {
    LookAheadPID[0].changeStates();
    LookAheadPID[1].changeStates();
    currentPID.derivative.changeStates(currentPID.u);
    currentPID.changeStates();
}

void SpeedController::checkRanges(ModelCallArguments& call) const {
    const auto& table = table_SpeedWeighting;
    if (table.table.extrapolation == Lookup1D::noExtrapolation) {
        // The lower bound is tested first, and the upper one is skipped if that fails. With
        // extrapolation allowed neither is tested.
        const bool inside = relation(checks[0], table.uS, Is::greaterOrEqual, table.xMin) &&
                            relation(checks[1], table.uS, Is::lessOrEqual, table.xMax);
        modelAssert(inside, Expression("%1 >= %2 and %1 <= %3", table.uS, table.xMin, table.xMax),
                    "Table outside of limits with extrapolation==NoExtrapolation");
    }
    currentPID.checkIntegral(call, checks[2], checks[3]);
    LookAheadPID[0].checkIntegral(call, checks[4], checks[5]);
    LookAheadPID[1].checkIntegral(call, checks[6], checks[7]);
}
void SpeedController::checkContinuity(const ModelCallArguments& call) {
    for (SpeedPID* pid : pids) pid->checkContinuity(call);
}

// ---- From the demand to the pedals ----

PedalDemands AccelBrakeDistribution::press(double demand) {
    // The limit comes before the throttle's share: a scaled demand of 2 is cut to 1, and a share
    // of 0.5 then leaves 0.5. The brake is not reduced by this share.
    return {.accelerator = accelerator.limit(acceleratorGain * demand) * throttleShare,
            .brake = PullAwaySwitch.blend(pullAwayBrake, brake.limit(brakeGain * demand))};
}

// The state that gives the output y_start.
void AccelBrakeDistribution::LimitedIntegrator::start(ModelCallArguments& call) {
    y_int = y_start;
    needSolution(startSystem.solve(call, [&](double* residual, double* slope) {
        *residual = y_start - output();
        // Slope of the residual over y_int: 0 where a limit holds the output, otherwise -1. With
        // limits 0.2 and 1, y_int = 0.5 gives -1 and 1.3 gives 0.
        if (slope) *slope = y_int > outMax || outMin > modelMin(outMax, y_int) ? 0 : -1;
    }));
}
double AccelBrakeDistribution::LimitedIntegrator::output() const {
    // The lower limit is applied last, so it wins if the two ever cross.
    return modelMax(outMin, modelMin(outMax, y_int));
}
void AccelBrakeDistribution::LimitedIntegrator::changeStates() {
    // The state stops only while u pushes further outwards. At the upper limit u = 0.5 gives rate
    // 0, but u = -0.5 moves it back at once.
    const bool atLimit = (y_int <= outMin && u < 0) || (y_int >= outMax && u > 0);
    y_int.der = atLimit ? 0 : k * u;
}
