/*
 * Evaluates the columns of a table as curves over one input. prepareCurves must run once before
 * the first query, as it computes the cubics and may change the kind of smoothness. A query then
 * deals with single points, periods, NaN and inputs outside, in this order, and only what is left
 * goes to the search for an interval. All outputs share the interval found last.
 */
#include "tables/table_curves.h"
#include "dsmodel/model_error.h"
#include "messages/text_format.h"
#include <algorithm>
#include <cmath>

// Extrapolation

double intoPeriod(const TableLine& x, double u) {
    const double first = x.front(), last = x.back(), period = last - first;
    if (u >= first && u <= last) return u;
    // With abscissas from 1 to 3 the period is 2: 6.5 goes back by 2 periods to 2.5, and -0.5 goes
    // up by one to 1.5.
    const double shifted = u < first ? u + std::ceil((first - u) / period) * period
                                     : u - std::ceil((u - last) / period) * period;
    // Rounding may leave the shifted input just outside, where a periodic curve has no slope to go
    // on with.
    return std::clamp(shifted, first, last);
}

std::string extrapolationError(const InputName& input, double u, const TableLine& x) {
    // Callers come here only with an input outside, so one that is not below is above.
    const bool below = u < x.front();
    return clocSprintf("Extrapolation error: %s (=%f) must be %s or equal\n"
                       "than the %s abscissa value %s (=%f) defined in the table.\n",
                       input.value, u, below ? "greater" : "less", below ? "minimum" : "maximum",
                       below ? input.minimum : input.maximum, below ? x.front() : x.back());
}

// Splines

static std::vector<Cubic> spline(Smoothness smoothness, const TableLine& x, const TableLine& y) {
    switch (smoothness) {
    case Smoothness::AkimaSpline: return table1DAkimaSpline(x, y);
    case Smoothness::FritschButlandSpline: return table1DFritschButlandSpline(x, y);
    default: return table1DSteffenSpline(x, y);
    }
}

void prepareCurves(TableCurves& curves) {
    if (!isSpline(curves.smoothness)) return;
    // Through two points each of these splines is the straight line, and a single point has no
    // interval at all.
    if (curves.x.count < 3) {
        curves.smoothness = Smoothness::LinearSegments;
        return;
    }
    for (size_t output = 0; output < curves.cols.size(); output++) {
        const std::vector<Cubic> one = spline(curves.smoothness, curves.x, curves.y(output));
        // Output after output, each with x.count - 1 cubics. A second run would append them again.
        curves.splines.insert(curves.splines.end(), one.begin(), one.end());
    }
}

// Evaluation

double valueIn(const TableCurves& curves, size_t output, size_t i, double u) {
    const TableLine x = curves.x, y = curves.y(output);
    switch (curves.smoothness) {
    case Smoothness::LinearSegments: return y[i] + (y[i + 1] - y[i]) * (u - x[i]) / (x[i + 1] - x[i]);
    // An input at the upper end takes the value there: with 5 at 0 and 7 at 1, the input 0.9 gives
    // 5 and 1 gives 7.
    case Smoothness::ConstantSegments: return u >= x[i + 1] ? y[i + 1] : y[i];
    case Smoothness::AkimaSpline:
    case Smoothness::FritschButlandSpline:
    case Smoothness::SteffenSpline: return curves.cubic(output, i).rise(u - x[i]) + y[i];
    }
    // Kinds are cast from integers unchecked, so an unknown number gets as far as this.
    modelError("Unknown smoothness kind\n");
}
double slopeIn(const TableCurves& curves, size_t output, size_t i, double u) {
    switch (curves.smoothness) {
    case Smoothness::LinearSegments: return secant(curves.x, curves.y(output), i);
    case Smoothness::ConstantSegments: return 0;
    case Smoothness::AkimaSpline:
    case Smoothness::FritschButlandSpline:
    case Smoothness::SteffenSpline: return curves.cubic(output, i).slope(u - curves.x[i]);
    }
    modelError("Unknown smoothness kind\n");
}
static double slopeAtEnd(const TableCurves& curves, size_t output, bool left) {
    const size_t i = left ? 0 : curves.x.count - 2;
    // Steps are level inside, but outside they go on along the line through the last two points.
    if (curves.smoothness == Smoothness::ConstantSegments) return secant(curves.x, curves.y(output), i);
    return slopeIn(curves, output, i, left ? curves.x.front() : curves.x.back());
}

// The slope of the straight line on which a curve goes on outside.
double slopeOutside(const TableCurves& curves, size_t output, double u, bool left) {
    switch (curves.extrapolation) {
    case Extrapolation::HoldLastPoint: return 0;
    case Extrapolation::LastTwoPoints: return slopeAtEnd(curves, output, left);
    case Extrapolation::NoExtrapolation: modelError(extrapolationError(curves.input, u, curves.x));
    // Periodic inputs have been shifted into the table before and do not get here.
    default: modelError("Unknown extrapolation kind\n");
    }
}

double curveValue(TableCurves& curves, size_t output, double u) {
    const TableLine x = curves.x, y = curves.y(output);
    // Before the shift by periods, since a single point has a period of zero to divide by.
    if (x.count == 1) return y.front();
    if (curves.extrapolation == Extrapolation::Periodic) u = intoPeriod(x, u);
    if (std::isnan(u)) return u;
    if (u < x.front() || u > x.back()) {
        const bool left = u < x.front();
        const size_t end = left ? 0 : x.count - 1;
        const double slope = slopeOutside(curves, output, u, left);
        // A level end leaves out the product: for an infinite input, zero times the distance would
        // be NaN.
        return slope == 0 ? y[end] : y[end] + slope * (u - x[end]);
    }
    curves.last = tableFindInterval(x, curves.last, u);
    return valueIn(curves, output, curves.last, u);
}
double curveSlope(TableCurves& curves, size_t output, double u) {
    const TableLine x = curves.x;
    if (x.count == 1) return 0;
    if (curves.extrapolation == Extrapolation::Periodic) u = intoPeriod(x, u);
    // NaN counts neither as below nor as above, and would otherwise go on to the search.
    if (std::isnan(u)) return u;
    if (u < x.front() || u > x.back()) return slopeOutside(curves, output, u, u < x.front());
    curves.last = tableFindInterval(x, curves.last, u);
    return slopeIn(curves, output, curves.last, u);
}
