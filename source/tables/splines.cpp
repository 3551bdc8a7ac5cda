/*
 * Turns the points of a table into cubics, one for each interval, from a slope chosen at every
 * point. The kinds of spline differ only in the rule for that slope, which they hand to one shared
 * builder. The two intervals that meet at a point get the same slope there, so the curve has no
 * kinks.
 */
#include "tables/splines.h"
#include <algorithm>
#include <cmath>

Cubic hermiteCubic(double length, double secant, double leftSlope, double rightSlope) {
    // With length 2, secant 1 and level ends this gives a = -0.5, b = 1.5 and c = 0, so the rise
    // at the right end is -4 + 6 = 2.
    return {(leftSlope + rightSlope - 2 * secant) / (length * length),
            (3 * secant - 2 * leftSlope - rightSlope) / length, leftSlope};
}

// slopeAt(k) is the slope at point k.
static std::vector<Cubic> throughSlopes(const TableLine& x, const TableLine& y, auto slopeAt) {
    std::vector<Cubic> curve(x.count - 1);
    double left = slopeAt(0);
    for (size_t i = 0; i < curve.size(); i++) {
        const double right = slopeAt(i + 1);
        curve[i] = hermiteCubic(x[i + 1] - x[i], secant(x, y, i), left, right);
        left = right;
    }
    return curve;
}

// Akima

void extendLine(std::vector<double>& values) {
    // end[2] and end[3] are the outermost known values: 1 and 3 are continued outwards with -1 and
    // then -3.
    const auto extend = [](auto end) {    // from the end inwards
        const double last = end[2], change = last - end[3];
        end[1] = last + change;
        end[0] = last + 2 * change;
    };
    // Two points give a single secant. There is no change to go on with, so all places get its
    // value.
    if (values.size() == 5) {
        std::fill(values.begin(), values.end(), double(values[2]));
    } else {
        extend(values.begin());
        extend(values.rbegin());
    }
}
std::vector<double> extendedSecants(const TableLine& x, const TableLine& y) {
    std::vector<double> secants(x.count + 3);
    for (size_t i = 0; i + 1 < x.count; i++) secants[i + 2] = secant(x, y, i);
    extendLine(secants);
    return secants;
}

AkimaWeights::AkimaWeights(const double* m) {
    const double leftChange = std::fabs(m[1] - m[0]), rightChange = std::fabs(m[3] - m[2]);
    const double sum = leftChange + rightChange;
    right = sum > 0 ? leftChange / sum : 0.5;
    left = 1 - right;
}

std::vector<Cubic> table1DAkimaSpline(const TableLine& x, const TableLine& y) {
    const std::vector<double> secants = extendedSecants(x, y);
    return throughSlopes(x, y, [&](size_t k) {
        // Interval i has place i + 2, so these are the secants of intervals k - 2 to k + 1, with
        // point k between the middle two.
        const double* around = &secants[k];
        return AkimaWeights(around).mean(around[1], around[2]);
    });
}

// Monotone splines: flat at the highest and the lowest points

// innerSlope gets the lengths and the secants of the intervals on both sides, which go in one direction.
static std::vector<Cubic> monotoneSpline(const TableLine& x, const TableLine& y, auto innerSlope) {
    return throughSlopes(x, y, [&](size_t k) {
        if (k == 0) return secant(x, y, 0);
        const double left = secant(x, y, k - 1);
        if (k == x.count - 1) return left;
        const double right = secant(x, y, k);
        // This also keeps a secant of zero out of the divisions in the Fritsch-Butland rule.
        const bool sameDirection = (left > 0 && right > 0) || (left < 0 && right < 0);
        return sameDirection ? innerSlope(x[k] - x[k - 1], x[k + 1] - x[k], left, right) : 0.;
    });
}
std::vector<Cubic> table1DFritschButlandSpline(const TableLine& x, const TableLine& y) {
    return monotoneSpline(x, y, [](double h0, double h1, double s0, double s1) {
        return 3 * (h0 + h1) / ((h0 + 2 * h1) / s0 + (2 * h0 + h1) / s1);
    });
}
std::vector<Cubic> table1DSteffenSpline(const TableLine& x, const TableLine& y) {
    return monotoneSpline(x, y, [](double h0, double h1, double s0, double s1) {
        const double parabola = (s0 * h1 + s1 * h0) / (h0 + h1);
        // Secants 1 and 9 over equal lengths give 5 by the parabola, which is cut to 2.
        const double steepest = 2 * std::min(std::fabs(s0), std::fabs(s1));
        return std::copysign(std::min(std::fabs(parabola), steepest), s0);
    });
}
