#pragma once
#include "dsmodel/model_error.h"
#include "variables/variables.h"

// Operations that end the evaluation where they have no result. A text is a literal or an Expression.
double squareRoot(double q, const auto& text) {
    if (!(q >= 0)) domainError(text, q, "sqrt");
    return std::sqrt(q);
}
double divide(double n, double d, const auto& numerator, const auto& denominator) {
    if (d == 0) divisionByZero(numerator, n, denominator, d);
    return n / d;
}
inline double reciprocal(const Real& x) { return divide(1, x, "1.0", Expression("%1", x)); }

double norm(const RealVector& v);
double shapeLength(const RealVector& r, const RealVector& r_shape);
double distance(const RealVector& a, const RealVector& b);
Vector axis(const RealVector& n);                                  // unit vector; n must not be zero
Vector unit(const RealVector& v);                                  // unit vector, or a short v times 1e13
Vector direction(const RealVector& from, const RealVector& to);    // the same from one point to another
