#include "body/body.h"
#include "system/atmosphere.h"

void Body::airForces() {
    aerodynamics.Ay = aerodynamics.Ad;
    aerodynamics.Al = aerodynamics.Ad;
    aerodynamics.aeroForceXYZ.scale = aerodynamics.centre.scale;
    toPressureCentre.span(aerodynamics.centre.r0CP, world);
}

void Body::masses() {
    mass.bodyParameters(systemMass, world);
    mass.driverParameters(systemMass, world);
}

void Body::displaySizes() {
    visualiser.carLineCoordinate.sizes(0.5, world);
    visualiser.carLineCoordinate.letters();
}

void Body::showAir(const Atmosphere& air) {
    const Vector v = v_rel;
    airSummary.speed = length(v);
    airSummary.angle = std::atan2(v.y, v.x);
    airSummary.pressure = air.rho / 2 * dot(v, v);
    airSummary.power = dot(airCut.f, v);
}

void Body::resistAir(const Atmosphere& air, const Frame& chassis) {
    v_rel_0 = chassis.r_0.der - air.v;
    const Vector v = chassis.R.T * v_rel_0;
    v_rel = v;

    const Aerodynamics& a = aerodynamics;
    const double along = air.rho / 2 * v.x * std::abs(v.x), across = air.rho / 2 * v.y * std::abs(v.y);
    const Vector f{along * a.Ad * a.Cd, across * a.Ay * a.Cy, along * a.Al * a.Cl};
    store(airCut, Load<double>{f, cross(a.centre.r0CP, f)});
}
