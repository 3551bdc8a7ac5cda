/*
 * Measures, normalizes and compares vectors and does arithmetic on their elements, with results
 * written into memory of the caller. The variants for Vector copy its three elements into an
 * array, call the span variant and build a new Vector from what that wrote. Normalizing ends in
 * one division routine, which rejects a zero divisor; its variants differ in how they treat a
 * short vector before that.
 */
#include "functions/vectors.h"
#include "dsmodel/guards.h"
#include <algorithm>

static double lengthOf(std::span<const double> v) {
    double square = 0;
    for (const double x : v) square += x * x;
    return squareRoot(square, "v*v");
}
// Takes the reciprocal once for the whole vector: {2,0,4} with s=4 is multiplied by 0.25 and gives
// {0.5,0,1}. The result needs room for as many elements as v has.
static void scaleDiv(std::span<const double> v, double s, std::span<double> result) {
    modelAssert(s != 0, "t!=0", "Division by zero in function RealScaleDiv");
    std::ranges::transform(v, result.begin(), [factor = 1 / s](double x) { return x * factor; });
}

// Hands a Vector to a function for vectors of any length, and takes its result.
static auto elements(const Vector& v) { return std::array{v.x, v.y, v.z}; }
// The array starts uninitialized, so the function passed in has to write three elements.
static Vector filledBy(const auto& function) {
    std::array<double, 3> result;
    function(result);
    return {result[0], result[1], result[2]};
}

// Length and direction

double length(std::span<const double> v) {
    const Running function("Modelica.Math.Vectors.length");
    return lengthOf(v);
}
void normalize(std::span<const double> v, double eps, std::span<double> result) {
    const Running function("Modelica.Math.Vectors.normalize");
    const double l = length(v);
    // With eps=1e-13 a vector of length 1e-14 comes out with length 0.1, and a zero vector stays
    // zero.
    scaleDiv(v, l >= eps ? l : eps, result);
}
void normalizeWithAssert(std::span<const double> v, std::span<double> result) {
    const Running function("Modelica.Math.Vectors.normalizeWithAssert");
    const double l = length(v);
    // Squares that underflow count as zero too: {1e-200,0,0} has the length 0 and fails here.
    modelAssert(
        l > 0, "Modelica.Math.Vectors.length(v) > 0.0",
        "Vector v={0,0,0} shall be normalized (= v/sqrt(v*v)), but this results in a division by zero.\n"
        "Provide a non-zero vector!");
    scaleDiv(v, l, result);
}

double length(const Vector& v) { return length(elements(v)); }
Vector normalize(const Vector& v, double eps) {
    return filledBy([&](std::span<double> result) { normalize(elements(v), eps, result); });
}
Vector normalizeWithAssert(const Vector& v) {
    return filledBy([&](std::span<double> result) { normalizeWithAssert(elements(v), result); });
}
Vector normalizeWithAssert(const RealVector& v) {
    const Running call("Modelica.Math.Vectors.normalizeWithAssert(%1)", v);
    return normalizeWithAssert(Vector(v));
}
Vector scaleDiv(const Vector& v, double s) {
    return filledBy([&](std::span<double> result) { scaleDiv(elements(v), s, result); });
}

double brakmor::length(std::span<const double> v) {
    const Running function("Brakmor.Functions.Vectors.length");
    return lengthOf(v);
}
double brakmor::length(const Vector& v) { return length(elements(v)); }
void brakmor::normalize(std::span<const double> v, std::span<double> result) {
    const Running function("Brakmor.Functions.Vectors.normalize");
    // Inside this namespace length() means brakmor::length(). A zero v is caught by the assertion
    // in scaleDiv().
    scaleDiv(v, length(v), result);
}
Vector brakmor::normalize(const Vector& v) {
    return filledBy([&](std::span<double> result) { normalize(elements(v), result); });
}

// Elements

bool isEqual(std::span<const double> v1, std::span<const double> v2, double eps) {
    // Written as "not greater", so a difference of just eps is still equal, and so is a NaN.
    // Vectors of different lengths are unequal.
    const auto near = [eps](double a, double b) { return !(std::fabs(a - b) > eps); };
    return std::ranges::equal(v1, v2, near);
}
bool isEqual(const Vector& v1, const Vector& v2, double eps) {
    return isEqual(elements(v1), elements(v2), eps);
}
bool anyTrue(std::span<const int> b) {
    return std::ranges::any_of(b, [](int element) { return element != 0; });
}

brakmor::Largest brakmor::max(std::span<const double> data) {
    const Running function("Brakmor.Functions.Vectors.max");
    modelAssert(!data.empty(), "size(data, 1) > 0", "The size of the data vector must be larger then 0");
    size_t largest = 0;
    for (size_t i = 1; i < data.size(); i++) {
        // The strict comparison keeps the first of equal elements: {2,5,5} ends with largest=1,
        // returned as index 2.
        if (data[i] > data[largest]) largest = i;
    }
    return {data[largest], int(largest) + 1};
}

void vectorized::abs(std::span<const double> a, std::span<double> result) {
    std::ranges::transform(a, result.begin(), [](double x) { return std::fabs(x); });
}
void vectorized::multScalar(std::span<const double> a, std::span<const double> b, std::span<double> result) {
    const Running function("Vectorized multScalar");
    // b may be longer than a; its surplus elements are ignored, as the transform stops at the end
    // of a.
    modelAssert(b.size() >= a.size(), "size(b, 1) >= size(a, 1)",
                "Dimension check of input to function failed");
    std::ranges::transform(a, b, result.begin(), std::multiplies());
}
