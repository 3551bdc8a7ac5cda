/*
 * Fills in the tyre coefficients of this car and the size at which the centre of pressure is
 * drawn. designWheel passes the same TyreData through four functions, for longitudinal force,
 * lateral force, torques, and radius with relaxation. No coefficient is set in two of them, so
 * their order does not matter.
 */
#include "wheels/wheel.h"

// Coefficients that are not listed are 0 or 1: the tyre is the same on both sides.

static void longitudinalForce(TyreData& tyre) {
    tyre.PCX1 = 1.6;
    tyre.PDX1 = 1.05;
    tyre.PDX2 = -1.05;
    tyre.PEX1 = -0.1;
    tyre.PKX1 = 24;
    tyre.PKX3 = -0.2;
    tyre.RBX1 = 14;
    tyre.RBX2 = 12;
    tyre.RCX1 = 1.05;
    tyre.REX1 = -0.3;
}

static void lateralForce(TyreData& tyre) {
    tyre.PCY1 = 1.4;
    tyre.PDY1 = 1;
    tyre.PDY2 = -1;
    tyre.PDY3 = 3;
    tyre.PEY1 = -0.3;
    tyre.PKY1 = -7.5;
    tyre.PKY2 = 0.5;
    tyre.PKY3 = 0.5;
    tyre.PKY4 = 2;
    tyre.PKY6 = -0.9;
    tyre.RBY1 = 12;
    tyre.RBY2 = 9;
    tyre.RCY1 = 1.05;
    tyre.REY1 = -0.3;
    tyre.RVY4 = 10;
    tyre.RVY5 = 1.9;
    tyre.RVY6 = 10;
}

static void torques(TyreData& tyre) {
    tyre.QBZ1 = 9;
    tyre.QBZ9 = 10;
    tyre.QCZ1 = 1.15;
    tyre.QDZ1 = 0.11;
    tyre.QDZ8 = -0.05;
    tyre.QEZ1 = -1.5;
    tyre.SSZ2 = 0.02;
    tyre.QSX2 = 0.5;
    tyre.QSX3 = 0.1;
    tyre.QSY1 = 0.018;
    tyre.QSY3 = 0.0015;
    tyre.QSY4 = 0.0001;
    tyre.QSY7 = 0.1;
    tyre.QSY8 = -0.4;
}

static void radiusAndRelaxation(TyreData& tyre) {
    tyre.PFZ1 = 0.7;
    tyre.QREO = 1;
    tyre.Breff = 8;
    tyre.Dreff = 0.1;
    tyre.Freff = 0.05;
    tyre.PTX1 = 2;
    tyre.PTX3 = -0.5;
    tyre.PTY1 = 1.6;
    tyre.PTY2 = 0.5;
}

// Has to run before Wheel::dependentParameters, which hands the centre of pressure with this
// diameter on to ideal3D.
void designWheel(Wheel& wheel) {
    TyreData& tyre = wheel.tyreForces.data;
    longitudinalForce(tyre);
    lateralForce(tyre);
    torques(tyre);
    radiusAndRelaxation(tyre);
    wheel.aerodynamics.centre.sphereDiameter = 0.05;
}
