#include "mechanics/force_element.h"

void ForceElement::take(const ForceLaws& laws) {
    Characteristic = laws.characteristic;
    damping_start = laws.damping_start;
    decayTime = laws.decayTime;
    initialDamping = laws.initialDamping;
    T = laws.T;
}
void TabulatedElement::take(const ForceLaws& laws) {
    ForceElement::take(laws);
    column = laws.column;
    smoothness = laws.derivativeMethod;
    extrapolation = laws.extrapolationMethod;
}

void TabulatedElement::createTable(const Real&, int) {}    // to be written
void TabulatedElement::readLimits() {}                     // to be written
