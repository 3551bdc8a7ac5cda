#include "driver/driver_pid.h"

void DriverPID::gains(double proportional, double integral, double integralTime, double derivative,
                      double derivativeTime) {
    kProportional = proportional;
    kIntegral = integral;
    tIntegral = integralTime;
    kDerivative = derivative;
    tDerivative = derivativeTime;
    proportionalGain = kProportional;
}

void SpeedPID::integrate() {
    integral.k = kIntegral;
    delay_Integral.delayTime = tIntegral;
    delay_Integral.ofIntegral = delay_Integral.delayTime;
    delay_Integral.ofRate = delay_Integral.delayTime;
}
