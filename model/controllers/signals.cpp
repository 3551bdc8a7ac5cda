#include "controllers/signals.h"
#include "dsmodel/guards.h"

void FirstOrderFilter::dependentParameters() {
    gain = k;
    firstOrder.T = T_fo;
    firstOrder.y_start = y_start;
}

void Derivative::gains(double gain, double delay) {
    k = gain;
    T = delay;
    zeroGain = std::abs(k) < 1e-15;
}

void BlendingSwitch::input(double x) { u = modelMin(1, modelMax(0, (x - threshold) * scale)); }
