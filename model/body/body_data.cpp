/*
 * Sets the given masses, inertias, positions and air coefficients of one car, before
 * Body::dependentParameters() spreads them.
 */
#include "body/body.h"

void designBody(Body& body) {
    BodyMass& mass = body.mass;
    mass.m = 63.4;    // with bodywork, fuel, battery, radiator and differential
    mass.I_11 = 5;
    mass.I_22 = 18;
    mass.I_33 = 20;
    mass.r_CM = {-0.8622, 0.0155, 0};
    mass.mDriver = 68;
    mass.IDriver_11 = 2.5;
    mass.IDriver_22 = 6;
    mass.IDriver_33 = 5;
    mass.rCMDriver = {-0.82, 0, 0.05};
    mass.driver.colourInertia.y = 0;
    mass.driver.colourInertia.z = 230;

    body.aerodynamics.Cd = 0.6;
    // The areas Ay and Al are missing here because they are derived from this one.
    body.aerodynamics.Ad = 0.6;
    body.aerodynamics.Cy = 0.8;
    body.aerodynamics.centre.r0CP = {-1.1, 0, 0.2};
}
