/*
 * Gives the wheel's variables the names that its parts have for them at the places where they are
 * joined. Wheel::nameJoints builds three joints, at the hub, at the belt and on the road, and
 * passes them to WheelJoints, whose methods each name the connectors of one part. A joint says
 * where a connector is, how it moves and what it carries; variants such as carries, reaction or
 * without adapt it to the connector at hand. Names are put below the Inside and Name objects that
 * exist at the time, so the place of these objects in a method matters. The tyre's signals follow
 * last.
 */
#include "brakes/brake.h"
#include "mechanics/connector.h"
#include "wheels/wheel.h"

// What the parts of a wheel call the places where they are joined, and what they know of each other.

namespace {
// Exists during nameJoints. The wheel has to stay the first member, because carrier, phi, w and
// bus are initialised from it, and the three joints are given in the order in which they are
// declared.
struct WheelJoints {
    const Wheel& wheel;
    const Joint hub, belt, onRoad;
    const Frame& carrier = wheel.carrier;
    const Real& phi = wheel.rim.mass.phi;
    const RealWithDer& w = wheel.rim.mass.w;
    const WheelBus::ContactPoint& bus = wheel.bus.contactPoint;

    void rim() const;
    void tyreBelt() const;
    void force() const;
    void contact() const;
    void road() const;
    void air() const;
    void axes(const FrameRates& rates) const;
    void shapes() const;
    void buses() const;
    void summary() const;

    void revolute(const Joint& at, const RealOrientation& turned) const;
    void body(const Name& name, const Joint& at) const;
    Joint turns(Joint at) const;    // what is drawn there, with the wheel's angle
};
}    // namespace

Joint WheelJoints::turns(Joint at) const {
    // The joint is a copy, so the caller's one keeps its own acceleration and rates. The pointers
    // lead to the rim's visualiser, also for the belt, as both turn together.
    at.z_a = &wheel.rim.visualiser.z_a;
    at.rates = &wheel.rim.visualiser.rates;
    return at.carriesNothing();
}

// Behind this joint the wheel is only drawn.
void WheelJoints::revolute(const Joint& at, const RealOrientation& turned) const {
    Joint behind = turns(at);
    // The joint points into the given orientation, which therefore has to belong to the wheel and
    // not be a temporary.
    behind.T = &turned.T;
    behind.w = &turned.w;
    connectors("revolute", at.carriesNothing(), behind);
    // Names from here on belong to the joint itself; the connectors above were named at the level
    // of the part.
    const Name joint("revolute");
    alsoNamed("n", "Axis of rotation, resolved in frame_a [1]", Vector{1, 0, 0});
    alsoNamed("phi", phi);
    alsoNamed("w", w);
    alsoNamed("a", "Angular acceleration [rad/s2]", w.der);
    alsoNamed("axis.phi", phi);
    // The joint turns freely, so no torque passes through its flanges.
    for (const char* flange : {"axis.tau", "support.tau"}) alsoNamed(flange, flangeTorque, 0);
}

// Its inner copy lies in the same bearing.
void WheelJoints::body(const Name&, const Joint& at) const {
    static constexpr Description velocity{"Velocity of the body's frame, resolved in world frame [m/s]"};
    // The name in the parameter list is not read: the caller's temporary lives until the call
    // ends, and with it the place where these names are put.
    connector("internal.bearingFrame", at);
    alsoNamed("a", "Angular acceleration [rad/s2]", w.der);
    for (const char* part : {"", "internal"}) {
        const Name component(part);
        // The joint must have a velocity and an acceleration, since both are dereferenced. The
        // callers pass the hub and the belt, which get their accelerations in nameJoints.
        alsoNamed("v_0", *at.v_0);
        alsoNamed(Label("v_0").der(1), velocity, *at.a_0);
    }
    const Name copy("internal");
    alsoNamed("phi", phi);
    alsoNamed("w", w);
    alsoNamed("a", "Angular acceleration [rad/s2]", w.der);
}

void WheelJoints::rim() const {
    // The tyre side of the rim lies at the belt and carries the load that enters the offset.
    const Joint tyre = belt.carries(wheel.offset_a);
    // Named twice on purpose of place: here for the wheel, and below, after Inside, for the rim.
    bearingFlange("hubFlange", hub, phi);
    const Inside inside(wheel.rim);
    bearingFlange("hubFlange", hub, phi);
    bearingFlange("rimFlange", tyre, phi);

    // The offset leads from the belt to the hub.
    connectors("offset", tyre, hub);
    // The offset passes the force on unchanged, so its other end has the same force with the
    // opposite sign. The torque differs by the lever arm and has its own variable.
    alsoNamed("offset.frame_b.f", cutForce, wheel.offset_a.f, -1);
    alsoNamed("offset.frame_b.t", wheel.offset_b);
    // frame_a and the torque at frame_b need no names here, because offset_a and offset_b are
    // declared with them.
    connectors("offset.fixedTranslation", belt, hub);
    alsoNamed("offset.fixedTranslation.frame_b.f", cutForce, wheel.offset_a.f, -1);

    revolute(hub, wheel.rim.visualiser.frame);
    bearingFlange("mass.flange_a", hub.carries(wheel.rimCut).without(members::der_T), phi);
    body("mass", hub);
    // The belt has no such line, since beltAcceleration is declared with the matching name.
    alsoCopied("mass.internal.a_0", "Acceleration of the body's frame, resolved in world frame [m/s2]",
               *hub.a_0);
}

void WheelJoints::tyreBelt() const {
    const CutLoad& road = wheel.forceApplication.forceAndTorque.frame_b;
    const Inside inside(wheel.tyreBelt);
    // The belt sees the reverse of what the rim carries here. So rimFlangeTorque gets -1 below: 25
    // N.m to the rim are -25 at this flange.
    const Joint rim = belt.carries(wheel.offset_a).reaction();
    bearingFlange("rimFlange", rim, phi, wheel.rimFlangeTorque, -1);
    // The same on the outside, where the road's load acts and beltFlangeTorque is reversed.
    const Joint tyre = belt.carries(road).reaction();
    bearingFlange("beltFlange", tyre.without(members::der_T), phi, wheel.beltFlangeTorque, -1);

    revolute(belt, wheel.tyreBelt.beltVisualiser.frame);
    bearingFlange("beltMass.flange_a",
                  belt.carries(wheel.beltForce, wheel.beltTorque).without(members::der_T), phi);
    body("beltMass", belt);
    // Angle and speed are variables of the rim's mass; the belt turns with it and has none of its
    // own.
    alsoNamed("beltMass.phi", phi);
    alsoNamed("beltMass.w", w);
    alsoNamed("beltVisualiser.fz", wheel.bus.tyreForces.fz);
    alsoNamed("beltVisualiser.alpha", wheel.bus.tyreForces.alpha);
    alsoNamed("beltVisualiser.alphaMax", wheel.bus.tyreForces.alphaMax);
    alsoNamed("beltVisualiser.kappa", wheel.bus.tyreForces.kappa);
    alsoNamed("beltVisualiser.kappaMax", wheel.bus.tyreForces.kappaMax);
}

// The force on the tyre, from the axes of the contact point to those of the carrier.
void WheelJoints::force() const {
    const Wheel::ForceApplication& application = wheel.forceApplication;
    const CutLoad& frame_b = application.forceAndTorque.frame_b;
    const Inside inside(application);
    bearingFlange("beltFlange", belt.carries(frame_b), phi);
    connector("forceAndTorque.frame_b", belt);
    // frame_b holds the reversed force, so -1 gives back the force of the road on the tyre.
    alsoNamed("forceAndTorque.force", cutForce, frame_b.f, -1);
    alsoNamed("forceAndTorque.torque", cutTorque, frame_b.t, -1);
    alsoNamed("resolveForcesAndTorques.f_2", cutForce, frame_b.f, -1);
    // The torque about the axle is not in frame_b, where it is 0. It comes from beltFlangeTorque:
    // for 30 N.m from the road this is -30, and the sign makes it 30 again.
    alsoNamed(Label("resolveForcesAndTorques.t_2").element(1), cutTorque, wheel.beltFlangeTorque, -1);
    alsoNamed(Label("resolveForcesAndTorques.t_2").element(2), cutTorque, frame_b.t.y, -1);
    alsoNamed(Label("resolveForcesAndTorques.t_2").element(3), cutTorque, frame_b.t.z, -1);
    connector("resolveForcesAndTorques.frame_1", onRoad.carriesNothing());
    connector("resolveForcesAndTorques.frame_2", hub.carriesNothing());
    alsoNamed("tyreForces", wheel.bus.tyreForces);
}

void WheelJoints::contact() const {
    const FindContactPoint& point = wheel.contact.findContactPoint;
    const Inside inside(wheel.contact);
    bearingFlange("hubFlange", hub.carriesNothing(), phi);
    connector("contactFrame", onRoad.carriesNothing());

    // u is the depth before the limits, and the bus has the one after them. The test for contact
    // starts from the same unlimited depth.
    alsoNamed("penetrationDepth.u", point.dr);
    alsoNamed("penetrationDepth.y", bus.penetrationDepth);
    alsoNamed("inContact.u", point.dr);
    alsoNamed("inContact.y", bus.contact);
    alsoNamed("frictionCoefficient.s", point.s);
    alsoNamed("frictionCoefficient.w", point.w);
    alsoNamed("frictionCoefficient.mue", bus.mue);
    alsoCopied("frictionCoefficient.wheelID", nullptr, wheel.contact.wheelIdentifier);
    alsoNamed("resolveInContactFrame.R", point.contactFrame);
    connector("resolveInContactFrame.frameInput", Joint(point.contactFrame).copies(members::axes));
    // The speeds at the contact point are already on the bus, so the resolved vector is named
    // element by element, forward and sideways.
    alsoNamed(Label("resolveInContactFrame.r_2").element(1), bus.v_x);
    alsoNamed(Label("resolveInContactFrame.r_2").element(2), bus.v_y);
    alsoNamed("contactPointVis.r_0", point.rG_0);
    alsoNamed("contactPointVis.R", point.contactFrame);
}

void WheelJoints::road() const {
    const FindContactPoint& point = wheel.contact.findContactPoint;
    const Inside inside(point);
    connector("frame", hub.carriesNothing());
    // The first row of the carrier's T is its x axis in the world frame, and this is the axle.
    alsoNamed("n_spin", carrier.R.T.e_x);
    alsoNamed("gamma", bus.gamma);
    // The same two coordinates on the road that the friction coefficient gets as s and w in
    // contact().
    alsoNamed(Label("swz").element(1), point.s);
    alsoNamed(Label("swz").element(2), point.w);
    alsoNamed("contactFrame.r_0", point.rG_0);
    // The line starts at the wheel's centre, and the contact point serves as the point that fixes
    // the plane.
    alsoNamed("linePlaneIntersection.r0Line", carrier.r_0);
    alsoNamed("linePlaneIntersection.r0Plane", point.rG_0);
}

// Its frame names the reaction to the forces of the air.
void WheelJoints::air() const {
    const Wheel::Summary& air = wheel.summary;
    const Inside inside(wheel.aerodynamics);
    // Both frames stand for the same place at the hub, one for the aerodynamics and one for their
    // inner model. The elements are in the order of the carrier's axes: axle, along the wheel, up.
    for (const char* frame : {"chassisFrame", "ideal3D.chassisFrame"}) {
        connector(frame, hub);
        const Name component(frame);
        alsoNamed(Label("f").element(1), cutForce, air.fDrag, -1);
        alsoNamed(Label("f").element(2), cutForce, air.fLat, -1);
        alsoNamed(Label("f").element(3), cutForce, air.fLift, -1);
    }

    // The force comes from the centre of pressure.
    connector("ideal3D.toCoP.frame_a", hub);
    // The centre of pressure is where show places the arrows of the air's force.
    connector("ideal3D.toCoP.frame_b", hub.at(wheel.aerodynamics.ideal3D.aeroForceXYZ.r_0));
    alsoCopied("ideal3D.toCoP.frame_a.t", cutTorque, wheel.aerodynamics.torque);
    // The two ends of the lever have opposite forces: a drag of -60 N is 60 at frame_a and -60 at
    // frame_b.
    for (const auto& [f, sign] :
         {std::pair(Label("ideal3D.toCoP.frame_a.f"), -1), {"ideal3D.toCoP.frame_b.f", 1}}) {
        alsoCopied(f.element(1), cutForce, air.fDrag, sign);
        alsoCopied(f.element(2), cutForce, air.fLat, sign);
        alsoCopied(f.element(3), cutForce, air.fLift, sign);
    }
    connector("ideal3D.absoluteVelocity.frame_a", hub.carriesNothing());
    // The speed over ground, without the wind; v_rel_0 is this less the velocity of the
    // atmosphere.
    alsoNamed("ideal3D.absoluteVelocity.v", carrier.r_0.der);
    // The inner frame needs no such line, as the torque is declared with that name.
    alsoNamed("chassisFrame.t", wheel.aerodynamics.torque);
    alsoNamed("ideal3D.fDrag", air.fDrag);
    alsoNamed("ideal3D.fLat", air.fLat);
    alsoNamed("ideal3D.fLift", air.fLift);
}

// What is drawn lies on frames that carry nothing.
void WheelJoints::shapes() const {
    // Drops the axes from a turned joint, or the same orientation would be named twice.
    const auto turned = [this](const Joint& at) {    // their axes have this name already
        return turns(at).without(members::axes);
    };
    const Joint drawnOnRoad = onRoad.carriesNothing();
    const PressureCentre& centre = wheel.aerodynamics.ideal3D.centre;
    // The rim's frame has the names of its rates, too.
    connector("rim.visualiser.frame", turned(hub).without(members::der_T | members::der_w));
    // Unlike the rim's frame, this one still has to be given the rates.
    connector("tyreBelt.beltVisualiser.frame", turned(belt));
    connector("forceApplication.forceXYZ.frame_a", drawnOnRoad);
    connector("contact.contactPointVis.frame_a", drawnOnRoad);
    // Uses the same point as the lever in air(), but without the force, since arrows load nothing.
    const Joint pressure = hub.at(wheel.aerodynamics.ideal3D.aeroForceXYZ.r_0).carriesNothing();
    connector("aerodynamics.ideal3D.aeroForceXYZ.frame_a", pressure);
    alsoNamed("aerodynamics.ideal3D.toCoP.r", centre.r0CP);
}

// The parts that put something on the wheel's bus, or read it there.
void WheelJoints::buses() const {
    // Each of these parts knows the bus by its own name, but there is just one bus for the wheel.
    for (const char* bus : {"rim.wheelBus", "tyreBelt.wheelBus", "contact.wheelBus", "tyreForces.wheelBus",
                            "forceApplication.wheelBus"})
        alsoNamed(bus, wheel.bus);
}

// The carrier's axes, and how they turn.
void WheelJoints::axes(const FrameRates& rates) const {
    // Names one row of the carrier's T and its first derivative; i counts from 1, as in the
    // labels.
    const auto row = [](int i, const RealVector& axis, const RealVector& der) {
        alsoNamed(Label("systemMass.T").element(i), axis);
        alsoNamed(Label("systemMass.T").der(1).element(i), der);
    };
    row(1, carrier.R.T.e_x, rates.der.e_x);
    row(2, carrier.R.T.e_y, rates.der.e_y);
    row(3, carrier.R.T.e_z, rates.der.e_z);
    // Of the second derivative, two elements of the last row are named, those along y and z.
    const Label lastRow = Label("systemMass.T").der(2).element(3);
    alsoCopied(lastRow.element(2), nullptr, rates.der2.e_z.y);
    alsoCopied(lastRow.element(3), nullptr, rates.der2.e_z.z);

    // Starts from an empty joint and borrows just the accelerations of the hub; the rates are
    // added below.
    Joint moves;    // its place and axes have this name already
    moves.a_0 = hub.a_0;
    moves.z_a = hub.z_a;
    connector("systemMass.frame_resolve", moves.turns(rates).copies(members::der_T));
}

void WheelJoints::summary() const {
    const Inside inside(wheel.summary);
    alsoNamed("phi", phi);
    alsoNamed("w", w);
    alsoNamed("gamma", bus.gamma);
    alsoNamed("mue", bus.mue);
    alsoNamed("v_x", bus.v_x);
    alsoNamed("v_y", bus.v_y);
    alsoNamed("tyreRadius", bus.tyreRadius);
    alsoNamed("spinVelocity", bus.spinVelocity);
    alsoNamed("penetrationDepth", bus.penetrationDepth);
    alsoNamed("penetrationVelocity", bus.penetrationVelocity);
    // The pressure comes from the tyre forces and not from the wheel's own member of that kind.
    alsoNamed("tyrePressure", wheel.tyreForces.inflationPressure);
    alsoNamed(Name(""), wheel.bus.tyreForces);
}

void Wheel::nameJoints(const Brake& brake, const FrameRates& rates) {
    // Hub and belt sit on one carrier and share the angular acceleration. Their linear
    // accelerations differ by the offset, so the belt brings its own.
    const RealVector &a_0 = brake.caliper.body.a_0, &z_a = brake.caliper.body.z_a;
    const FindContactPoint& point = contact.findContactPoint;
    // Not const, because the velocity of the contact is attached next. It is kept as a pointer
    // into the contact.
    Joint onRoad(point.rG_0, point.contactFrame);
    onRoad.v_0 = &contact.velocity;
    // Takes the joint by value and returns the completed one. It refers to the rates and to z_a,
    // so it is meant for use within this call.
    const auto turning = [&](Joint joint, const RealVector& acceleration) {
        return joint.accelerates(acceleration, z_a).turns(rates).copies(members::der_T);
    };
    const WheelJoints joints{*this, turning(carrier, a_0),
                             turning({tyreBelt.r_0, carrier.R}, beltAcceleration), onRoad};
    // Has to come before the calls below, whose names are put under this wheel.
    const Inside inside(*this);
    joints.rim();
    joints.tyreBelt();
    joints.force();
    joints.contact();
    joints.road();
    joints.air();
    joints.axes(rates);
    joints.shapes();
    joints.buses();
    joints.summary();
    tyreForces.nameSignals();
}
