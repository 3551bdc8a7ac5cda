#pragma once
#include "integrators/core.h"

// Ends a call with its status. After a negative one the caller decides whether to resume.
inline int endCall(CoreCall& call, CallStatus status) {
    call.IDID = status;
    call.INFO.state = int(status) < 0 ? CallState::failed : CallState::resume;
    return 0;
}

// The model could not be evaluated: the call ends for good.
inline int endFailedCall(CoreCall& call) {
    call.INFO.state = CallState::failed;
    return 1;
}
