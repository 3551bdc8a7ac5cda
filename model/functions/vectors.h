#pragma once
#include "variables/variables.h"
#include <span>

// Vectors of any length. Results go into vectors of the same length.
double length(std::span<const double> v);
void normalize(std::span<const double> v, double eps, std::span<double> result);
void normalizeWithAssert(std::span<const double> v, std::span<double> result);    // v must not be zero
bool isEqual(std::span<const double> v1, std::span<const double> v2, double eps);
bool anyTrue(std::span<const int> b);

double length(const Vector& v);
Vector normalize(const Vector& v, double eps = 1e-13);    // what is shorter than eps is divided by it
Vector normalizeWithAssert(const Vector& v);
Vector normalizeWithAssert(const RealVector& v);
bool isEqual(const Vector& v1, const Vector& v2, double eps);

// Element by element.
namespace vectorized {
void abs(std::span<const double> a, std::span<double> result);
void multScalar(std::span<const double> a, std::span<const double> b, std::span<double> result);
}    // namespace vectorized

// Error messages know these by other names.
namespace brakmor {
double length(std::span<const double> v);
double length(const Vector& v);
void normalize(std::span<const double> v, std::span<double> result);    // v must not be zero
Vector normalize(const Vector& v);

struct Largest {
    double value;
    int index;    // from 1; of the first one, if there are several
};
Largest max(std::span<const double> data);
}    // namespace brakmor

// v/s, as the product with the reciprocal: it rounds in another way than a quotient.
Vector scaleDiv(const Vector& v, double s);
