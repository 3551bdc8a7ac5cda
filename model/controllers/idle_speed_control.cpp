/*
 * Works out the throttle that keeps the engine at its idle speed. compare() turns engine speed and
 * ignition into the measured speed u_m and the target u_s of the PID; control() then derives the
 * demand from them and sets the rates of the states. dependentParameters() has to run before both,
 * since gains and limits are read from the values derived there. Two checks report an output
 * outside its limits.
 */
#include "controllers/idle_speed_control.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/guards.h"
#include "dsmodel/relations.h"
#include "dsmodel/sections.h"
#include "functions/limits.h"
#include "matrixop/strings.h"

// Adds further names for variables that exist already, such as both ends of a connection, and
// computes nothing.
void IdleSpeedPID::nameSignals() const {
    alsoNamed("addP.u1", u_s);
    alsoNamed("addP.u2", u_m);
    alsoNamed("addD.u1", u_s);
    alsoNamed("addD.u2", u_m);
    alsoNamed("P.u", addP.y);
    alsoNamed("D.u", addD.y);
    alsoNamed("D.y", derivativePart);
    alsoNamed("addPID.u1", proportionalPart);
    alsoNamed("addPID.u3", I.y);
    alsoNamed("I.P", proportionalPart);
    alsoNamed("I.D", derivativePart);
    alsoNamed("addPID.y", sum);
    alsoNamed("limiter.u", output);
    alsoNamed("y", limited);
    alsoNamed("addSat.u1", limited);
    alsoNamed("addSat.u2", output);
    alsoNamed("gainTrack.u", addSat.y);
    alsoNamed("gainTrack.y", tracking);
    alsoNamed("addI.u1", u_s);
    alsoNamed("addI.u2", u_m);
    alsoNamed("addI.y", toIntegral);
}

void IdleSpeedPID::dependentParameters() {
    addP.k1 = wp;
    gain = k;
    uMax = yMax;
    uMin = yMin;
    ::checkLimits(uMax, uMin);

    addD.k1 = wd;
    I.k = reciprocal(Ti);
    I.y_start = xi_start;
    I.kPID = k;
    // Td = 0.1 and Nd = 10 give a delay of 0.01 s. The floor of 1e-14 keeps the divisor in D above
    // zero when Td is zero or tiny.
    const double delay = divide(Td, Nd, Expression("%1", Td), Expression("%1", Nd));
    D.gains(Td, delay > 1e-14 ? delay : 1e-14);
    D.x_start = xd_start;
    // For k = 0.01 and Ni = 0.9 this is 1 / 0.009, about 111; neither may be zero.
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

double IdleSpeedPID::besideIntegral() const {
    return proportionalShare * proportionalPart + derivativeShare * derivativePart;
}

void IdleSpeedPID::start() {
    errors();
    // With the state equal to its input the derivative part begins at zero instead of with a kick.
    if (!D.zeroGain) D.x = addD.y;
    proportionalPart = proportionalGain * addP.y;
    derivativePart = D.of(addD.y);
    // Solves k * (besideIntegral() + I.y) = y_start for I.y. So u_s and u_m must be set before,
    // and k must not be zero.
    I.y = y_start / k - besideIntegral();
}

static bool isInitializing() { return runningCall() && initial(*runningCall()); }

// The limits are off during the initialization, but for rounding errors: y_start may lie at one.
double IdleSpeedPID::control() {
    errors();
    controlError = u_s - u_m;
    proportionalPart = proportionalGain * addP.y;
    derivativePart = D.of(addD.y);
    sum = besideIntegral() + I.y;
    output = gain * sum;
    limited = modelMax(modelMin(output, uMax), uMin);
    // A difference of up to 1e-9 still snaps to the limit, so that rounding at a limit does not
    // fail checkDemand(). A larger one lets the output through, which also makes tracking zero
    // below.
    if (isInitializing() && std::abs(output - limited) > 1e-9) limited = output;

    // Example with the default gains: u_s = 900, u_m = 800, no derivative part and I.y = 0 give
    // sum = 100, output = 1 and limited = 0.3. Then tracking is 111.1 * -0.7 = -77.8, toIntegral
    // falls from 100 to 22.2, and I.y grows by 44.4 per second instead of 200.
    addSat.add(limited, output);
    tracking = trackingGain * addSat.y;
    toIntegral = targetShare * u_s + speedShare * u_m + trackingShare * tracking;
    I.y.der = I.k * toIntegral;
    D.changeStates(addD.y);
    return limited;
}

void IdleSpeedPID::restart() {
    const double start = divide(I.y_start, I.kPID, Expression("%1", I.y_start), Expression("%1", I.kPID));
    // Takes off the parts that the last control() left, so that the gain times the new sum gives
    // xi_start.
    I.y = start - proportionalShare * proportionalPart - derivativeShare * derivativePart;
}

static std::string shortText(double x) { return RealToString(x, 1, 0); }

void IdleSpeedPID::checkLimits() const {
    if (!isInitializing()) return;
    // The margin is one percent of each limit: 0.3 allows up to 0.303, while a limit of 0 leaves
    // none.
    const Expression lower("%1-0.01*abs(%1)", uMin), upper("%1+0.01*abs(%1)", uMax);
    const double lowest = uMin - 0.01 * std::abs(uMin), highest = uMax + 0.01 * std::abs(uMax);
    if (relation(limitChecks[0], output, Is::greaterOrEqual, Side(lowest, lower)) &&
        relation(limitChecks[1], output, Is::lessOrEqual, Side(highest, upper)))
        return;
    const std::string message = "Limiter: During initialisation the limits have been ignored.\n"
                                "However, the result is that the input u is not within the required "
                                "limits:\n  u = " +
                                shortText(output) + ", uMin = " + shortText(uMin) +
                                ", uMax = " + shortText(uMax);
    failedAssertion(Expression("%1 >= %2-0.01*abs(%2) and %1 <= %3+0.01*abs(%3)", output, uMin, uMax),
                    message);
}

void IdleSpeedControl::nameSignals() const {
    const IdleSpeedPID& pid = PID_IdleThrottleDemand;
    alsoNamed("lookup1Ds_HighAccel.u", timer_AccelTime.y);
    alsoNamed("add_HighAccelBoostTemperature.u1", lookup1Ds_HighAccel.y[0]);
    alsoNamed("switch_TargetIdleSpeed.u1", target);
    alsoNamed("switch_TargetIdleSpeed.u2", enableIdleControl);
    alsoNamed("switch_TargetIdleSpeed.u3", zeroError);
    alsoNamed("switch_TargetIdleSpeed.y", pid.u_s);
    alsoNamed("const_zeroError.y", zeroError);
    alsoNamed("less_IdleUpperLimit.u1", pid.u_m);
    alsoNamed("less_IdleLowerLimit.u1", pid.u_m);
    alsoNamed("less_IdleLowerLimit.y", toggle_IdleSpeed.u2);
    alsoNamed("gain_IdleSpeedGreaterThan.u", idleSpeed);
    alsoNamed("gain_IdleSpeedGreaterThan.y", lowerLimit);
    alsoNamed("gain_IdleSpeedLessThan.u", idleSpeed);
    alsoNamed("gain_IdleSpeedLessThan.y", upperLimit);
    alsoNamed("and_LowRPMandIginition.u1", tooSlow);
    alsoNamed("and_LowRPMandIginition.y", runsTooSlow);
    alsoNamed("or_OutOfRange.u1", toggle_IdleSpeed.y);
    alsoNamed("or_OutOfRange.y", enableIdleControl);
    alsoNamed("greaterThreshold_Acceleration.u", switchFromZero2.y);
    alsoNamed("engineSpeed", "Speed of engine [rev/min]", switchFromZero.u);
    alsoNamed("longitudinalAcceleration", "Longitudinal acceleration of the car [m/s2]", switchFromZero2.u);
}

void IdleSpeedControl::dependentParameters() {
    PID_IdleThrottleDemand.dependentParameters();
    looku1Ds_IdleSpeed.take(idleSpeedTable);
    accelerationThreshold = highAccelThreshold;
    lookup1Ds_HighAccel.take(highAccelBoostTable);
    comesOnBelow = reactivationLimit;
    goesOffAbove = idleCutLimit;
    toggle_IdleSpeed.dependentParameters();
    switchFromZero.dependentParameters();
    switchFromZero1.dependentParameters();
    switchFromZero2.dependentParameters();
}

// looku1Ds_IdleSpeed must have been looked up for the current temperature before, as only its
// result is read here.
void IdleSpeedControl::compare(double speed, bool ignitionOn) {
    IdleSpeedPID& pid = PID_IdleThrottleDemand;
    pid.u_m = switchFromZero.pass(speed, ignitionOn);
    idleSpeed = switchFromZero1.pass(looku1Ds_IdleSpeed.y[0], ignitionOn);
    // An idle speed of 900 and a factor of 1.1 give 990 rev/min. With the ignition off and the
    // default substitutes both speeds are 0, and as 0 < 0 is false the engine does not count as
    // too slow.
    lowerLimit = comesOnBelow * idleSpeed;
    tooSlow = pid.u_m < lowerLimit;
    ignitionIsOn = ignitionOn;
    runsTooSlow = tooSlow && ignitionOn;
    // runsTooSlow acts at once, without waiting until change() has told the toggle.
    enableIdleControl = toggle_IdleSpeed.read() || runsTooSlow;

    lookup1Ds_HighAccel.lookUp(timer_AccelTime.read());
    target = boostShare * lookup1Ds_HighAccel.y[0] + temperatureShare * idleSpeed;
    switch_TargetIdleSpeed.input(enableIdleControl);
    pid.u_s = switch_TargetIdleSpeed.blend(target, zeroError);
}

void IdleSpeedPID::checkDemand(const Real& demand) const {
    // Unlike checkLimits() this runs outside the initialization too and leaves no margin. It can
    // fail when control() has let an output through unlimited.
    const double lowest = uMin, highest = uMax;
    const Expression lower("%1", lowest), upper("%1", highest);
    if (relation(demandChecks[0], demand, Is::greaterOrEqual, Side(lowest, lower)) &&
        relation(demandChecks[1], demand, Is::lessOrEqual, Side(highest, upper)))
        return;
    const std::string message = "LimPID: During initialisation the limits have been switched off.\n"
                                "After initialisation, the output y (=" +
                                shortText(demand) +
                                ") is outside of the limits of yMin (=" + shortText(uMin) +
                                ") and yMax (=" + shortText(uMax) + ")";
    failedAssertion(Expression("%1 >= %2 and %1 <= %3", demand, lowest, highest), message);
}

void IdleSpeedControl::control(double acceleration, bool ignitionOn) {
    idleThrottleDemand = PID_IdleThrottleDemand.control();
    PID_IdleThrottleDemand.checkDemand(idleThrottleDemand);
    // Comes after the demand: the timer only gets its rates here, and a later compare() reads the
    // time for the boost.
    accelerates = switchFromZero2.pass(acceleration, ignitionOn) > accelerationThreshold;
    timer_AccelTime.changeStates(accelerates);
}
