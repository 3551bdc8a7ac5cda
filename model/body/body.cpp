#include "body/body.h"

void Body::airForces() {
    aerodynamics.Ay = aerodynamics.Ad;
    aerodynamics.Al = aerodynamics.Ad;
    aerodynamics.aeroForceXYZ.scale = aerodynamics.centre.scale;
}

void Body::masses() {
    mass.bodyParameters(systemMass, world);
    mass.driverParameters(systemMass, world);
}

void Body::displaySizes() {
    visualiser.carLineCoordinate.sizes(0.5, world);
    visualiser.carLineCoordinate.letters();
}
