#pragma once
#include <algorithm>
#include <cmath>
#include <limits>

// Abscissa values closer than this count as equal.
template <class T> constexpr T abscissaTolerance = 100 * std::numeric_limits<T>::epsilon();

template <class T> double linear(const T* x, const T* y, int i, int k, double at) {
    const double dx = double(x[k]) - x[i];
    if (std::abs(dx) <= abscissaTolerance<T>) return y[k];
    return y[i] + (at - x[i]) * (double(y[k]) - y[i]) / dx;
}

struct PlanePoint {
    double x, y;
};
inline PlanePoint middle(PlanePoint a, PlanePoint b) { return {(a.x + b.x) / 2, (a.y + b.y) / 2}; }

// The piece of a convex curve from one point to another, in the corner that a vertex makes: it touches both
// sides and can be differentiated as often as the order (1 to 4) says.
struct ConvexCurve {
    PlanePoint from, vertex, to;
    int order;

    // The y that belongs to an x; false when no solution was found.
    bool evaluate(double x, double& y) const;
};

// The curve that touches the polygon through the points in the middle of its sides; x lies between points i
// and i+1.
template <class T> double convexSpline(const T* x, const T* y, int count, int i, int order, double at) {
    if (count < 3) return linear(x, y, 0, 1, at);
    const auto point = [&](int k) { return PlanePoint{x[k], y[k]}; };
    const bool firstHalf = i >= 1 && (double(x[i]) + x[i + 1]) / 2 > at;
    const int v = firstHalf || i + 2 >= count ? i : i + 1;

    const PlanePoint from = v == 1 ? point(0) : middle(point(v - 1), point(v));
    const PlanePoint to = v + 2 == count ? point(v + 1) : middle(point(v), point(v + 1));
    double value;
    return ConvexCurve{from, point(v), to, order}.evaluate(at, value) ? value : linear(x, y, i, i + 1, at);
}
