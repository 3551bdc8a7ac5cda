#pragma once
#include "array_records.h"
#include "variables/vector.h"
#include <string>

// The circular road: s is the position along its centre line, w the distance from that line outwards. The
// functions take the number of a wheel too, but the road is the same for all.
namespace roads {

double positionInLap(double s, double sMin, double sMax, bool lap);

Vector middlePointOfCircularRoad(double s, double radius);
Vector headingDirection(double s, double w, double wheel, double radius);
Vector normal(double s, double w, double wheel, double radius, double banking);
Vector position(double s, double w, double wheel, double radius, double width, double banking);

// Target velocity, from a one-dimensional table or the same everywhere.
struct VelocityProfile {
    int table;
    int smoothness;
    double sMin, sMax;
    bool lap;    // the profile repeats from lap to lap
    bool useTable;
    double constantVelocity;
};
double velocity(double s, const VelocityProfile& profile);
double velocityFromTable_der(double s, const VelocityProfile& profile, double der_s);

double registerWheel(const std::string& name, const Vector& r0, bool flag);    // always -1

// Points of the surface to draw, nu along the road and nv across it.
struct SurfacePoints {
    RealArray X, Y, Z;
    RealArray C;    // colours; none unless multi-coloured
};
SurfacePoints surfaceCharacteristic(int nu, int nv, bool multiColoured, double radius, double width,
                                    double banking);

}    // namespace roads
