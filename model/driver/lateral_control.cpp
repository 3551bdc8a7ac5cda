#include "driver/lateral_control.h"

void LateralControl::weighting(const DriverProfile& profile) {
    weights = profile.latWeights;
    gains = profile.steering;
    gain = profile.latGain;
    weightingTable.table.data = weights;
    weightingTable.resolve();
}

void LateralControl::controllers() {
    add3.k1 = gain;
    add3.k2 = -gain;
    add3.k3 = -gain;
    curvatureGain = gains.curveGain;
    itsFilterGain = filterGain;
    for (HeadingPID& pid : headingPID) {
        pid.gains(gains.headingErrorGain, gains.headingIntegralGain, gains.headingIntegralTime,
                  gains.headingDerivativeGain, gains.headingDerivativeTime);
        pid.derivative.gains(pid.kDerivative, pid.tDerivative);
    }
    lateralPID[0].gains(gains.lateralErrorGain, gains.lateralIntegralGain, gains.lateralIntegralTime,
                        gains.lateralDerivativeGain, gains.lateralDerivativeTime);
}

void LateralControl::startValues() {
    for (HeadingPID& pid : headingPID) pid.derivative.x = pid.derivative.x_start;
}
