#pragma once
#include "integrators/core.h"
#include <algorithm>
#include <cmath>

// Ends a call with its status. After a negative one the caller decides whether to resume.
inline int endCall(CoreCall& call, CallStatus status) {
    call.IDID = status;
    call.INFO.state = int(status) < 0 ? CallState::failed : CallState::resume;
    return 0;
}

// Every step that a method accepts passes here, however its call ends.
inline void noteStep(CoreCall& call, double h, int order) {
    integRealControl& steps = call.realControl;
    steps.hLast = h;
    steps.hSmallest = steps.hLargest > 0 ? std::min(steps.hSmallest, std::abs(h)) : std::abs(h);
    steps.hLargest = std::max(steps.hLargest, std::abs(h));
    call.intControl.orderLast = order;
    call.intControl.orderLargest = std::max(call.intControl.orderLargest, order);
}

// The model could not be evaluated: the call ends for good.
inline int endFailedCall(CoreCall& call) {
    call.INFO.state = CallState::failed;
    return 1;
}

// Follows the slopes to a TOUT that is too near for a step. False, and nothing moves, if one is no number.
inline bool slideToTOUT(CoreCall& call, const double* slopes) {
    if (!std::all_of(slopes, slopes + call.NEQ, [](double slope) { return std::isfinite(slope); }))
        return false;
    for (int i = 0; i < call.NEQ; i++) call.Y[i] += (call.TOUT - call.T) * slopes[i];
    call.T = call.TOUT;
    return true;
}
