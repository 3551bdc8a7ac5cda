#pragma once
#include "dsmodel/model_error.h"
#include "variables/variables.h"

// Operations that end the evaluation where they have no result. A text is a literal or an Expression.
double squareRoot(double q, const auto& text) {
    if (!(q >= 0)) domainError(text, q, "sqrt");
    return std::sqrt(q);
}
double modelAsin(double x, const auto& text) {
    if (x < -1 || x > 1) domainError(text, x, "Modelica.Math.asin");
    return std::asin(x);
}
double divide(double n, double d, const auto& numerator, const auto& denominator) {
    if (d == 0) divisionByZero(numerator, n, denominator, d);
    return n / d;
}
double reciprocal(double x, const auto& text) { return divide(1, x, "1.0", text); }
inline double reciprocal(const Real& x) { return reciprocal(x, Expression("%1", x)); }

double modelPow(double base, const auto& baseText, double exponent, const auto& exponentText) {
    if ((base == 0 && exponent <= 0) || (base < 0 && std::floor(exponent) != exponent))
        powerError(baseText, base, exponentText, exponent);
    return std::pow(base, exponent);
}
inline double modelPowInt(double base, int n) { return std::pow(base, double(n)); }

// Without a test.
inline double modelSquare(double x) { return x * x; }
inline double modelMod(double a, double b) { return a - std::floor(a / b) * b; }
int modelFloor(double x);    // the smallest int for what no int can hold
inline double modelMin(double a, double b) { return a < b ? a : b; }
inline double modelMax(double a, double b) { return a > b ? a : b; }

// A scalar linear equation whose coefficient is zero.
namespace ScalarSystem {
enum { alwaysSingular = 1, isError = 2 };
}
void modelScalarSystemError(LateText variable, LateText numerator, LateText denominator, double n, double d,
                            int flags);
void modelScalarSystemMinNorm(LateText variable, double value);

// The value that a model keeps in a vector of its own, whatever its size.
double getMemory(const double* memory, int rows, int columns);
int putMemory(int store, double* memory, int rows, int columns, double value);

double norm(const RealVector& v);
double shapeLength(const RealVector& r, const RealVector& r_shape);
double distance(const RealVector& a, const RealVector& b);
Vector axis(const RealVector& n);                                  // unit vector; n must not be zero
Vector unit(const RealVector& v);                                  // unit vector, or a short v times 1e13
Vector unit(const Vector& v, const LateText& square);              // of a computed v; the text is that of v*v
Vector direction(const RealVector& from, const RealVector& to);    // the same from one point to another
