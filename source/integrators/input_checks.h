#pragma once
#include "integrators/core.h"

// Why a call cannot be carried out: a numbered message and its values. True when there is a reason.
struct InputFault {
    int message = 0;
    std::vector<double> reals = {};
    std::vector<int> ints = {};
    explicit operator bool() const { return message != 0; }
};

InputFault toleranceFault(const CoreCall& call);    // a negative RTOL or ATOL
InputFault bandFault(const CoreCall& call);         // ML or MU outside 0 ... NEQ - 1
InputFault crossingFault(const CoreCall& call);     // NG or an element of JCROSS

// Prints the message and ends the call for good: returns 1.
int refuse(CoreCall& call, const InputFault& fault);
