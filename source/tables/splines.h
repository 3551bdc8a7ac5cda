#pragma once
#include "tables/table_matrix.h"

// The curve in one interval, as a function of the distance v from its left end: y + c v + b v^2 + a v^3.
struct Cubic {
    double a = 0, b = 0, c = 0;

    double rise(double v) const { return ((a * v + b) * v + c) * v; }    // above the left end
    double slope(double v) const { return (3 * a * v + 2 * b) * v + c; }
};

// With the slopes of the curve at both ends and that of the straight line between them.
Cubic hermiteCubic(double length, double secant, double leftSlope, double rightSlope);

// Curves through points; each returns one cubic for every interval.
std::vector<Cubic> table1DAkimaSpline(const TableLine& x, const TableLine& y);
std::vector<Cubic> table1DFritschButlandSpline(const TableLine& x, const TableLine& y);    // monotone
std::vector<Cubic> table1DSteffenSpline(const TableLine& x, const TableLine& y);           // monotone

// Akima's method: the slope at a point is a mean of the secants on its two sides. The side where the secants
// change less counts more.
struct AkimaWeights {
    double left, right;

    explicit AkimaWeights(const double* secants);    // two on the left of the point, two on its right
    double mean(double leftValue, double rightValue) const { return left * leftValue + right * rightValue; }
};

// Slopes between neighbours, with two more at each end that go on in a straight line.
std::vector<double> extendedSecants(const TableLine& x, const TableLine& y);
void extendLine(std::vector<double>& values);    // fills the two outer places at each end
