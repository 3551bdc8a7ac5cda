#include "controllers/engine_controller.h"

void RevLimiter::highestSpeed() {
    redLine = 0.9 * speedLimiterTable.data(2, 1);
    table_TempMaxSpeed.take(speedLimiterTable);
}

void RevLimiter::thresholds() {
    fuelReturnsBelow = lowerThreshold;
    toggle_fuelCut.minimumTime = minimumTime;
    toggle_fuelCut.dependentParameters();
    redLineSource = redLine;
}

void Fuelling::thresholds() {
    activateFuelCut = useFuelCutOff;
    timeThreshold = FuelCutThreshold;
}

void ThrottleDemand::gains() {
    throttleFilter.dependentParameters();
    pedalGainApplication = pedalGain;
}

void EngineController::checkWaitTimes() const {
    idleSpeedControl.toggle_IdleSpeed.checkWaitTime();
    revLimiter.toggle_fuelCut.checkWaitTime();
}

void EngineController::startValues() {
    idleSpeedControl.PID_IdleThrottleDemand.startValues();
    throttleDemand.throttleFilter.startValue();
}
