#pragma once
#include <cmath>
#include <numbers>

inline int signOf(double x) { return (x > 0) - (x < 0); }

// The sign of x with a smooth change around zero, 4/pi*atan(exp(steepness*x)) - 1. Further out than 40 it is
// exactly 1 or -1.
inline double smoothSign(double x, double steepness = 10'000) {
    const double exponent = steepness * x;
    if (exponent < -40) return -1;
    if (!(exponent < 40)) return 1;
    return 4 / std::numbers::pi * std::atan(std::exp(exponent)) - 1;
}
