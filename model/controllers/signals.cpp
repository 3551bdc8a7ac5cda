/*
 * Supplies outputs and rates of small signal blocks: a filter, a derivative, a switch and a timer.
 */
#include "controllers/signals.h"
#include "dsmodel/guards.h"

void FirstOrderFilter::dependentParameters() {
    gain = k;
    firstOrder.T = T_fo;
    firstOrder.y_start = y_start;
}

void FirstOrderFilter::changeStates(double input) {
    u = input;
    firstOrder.y.der = reciprocal(firstOrder.T) * (u - firstOrder.y);
}

void Derivative::gains(double gain, double delay) {
    k = gain;
    T = delay;
    // With so small a gain of() gives 0 and changeStates() holds x still, so neither divides by T.
    zeroGain = std::abs(k) < 1e-15;
}

double Derivative::of(const Real& signal) const {
    if (zeroGain) return 0;
    return divide(k * (signal - x), T, Expression("%1*(%2-%3)", k, signal, x), Expression("%1", T));
}
void Derivative::changeStates(const Real& signal) {
    x.der = zeroGain ? 0 : divide(signal - x, T, Expression("%1-%2", signal, x), Expression("%1", T));
}

void BlendingSwitch::input(double x) { u = modelMin(1, modelMax(0, (x - threshold) * scale)); }

void Timer::changeStates(bool on) {
    absolute.der = on;
    // Rests while the timer is on. While it is off, read() = 2 and T = 0.1 give a rate of 20 per
    // second.
    baseline.der = reciprocal(T) * (on ? 0 : 1) * read();
}
