/*
 * Blends two values with a weight that climbs from 0 to 1, and differentiates the blend.
 */
#include "functions/splice.h"
#include <cmath>
#include <numbers>

static constexpr double quarterTurn = std::numbers::pi / 2;

double spliceWeight(double x, double d) {
    if (d < 0) return spliceWeight(-x, -d);
    if (x <= -d) return 0;
    if (x >= d) return 1;
    // tan grows without bound towards both edges, so the weight flattens out into 0 and 1; x = 0
    // gives 0.5.
    return (std::tanh(std::tan(x / d * quarterTurn)) + 1) / 2;
}

double spliceWeightDerivative(double x, double d, double dx, double dd) {
    if (d < 0) return spliceWeightDerivative(-x, -d, -dx, -dd);
    if (x <= -d || x >= d) return 0;
    const double q = x / d, t = q * quarterTurn;
    const double c = std::cosh(std::tan(t)) * std::cos(t);
    return (dx - q * dd) * quarterTurn / (2 * d) / (c * c);
}

// What is switched off may have any derivative, even none.
double spliceBlendDerivative(double pos, double neg, double x, double d, double dpos, double dneg, double dx,
                             double dd) {
    const double w = spliceWeight(x, d);
    // A zero weight alone would not do: 0 times an infinite or NaN derivative is still NaN.
    const double p = w > 0 ? dpos : 0, n = w < 1 ? dneg : 0;
    const double m = w > 0 && w < 1 ? spliceWeightDerivative(x, d, dx, dd) * (pos - neg) : 0;
    return w * p + (1 - w) * n + m;
}
