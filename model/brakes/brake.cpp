#include "brakes/brakes.h"
#include "dsmodel/guards.h"

BrakeCaliper::BrakeCaliper(const Name& name)
    : BodyShape(name, {.bar = {.r_shape = {computed(), computed(), 0}, .lengthDirection = constant(0, -1, 0)},
                       .mass = {.r_CM_InLocal = parameter(false)},
                       .rMassOrigin = parameter(0),
                       .sphereDiameter = parameter(0.05),
                       .colourInertia = parameter(0, 0, 0)}) {}

Brake::Brake(const Name& name, const Brakes& brakes, bool left)
    : Component(name),
      brakes(brakes),
      leftWheel("leftWheel", "=true for the brake of a left wheel", parameter(left)) {}

void Brakes::gains() {
    forceToBrake2 = forceToBrake1;
    forceToBrake4 = forceToBrake3;
}

void Brake::friction(double maximumTorque) { brake.dependentParameters(maximumTorque); }
void BrakeFriction::dependentParameters(double maximumTorque) {
    tau_max = maximumTorque;
    friction.mue = mue;
    friction.cgeo = cgeo;
    friction.c = c;
    friction.d = d;
    friction.d_viscous = d_viscous;
    friction.z_max = reciprocal(c) * tau_max;
}

void Brake::discShaft() {
    IDisc_yy = IDisc_xx / 2;
    disc.length = onItsSide(thickness);
    disc.outerDiameter = outerDiameter;
    disc.innerDiameter = innerDiameter;
    disc.m = mDisc;
    disc.r_CM = onItsSide(rCM);
    disc.I_xx = IDisc_xx;
    disc.I_yy = IDisc_yy;
    disc.m_Thermal = mDisc;
    disc.SpecificHeat = DiscSpecificHeat;
    disc.T = T_start;
    disc.dependentParameters(brakes.world);
    disc.body.enter(brakes.systemMass);
}

void Brake::caliperPlace() {
    caliper.r = onItsSide(rCaliper);
    caliper.r_shape.x = disc.length * 0.55;
    caliper.r_shape.y = disc.outerDiameter * 0.55;
    caliper.length = std::fabs(disc.outerDiameter * 0.3);
    caliper.width = std::fabs(disc.length * 1.5);
    caliper.height = std::fabs(disc.outerDiameter * 0.9);
}

void Brake::caliperBody() {
    rCaliper_CM = rCaliper;
    Mass& mass = caliper.mass;
    mass.m = mCaliper;
    mass.r_CM = onItsSide(rCaliper_CM);
    mass.inertia.I_11 = ICaliper_11;
    mass.inertia.I_22 = ICaliper_22;
    mass.inertia.I_33 = ICaliper_33;
    mass.inertia.I_21 = ICaliper_21;
    mass.inertia.I_31 = ICaliper_31;
    mass.inertia.I_32 = ICaliper_32;
    mass.n_x = onItsSide(n_x);
    mass.n_y = onItsSide(n_y);
    caliper.dependentParameters(brakes.systemMass, brakes.world);
    caliper.bodyAnimateInertia = caliper.animateInertia;
}
