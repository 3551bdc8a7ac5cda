/*
 * Works out places, directions, target velocity and drawing points of a circular road around the
 * origin. The position s becomes the angle s/radius, which starts at {0, -radius, 0} and for a
 * positive radius grows anticlockwise; the places and directions follow from it. The velocity
 * functions instead fold s into one lap, if asked to, and read column 1 of a table.
 */
#include "functions/road.h"
#include "dsmodel/guards.h"
#include "functions/frames.h"
#include "functions/tables.h"
#include "matrixop/real_arrays.h"

namespace roads {

double positionInLap(double s, double sMin, double sMax, bool lap) {
    const Running function("TeKoLa.Roads.Functions.positionInLap");
    if (!lap) return s;
    const double length = sMax - sMin;
    // With limits 0 and 100, 250 gives 50 and -10 gives 90, because floor rounds downwards.
    return s + sMin - std::floor(divide(s, length, "s", "sMax-sMin")) * length;
}

// Places

static double angleAt(double s, double radius) { return divide(s, radius, "s", "radius"); }

Vector middlePointOfCircularRoad(double s, double radius) {
    const Running function("TeKoLa.Roads.Functions.middlePointOfCircularRoad");
    const double angle = angleAt(s, radius);
    return {radius * std::sin(angle), -radius * std::cos(angle), 0};
}
Vector headingDirection(double s, double, double, double radius) {
    const Running function("road.headingDirection_Unique'\"road\"'");
    const double angle = angleAt(s, radius);
    return {std::cos(angle), std::sin(angle), 0};
}
Vector normal(double s, double, double, double radius, double banking) {
    const Running function("road.normal_Unique'\"road\"'");
    const double angle = angleAt(s, radius);
    // Turning about the heading makes the normal lean towards the centre for a positive banking,
    // to match the raised outer side in position.
    return rotate({std::cos(angle), std::sin(angle), 0}, {0, 0, 1}, banking);
}
Vector position(double s, double w, double, double radius, double, double banking) {
    const Running function("road.position_Unique'\"road\"'");
    const Vector middle = middlePointOfCircularRoad(s, radius);
    return middle + w * normalize(middle) + Vector{0, 0, w * std::sin(banking)};
}
double registerWheel(const std::string&, const Vector&, bool) { return -1; }

// Velocity

double velocity(double s, const VelocityProfile& p) {
    const Running function("road.velocity_Unique'\"road\"'");
    if (!p.useTable) return p.constantVelocity;
    return interpolateTable1D(p.table, 1, positionInLap(s, p.sMin, p.sMax, p.lap), p.smoothness);
}
double velocityFromTable_der(double s, const VelocityProfile& p, double der_s) {
    const Running function("TeKoLa.Roads.Functions.Derivatives.velocityFromTable_der");
    if (!p.useTable) return 0;
    // Folding shifts s by a constant within a lap, so der_s holds unchanged.
    return interpolateTable1D_der(p.table, 1, positionInLap(s, p.sMin, p.sMax, p.lap), p.smoothness, 1,
                                  der_s);
}

// Surface

SurfacePoints surfaceCharacteristic(int nu, int nv, bool multiColoured, double radius, double width,
                                    double banking) {
    const Running function(
        "road.road.surface.surface.surfaceCharacteristic_Unique'\"road.road.surface.surface\"'");
    const auto grid = [&] { return RealFillAllocate(0, {nu, nv}); };
    const SurfacePoints points{grid(), grid(), grid(),
                               multiColoured ? RealFillAllocate(0, {nu, nv, 3})
                                             : RealFillAllocate(0, {0, 0, 3})};
    // nu points leave nu - 1 steps, so the last row meets the first and closes the ring. nu and nv
    // must be at least 2, as 1 makes a divisor zero.
    const double dphi = divide(6.283185307179586, nu - 1, "6.283185307179586", "nu-1");
    const double dv = divide(width, nv - 1, "width", "nv-1");
    for (int i = 0; i < nu; i++) {
        for (int j = 0; j < nv; j++) {
            // Points across the road lie next to each other: with nv = 5, i = 2 and j = 3 give 13.
            const int point = i * nv + j;
            const double rho = radius - width / 2 + j * dv;
            points.X.data[point] = rho * std::sin(i * dphi);
            points.Y.data[point] = -rho * std::cos(i * dphi);
            points.Z.data[point] = (-width / 2 + j * dv) * std::sin(banking);
        }
    }
    return points;
}

}    // namespace roads
