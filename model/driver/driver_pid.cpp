/*
 * Computes the integral part of the speed controller over a window of time, as the integral now
 * minus the integral one delay time ago. gains and integrate set the constants and delay times
 * first. In a step, rememberIntegral updates the share that output adds, and rememberRate reads
 * derivatives that changeStates must have set. Histories of both the integral and its rate live in
 * the model instance, and recallPast rebuilds them when a run continues from known values.
 */
#include "driver/driver_pid.h"
#include "dsblock5/delay.h"
#include "dsmodel/event_values.h"
#include "dsmodel/model_error.h"
#include "dsmodel/relations.h"
#include "dsmodel/sections.h"
#include "functions/limits.h"
#include "matrixop/strings.h"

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
    // These two are delay times in seconds. The members of SpeedPID with similar names pick out
    // the histories instead.
    delay_Integral.ofIntegral = delay_Integral.delayTime;
    delay_Integral.ofRate = delay_Integral.delayTime;
}

// ---- The integral over the last seconds ----

static constexpr double largest = 1e60;

static double delayed(ModelCallArguments& call, int delay, const Real& delayTime, double value,
                      const LateText& signal) {
    std::string text;    // of use only when the delay is refused
    // The text is built only for a negative time, which spares the work on strings in normal
    // steps.
    if (delayTime < 0) text = "delay(" + std::string(signal) + ", " + nameOf(delayTime) + ")";
    return delayContinuous(call.instance.delays, delay, std::abs(delayTime), delayTime,
                           call.instance.modelTime, value, text.c_str());
}

double SpeedPID::limitedIntegral(ModelCallArguments& call) const {
    // The limits are ignored during initialization, and checkIntegral then reports a value beyond
    // them.
    return initial(call) ? double(integral.yToLim) : limited(integral.yToLim, integral.uMin, integral.uMax);
}

// A run that goes on from known values knows the integral and its rate, both now and the delay time ago.
// Between them the history of the integral is a cubic.
void SpeedPID::recallPast(ModelCallArguments& call) const {
    const double delayTime = delay_Integral.delayTime, now = call.instance.modelTime;
    // Both come from the known values, so recentIntegral must not have been overwritten yet.
    const double growth = recentIntegral, then = integral.y - growth;
    const double rateThen = delay_Integral.rateThen, rate = integral.k * u;

    // The integral was 0 until the first run began, which can be less than the delay time ago: as a rule at
    // time 0, if the rates agree with that.
    double duration = delayTime;
    // Tests whether the old integral is 0 apart from rounding, measured against its growth.
    if (std::abs(then) <= 1e-12 * std::abs(growth)) {
        // Mean rate times duration gives the growth. With growth 4 and both rates 1 the estimate
        // is 4 s. If the rates cancel, it is infinite and the whole delay time stays in use.
        const double estimate = 2 * growth / (rateThen + rate);
        // An estimate within 2 % of the current time is taken as a start at time 0.
        const double sinceStart = std::abs(estimate - now) < 0.02 * now ? now : estimate;
        if (sinceStart > 0 && sinceStart < delayTime) duration = sinceStart;
    }

    const double a = duration * rateThen, b = duration * rate;
    // These make the cubic meet the growth and both rates at its ends: at x = 1 the terms a,
    // square and cube add up to growth.
    const double square = 3 * growth - 2 * a - b, cube = a + b - 2 * growth;
    std::array<double, 101> values, rates;
    for (size_t i = 0; i < values.size(); i++) {
        const double ago = delayTime * (1 - double(i) / (values.size() - 1));
        // Times before the start give x = 0 and so the old value. With a delay of 10 s and a
        // duration of 4 s, 2 s ago is x = 0.5.
        const double x = std::max(0., 1 - ago / duration);
        values[i] = then + x * (a + x * (square + x * cube));
        // The derivative by time, hence the division by duration.
        rates[i] = (a + x * (2 * square + 3 * x * cube)) / duration;
    }
    delayInit(call.instance.delays, ofIntegral, delayTime, now, values);
    delayInit(call.instance.delays, ofRate, delayTime, now, rates);
}

void SpeedPID::rememberIntegral(ModelCallArguments& call) {
    // Subtracting the latched value is what resets the integral, as uInt itself runs on.
    integral.yToLim = integral.uInt - integral.latchOut;
    integral.y = limitedIntegral(call);
    const bool remembers = call.instance.delays[ofIntegral].started;
    // The past must be filled in before the call of delayed below, and before recentIntegral is
    // replaced. A delay time of 0 would be a divisor in recallPast.
    if (call.IUSER->knownValues && !remembers && recentIntegral != 0 && delay_Integral.delayTime > 0)
        recallPast(call);
    delay_Integral.y = delayed(call, ofIntegral, delay_Integral.ofIntegral, integral.y,
                               Expression("%1.derU.u", static_cast<const Component&>(delay_Integral)));
    recentIntegral = integral.y - delay_Integral.y;
}

void SpeedPID::rememberRate(ModelCallArguments& call) {
    // At a limit the limited integral stands still, so its rate is 0.
    const bool grows = initial(call) || std::abs(integral.yToLim) < largest;
    const double rate = grows ? integral.uInt.der - integral.latchOut.der : 0;
    delay_Integral.rateThen =
        delayed(call, ofRate, delay_Integral.ofRate, rate,
                Expression("der(%1.derU.u)", static_cast<const Component&>(delay_Integral)));
}

// ---- Its states ----

void SpeedPID::startIntegral() {
    recentIntegral = 0;
    integral.filtered = 0;
    // The difference starts at 0 whatever uInt holds.
    integral.latchOut = integral.uInt;
}

void SpeedPID::changeStates() {
    constexpr double resetRate = 1000;
    integral.filtered.der = -resetRate * integral.filtered;
    integral.uInt.der = integral.k * u;
    // While filtered is 0 the trigger is 1 and latchOut holds. At -0.001 its rate is 1, the
    // trigger falls to 0 and latchOut runs after uInt at 1000 times their distance.
    integral.resetTrigger = 1 - limited(integral.filtered.der, 0, 1);
    integral.latchOut.der = (1 - integral.resetTrigger) * resetRate * (integral.uInt - integral.latchOut);
}

// ---- Checks ----

void SpeedPID::checkIntegral(ModelCallArguments& call, RelationNumber above, RelationNumber below) const {
    // Later the limits are applied, so there is nothing to check. The bounds below leave a margin
    // of 1 %.
    if (!initial(call)) return;
    const Real& y = integral.yToLim;
    if (relation(above, y, Is::greaterOrEqual, -1.01 * largest) &&
        relation(below, y, Is::lessOrEqual, 1.01 * largest))
        return;
    failedAssertion(Expression("%1 >= -1.01E+60 and %1 <= 1.01E+60", y),
                    "Limiter: During initialisation the limits have been ignored.\n"
                    "However, the result is that the input u is not within the required limits:\n  u = " +
                        std::string(RealToString(y, 1, 0)) + ", outMin = -1e+60, outMax = 1e+60");
}

// The integral was differentiated, so it must not jump between the iterations of an event.
void SpeedPID::checkContinuity(const ModelCallArguments& call) {
    const ModelInstance& m = call.instance;
    const bool initializes = m.initCallWord && !call.IUSER->knownValues;
    const double now =
        initializes ? double(integral.yToLim) : limited(integral.yToLim, integral.uMin, integral.uMax);
    ContinuousValue last{lastIntegral, lastTime};
    modelCheckContinuity(
        m.eventModeWord && m.eventIteration > 0 && !m.initCallWord,
        Expression("(if initial() then %1 else noEvent(max(min(%1, 1E+60), -1E+60)))", integral.yToLim), last,
        now);
    lastIntegral = last.value;
    lastTime = last.time;
}
