/*
 * Gives the connectors of one suspension corner further names, so that one stored place, motion or
 * load can be found under the name of every end that shares it. SuspensionLinkage::nameJoints
 * starts the work: it builds a Joint wherever two bodies meet and hands these to one nameJoints
 * overload per assembly. Those follow the load from part to part, deriving neighbouring ends with
 * at, carries and reaction. Nothing is solved here; cuts, rates and accelerations are read from
 * the linkage's members. A Name passed to a function is a temporary that lives until the call
 * returns, and the shorter names inside are written relative to it.
 */
#include "mechanics/connector.h"
#include "suspension/suspension_linkage.h"

// What is joined to what, from the chassis to the wheel. At its frame_b a component has the reaction of what
// the next one takes at its frame_a.

namespace {

// A frame does not hold the accelerations, so they are attached from the body. Ends derived from
// this Joint with at or carries start out with them.
Joint on(const RigidBody& body) { return Joint(body.frame_a).accelerates(body.a_0, body.z_a); }

// Some ends have variables of their own. The others are further names but for the axes, which are copies
// unless the component shares those of its neighbour.
using members::r_0, members::der_r_0, members::der2_r_0, members::place, members::T, members::w,
    members::axes, members::frame, members::der_T, members::der_w, members::f, members::t, members::load;
// These travel in the same int as the masks from members, so the bit of sharesAxes must stay clear
// of theirs. It says how the axes are treated and does not mark a variable of the end's own.
constexpr int none = 0, sharesAxes = 1 << 9;
// The mask own lists what the end holds as variables; without takes these out, so they get no
// second name. With own = t | sharesAxes the torque is left out and no axes are copied; with own =
// t the torque is left out too, but the axes are copied.
void end(const Name& name, const Joint& joint, int own = none) {
    connector(name, joint.without(own).copies(own & sharesAxes ? none : axes));
}

// Without parts of its own a component has one orientation at both ends, or that of its neighbour. Results
// hold its ends on request.
struct InnerPart : Component {
    explicit InnerPart(const Name& name) : Component(name) { storeOnRequest(); }
};
// Names both ends of a component that has no variables beyond those in own_a and own_b. Callers
// pass what the component feels at each end, so a neighbour's Joint usually has to go through
// reaction() first.
void part(const Name& name, const Joint& frame_a, const Joint& frame_b, int own_a = none, int own_b = none) {
    // Has to be a named object: frame_a and frame_b belong to the component it opens, and a
    // temporary would be gone before they are named.
    const InnerPart component(name);
    end("frame_a", frame_a, own_a);
    // The second end is always marked as sharing its axes, so a component copies its orientation
    // at most once, at frame_a.
    end("frame_b", frame_b, own_b | sharesAxes);
}

// Two elements of a torque are variables where a shim changes them. The third is that of the neighbour.
template <int i, int k>
void third(const char* name, const Elements<i, k>&, const RealVector& neighbour, double sign) {
    // Lists the addresses in the order x, y, z, so that element n of the neighbour is found at
    // index n - 1.
    const Real* const elements[] = {&neighbour.x, &neighbour.y, &neighbour.z};
    // The numbers 1, 2 and 3 add up to 6, so the missing one is what the two known ones leave. For
    // Elements<1, 3> the rest is 2, and elements[1] is the neighbour's y. This needs i and k to be
    // two different numbers from 1 to 3. The Elements argument serves to deduce them; its values
    // are not read.
    constexpr int rest = 6 - i - k;
    alsoNamed(Label(name).element(rest), cutTorque, *elements[rest - 1], sign);
}

constexpr Description output{"Connector of Real output signal"};

// Names the vector together with its first and second derivatives, which are stored beside it in
// r. The same r may be named under several components, as the pushrod's sensor does.
void seenFromJoint(const char* name, const VectorWithDer2& r) {
    static constexpr const char* description = "Position of the rod's other end, seen from the joint [m]";
    alsoNamed(name, description, r);
    alsoNamed(Label(name).der(1), description, r.der);
    alsoNamed(Label(name).der(2), description, r.der2);
}

// The support is held at angle 0, so the axis angle is the joint angle itself. The names k1a and
// k1b stand for one stored value, k1a.
void nameHinge(const Name&, const RevoluteWithLengthConstraint& joint) {
    seenFromJoint("position_a", joint.r_a);
    alsoNamed("axis.phi", flangeAngle, joint.phi);
    alsoNamed("support.phi", flangeAngle, 0);
    alsoNamed("k1b", joint.k1a);
}

// The sensor of a closed loop: where r_1 is, seen from r_2.
void relativePosition(const Name&, const VectorWithDer& r_1, const VectorWithDer& r_2, const Joint& frame,
                      const VectorWithDer2& r_rel) {
    // Within this function place is this text and frame is the parameter; both hide the masks of
    // the same names from members. A mask needed here would have to be written with members:: in
    // front.
    static constexpr const char* place = "Position, resolved in world frame [m]";
    alsoNamed("r_1", place, r_1);
    alsoNamed(Label("r_1").der(1), place, r_1.der);
    alsoNamed("r_2", place, r_2);
    alsoNamed(Label("r_2").der(1), place, r_2.der);
    // A sensor takes no force or torque, so its input frame has the joint's place and motion but
    // no load.
    end("frameInput", frame.carriesNothing());
    seenFromJoint("r_rel", r_rel);
}

// From the chassis to both inner joints of an arm

struct ArmEnds {
    Joint inner_1, inner_2, outer;    // what the arm does to mounts and upright
};
// The arm is one rigid body, so both inner ends turn at the rate of the outer one. The whole load
// of the mount is booked at inner joint 1, and joint 2 is named as carrying nothing. The caller
// passes outer as the load on the arm's side, which is the reaction of what the upright feels.
ArmEnds endsOf(const ControlArm& arm, const CutLoad& mount, const Joint& outer) {
    Joint inner = on(arm.body.body);
    // Must come before the return statement, because both inner ends are derived from this Joint
    // and take the rate over from it.
    inner.der_T = outer.der_T;
    return {inner.carries(mount), inner.at(arm.innerJoint_2).carriesNothing(), outer};
}

// Follows four cuts in series: shims 1, 2 and 3, then the revolute joint that ends at the mount.
// Each cut is built once as the load entering a part, and its reaction closes the part before it.
// If a shim is added or moved, both neighbours have to change together.
void nameJoints(const Name&, const MountAdjustment& a, const ControlArmMounts::Cuts& cuts, const Joint& start,
                const Frame& mount) {
    const Joint shim_1 = start.carries(cuts.shim_1), shim_2 = start.at(a.behindShim_1).carries(cuts.shim_2),
                shim_3 = start.at(a.behindShim_2).carries(cuts.shim_3),
                pivot = start.at(mount.r_0).carries(cuts.revolute);
    part("adjust_1", shim_1, shim_2.reaction(), load, place | t);
    part("adjust_2", shim_2, shim_3.reaction(), load, place | t);
    part("adjust_3", shim_3, pivot.reaction(), load, t);
    part("revolute", pivot, mount, load | r_0);
    // The masks above left out t at these three ends, because a shim has two torque elements of
    // its own there. The third element passes through unchanged, so it is the next cut's with the
    // sign turned: 40 N.m entering shim 2 is -40 N.m at frame_b of shim 1.
    third("adjust_1.frame_b.t", a.torque_1, cuts.shim_2.t, -1);
    third("adjust_2.frame_b.t", a.torque_2, cuts.shim_3.t, -1);
    third("adjust_3.frame_b.t", a.torque_3, cuts.revolute.t, -1);
}

// The constants that push and turn the shims' joints
void nameDrives(const Name&, const MountAdjustment& a, const RealVector& force) {
    alsoNamed("adjuster_1.flange.s", flangePosition, a.adjust_1.s);
    alsoNamed("adjuster_2.flange.s", flangePosition, a.adjust_2.s);
    alsoNamed("adjuster_3.flange.s", flangePosition, a.adjust_3.s);
    alsoNamed("adjuster_1.flange.f", flangePull, force.x, -1);
    alsoNamed("adjuster_3.flange.f", flangePull, force.z, -1);
    alsoNamed("const_T[1].y", output, a.k_1);
    alsoNamed("const_T[2].y", output, a.k_2);
    alsoNamed("const_T[3].y", output, a.k_3);

    alsoNamed("const_R.y", output, a.k_R);
    alsoNamed("adjuster_R.phi_ref", "Reference angle of flange [rad|deg]", a.k_R);
    alsoNamed("adjuster_R.flange.phi", flangeAngle, a.phi);
    alsoNamed("adjuster_R.flange.tau", flangeTorque, a.revolute_b.t.z);
    alsoNamed("revolute.e", "Unit vector along the axis of rotation, resolved in frame_a [1]",
              Vector{0, 0, 1});
    alsoNamed("revolute.axis.phi", flangeAngle, a.phi);
    alsoNamed("revolute.support.phi", flangeAngle, a.phi0);
    alsoNamed("revolute.fixed.flange.phi", flangeAngle, a.phi0);
}

// Holds what upper and lower mounts have in common. It takes no Name, so its names land on the
// same level as those of the overload that calls it.
void nameJoints(const ControlArmMounts& m, const Joint& chassis, const Frame& mount, const ArmEnds& arm) {
    const ControlArmMounts::Cuts& cuts = m.cuts;
    const Joint atChassis = chassis.carries(cuts.chassis),
                atBushes = chassis.at(m.toCompliance_b).carries(cuts.bushes);
    end("chassisFrame[1]", chassis);
    alsoNamed(Label("chassisFrame[1].f").element(3), cutForce, cuts.chassis.f.z);
    // The compliance begins and ends at the same point of the chassis: toCompliance leads out to
    // the bushes and fromCompliance leads back. Its frame_b is therefore simply the reaction of
    // its frame_a.
    end("compliance_ChassisMount[1].frame_a", atChassis, load);
    end("compliance_ChassisMount[1].frame_b", atChassis.reaction(), sharesAxes);
    part("compliance_ChassisMount[1].toCompliance", atChassis, atBushes.reaction(), none, place | t);
    part("compliance_ChassisMount[1].fromCompliance", atBushes, atChassis.reaction(), load);
    nameJoints("adjustment", m.adjustment, cuts, chassis.at(m.shims_a), mount);
    nameDrives("adjustment", m.adjustment, cuts.chassis.f);
    end("arm_1", arm.inner_1);
    end("arm_2", arm.inner_2, sharesAxes);
    end("joint_2.frame_a", arm.inner_2);
    alsoNamed("joint_2.width", "Width of shape [m]", m.diameter);
    alsoNamed("joint_2.height", "Height of shape [m]", m.diameter);
}

// The load runs from the chassis through fixedTranslation, the shims, fixedTranslation1 and the
// hinge into the arm.
void nameJoints(const Name&, const UpperControlArmMounts& m, const Joint& chassis, const ArmEnds& arm,
                const VectorWithDer& lowerOuterJoint) {
    // Only inner is a reference here; the other names in this declaration are Joint objects of
    // their own. The end called joint combines two sources: orientation from the mount, but place,
    // velocity and acceleration from the arm's inner joint, since the hinge lets the arm turn
    // against the mount at that point.
    const Joint &inner = arm.inner_1, mount = Joint(m.mount).carries(m.adjustment.revolute_b),
                shims = chassis.at(m.shims_a).carries(m.cuts.shim_1),
                joint = mount.at(*inner.r_0, *inner.v_0, *inner.a_0).carries(m.jointCut);
    nameJoints(m, chassis, m.mount, arm);
    part("fixedTranslation", chassis.carries(m.cuts.chassis), shims.reaction(), place | t, place | t);
    end("adjustment.frame_a", shims);
    end("adjustment.frame_b", mount, frame);
    part("fixedTranslation1", mount.reaction(), joint, none, load);
    part("upperControlArmMount", joint.reaction(), inner, t, load);
    nameHinge("upperControlArmMount", m.upperControlArmMount);
    relativePosition("relativePosition", lowerOuterJoint, m.linkage.upperControlArm.frame.r_0, joint,
                     m.upperControlArmMount.r_a);
}

void nameJoints(const Name&, const LowerControlArmMounts& m, const Joint& chassis, const ArmEnds& arm) {
    const MountJoint& joint_1 = m.joint_1;
    // As at the upper arm, joint has the mount's orientation at the arm's inner joint. The force
    // is that at the mount, because a rigid translation passes it on unchanged, while the torque
    // changes with the lever and has its own value, torque_b.
    const Joint
        &inner = arm.inner_1,
        mount = Joint(joint_1.frame_a).carries(m.adjustment.revolute_b).turns(m.linkage.rates.lowerMount.der),
        shims = chassis.at(m.shims_a).carries(m.cuts.shim_1),
        joint =
            mount.at(*inner.r_0, *inner.v_0, *inner.a_0).carries(m.adjustment.revolute_b.f, joint_1.torque_b);
    nameJoints(m, chassis, joint_1.frame_a, arm);
    part("fixedTranslation", chassis.carries(m.cuts.chassis), shims.reaction(), place | t);
    end("adjustment.frame_a", shims, place | t);
    end("adjustment.frame_b", mount, sharesAxes);
    // Completes the flange forces of nameDrives, which names those of adjusters 1 and 3.
    alsoNamed("adjustment.adjuster_2.flange.f", flangePull, m.cuts.chassis.f.y, -1);

    end("joint_1.frame_a", mount.reaction(), frame | der_T);
    end("joint_1.frame_b", inner);
    part("joint_1.toJoint_a", mount.reaction(), joint, none, t);
    part("joint_1.motion", joint.reaction(), inner, none, load);
    // This translation has no length, so both ends lie on the arm's inner joint and differ only in
    // the sign of the load.
    part("joint_1.toJoint_b", inner.reaction(), inner);
    // The angles are measured between mount and arm without any load passing, hence carriesNothing
    // at both ends and at both levels of nesting.
    part("joint_1.relativeAngles", mount.carriesNothing(), inner.carriesNothing());
    part("joint_1.relativeAngles.relativeAngles", mount.carriesNothing(), inner.carriesNothing());
    alsoNamed("joint_1.relativeAngles.relativeAngles.R_rel", joint_1.motion.R_rel);
    alsoNamed("joint_1.relativeAngles.angles", joint_1.relativeAngles.angles);
    alsoNamed("joint_1.motion.axis.phi", flangeAngle, joint_1.motion.phi);
    alsoNamed("joint_1.motion.support.phi", flangeAngle, joint_1.motion.phi0);
    alsoNamed("joint_1.motion.fixed.flange.phi", flangeAngle, joint_1.motion.phi0);
}

// The load goes from inner joint 1 through link_1 and the adjustment to the outer joint. The body
// branches off with its own cut, and link_2 is geometry without load.
void nameJoints(const Name&, const ControlArm& arm, const ArmEnds& ends) {
    const Joint &atMount = ends.inner_1, &outer = ends.outer;
    const Joint inner = atMount.at(*atMount.r_0, *atMount.v_0, *atMount.a_0), linkEnd = inner.at(arm.linkEnd),
                shim = linkEnd.carries(arm.adjustmentCut);
    // The mounts name this same cut as arm_1 from their side. The arm feels the opposite, so the
    // reaction is needed here.
    end("arm_1", atMount.reaction());
    end("arm_2", ends.inner_2, r_0 | sharesAxes);
    end("outerJoint", outer, sharesAxes);
    end("body.frame_a", inner);
    end("body.frame_b", linkEnd.carriesNothing(), sharesAxes);
    end("body.body.frame_a", inner.carries(arm.bodyCut), frame);
    part("body.frameTranslation", inner.carriesNothing(), linkEnd.carriesNothing());
    // The force is the same at both ends of the link, but the lever changes the torque. So frame_a
    // takes the force of the adjustment's cut with a torque of its own, linkTorque.
    part("link_1", inner.carries(arm.adjustmentCut.f, arm.linkTorque), shim.reaction(), t, place | t);
    // The two other torque elements at this end are variables of the link, which is why t was left
    // out one line above.
    third("link_1.frame_b.t", arm.linkEndTorque, arm.adjustmentCut.t, -1);
    part("link_2", ends.inner_2, linkEnd.carriesNothing());
    end("adjustment.frame_a", shim, load);
    end("adjustment.frame_b", outer, sharesAxes);
    part("adjustment.adjust", shim, outer);
    // The compliance and its two translations sit at one point, the outer joint. The load enters
    // and leaves there unchanged, so both ends of all three are the same Joint with opposite
    // signs.
    connectors("compliance_OuterJoint", outer.reaction(), outer);
    part("compliance_OuterJoint.toCompliance", outer.reaction(), outer);
    part("compliance_OuterJoint.fromCompliance", outer.reaction(), outer);
    for (const char* part : {"link_1.color", "link_2.color", "body.frameTranslation.color",
                             "body.body.sphereColour", "body.body.cylinderColour"})
        alsoNamed(part, "Colour of shape", arm.colour);
}

// From both arms and the trackrod to the wheel

constexpr const char* pivotSolution = "=true if the steering pivot takes the solution with the positive root";

// The initialiser in SuspensionLinkage::nameJoints names these members one by one, and the
// language requires it to keep the order of declaration. A member moved here has to move there
// too.
struct UprightEnds {
    Joint lowerArm, upperArm, trackrod, pivot, upperEnd, hub, wheel;    // what happens to the upright there
};

// Adjustments that nothing moves, and which of its two positions the pivot takes.
void nameChoices(const OuterJoints& o) {
    for (const char* axis : {"nAdjust_14", "eAdjust_14"})
        alsoNamed(axis, "Direction of adjustment 14 [1]", Vector{0, 0, 1});
    for (const char* axis : {"nAdjust_16", "eAdjust_16"})
        alsoNamed(axis, "Direction of adjustment 16 [1]", Vector{1, 0, 0});
    for (const char* name : {"steeringPivotSolution", "steeringPivot.manualBranchSelection"})
        alsoNamed(name, pivotSolution, o.steeringPivot.branch);
}

void nameJoints(const Name&, const OuterJoints& o, const UprightEnds& ends, const RealMatrix& rodRates,
                const VectorWithDer& trackrod, const RealVector& upperArm) {
    const UniversalSpherical& rod = o.upright;
    // The rod's inner frame has its own orientation and rates but lies at the lower arm's outer
    // joint, so its linear acceleration is taken from there.
    Joint head = Joint(rod.frame_ia).carries(rod.cut_ia).turns(rodRates);
    head.a_0 = ends.lowerArm.a_0;
    // The Joint keeps this address and not a copy, so o has to outlive it.
    head.z_a = &o.rodAcceleration;
    end("lowerControlArm", ends.lowerArm);
    end("upperControlArm", ends.upperArm, f);
    end("uprightFrame", ends.pivot, sharesAxes);
    part("toJoint_a", ends.lowerArm, ends.lowerArm.reaction());
    part("upright", ends.lowerArm, ends.upperArm, r_0 | der_r_0 | load, r_0 | der_r_0 | f);
    end("upright.frame_ia", head, frame | load);
    part("steeringPivot", head.reaction(), ends.pivot, der_w | der_T, load);
    part("toJoint_b", ends.pivot.reaction(), ends.pivot);
    alsoNamed("jointAggregation.r0UpperControlArm",
              "Vector from inner joint 1 to outer joint of the upper control arm [m]", upperArm);
    nameHinge("steeringPivot", o.steeringPivot);
    relativePosition("relativePosition", trackrod, rod.r0_a, head, o.steeringPivot.r_a);
    nameChoices(o);
}

// Names an adjuster and the single part inside it, which has the same two ends. The masks apply to
// the outer ends; the inner part gets none. An adjuster whose inner part has variables has to be
// written out, as those numbered 16 and 7 are.
void shim(const Name& name, const Joint& frame_a, const Joint& frame_b, int own_a = none, int own_b = none) {
    const Component adjuster(name);
    end("frame_a", frame_a, own_a);
    end("frame_b", frame_b, own_b | sharesAxes);
    part("adjust", frame_a, frame_b);
}

// Body and hub turn together with the steering pivot, so they share its rate. The pointer der_T is
// read here, so ends.pivot must have been given its rates before.
Joint onUpright(const RigidBody& body, const UprightEnds& ends) { return on(body).turns(*ends.pivot.der_T); }

// Its frame and all that stands on it
void nameStruts(const UprightBody& u, const UprightEnds& ends) {
    const UprightCuts& cuts = u.cuts;
    const UprightStruts& s = u.struts;
    const Joint body = onUpright(u.bodyFrame, ends), start = body.carriesNothing(),
                pivot = ends.pivot.reaction();
    // Makes an end at a point of the upright that no load passes through. It holds references to
    // the locals above and must not be kept beyond this function.
    const auto loose = [&](const RealVector& point) { return body.at(point).carriesNothing(); };
    const Joint upper = loose(s.toUpperJoint), behindShim_1 = loose(s.behindShim_1),
                lower = body.carries(cuts.shim_16), ofWheel = body.carries(cuts.uprightFrame_b);
    end("adjuster_16.frame_a", pivot);
    end("adjuster_16.frame_b", lower, t | sharesAxes);
    part("adjuster_16.adjust", pivot, lower, none, load);
    // The sign is positive because frame_a has the reaction of ends.pivot. If the pivot's torque
    // element is 5, frame_a has -5 and frame_b is back at 5.
    third("adjuster_16.frame_b.t", cuts.shim_16_b, *ends.pivot.t, 1);
    part("toUprightFrame", ofWheel.reaction(), ofWheel, t, load);

    part("fixedTranslationB", start, upper, none, r_0);
    part("fixedTranslationD", start, loose(s.toWheel));
    part("fixedTranslationBC", upper, loose(s.upperJointToTrackrod), none, r_0);
    part("fixedTranslationCWC", loose(s.toTrackrod), loose(s.trackrodToWheel), none, r_0);
    part("fixedTranslationBWC", upper, loose(s.upperJointToWheel), none, r_0);
    shim("adjuster_1", upper, behindShim_1, none, r_0);
    shim("adjuster_14", behindShim_1, ends.upperEnd);

    // From here on the trackrod's load is followed: fixedTranslationC, then adjuster_6, then
    // adjuster_15. The force stays that of the trackrod, while the torque is given anew behind
    // each lever.
    const Joint toTrackrod = body.at(s.toTrackrod).carries(cuts.trackrod.f, cuts.toTrackrod_b),
                behindShim_6 = body.at(s.behindShim_6).carries(cuts.shim_15_b);
    part("fixedTranslationC", body.carries(cuts.trackrod).reaction(), toTrackrod, t, r_0 | t);
    shim("adjuster_6", toTrackrod.reaction(), behindShim_6.reaction(), none, r_0 | t);
    third("adjuster_6.frame_b.t", cuts.shim_6_b, cuts.shim_15_b.t, -1);
    // Faces the other way round: its frame_a is at the trackrod and its frame_b meets frame_b of
    // adjuster_6. That is why behindShim_6 appears here as it is and there as its reaction.
    shim("adjuster_15", ends.trackrod, behindShim_6, r_0, load);
}

// The wheel's axis is x behind the bearing and y in front of it.
void nameAxesBeforeBearing(const char* name, const RealMatrix& T) {
    alsoNamed(Label(name).element(1), frameAxes, T.e_y, -1);
    alsoNamed(Label(name).element(2), frameAxes, T.e_x);
    alsoNamed(Label(name).element(3), frameAxes, T.e_z);
}

// Behind the compliance: hub, camber and toe, bearing
void nameHub(const UprightBody& u, const UprightEnds& ends) {
    const UprightCuts& cuts = u.cuts;
    const Joint inner = onUpright(u.bodyFrame, ends).carries(cuts.compliance_a),
                hubBody = onUpright(u.bodyHub, ends).carries(cuts.shim_7_a),
                outer = onUpright(u.bodyHub, ends).carries(cuts.hubCompliance),
                hub = ends.hub.carries(cuts.hubShim);
    end("compliance.frame_a", inner, load);
    end("compliance.frame_b", outer, t | sharesAxes);
    part("compliance.toCompliance", inner, inner.reaction());
    part("compliance.fromCompliance", inner, outer, none, load);
    end("adjuster_7.frame_a", hubBody, load);
    end("adjuster_7.frame_b", hub, t | sharesAxes);
    part("adjuster_7.adjust", hubBody, hub, none, load);

    // Behind camber and toe the orientation is no longer the hub's, so the hub's rates must not be
    // handed on. The angular velocity comes from u.wheelTurns instead.
    Joint turned = ends.hub.carries(cuts.camberToe_b).without(der_T | der_w);
    turned.w = &u.wheelTurns;
    part("applyCamberToe", ends.hub.carries(cuts.camberToe_a), turned, load, T | w | load);
    part("hubBearing_2.position", turned.reaction(), ends.wheel, T, frame | der2_r_0 | der_w | der_T);
    end("transform_1.frame_a", turned.axes().at(u.hub.r_0), T);
    end("transform_1.frame_b", Joint(u.hubBearing_2.wheelCarrier));
    // These are the three ends left out with T above. They share one orientation, which is derived
    // from the wheel carrier's axes; an end added to the one list has to be added to the other.
    for (const char* name :
         {"applyCamberToe.frame_b.R.T", "hubBearing_2.position.frame_a.R.T", "transform_1.frame_a.R.T"})
        nameAxesBeforeBearing(name, u.hubBearing_2.wheelCarrier.R.T);
    const Joint sensor = ends.wheel.without(der2_r_0 | der_w);    // measures the force
    part("hubBearing_2.cutForce", sensor.reaction(), sensor, sharesAxes);
    part("hubBearing_2.cutForce.cutForce", sensor.reaction(), sensor);
}

void nameJoints(const Name&, const UprightBody& u, const UprightEnds& ends) {
    end("frame_a", ends.pivot.reaction());
    end("frame_b", ends.upperEnd, sharesAxes);
    end("frame_c", ends.trackrod, load | sharesAxes);
    end("frame_d", ends.pivot.at(u.struts.toWheel).carriesNothing(), r_0 | sharesAxes);
    end("frameHub", ends.hub, load | sharesAxes);
    end("wheelhub.bearingFrame", ends.wheel, load);
    nameStruts(u, ends);
    nameHub(u, ends);
    for (const ShimAdjuster* shim :
         {&u.adjuster_1, &u.adjuster_6, &u.adjuster_7, &u.adjuster_14, &u.adjuster_15, &u.adjuster_16}) {
        // Opened anew in each round, so that the same short name is given once inside each of the
        // six adjusters.
        const Inside adjuster(*shim);
        alsoNamed("appliedAdjustment", "Thickness of the applied shim [m]", shim->k);
    }
}

// What it takes over from its linkage
void nameChoices(const Upright& upright) {
    const SuspensionLinkage& linkage = upright.linkage;
    const AdjustmentControl& moved = linkage.adjustmentControl;
    alsoCopied("enable_1", nullptr, moved.enable_1);
    alsoCopied("enable_6", nullptr, moved.enable_6);
    alsoCopied("enable_7", nullptr, moved.enable_7);
    alsoCopied("enable_14", nullptr, moved.enable_14);
    alsoCopied("enable_15", nullptr, moved.enable_15);
    alsoCopied("animation", nullptr, linkage.animation);
    alsoCopied("massAnimation", nullptr, linkage.massAnimation);
    alsoCopied("leftSide", nullptr, linkage.leftSide);
    alsoNamed("steeringPivotSolution", pivotSolution, upright.outerJoints.steeringPivot.branch);
    alsoNamed("outerJoints.sphereColour", "Colour of joint spheres", upright.jointColour);
    alsoNamed("upright.applyCamberToe.colour", "Colour of shape", upright.upright.colour);
}

// Names the upright's outer ends first, then its two inner assemblies. Ends such as frameHub
// appear on both levels with different masks, since a quantity can be a variable on one level and
// a further name on the other.
void nameJoints(const Name&, const Upright& upright, const UprightEnds& ends) {
    nameChoices(upright);
    const Trackrod& trackrod = upright.linkage.trackrod;
    end("lowerControlArm", ends.lowerArm, der_T);
    end("upperControlArm", ends.upperArm, der2_r_0);
    end("trackRod", ends.trackrod, t | sharesAxes);
    end("uprightUpperJoint", ends.upperEnd, r_0 | sharesAxes);
    end("frameHub", ends.hub, frame | t);
    end("wheelhub.bearingFrame", ends.wheel);
    nameJoints("outerJoints", upright.outerJoints, ends, upright.linkage.rates.uprightRod.der,
               trackrod.trackrod.r0_a, upright.linkage.upperControlArmMounts.upperControlArmMount.r_b);
    nameJoints("upright", upright.upright, ends);
    // Completes the end for which nameStruts left out t. It is done here because the third element
    // comes from the trackrod, which the function for the upright's body is not given.
    third("upright.toUprightFrame.frame_a.t", upright.upright.cuts.uprightFrame, trackrod.uprightTorque, -1);
}

// Rods

void nameJoints(const Name&, const Trackrod& trackrod, const Joint& rack, const Joint& upright) {
    // The parameter upright is the load on the upright, so the rod's own outer end is its
    // reaction. The local axes below hides the mask of that name for the rest of the function.
    const UniversalSpherical& rod = trackrod.trackrod;
    const OuterJoints& joints = trackrod.linkage.upright.outerJoints;
    const Joint inner = rack.at(rod.r0_a, joints.trackrodJoint).carries(rod.cut_a),
                outer = upright.reaction(), axes = Joint(rod.frame_ia).carries(rod.cut_ia);
    end("frame_b", outer);
    end("frame_c", axes.carriesNothing(), sharesAxes);
    // The compliance has no length: both ends are at the rack, and the load goes through unchanged
    // to fixedTranslation_a.
    connectors("compliance_frame_a", rack, rack.reaction());
    part("compliance_frame_a.toCompliance", rack, rack.reaction());
    part("compliance_frame_a.fromCompliance", rack, rack.reaction());
    part("fixedTranslation_a", rack, inner.reaction());
    part("trackrod", inner, outer, r_0 | der_r_0 | load, r_0 | der_r_0 | f);
    end("trackrod.frame_ia", axes, frame | load);
    part("fixedTranslation_b", upright, outer);
    part("fixedTranslation_c", axes.carriesNothing(), axes.carriesNothing());
    alsoNamed("jointAggregation.steeringAxis", "Steering pivot axis", joints.steeringPivot.e);
    alsoNamed("jointAggregation.r0LCAOJ2TOJ", "Vector from lower outer joint to trackrod outer joint [m]",
              joints.steeringPivot.r_b);
}

// Two load paths meet in the pushrod: from the hub through fixedTranslation to its foot, and from
// the chassis through the compliance to the rocker's pivot. The caller passes chassis already
// loaded with rockerOnChassis.
void nameJoints(const Name&, const RockerPushrod& p, const Joint& chassis, const Joint& hub) {
    const SuspensionLinkage& l = p.linkage;
    const UniversalSpherical& rod = p.pushrod.rod1;
    // Between chassis and pivot the force stays the same, but the lever changes the torque, so the
    // pivot takes pivotTorque with the force of rockerOnChassis.
    const Joint rocker = on(p.rockerBody), pushrod = on(p.pushrodBody).carries(rod.cut_ia),
                pivot = chassis.at(p.toCompliance_b).carries(l.rockerOnChassis.f, p.pivotTorque),
                foot = hub.at(p.pushrodBody.frame_a.r_0).carries(rod.cut_a);
    end("chassisFrame", chassis);
    end("frameHub", hub.reaction());
    end("rockerFrame", rocker.carries(l.rockerFrame));
    part("fixedTranslation", hub.reaction(), foot.reaction());
    connectors("compliance", chassis, pivot.reaction());
    part("compliance.toCompliance", chassis, pivot.reaction(), none, place | t);
    part("compliance.fromCompliance", pivot, pivot.reaction());

    end("pushrod.frame_a", foot, sharesAxes);
    end("pushrod.frame_b", pivot, t | sharesAxes);
    end("pushrod.frame_ia", pushrod, sharesAxes);
    end("pushrod.frame_ib", rocker, sharesAxes);
    const Joint sensor_a = pivot.carriesNothing(), sensor_b = foot.carriesNothing();
    connectors("pushrod.relativeSensor", sensor_a, sensor_b);
    connectors("pushrod.relativeSensor.relativePosition", sensor_a, sensor_b);
    // One vector, seen from the hinge, is named on three levels: by the hinge, by the sensor and
    // by the sensor's inner part.
    seenFromJoint("pushrod.revolute.position_a", p.pushrod.revolute.r_a);
    seenFromJoint("pushrod.relativeSensor.r_rel", p.pushrod.revolute.r_a);
    seenFromJoint("pushrod.relativeSensor.relativePosition.r_rel", p.pushrod.revolute.r_a);
    end("pushrod.frame_im", rocker.at(rod.r0_b).carriesNothing(), sharesAxes);
    // The spherical end of the rod transmits no torque, so a constant takes the place of a
    // variable.
    alsoNamed("pushrod.rod1.frame_b.t", cutTorque, Vector{});
    // The same direction has another number inside the pushrod: nAdjust_2 there is nAdjust_4 here.
    alsoNamed("pushrod.nAdjust_2", p.nAdjust_4);
    // The bar twists at the rate at which the pushrod's hinge turns, so the hinge's angular
    // velocity is its derivative.
    alsoNamed(Label("torsionBar.phi_rel").der(1), "Twist of the torsion bar [rad|deg]", p.pushrod.revolute.w);
    alsoNamed("pushrod.rod2Adjustment.n",
              "Axis of direction for shim thickness to be applied resolved in frame_a [1]", p.nAdjust_4);
    alsoNamed("pushrod.rod2Adjustment.frame_a.t", cutTorque, p.rod2Torque_b, -1);
    end("rockerBody.frame_a", rocker, frame);
    end("pushrodBody.frame_a", pushrod.reaction(), frame);
}
}    // namespace

// This member hides the free functions of the same name, so the calls below need :: to reach them.
// The ends come first, because the arms, the upright and the rods are all described from them.
void SuspensionLinkage::nameJoints(const Joint& chassis) const {
    const Inside linkage(*this);
    const OuterJoints& joints = upright.outerJoints;
    const UprightCuts& cuts = upright.upright.cuts;
    const UprightBody::HubBearing& bearing = upright.upright.hubBearing_2;
    const Joint body = on(upright.upright.bodyFrame).turns(rates.upright.der),
                lowerArm = on(lowerControlArm.body.body).turns(rates.lowerArm.der),
                upperArm = on(upperControlArm.body.body);
    // Loads are given as the upright feels them. lowerArm and pivot lie at the same point but
    // belong to different bodies, the arm and the upright, and so differ in orientation, rates and
    // load.
    const UprightEnds ends{
        .lowerArm = lowerArm.at(rollControlFrame.r_0, lowerOuterJoint).carries(joints.upright.cut_a),
        .upperArm = upperArm.at(joints.upright.r0_b, upright.upperOuterJoint).carries(joints.upperControlArm),
        .trackrod = body.at(trackrod.trackrod.r0_b).carries(cuts.trackrod),
        .pivot = body.at(rollControlFrame.r_0, lowerOuterJoint).carries(joints.steeringPivot.cut_b),
        .upperEnd = body.at(upright.upperJoint).carriesNothing(),
        .hub = body.at(upright.frameHub.r_0).carries(cuts.pushrod),
        .wheel = Joint(bearing.wheelCarrier)
                     .carries(cuts.wheelhub)
                     .accelerates(bearing.a_0, bearing.z_a)
                     .turns(bearing.rates.der)};
    // The arms feel the opposite of what the upright feels, hence the reactions. The first load is
    // the cut at each arm's inner joint.
    const ArmEnds upper = endsOf(upperControlArm, upperControlArmMounts.upperControlArmMount.cut_b,
                                 ends.upperArm.reaction()),
                  lower = endsOf(lowerControlArm, lowerControlArmMounts.joint_1.motion.cut_b,
                                 ends.lowerArm.reaction());

    Joint rack = Joint(steeringFrame).carries(trackrod.trackrod.cut_a.f, steeringTorque);
    // The rack turns with the chassis, so it has the same angular acceleration.
    rack.z_a = chassis.z_a;
    // Either the steering frame or the trackrod's end has the frame and torque as variables of its
    // own. On a steered corner it is steeringFrame, and trackrod.frame_a gets further names for
    // them; otherwise there is no steeringFrame to name, and the trackrod's end has them.
    if (corner.steered) end("steeringFrame", rack, frame | t);
    end("trackrod.frame_a", rack, corner.steered ? none : frame | t);
    end("chassisFrame[1]", chassis, frame);
    end("subFrame[1]", chassis);
    end("rollControlFrame", ends.pivot.carriesNothing(), frame | der2_r_0 | der_T);
    end("rockerFrame", on(rockerPushrod.rockerBody));
    end("wheelhub.bearingFrame", ends.wheel);
    alsoCopied("hubFlange.bearingFrame.r_0", framePlace, upright.frameHub.r_0);

    ::nameJoints("upperControlArmMounts", upperControlArmMounts, chassis, upper, rollControlFrame.r_0);
    ::nameJoints("upperControlArm", upperControlArm, upper);
    ::nameJoints("lowerControlArmMounts", lowerControlArmMounts, chassis, lower);
    ::nameJoints("lowerControlArm", lowerControlArm, lower);
    ::nameJoints("upright", upright, ends);
    ::nameJoints("trackrod", trackrod, rack, ends.trackrod);
    ::nameJoints("rockerPushrod", rockerPushrod, chassis.carries(rockerOnChassis), ends.hub);
    // The cut is what the arm does to its mount, so the torque on the arm has the opposite sign:
    // 30 N.m in cut_b is named as -30 N.m.
    alsoNamed("upright.outerJoints.jointAggregation.tauUpperWishbone",
              "Torque on the upper control arm at its inner joint 1 [N.m]",
              upperControlArmMounts.upperControlArmMount.cut_b.t, -1);
    alsoNamed("summary.rockerAngle", "Rocker angle [rad|deg]", rockerPushrod.pushrod.revolute.phi);
}
