/*
 * Gives the joints and flanges of the steering their names by tying each name to a variable that
 * the model already has, so nothing of the mechanics is computed here. Steering::nameJoints goes
 * through the rack, the column and the wheel. Each step builds Joint values from stored positions,
 * accelerations and cuts, and then names them. Inside and Name objects set the part under which
 * the following names fall, so their scope and order decide what a name belongs to.
 */
#include "driver/driver_environment.h"
#include "mechanics/connector.h"
#include "suspension/front_axle.h"

static constexpr Description bend{"Bend of the joint [rad|deg]"};

// The linkage holds the cut as the trackrod sees it, so it is reversed for the side of the rack.
static Joint trackrodEnd(const SuspensionLinkage& linkage, const Joint& end) {
    return end.carries(linkage.trackrod.trackrod.cut_a.f, linkage.steeringTorque).reaction();
}

// The joint at the steering wheel's bearing, with the accelerations that Steering::load stores and
// the der_T that turnShapes computes. Column and wheel both start from it.
static Joint bearingOf(const SteeringWheel& wheel) {
    return Joint(wheel.bearing).accelerates(wheel.a_0, wheel.z_a).turns(wheel.der_T).copies(members::der_T);
}

// ---- Rack, and the place of the steering wheel ----

void Steering::nameJoints(const Joint& chassis, const PositionFilter& hands) {
    nameRack(chassis);
    nameColumn(chassis, hands);
    nameWheel(hands);
}

void Steering::nameRack(const Joint& chassis) {
    const Rack& rack = steeringLinkage;
    // The left end is taken from the rack's own body, the right one from the right linkage's frame
    // and the acceleration that Steering::accelerate left in the axle.
    const Joint left = chassis.at(rack.rack.body.frame_a.r_0, rack.rack.body.a_0),
                right = chassis.at(axle.rightLinkage.steeringFrame.r_0, axle.rightRackEnd);
    const Joint leftRod = trackrodEnd(axle.leftLinkage, left),
                rightRod = trackrodEnd(axle.rightLinkage, right);
    // Lasts to the end of the method. The names up to the next Inside belong to the steering, the
    // later ones to the rack, which is why steeringFrame_L and steeringFrame_R are given twice.
    const Inside steering(*this);
    connector("chassisFrame[1]", chassis);
    connector("steeringFrame_L", leftRod);
    connector("steeringFrame_R", rightRod);
    const Joint wheel = bearingOf(steeringWheelModel);
    connectors("fixedTranslation", chassis, wheel);
    connector("steeringWheelModel.mountingFrame", wheel.carries(wheelMount_b).reaction());

    // from the chassis over the slide to the right end, and along the rack to the left one
    const Inside linkage(rack);
    const Joint slideStart = chassis.at(rack.slideStart), slideEnd = chassis.at(rack.slideEnd);
    connector("chassisFrame", chassis);
    connector("steeringFrame_L", leftRod);
    connector("steeringFrame_R", rightRod);
    // Cuts are stored as the load on one side. reaction() gives the other side, so both ends of a
    // connection show opposite loads.
    connectors("toPinion", chassis, slideStart.carries(rack.slideCut).reaction());
    connectors("prismatic", chassis.axes(), chassis.axes());
    connector("toColumMount.frame_a", chassis.orientation().copies(members::axes));
    connectors("fromRackMount", slideEnd.carries(rack.slideEndCut).reaction(), right);
    connectors("rack", leftRod, right);
    connectors("rack.frameTranslation", left, right.carries(rack.barCut));
    // Slide and pinion share the travel s and the force fRack. The sign -1 marks the side on which
    // the force counts the other way.
    slidingFlange("prismatic.axis", rack.s, axle.fRack, -1);
    slidingFlange("pinion.flangeT", rack.s, axle.fRack);
    shaftFlange("pinion.flangeR", lowerColumn.phi_a, rack.pinionTorque);
}

// End of a shaft that turns in a bearing.
struct ShaftEnd {
    // References, so a ShaftEnd must not outlive the variables it shows. They also allow it to be
    // copied but not assigned.
    const Real &phi, &tau;
    // 1 or -1, depending on the side from which tau is seen.
    double sign;
    Joint bearing;
};
static void shaftEnd(const Name& name, const ShaftEnd& end) {
    bearingFlange(name, end.bearing, end.phi, end.tau, end.sign);
}

// Its mass turns with it, in the bearing at flange_a.
static void nameShaft(const RigidShaft& shaft, const Real& w, const ShaftEnd& a, const ShaftEnd& b) {
    const Inside whole(shaft);
    // Each round sets its own prefix, which ends with the round: first body.phi and body.w, then
    // body.internal.phi and body.internal.w.
    for (const char* body : {"body", "body.internal"}) {
        const Name name(body);
        alsoNamed("phi", a.phi);
        alsoNamed("w", w);
    }
    shaftEnd("flange_a", a);
    shaftEnd("flange_b", b);
    // From here to the end of the function the names fall under shaftLength, so the flange_a and
    // flange_b below are not those named above.
    const Name length("shaftLength");
    // Copies, so that the change to the bearings below leaves a and b as they were for the caller
    // and for the names already given.
    ShaftEnd start = a, end = b;
    for (Joint* bearing : {&start.bearing, &end.bearing}) {    // names have their limits
        // A bearing without rates has no derivative to put in place and stays as it is. For the
        // others der_T is removed first and then replaced by the derivative from the rates.
        if (!bearing->rates) continue;
        *bearing = bearing->without(members::der_T).turns(bearing->rates->der);
    }
    shaftEnd("flange_a", start);
    shaftEnd("flange_b", end);
}

// ---- Column, from the pinion up to the steering wheel ----

// Spring and rigid link of a joint lie side by side between its flanges.
static void nameFlanges(const ColumnJoint& joint, const Real& jointAngle, const Real& phi_a,
                        const Real& phi_b) {
    const Inside both(joint);
    // All four names show the same angle, so they cannot differ.
    for (const char* name :
         {"jointAngle", "dynamics.jointAngle", "dynamics.jointAngle2", "dynamics.summary.angle"})
        alsoNamed(name, bend, jointAngle);
    // Lying side by side, both parts share the angles phi_a and phi_b, but each passes on its own
    // torque. The pairs hold references, so the torques are not copied.
    const std::pair<const char*, const Real&> parts[] = {{"compliance", joint.compliance.tau},
                                                         {"rigidLink", joint.tau_link}};
    for (const auto& [name, tau] : parts) {
        const Name part(name);
        alsoNamed("flange_a.phi", flangeAngle, phi_a);
        shaftFlange("flange_b", phi_b, tau, -1);
    }
}

// The shaft turns between both joints, forwards or backwards.
static void nameFlanges(const PlungingShaft& shaft, const Real& phi_b) {
    const Inside whole(shaft);
    alsoNamed("shaft_a.cylinderLength", "Length of cylinder [m]", shaft.marker_a.length);
    alsoNamed("shaft_b.cylinderLength", "Length of cylinder [m]", shaft.marker_b.length);
    alsoNamed("flange_b.flange.phi", flangeAngle, phi_b);
    // From here the angles run up the shaft: phi_a, shaft_a.phi, shaft_b.phi, phi_b. The torques
    // beside them are tau_a, tauBelow, tauBetween, tauAbove and tau_b. Where two parts meet, both
    // show the same torque with opposite signs.
    shaftFlange("resolveRotations.flange_a", shaft.phi_a, shaft.tau_a);
    shaftFlange("resolveRotations.flange_b", shaft.shaft_a.phi, shaft.tauBelow, -1);
    shaftFlange("fixedRotation.flange_a", shaft.shaft_a.phi, shaft.tauBetween, -1);
    shaftFlange("fixedRotation.flange_b", shaft.shaft_b.phi, shaft.tauBetween);
    shaftFlange("resolveRotations1.flange_a", shaft.shaft_b.phi, shaft.tauAbove, -1);
    shaftFlange("resolveRotations1.flange_b", phi_b, shaft.tau_b);
    // Each half of the shaft is rigid, so both of its flanges have the same angle.
    alsoNamed("shaft_a.flange_a.phi", flangeAngle, shaft.shaft_a.phi);
    alsoNamed("shaft_a.flange_b.phi", flangeAngle, shaft.shaft_a.phi);
    shaftFlange("shaft_b.flange_a", shaft.shaft_b.phi, shaft.tauBetween, -1);
    alsoNamed("shaft_b.flange_b.phi", flangeAngle, shaft.shaft_b.phi);
}

void Steering::nameColumn(const Joint& chassis, const PositionFilter& hands) {
    const LowerColumn& column = lowerColumn;
    const PlungingShaft& shaft = column.shaft;
    const SteeringWheel& wheel = steeringWheelModel;
    // The upper two bearings are placed from this one, the lower two from the chassis, just as
    // LowerColumn::loadOnShaft accelerates them.
    const Joint bearing = bearingOf(wheel);

    // the bearings
    const Joint atPinion = chassis.at(column.joint_a.r_0, column.joint_a.v_0, column.joint_a.a_0)
                               .carries(lowerMount_b),
                lower = chassis.at(shaft.body.frame_a.r_0, shaft.body.a_0).carries(shaft.shaft.cut_a),
                upper = bearing.at(shaft.shaft.r0_b, column.joint_b.a_0).carries(shaft.shaft.f_b),
                atWheel = bearing.at(column.upperJoint).carries(wheel.columnCut_b);

    const Inside steering(*this);
    alsoNamed("steeringLinkage.SteeringFlange.flange.phi", flangeAngle, column.phi_a);
    connector("steeringLinkage.SteeringFlange.bearingFrame", atPinion);
    alsoNamed("steeringWheelModel.steeringColumnFlange.flange.phi", flangeAngle, hands.position);
    connector("steeringWheelModel.steeringColumnFlange.bearingFrame", atWheel);

    // The names above belong to the steering, those below to the lower column.
    const Inside whole(column);
    const Real &pinionTorque = steeringLinkage.pinionTorque, &wheelTorque = wheel.columnTorque;
    // The four shaft ends from the pinion up to the wheel. joint_a lies between a and a_b, the
    // plunging shaft between a_b and b_a, and joint_b between b_a and b. Each takes the reaction
    // of its bearing, as the joints above hold the load of the other side.
    const ShaftEnd a{column.phi_a, pinionTorque, -1, atPinion.reaction()},
        a_b{shaft.phi_a, shaft.tau_a, -1, lower.reaction()},
        b_a{column.phi_b, shaft.tau_b, -1, upper.reaction()},
        b{hands.position, wheelTorque, -1, atWheel.reaction()};
    alsoNamed("flange_a.flange.tau", flangeTorque, pinionTorque, -1);
    connector("flange_a.bearingFrame", a.bearing);
    shaftEnd("joint_a.flange_a", a);
    shaftEnd("joint_a.flange_b", a_b);
    connector("shaft.flange_a.bearingFrame", lower);
    connector("shaft.flange_b.bearingFrame", upper);
    // Only the orientation is shown here, so that the shaft's ends carry no position or load under
    // this name.
    connectors("shaft.shaft", lower.orientation().copies(members::axes),
               upper.orientation().copies(members::axes));
    alsoNamed("joint_b.flange_a.flange.tau", flangeTorque, shaft.tau_b, -1);
    connector("joint_b.flange_a.bearingFrame", b_a.bearing);
    shaftEnd("joint_b.flange_b", b);
    shaftEnd("flange_b", b);
    nameShaft(column.joint_a.rigidShaft, column.w_a, a, a_b);
    nameShaft(column.joint_b.rigidShaft, hands.speed, b_a, b);
    // Leaves out the second derivative of the position and der_T, which are not shown for these
    // lengths. The flags are bits and are joined with |.
    const auto nameLength = [](const char* length, const Joint& a, const Joint& b) {
        constexpr int others = members::der2_r_0 | members::der_T;
        connectors(length, a.without(others), b.without(others));
    };
    nameLength("joint_a.rigidShaft.shaftLength.fixedTranslation", a.bearing, a_b.bearing);
    nameLength("joint_b.rigidShaft.shaftLength.fixedTranslation", b_a.bearing, b.bearing);
    connector("bendAngle.frame_a",
              chassis.at(column.joint_a.r_0, column.joint_a.v_0, column.joint_a.a_0).carriesNothing());
    connector("bendAngle.frame_b", bearing.axes().carriesNothing());
    // joint_a turns from the pinion's angle to that of the shaft, joint_b from the shaft's upper
    // angle to that of the hands. The last call is the overload for the shaft between them.
    nameFlanges(column.joint_a, shaft.jointAngle_a, column.phi_a, shaft.phi_a);
    nameFlanges(column.joint_b, shaft.jointAngle_b, column.phi_b, hands.position);
    nameFlanges(shaft, column.phi_b);
}

// All that is fixed to the steering wheel turns with the hands.
void Steering::nameWheel(const PositionFilter& hands) {
    const SteeringWheel& wheel = steeringWheelModel;
    const Inside whole(wheel);
    alsoNamed("wheelCentre.phi", "Absolute rotation angle [rad|deg]", hands.position);
    alsoNamed("wheelCentre.w", "Absolute angular velocity [rad/s]", hands.speed);
    alsoNamed("wheelCentre.internal.phi", hands.position);
    alsoNamed("wheelCentre.internal.w", hands.speed);
    alsoNamed("wheelCentre.flange_a.flange.phi", flangeAngle, hands.position);
    const Joint bearing = bearingOf(wheel), end = bearing.at(lowerColumn.upperJoint);
    connector("wheelCentre.flange_a.bearingFrame", bearing);
    // Both ends of the upper column have the angle of the hands and the same torque, and only the
    // sign and the cut differ. The joint is taken by value, so the bearing stays without a load
    // for the names below.
    const auto ofColumn = [&](double sign, Joint joint, const CutLoad& load) {
        return ShaftEnd{hands.position, wheel.columnTorque, sign, joint.carries(load)};
    };
    nameShaft(wheel.steeringColumn, hands.speed, ofColumn(-1, bearing, wheel.columnCut_a),
              ofColumn(1, end, wheel.columnCut_b));
    connectors("steeringColumn.shaftLength.fixedTranslation", bearing, end);
    connector("steeringColumn.body.internal.bearingFrame", bearing.orientation().copies(members::axes));
    for (const char* part : {"wheelRim", "spokes[1]", "spokes[2]"}) {
        const Name shown(part);
        alsoNamed("phi", "Absolute rotation angle [rad|deg]", hands.position);
        alsoNamed("flange_a.phi", flangeAngle, hands.position);
        // The rim and the spokes are only shown and pass on no torque, so a constant zero is
        // named.
        alsoNamed("flange_a.tau", flangeTorque, 0);
        connector("frame_a", bearing.axes().carriesNothing());
    }
}
