#include "trajectory/interpolation.h"

// How far the curve is drawn to its vertex at s, from -1 to 1, as a polynomial of s², and the derivative by s
// as a factor of s.
static double pull(int order, double u) {
    switch (order) {
    case 1: return 0.5 - 0.5 * u;
    case 2: return 0.625 + u * (-0.75 + 0.125 * u);
    case 3: return 0.6875 + u * (-0.9375 + u * (0.3125 - 0.0625 * u));
    default: return 0.7265625 + u * (-1.09375 + u * (0.546875 + u * (-0.21875 + 0.0390625 * u)));
    }
}
static double pullSlope(int order, double u) {
    switch (order) {
    case 1: return -1;
    case 2: return -1.5 + 0.5 * u;
    case 3: return -1.875 + u * (1.25 - 0.375 * u);
    default: return -2.1875 + u * (2.1875 + u * (-1.3125 + 0.3125 * u));
    }
}

bool ConvexCurve::evaluate(double x, double& y) const {
    const PlanePoint centre = middle(from, to);
    const double half = to.x - centre.x, bend = vertex.x - centre.x, target = x - centre.x;

    // Newton's method approaches from the side where the curve is steeper, so it never jumps over the end.
    double s = 0;
    if (bend > 0 && target < 0) s = -1;
    if (bend < 0 && target > 0) s = 1;
    for (int iteration = 0; iteration < 49; iteration++) {
        const double u = s * s;
        const double step =
            (target - s * half - pull(order, u) * bend) / (pullSlope(order, u) * s * bend + half);
        s += step;
        if (std::abs(step) <= abscissaTolerance<double>) {
            y = centre.y + s * (to.y - centre.y) + pull(order, s * s) * (vertex.y - centre.y);
            return true;
        }
    }
    return false;
}
