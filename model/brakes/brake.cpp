/*
 * Turns pedal travel into a braking torque at each wheel, and works out the masses, sizes and
 * displayed motion of disc and caliper. dependentParameters must come first, since the friction
 * needs its z_max. In a run, press writes the force on each brake, applyForces finds the slip
 * speed and from it the torque, and show derives further results from what these left behind.
 * start needs the force too, to choose the first deflection. Force and torque are references in
 * BrakeConnection, so a brake writes straight into fields of Brakes.
 */
#include "brakes/brakes.h"
#include "dsmodel/guards.h"
#include "dsmodel/relations.h"
#include "functions/smooth_sign.h"
#include "mechanics/mount.h"
#include "suspension/suspension_linkage.h"
#include "wheels/wheel.h"

BrakeCaliper::BrakeCaliper(const Name& name, const Colour& colour, const Real& reflection)
    : BodyShape(name, {sameAs(colour), sameAs(reflection)},
                {.bar = {.r_shape = {computed(), computed(), 0}, .lengthDirection = constant(0, -1, 0)},
                 .mass = {.r_CM_InLocal = parameter(false)},
                 .rMassOrigin = parameter(0),
                 .sphereDiameter = parameter(0.05),
                 .colourInertia = parameter(0, 0, 0),
                 .colourOfFrame = "color"}) {
    painted.colour = frameTranslation.painted.colour = colour;    // known before a run
}

Brake::Brake(const Name& name, const Brakes& brakes, const BrakeConnection& connection)
    : Component(name),
      brakes(brakes),
      connection(connection),
      leftWheel("leftWheel", "=true for the brake of a left wheel", parameter(connection.left)) {}

void Brakes::dependentParameters() {
    // The right brakes take over the gains of the left ones before the loop, because each brake
    // reads its gain through a reference to these fields.
    forceToBrake2 = forceToBrake1;
    forceToBrake4 = forceToBrake3;
    for (Brake* brake : all) brake->dependentParameters();
}

void Brake::dependentParameters() {
    brake.dependentParameters(connection.gain);
    // The disc comes first: caliperBody reads its signed length and its diameter.
    discShaft();
    caliperBody();
}
void BrakeFriction::dependentParameters(double maximumTorque) {
    tau_max = maximumTorque;
    friction.mue = mue;
    friction.cgeo = cgeo;
    friction.c = c;
    friction.d = d;
    friction.d_viscous = d_viscous;
    // Stretch at which the full torque is reached: by default 1000 / 100000 = 0.01 rad for a front
    // brake.
    friction.z_max = reciprocal(c) * tau_max;
}

void Brake::discShaft() {
    IDisc_yy = IDisc_yyShare * IDisc_xx;
    // Negative on the right side, so caliperBody takes absolute values for sizes but keeps the
    // sign for the caliper's place.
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
    discShapes.sizes();
}

void Brake::caliperBody() {
    caliper.r = onItsSide(rCaliper);
    caliper.r_shape.x = disc.length * besideDisc;
    caliper.r_shape.y = disc.outerDiameter * aroundDisc;
    caliper.length = std::fabs(disc.outerDiameter * lengthCaliper);
    caliper.width = std::fabs(disc.length * widthCaliper);
    caliper.height = std::fabs(disc.outerDiameter * heightCaliper);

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

// Motion

void Brakes::press(double pedalTravel) {
    y = Scale * pedalTravel;
    frontLine = gainFront * y;
    rearLine = gainRear * y;
    // The limit must be in place before the loop reads the lines. A travel of 0.1 gives y = 0.4 by
    // default: 400 N on a front brake, but 0.3 * 500 = 150 N on a rear one.
    wheel_4 = std::min<double>(rearLine, maxRear);
    wheel_3 = wheel_4;
    for (Brake* brake : all) brake->connection.force = brake->connection.gain * brake->connection.line;
}

// A brake that slips at the start is stretched as far as it goes.
void BrakeFriction::Element::start(const Real& force, const OwnRelations<3>& relations) {
    z = 0;
    if (!greater(relations[0], force, 0)) return;
    if (greater(relations[1], w_rel, z_max))
        z = z_max;
    else if (relation(relations[2], w_rel, Is::less, {-z_max, Expression(" -%1", z_max)}))
        z = -z_max;
}

// The torque follows the deflection and its speed until the brake slips.
double BrakeFriction::Element::torque(double force) {
    tau_max = std::max(0., force) * mue * cgeo;
    // The rate fades as z nears z_max in the direction of slip, which keeps the stretch bounded.
    // With z_max = 0.01, z = 0.005 and a sign of 1, w_rel = 2 gives a rate of 1.
    z.der = w_rel * (1 - reciprocal(z_max) * z * signOf(w_rel));
    // The limit covers stiffness and damping together; the viscous part is added after it and is
    // not limited.
    const double elastic = std::max(std::min(c * z + d * z.der, +tau_max), -tau_max);
    return -(elastic + d_viscous * w_rel);
}

void Brake::slide(const SuspensionLinkage& linkage, const Wheel& wheel) {
    const RealMatrix& carrier = caliper.body.frame_a.R.T;
    phi_b.der = mountSpeed(carrier, linkage.upright.upright.hubBearing_2.rates.der);
    brake.friction.w_rel = phi_b.der - wheel.rim.mass.w;
}
void Brake::start(const SuspensionLinkage& linkage, const Wheel& wheel) {
    // The friction element chooses its first deflection by w_rel, so the slip speed has to be
    // known here.
    slide(linkage, wheel);
    brake.friction.start(connection.force, relation);
    phi_frame = mountAngle(caliper.body.frame_a.R.T);
    phi_b = phi_frame;
}
void Brake::applyForces(const SuspensionLinkage& linkage, const Wheel& wheel) {
    slide(linkage, wheel);
    connection.torque = brake.friction.torque(connection.force);
}

void Brake::show(const Wheel& wheel) {
    BrakeFriction::Element& friction = brake.friction;
    // Positive while braking: w_rel = -50 and a torque of 400 give 20000 W.
    brake.lossPower = -friction.w_rel * connection.torque;
    friction.phi_rel = phi_b - wheel.rim.mass.phi;
    friction.slipAngle = friction.phi_rel - friction.z;
    phi_frame = mountAngle(caliper.body.frame_a.R.T);
    discShapes.turn(wheel.rim.mass.phi);

    const Frame& carrier = caliper.body.frame_a;
    const RealVector &toPads = caliper.frameTranslation.r, &disc_b = disc.shaftLength.fixedTranslation.r;
    reactionPoint = position(carrier, toPads);
    reactionPoint.der = velocity(carrier, toPads);
    discEnd = position(carrier, disc_b);
    discEnd.der = velocity(carrier, disc_b);
}
