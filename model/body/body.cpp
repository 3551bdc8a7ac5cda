/*
 * Computes the load of the air on the body and the values that are shown of it. applyForces()
 * finds the velocity against the air and stores it with the load; show() and showAir() read both,
 * so they have to come after it.
 */
#include "body/body.h"
#include "system/atmosphere.h"

void Body::dependentParameters() {
    // One reference area serves all three directions.
    aerodynamics.Ay = aerodynamics.Ad;
    aerodynamics.Al = aerodynamics.Ad;
    aerodynamics.aeroForceXYZ.scale = aerodynamics.centre.scale;
    aerodynamics.CoPShape.centre();
    toPressureCentre.span(aerodynamics.centre.r0CP, world);
    mass.dependentParameters(systemMass, world);
    sensors.dependentParameters(world);
    visualiser.carLineCoordinate.sizes(0.5, world);
    visualiser.carLineCoordinate.letters();
}

void Body::showAir(const Atmosphere& air) {
    const Vector v = v_rel;
    airSummary.speed = length(v);
    airSummary.angle = std::atan2(v.y, v.x);
    airSummary.pressure = air.rho / 2 * dot(v, v);
    // A force of 86.4 N along x at 20 m/s takes 1728 W.
    airSummary.power = dot(airCut.f, v);
}

void Body::show(const Atmosphere& air, const FrameAcceleration<double>& a) {
    const Frame& chassis = sensors.chassis;
    sensors.velocitySensor.moveWith(chassis.R, a.z_a);
    sensors.accelerationSensor.showAxes(chassis.R, a.z_a);
    der_zChassis = sensors.accelerationSensor.rates.z_a;
    sensors.show(a);
    showAir(air);
    const Vector toCentre = aerodynamics.centre.r0CP;
    pressureCentre.moveWith(chassis, a, toCentre);
    aerodynamics.aeroForceXYZ.point(position(chassis, toCentre), chassis.R, -1 * airCut.f);
    visualiser.carLineCoordinate.placeLetters();
}

void Body::applyForces(const Atmosphere& air) {
    const Frame& chassis = sensors.chassis;
    v_rel_0 = chassis.r_0.der - air.v;
    // The transposed rotation turns the world vector into chassis axes, in which the coefficients
    // apply.
    const Vector v = chassis.R.T * v_rel_0;
    v_rel = v;

    const Aerodynamics& a = aerodynamics;
    // v * |v| keeps the sign, which a square would lose: -20 m/s gives -400. With a density of
    // 1.2, 20 m/s gives 240 Pa.
    const double along = air.rho / 2 * v.x * std::abs(v.x), across = air.rho / 2 * v.y * std::abs(v.y);
    const Vector f{along * a.Ad * a.Cd, across * a.Ay * a.Cy, along * a.Al * a.Cl};
    // The load refers to the chassis origin, so the force at the pressure centre adds its lever
    // arm as a torque.
    store(airCut, Load<double>{f, cross(a.centre.r0CP, f)});
}
