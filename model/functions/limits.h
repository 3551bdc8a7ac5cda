#pragma once
#include "variables/variables.h"

// Ends the evaluation when a range is empty.
void checkLimits(const Real& uMax, const Real& uMin);

inline double limited(double u, double uMin, double uMax) {
    const double below = uMax > u ? u : uMax;
    return below > uMin ? below : uMin;
}
