#include "controllers/idle_speed_control.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/guards.h"
#include "dsmodel/relations.h"
#include "dsmodel/sections.h"
#include "matrixop/strings.h"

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

void IdleSpeedPID::errors() {
    addP.add(u_s, u_m);
    addD.add(u_s, u_m);
}

void IdleSpeedPID::start() {
    errors();
    if (!D.zeroGain) D.x = addD.y;
    proportionalPart = proportionalGain * addP.y;
    derivativePart = D.of(addD.y);
    I.y = -(proportionalPart + derivativePart);
}

static bool isInitializing() { return runningCall() && initial(*runningCall()); }

// The limits are off during the initialization.
double IdleSpeedPID::control() {
    errors();
    controlError = u_s - u_m;
    proportionalPart = proportionalGain * addP.y;
    derivativePart = D.of(addD.y);
    output = gain * (proportionalPart + derivativePart + I.y);
    const double limited = isInitializing() ? output : modelMax(modelMin(output, uMax), uMin);

    addSat.add(limited, output);
    I.y.der = I.k * (controlError + trackingGain * addSat.y);
    D.follow(addD.y);
    return limited;
}

void IdleSpeedPID::restart() {
    const double start = divide(I.y_start, I.kPID, Expression("%1", I.y_start), Expression("%1", I.kPID));
    I.y = start - proportionalPart - derivativePart;
}

static std::string shortText(double x) { return RealToString(x, 6, 0); }

void IdleSpeedPID::checkLimits() const {
    if (!isInitializing()) return;
    const Expression lower("%1-0.01*abs(%1)", uMin), upper("%1+0.01*abs(%1)", uMax);
    const double lowest = uMin - 0.01 * std::abs(uMin), highest = uMax + 0.01 * std::abs(uMax);
    if (relation(90, output, Is::greaterOrEqual, Side(lowest, lower)) &&
        relation(91, output, Is::lessOrEqual, Side(highest, upper)))
        return;
    const std::string message = "Limiter: During initialisation the limits have been ignored.\n"
                                "However, the result is that the input u is not within the required "
                                "limits:\n  u = " +
                                shortText(output) + ", uMin = " + shortText(uMin) +
                                ", uMax = " + shortText(uMax);
    failedAssertion(Expression("%1 >= %2-0.01*abs(%2) and %1 <= %3+0.01*abs(%3)", output, uMin, uMax),
                    message);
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

void IdleSpeedControl::compare(double speed, bool ignitionOn) {
    IdleSpeedPID& pid = PID_IdleThrottleDemand;
    pid.u_m = switchFromZero.pass(speed, ignitionOn);
    idleSpeed = switchFromZero1.pass(looku1Ds_IdleSpeed.y[0], ignitionOn);
    tooSlow = pid.u_m < comesOnBelow * idleSpeed;
    enableIdleControl = toggle_IdleSpeed.read() || (tooSlow && ignitionOn);

    lookup1Ds_HighAccel.lookUp(timer_AccelTime.read());
    target = boostShare * lookup1Ds_HighAccel.y[0] + temperatureShare * idleSpeed;
    switch_TargetIdleSpeed.input(enableIdleControl);
    pid.u_s = switch_TargetIdleSpeed.blend(target, zeroError);
}

static void checkDemand(const Real& demand) {
    if (relation(2, demand, Is::greaterOrEqual, Side(0, "0.0")) && relation(3, demand, Is::lessOrEqual, 0.3))
        return;
    const std::string message = "LimPID: During initialisation the limits have been switched off.\n"
                                "After initialisation, the output y (=" +
                                shortText(demand) + ") is outside of the limits of yMin (=0) and yMax (=0.3)";
    failedAssertion(Expression("%1 >= 0.0 and %1 <= 0.3", demand), message);
}

void IdleSpeedControl::control(double acceleration, bool ignitionOn) {
    idleThrottleDemand = PID_IdleThrottleDemand.control();
    checkDemand(idleThrottleDemand);
    timer_AccelTime.count(switchFromZero2.pass(acceleration, ignitionOn) > accelerationThreshold);
}
