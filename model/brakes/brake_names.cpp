/*
 * Gives values that the model already holds further names, one for each place where the parts of a
 * brake are joined; no force or motion is computed here. Brake::nameJoints describes three places,
 * the hub, the pads and the end of the disc, and BrakeJoints then names what caliper, friction and
 * disc have there. Brakes::nameSignals does the same for the line forces. The Inside and Name
 * objects look unused, but names given while they live lie below the part they stand for, so their
 * scope matters.
 */
#include "brakes/brakes.h"
#include "mechanics/connector.h"
#include "suspension/suspension_linkage.h"
#include "wheels/wheel.h"

// What the parts of a brake call the places where they are joined, and what they know of each other.

namespace {
struct BrakeJoints {
    const Brake& brake;
    const UprightBody::HubBearing& bearing;
    // Two references of one type: nameJoints fills this struct by position, so swapping them would
    // still compile.
    const Real &phi, &w;    // of the wheel
    const Joint hub, pads, end;
    const Real& torque = brake.connection.torque;

    void caliper() const;
    void friction() const;
    void disc() const;

private:
    // The sign tells the two ends of a part apart, so that the torque entering at one leaves at
    // the other.
    void braking(const Name& name, const Joint& at, double sign) const;
};
}    // namespace

// The torque of braking goes from the pads through the caliper to the hub.
void BrakeJoints::braking(const Name& name, const Joint& at, double sign) const {
    connector(name, at);
    // Braking hands on a pure torque about the axle, so the three forces and the other two torques
    // are zero.
    for (int i = 1; i <= 3; i++) alsoNamed(Label("f").element(i), cutForce, 0);
    alsoNamed(Label("t").element(1), cutTorque, torque, sign);
    alsoNamed(Label("t").element(2), cutTorque, 0);
    alsoNamed(Label("t").element(3), cutTorque, 0);
}

void BrakeJoints::caliper() const {
    const RealVector& t = brake.caliperTorque;
    const Inside inside(brake.caliper);
    connector("frame_a", hub);
    // Element 1 is left out because Brake::caliperTorque_x already bears that name. It differs
    // from the body's own torque by that of braking, while y and z are the same for both.
    alsoNamed(Label("frame_a.t").element(2), cutTorque, t.y);
    alsoNamed(Label("frame_a.t").element(3), cutTorque, t.z);
    alsoNamed("body.frame_a.f", cutForce, brake.caliperForce);
    // A torque of 400 shows as -400 at the hub's end and 400 at the pads, so the two ends balance.
    braking("frameTranslation.frame_a", hub, -1);
    braking("frameTranslation.frame_b", pads, 1);
    braking("frame_b", pads, 1);
}

// Between the disc and the mount of the caliper.
void BrakeJoints::friction() const {
    const Inside inside(brake);
    // The outer part and the element inside it share flanges and force, so both get the same
    // names.
    for (const char* part : {"brake", "brake.friction"}) {
        const Name component(part);
        shaftFlange("flange_a", phi, torque);
        shaftFlange("flange_b", brake.phi_b, torque, -1);
        alsoNamed("f_input", brake.connection.force);
    }
    alsoNamed("fInput", brake.connection.force);
    // Element::torque returns the negated sum of elastic and viscous torque; the sign here
    // restores that sum.
    alsoNamed("brake.friction.tau", cutTorque, torque, -1);
    alsoNamed("brake.friction.lossPower", brake.brake.lossPower);

    // The mount turns with the hub's bearing.
    const BrakeFriction::Element& friction = brake.brake.friction;
    alsoNamed(Label("brake.friction.phi_rel").der(1),
              "Angle of the caliper's mount against the disc [rad|deg]", friction.w_rel);
    // Friction counts the mount against the wheel, opposite to the bearing, hence the minus sign.
    alsoCopied(Label("brake.friction.w_rel").der(1),
               "Angular velocity of the caliper's mount against the disc [rad/s]", bearing.w_rel.der, -1);
    alsoCopied(Label("torqueReaction.flange_b.phi").der(2), flangeAngle, bearing.der2_phi);

    braking("torqueReaction.frame_a", pads.axes(), -1);    // its place has this name already
    alsoNamed("torqueReaction.flange_b.tau", flangeTorque, torque);
}

void BrakeJoints::disc() const {
    // The load of the disc enters at its body, so the shaft beside it and its free end carry
    // nothing.
    const Joint nothing = hub.carriesNothing(), free = end.carriesNothing();
    const Joint body = hub.carries(brake.discCut);
    const Inside inside(brake.disc);
    // No torque is passed here, because discTurns already has the name of this flange's torque;
    // the body's flange below needs it as a second name.
    bearingFlange("flange_a", body, phi);
    bearingFlange("body.flange_a", body, phi, brake.discTurns);
    connector("body.internal.bearingFrame", hub);
    for (const char* part : {"body", "body.internal"}) {
        const Name component(part);
        alsoNamed("phi", phi);
        alsoNamed("w", w);
        alsoNamed("v_0", *hub.v_0);
    }
    alsoCopied("body.internal.a_0", "Acceleration of the body's frame, resolved in world frame [m/s2]",
               *hub.a_0);
    // Just the axes are named at the far end: discEnd already bears the name of that position.
    connectors("shaftLength.fixedTranslation", nothing, free.axes().carriesNothing());
    bearingFlange("shaftLength.flange_a", nothing, phi);
    bearingFlange("shaftLength.flange_b", free, phi);
    bearingFlange("flange_b", free, phi);
    for (const char* flange :
         {"shaftLength.flange_a.flange.tau", "shaftLength.flange_b.flange.tau", "flange_b.flange.tau"})
        alsoNamed(flange, flangeTorque, 0);
}

void Brake::nameJoints(const Wheel& wheel, const SuspensionLinkage& linkage) {
    const UprightBody::HubBearing& bearing = linkage.upright.upright.hubBearing_2;
    const Frame& carrier = caliper.body.frame_a;
    // Points fixed to the carrier share its axes and z_a. Their a_0 is not set, as acceleration
    // differs from place to place.
    const auto point = [&](const VectorWithDer& r_0) {
        Joint joint(r_0, carrier.R);
        joint.z_a = &caliper.body.z_a;
        return joint;
    };
    const Real &phi = wheel.rim.mass.phi, &w = wheel.rim.mass.w;
    const BrakeJoints joints{*this,
                             bearing,
                             phi,
                             w,
                             Joint(carrier)
                                 .accelerates(caliper.body.a_0, caliper.body.z_a)
                                 .turns(bearing.rates)
                                 .copies(members::der_T),
                             point(reactionPoint),
                             point(discEnd)};
    joints.caliper();
    joints.friction();
    joints.disc();

    const Inside inside(*this);
    // Seen from the brake, the load and torque of the hub need names. Within the hub they have
    // their own, so the second call passes the place alone.
    bearingFlange("hub", joints.hub.carries(hub.bearingFrame), phi, hub.torque);
    const Inside onHub(hub);
    bearingFlange("", joints.hub, phi);
}

// The way of the force from the pedal to the brakes.
void Brakes::nameSignals() const {
    const Inside inside(*this);
    alsoNamed("summary.frontLineForce", frontLine);
    alsoNamed("summary.rearLineForce", rearLine);
    alsoNamed("gain_Bias[1].u", y);
    alsoNamed("gain_Bias[1].y", frontLine);
    alsoNamed("gain_Bias[2].u", y);
    alsoNamed("gain_Bias[2].y", rearLine);
    // The front wheels have no field of their own, since the limit applies to the rear line alone;
    // wheel_3 and wheel_4 hold the limited values.
    alsoNamed("brakeLine.wheel_1", frontLine);
    alsoNamed("brakeLine.wheel_2", frontLine);
    alsoNamed("forceToBrake1.u", frontLine);
    alsoNamed("forceToBrake2.u", frontLine);
    alsoNamed("forceToBrake3.u", wheel_3);
    alsoNamed("forceToBrake4.u", wheel_4);
    alsoNamed("forceToBrake1.y", summary.brakeForce1);
    alsoNamed("forceToBrake2.y", summary.brakeForce2);
    alsoNamed("forceToBrake3.y", summary.brakeForce3);
    alsoNamed("forceToBrake4.y", summary.brakeForce4);
}
