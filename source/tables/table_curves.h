#pragma once
#include "tables/splines.h"
#include <string>

enum class Smoothness {
    LinearSegments = 1,
    AkimaSpline,
    ConstantSegments,
    FritschButlandSpline,
    SteffenSpline
};
inline bool isSpline(Smoothness s) {
    return s == Smoothness::AkimaSpline || s == Smoothness::FritschButlandSpline ||
           s == Smoothness::SteffenSpline;
}

// What happens beyond the abscissas.
enum class Extrapolation { HoldLastPoint = 1, LastTwoPoints, Periodic, NoExtrapolation };
double intoPeriod(const TableLine& x, double u);    // not a number if u is infinite

// How messages name an input and its limits.
struct InputName {
    const char *value = "The value u", *minimum = "u_min", *maximum = "u_max";
};
std::string extrapolationError(const InputName& input, double u, const TableLine& x);

// The columns of a table as functions of one of them. Outputs, rows and intervals are numbered from 0.
struct TableCurves {
    TableLine x;              // in the table, which must stay where it is
    std::vector<int> cols;    // the column of each output; the abscissas have number 1
    Smoothness smoothness{};
    Extrapolation extrapolation{};
    InputName input = {};
    std::vector<Cubic> splines = {};    // of one output after the other
    size_t last = 0;                    // the interval found last

    TableLine y(size_t output) const { return {x.first + cols[output] - 1, x.count, x.stride}; }
    const Cubic& cubic(size_t output, size_t interval) const {
        return splines[output * (x.count - 1) + interval];
    }
};
void prepareCurves(TableCurves& curves);    // fewer than three rows give straight lines in place of splines

double curveValue(TableCurves& curves, size_t output, double u);
double curveSlope(TableCurves& curves, size_t output, double u);

// The steps of these
double valueIn(const TableCurves& curves, size_t output, size_t interval, double u);
double slopeIn(const TableCurves& curves, size_t output, size_t interval, double u);
double slopeOutside(const TableCurves& curves, size_t output, double u, bool left);
