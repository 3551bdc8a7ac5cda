#pragma once
#include <algorithm>
#include <cmath>
#include <numbers>

// The sign of x, without a jump at 0. It is exactly 1 from about 37/steepness on.
inline double smoothSign(double x, double steepness = 10'000) {
    return 4 / std::numbers::pi * std::atan(std::exp(std::min(steepness * x, 690.8))) - 1;
}
