/*
 * Derives width, radius and reference areas from the tyre size and hands them with the
 * coefficients to ideal3D; another tyre size needs another call.
 */
#include "wheels/wheel_aerodynamics.h"
#include <numbers>

void WheelAerodynamics::dependentParameters(const RealVector& itsTyreSize) {
    tyreSize = itsTyreSize;
    width = tyreSize.x * 0.001;
    radius = width * 0.01 * tyreSize.y + tyreSize.z * 0.0127;
    Cl = Cd;

    ideal3D.Cd = Cy;
    ideal3D.Cy = Cd;
    ideal3D.Cl = Cl;
    ideal3D.Ad = radius * 2 * std::numbers::pi;
    ideal3D.Ay = radius * 2 * width;
    ideal3D.Al = ideal3D.Ay;
    ideal3D.centre = centre;
    ideal3D.aeroForceXYZ.scale = ideal3D.centre.scale;
}
