/*
 * Computes the sizes, forces and rotation of one wheel. dependentParameters derives the radii and
 * hands them to contact, tyre and aerodynamics. In a step, move updates the contact, and
 * applyForces finds load, slip forces and air forces and turns the road's share into the axes of
 * the carrier. What acts about the axle is kept apart in beltFlangeTorque, from which spin gets
 * the angular acceleration; the rest goes to the carrier through the load template in the header.
 * publish and show pass the results to the bus and to the drawing.
 */
#include "wheels/wheel.h"
#include "brakes/brake.h"
#include "dsmodel/guards.h"
#include "functions/limits.h"
#include "system/atmosphere.h"

Wheel::Wheel(const Name& name, const World& world, WheelBus& bus, int number)
    : Component(name),
      world(world),
      bus(bus),
      left(number % 2),
      contact("contact", *this, number),
      tyreForces("tyreForces", *this) {
    // publish has no line for the tyre radius, because it is tied to the contact point's z here.
    connect(contact.findContactPoint.z, bus.contactPoint.tyreRadius);
}

void Wheel::dependentParameters(double velocity) {
    // Has to come first: the initial angular velocity, the contact and the tyre below use the
    // radii and the width that it sets.
    radii();
    v_start = velocity;
    rim.w_start = reciprocalRadius * v_start;
    rim.dependentParameters();
    forceApplication.forceAndTorque.N_to_m = world.defaultN_to_m;
    forceApplication.forceAndTorque.Nm_to_m = world.defaultNm_to_m;
    tyreBelt.dependentParameters();
    contact.radii(rUnloaded);
    contact.contactPointVis.sizes(contact.axisLength, world);
    tyre();
}

void Wheel::radii() {
    // With the size 180, 55, 13 the width is 0.18 m, the rim radius 13 * 0.0127 = 0.1651 m and the
    // unloaded radius 0.18 * 0.55 + 0.1651 = 0.2641 m. The factor 0.0127 is half an inch in
    // metres, which makes a radius of the diameter.
    width = tyreSize.x * 0.001;
    rRim = tyreSize.z * 0.0127;
    rUnloaded = width * 0.01 * tyreSize.y + rRim;
    rStart = rUnloaded * rollingRadius;
    reciprocalRadius = reciprocal(rStart);
}

void Wheel::tyre() {
    // The tyre gets its own copies of these values, so they have to be set before its
    // dependentParameters runs.
    tyreForces.pureSlipCalculation = pureSlipCalculation;
    tyreForces.rUnloaded = rUnloaded;
    tyreForces.rRim = rRim;
    tyreForces.width = width;
    tyreForces.dependentParameters();
    tyreForces.constants();
    aerodynamics.dependentParameters(tyreSize);
    aerodynamics.ideal3D.CoPShape.centre();
    m = mRim + mTyre;
    inflationPressure = tyreForces.data.pi0;
}

void Wheel::startValues(const Road& road) {
    contact.startValues(road);
    // Needs w_start from dependentParameters, so that the wheel begins by rolling at the given
    // speed.
    rim.mass.w = rim.w_start;
}

// ---- Motion ----

void Wheel::check() const {
    rim.mass.checkMass();
    tyreBelt.beltMass.checkMass();
    // checkLimits takes the upper limit first, whereas limited in press takes the lower one first.
    checkLimits(contact.penetrationDepth.uMax, contact.penetrationDepth.uMin);
    checkLimits(tyreForces.gammaMax, tyreForces.gammaMin);
}

void Wheel::move(ModelCallArguments& call, const Road& road) {
    contact.place(call, road);
    contact.move(call, road);
}

void Wheel::applyForces(const Road& road, const Atmosphere& atmosphere) {
    // The order matters: handOn reads the force and torque that press leaves in f_1 and t_1.
    press(road);
    handOn();
    air(atmosphere);
}

void Wheel::press(const Road& road) {
    forceApplication.resolveForcesAndTorques.f_1.z =
        tyreForces.verticalDynamics.load(contact.findContactPoint.z, contact.findContactPoint.der_z);
    // A camber beyond a limit counts as that limit for the slip forces; the bus keeps the
    // unlimited value.
    tyreForces.slipForces.gamma = limited(bus.contactPoint.gamma, tyreForces.gammaMin, tyreForces.gammaMax);
    tyreForces.slipForces.forces(road.mue);
}

// The forces at the contact point, as they act at the carrier. What turns the wheel does not reach it.
void Wheel::handOn() {
    auto& road = forceApplication.resolveForcesAndTorques;
    // Leads from the axes of the contact point through the world frame to those of the carrier.
    const Matrix R = carrier.R.T * transpose(contact.findContactPoint.contactFrame.T);
    road.r = carrier.R.T * (carrier.r_0 - contact.findContactPoint.rG_0);
    // r points from the contact point to the centre, so f x r is the moment of the force about the
    // centre. With f = (0, 100, 0) N and r = (0, 0, 0.3) m it adds 30 N.m about the axle.
    const Vector f = R * road.f_1, t = R * road.t_1 + cross(f, road.r);
    forceApplication.forceAndTorque.frame_b.f = -1 * f;
    forceApplication.forceAndTorque.frame_b.t = {0, -t.y, -t.z};
    // The 30 N.m of the example become -30 here. They are missing from frame_b.t, or they would
    // load the carrier as well as turn the wheel.
    beltFlangeTorque = -t.x;
}

static double pressure(const Atmosphere& atmosphere, double v) {
    // v * |v| keeps the sign of v, so the result opposes the motion: with rho = 1.2, a speed of 10
    // gives -60 and -10 gives 60.
    return -0.5 * atmosphere.rho * v * std::abs(v);
}

// The x axis is the axle, so drag comes from the wind across the wheel.
void Wheel::air(const Atmosphere& atmosphere) {
    const Aerodynamics& data = aerodynamics.ideal3D;
    aerodynamics.v_rel_0 = carrier.r_0.der - atmosphere.v;
    const Vector v = carrier.R.T * aerodynamics.v_rel_0;
    aerodynamics.v_rel = v;
    summary.fDrag = pressure(atmosphere, v.x) * data.Ad * data.Cd;
    summary.fLift = pressure(atmosphere, v.x) * data.Al * data.Cl;
    summary.fLat = pressure(atmosphere, v.y) * data.Ay * data.Cy;
    // f x r is the negative of the moment r x f about the carrier; Wheel::load turns the sign
    // back.
    aerodynamics.torque = cross(Vector{summary.fDrag, summary.fLat, summary.fLift}, data.centre.r0CP);
}

// Belt, disc and rim turn together.
void Wheel::spin(Brake& brake) {
    const Real& brakeTorque = brake.connection.torque;
    const Real &belt = tyreBelt.beltMass.internal.inertia.I_11, &disc = brake.disc.body.internal.inertia.I_11,
               &ring = rim.mass.internal.inertia.I_11, &z = brake.caliper.body.z_a.x;
    // w is measured against the carrier, so the carrier's own acceleration z is added: J * (w.der
    // + z) = -(beltFlangeTorque + brakeTorque). With J = 2, torques of -30 and 10 and z = 1, tau
    // is 18 and w.der is 9.
    const double J = belt + disc + ring, tau = -(beltFlangeTorque + J * z + brakeTorque);
    // Without inertia the equation has no solution for w.der, so this is reported before the
    // division.
    if (J == 0) {
        modelScalarSystemError(
            Expression("%1", rim.mass.w.der),
            Expression(" -(%1+%2*%5+%3*%5+%4*%5+%6)", beltFlangeTorque, belt, disc, ring, z, brakeTorque),
            Expression("%1+%2+%3", belt, disc, ring), tau, J,
            ScalarSystem::alwaysSingular | ScalarSystem::isError);
    }
    rim.mass.w.der = tau / J;

    const double acceleration = rim.mass.w.der + z;
    beltTurns = belt * acceleration;
    brake.discTurns = disc * acceleration;
    rimTurns = ring * acceleration;
    // The rim flange carries the brake's torque and what disc and rim need to turn. If, in the
    // example, disc and rim have inertias of 0.5 and 1, that is 10 + 5 + 10 = 25.
    rimFlangeTorque = brakeTorque + brake.discTurns + rimTurns;
    turnHub(brake);
}

void Wheel::turnHub(Brake& brake) {
    // Needs rimTurns, rimFlangeTorque and discTurns of the same step. After spin the two hub
    // torques are opposite: -15 and 15 in the example.
    hubFlangeTorque = rimTurns - rimFlangeTorque;
    brake.hub.torque = brake.connection.torque + brake.discTurns;
}

void Wheel::changeStates() {
    rim.mass.phi.der = rim.mass.w;
    tyreForces.slipForces.changeStates();
}

void Wheel::publish(const Road& road) {
    contact.penetration();
    bus.beltConnector.w_x = rim.mass.w;
    bus.contactPoint.spinVelocity = rim.mass.w;
    bus.contactPoint.mue = road.mue;
    bus.hubData.phi = rim.mass.phi;
    bus.hubData.w = rim.mass.w;
    bus.tyreForces.fz_external = tyreForces.fz_external;
}

void Wheel::ForceApplication::ForceAndTorque::arrows() {
    const Vector t = reciprocal(Nm_to_m) * Vector(frame_b.t);
    // The scale is in newtons per metre, hence the reciprocal: 2500 N at 1000 N/m give an arrow of
    // 2.5 m.
    f_in_m = reciprocal(N_to_m) * Vector(frame_b.f);
    t_in_m.y = t.y;
    t_in_m.z = t.z;
}

void Wheel::show(const Vector& der_w) {
    rim.R_rel = planarRotation({1, 0, 0}, rim.mass.phi, rim.mass.w);
    tyreBelt.R_rel = rim.R_rel;
    const Matrix turned = rim.R_rel.T;
    // The carrier's angular velocity is first resolved in the turned axes, as the two can be added
    // only in the same axes.
    rim.visualiser.frame = Orientation{turned * carrier.R.T, turned * carrier.R.w + rim.R_rel.w};
    tyreBelt.beltVisualiser.frame = Orientation(rim.visualiser.frame);

    FindContactPoint& point = contact.findContactPoint;
    point.r0 = carrier.r_0;
    auto& road = forceApplication.resolveForcesAndTorques;
    road.R = relativeRotation(point.contactFrame, carrier.R);
    road.r_0 = carrier.r_0 - point.rG_0;
    forceApplication.forceXYZ.point(point.rG_0, point.contactFrame, road.f_1);
    Aerodynamics& air = aerodynamics.ideal3D;
    air.aeroForceXYZ.point(position(carrier, air.centre.r0CP), carrier.R,
                           {summary.fDrag, summary.fLat, summary.fLift});
    tyreBelt.beltVisualiser.paint(bus.tyreForces, road.f_1.z);
    forceApplication.forceAndTorque.arrows();
    contact.findContactPoint.meetRoad(carrier.r_0, bus.contactPoint.gamma);
    tyreForces.slipForces.aligningTorque.digressiveFriction();

    RimVisualiser& turning = rim.visualiser;
    turning.z_a = angularAcceleration(carrier, der_w, rim.R_rel, Vector{rim.mass.w.der, 0, 0});
    turning.rates.move(turning.frame);
    turning.rates.accelerate(turning.frame, turning.z_a);
}

void Wheel::weigh() {
    // The belt lies at minus the offset from the carrier; beltOn and load use the same sign.
    const Vector offset = rim.offset.fixedTranslation.r;
    tyreBelt.r_0 = position(carrier, -1 * offset);
    tyreBelt.r_0.der = velocity(carrier, -1 * offset);
    rim.mass.addTo(systemMass, carrier);
    tyreBelt.beltMass.addTo(systemMass, tyreBelt.r_0, carrier.R.T);
}
