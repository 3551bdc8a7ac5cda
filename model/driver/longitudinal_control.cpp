#include "driver/longitudinal_control.h"

void LongitudinalControl::weighting(const DriverProfile& profile) {
    weights = profile.longWeights;
    weights.wholeColumns();
    controller.weights = weights;
    speed = profile.speed;
    controller.gains = speed;
    controller.table_SpeedWeighting.take(controller.weights);
}

void LongitudinalControl::pedalGains(const DriverProfile& profile) {
    pedals = profile.pedals;
    kFinal = profile.kFinal;
    accelBrakeDistribution.settings = pedals;
    accelBrakeDistribution.dependentParameters();
}

void AccelBrakeDistribution::dependentParameters() {
    brakeGain = -settings.brakeGain;
    acceleratorGain = settings.acceleratorGain;
    limIntegrator.outMin = settings.throttleDownCoefficient;
    fallRate = settings.throttleDownFallRate;
    riseRate = settings.throttleDownRiseRate;
}

void AccelBrakeDistribution::switches() {
    PullAwaySwitch.input(0);
    throttleDownSwitch.input(0);
    limIntegrator.u = fallRate * throttleDownSwitch.u + riseRate * (1 - throttleDownSwitch.u);
}

void SpeedController::controllers() {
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
