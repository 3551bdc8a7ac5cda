/*
 * Turns heading and lateral errors into a limited steering demand. dependentParameters must run
 * first, as it fills the table and the gains, and startValues then sets the derivative states.
 * byHeading gives one of the three inputs of demand, and changeStates moves the derivatives on.
 */
#include "driver/lateral_control.h"
#include "functions/limits.h"

void LateralControl::dependentParameters(const DriverProfile& profile) {
    weights = profile.latWeights;
    gains = profile.steering;
    gain = profile.latGain;
    weightingTable.table.data = weights;
    weightingTable.resolve();

    add3.k1 = gain;
    // The minus steers against the errors, while the curvature enters with plus.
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

double LateralControl::byHeading(const Reals<4>& errors, double v_x) {
    // Must come before the loop, which reads the weights for this speed from y.
    weightingTable.lookUp(v_x);
    double sum = 0;
    for (int i = 0; i < 4; i++) {
        headingDemands[i] = headingPID[i].output(errors[i]) * weightingTable.y[i];
        sum += headingShares[i] * headingDemands[i];
    }
    return sum;
}

double LateralControl::demand(double byCurvature, double byHeading, double byPlace) {
    // With a gain of 2, inputs of 0.1, 0.05 and 0.02 give 0.2 - 0.1 - 0.04 = 0.06.
    add3.y = add3.k1 * byCurvature + add3.k2 * byHeading + add3.k3 * byPlace;
    unlimited = itsFilterGain * add3.y;
    return limited(unlimited, uMin, uMax);
}

void LateralControl::changeStates(const Reals<4>& errors) {
    // Takes the same errors as byHeading, in the same order of points.
    for (int i = 3; i >= 0; i--) headingPID[i].derivative.changeStates(errors[i]);
}
