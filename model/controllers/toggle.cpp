#include "controllers/toggle.h"
#include "dsmodel/guards.h"
#include "matrixop/strings.h"

void Toggle::checkWaitTime() const {
    if (T2.waitTime >= 1e-8) return;
    const std::string message =
        std::string("Parameter waitTime >= 1e-8 required, but waitTime = ") + RealToString(T2.waitTime, 1, 0);
    failedAssertion(Expression("%1 >= 1E-08", T2.waitTime), message);
}

void Toggle::dependentParameters() {
    T2.onDelay.delayTime = T2.waitTime;
    dwellTime = minimumTime;
}
