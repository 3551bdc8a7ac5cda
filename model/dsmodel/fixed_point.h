#pragma once
#include <algorithm>
#include <cmath>

// How far one value of an iteration moved, and the largest size so far, against which to judge it.
inline double fixedPointDelta(double value, double before, double largest, double& largestNow) {
    largestNow = std::max(largest, std::fabs(value));
    return value - before;
}
