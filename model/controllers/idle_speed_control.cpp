#include "controllers/idle_speed_control.h"
#include "dsmodel/guards.h"

void IdleSpeedPID::outputLimits() {
    addP.k1 = wp;
    gain = k;
    uMax = yMax;
    uMin = yMin;
}

void IdleSpeedPID::gains() {
    addD.k1 = wd;
    I.k = reciprocal(Ti);
    I.y_start = xi_start;
    I.kPID = k;
    const double delay = reciprocal(Nd) * Td;
    D.gains(Td, delay > 1e-14 ? delay : 1e-14);
    D.x_start = xd_start;
    trackingGain = reciprocal(k * Ni, Expression("%1*%2", k, Ni));
}

void IdleSpeedPID::startValues() {
    output = y_start;
    I.y = I.y_start;
    D.x = D.x_start;
}

void IdleSpeedControl::targetSpeed() {
    PID_IdleThrottleDemand.outputLimits();
    looku1Ds_IdleSpeed.take(idleSpeedTable);
}

void IdleSpeedControl::boost() {
    accelerationThreshold = highAccelThreshold;
    lookup1Ds_HighAccel.take(highAccelBoostTable);
}

void IdleSpeedControl::gains() {
    comesOnBelow = reactivationLimit;
    goesOffAbove = idleCutLimit;
    toggle_IdleSpeed.dependentParameters();
    switchFromZero.dependentParameters();
    switchFromZero1.dependentParameters();
    switchFromZero2.dependentParameters();
}
