/*
 * Names the connectors of a suspension linkage by describing a joint once, as place, motion and
 * load, and handing it to both sides, one of them as the reaction. SuspensionLinkage::nameJoints
 * builds the ends of the upright and of both arms first and passes them to one function per
 * component, which adds the cuts inside. All of them finish in end, which sorts a connector's own
 * variables from further names. Names are relative to the Name a function is called with, so both
 * arms can share one. Joints hold addresses into the linkage, which must outlive them.
 */
#include "mechanics/connector.h"
#include "suspension/suspension_linkage.h"

// What is joined to what, from the chassis to the wheel. At its frame_b a component has the reaction of what
// the next one takes at its frame_a.

namespace {

Joint on(const RigidBody& body) { return Joint(body.frame_a).accelerates(body.a_0, body.z_a); }

// Other points with the axes of a joint.
Joint at(const RealVector& point, Joint joint) {
    // Velocity and acceleration belong to the point the joint came with, so they are dropped; the
    // overloads below put back what the new point has. Only addresses are stored, so the point has
    // to outlive the joint.
    joint.r_0 = &point;
    joint.v_0 = joint.a_0 = nullptr;
    return joint;
}
Joint at(const VectorWithDer& point, const Joint& axes) {
    // The cast selects the overload for a plain position. Without it the call would find this same
    // function again and never end; the next overload steps down one level in the same way.
    Joint joint = at(static_cast<const RealVector&>(point), axes);
    joint.v_0 = &point.der;
    return joint;
}
Joint at(const VectorWithDer2& point, const Joint& axes) {
    Joint joint = at(static_cast<const VectorWithDer&>(point), axes);
    joint.a_0 = &point.der2;
    return joint;
}
// For a point whose acceleration is stored apart from its position, as lowerOuterJoint is for
// rollControlFrame.r_0.
Joint at(const VectorWithDer& point, const PointAcceleration& a_0, const Joint& axes) {
    Joint joint = at(point, axes);
    joint.a_0 = &a_0;
    return joint;
}

Joint with(const CutLoad& load, Joint joint) { return joint.carries(load.f, load.t); }
Joint with(const RealVector& force, const RealVector& torque, Joint joint) {
    return joint.carries(force, torque);
}
Joint free(Joint joint) {
    // Drops the load that the joint came with, so that a frame which only marks or measures a
    // point does not show its neighbour's force.
    joint.f = joint.t = nullptr;
    return joint.carriesNothing();
}

// Some ends have variables of their own. The others are further names.
enum Own {
    none,
    r_0 = 1,
    der_r_0 = 2,
    der2_r_0 = 4,
    // The three bits above together: 1 + 2 + 4 = 7.
    place = 7,
    T = 8,
    w = 16,
    der_w = 32,
    // Accelerations are not part of it. An end with frame still takes them from the joint unless
    // der2_r_0 or der_w is added, as is done for rollControlFrame with der2_r_0.
    frame = r_0 | der_r_0 | T | w,
    f = 64,
    t = 128,
    load = f | t
};
void end(const Name& name, Joint joint, int own = none) {
    // The joint is a copy, so clearing it here leaves the caller's whole for the next end. With
    // place | t, which is 7 + 128 = 135, the position, its two derivatives and the torque are
    // cleared, while axes, rotation and force still come from the neighbour.
    if (own & r_0) joint.r_0 = nullptr;
    if (own & der_r_0) joint.v_0 = nullptr;
    if (own & der2_r_0) joint.a_0 = nullptr;
    if (own & T) joint.T = nullptr;
    if (own & w) joint.w = nullptr;
    if (own & der_w) joint.z_a = nullptr;
    if (own & f) joint.f = nullptr;
    if (own & t) joint.t = nullptr;
    connector(name, joint);
}

// Two elements of a torque are variables where a shim changes them. The third is that of the neighbour.
template <int i, int k>
void third(const char* name, const Elements<i, k>&, const RealVector& neighbour, double sign) {
    const Real* const elements[] = {&neighbour.x, &neighbour.y, &neighbour.z};
    // The three indices add up to 1 + 2 + 3 = 6. For Elements<1, 3> the remaining one is 6 - 1 - 3
    // = 2, so element 2 of the label is tied to elements[1], the neighbour's y. The unnamed
    // argument is there only for its type, from which i and k are deduced.
    constexpr int rest = 6 - i - k;
    alsoNamed(Label(name).element(rest), cutTorque, *elements[rest - 1], sign);
}

void point(const char* name, const VectorWithDer& r) {
    static constexpr const char* description = "Position, resolved in world frame [m]";
    alsoNamed(name, description, r);
    alsoNamed(Label(name).der(1), description, r.der);
}
void difference(const char* name, const VectorWithDer2& r) {
    static constexpr const char* description = "Vector from r_2 to r_1, resolved in frameInput [m]";
    alsoNamed(name, description, r);
    alsoNamed(Label(name).der(1), description, r.der);
    alsoNamed(Label(name).der(2), description, r.der2);
}

// A quarter turn about z: the first axis is minus the bearing's y, the second its x, and z stays.
// The minus sign keeps the axes right-handed, since (-y) cross x = z.
void axesBeforeBearing(const char* name, const RealMatrix& T) {
    static constexpr const char* description = "Transformation matrix from reference frame to this frame [1]";
    alsoNamed(Label(name).element(1), description, T.e_y, -1);
    alsoNamed(Label(name).element(2), description, T.e_x);
    alsoNamed(Label(name).element(3), description, T.e_z);
}

constexpr Description pull{"Cut force directed into flange [N]", true},
    output{"Connector of Real output signal"}, angle{"Absolute rotation angle of flange [rad|deg]"};

// From the chassis to both inner joints of an arm

struct ArmEnds {
    Joint inner_1, inner_2, outer;    // what the arm does to mounts and upright
};
// The mount's whole load is put at the first inner joint. The second is another point of the same
// body and carries nothing, so the load is not counted twice.
ArmEnds endsOf(const ControlArm& arm, const CutLoad& mount, const Joint& outer) {
    const Joint inner = on(arm.body.body);
    return {with(mount, inner), free(at(arm.innerJoint_2, inner)), outer};
}

// Four stations follow each other: start, behind shim 1, behind shim 2, and the mount. Each has
// its own cut load, and all keep the axes of start. A shim's frame_a is its station and its
// frame_b the reaction of the next one, so a new shim needs a station between its neighbours.
void nameJoints(const Name&, const MountAdjustment& a, const ControlArmMounts::Cuts& cuts, const Joint& start,
                const VectorWithDer& mount) {
    const Joint shim_1 = with(cuts.shim_1, start), shim_2 = with(cuts.shim_2, at(a.behindShim_1, start)),
                shim_3 = with(cuts.shim_3, at(a.behindShim_2, start)),
                pivot = with(cuts.revolute, at(mount, start));
    end("adjust_1.frame_a", shim_1, load);
    end("adjust_1.frame_b", shim_2.reaction(), place | t);
    // A shift along one axis changes the torque about the other two only, so the element along the
    // shift is still that of the next station. The sign is -1 because frame_b has the reaction.
    third("adjust_1.frame_b.t", a.torque_1, cuts.shim_2.t, -1);
    end("adjust_2.frame_a", shim_2, load);
    end("adjust_2.frame_b", shim_3.reaction(), place | t);
    third("adjust_2.frame_b.t", a.torque_2, cuts.shim_3.t, -1);
    end("adjust_3.frame_a", shim_3, load);
    end("adjust_3.frame_b", pivot.reaction(), t);
    third("adjust_3.frame_b.t", a.torque_3, cuts.revolute.t, -1);
    end("revolute.frame_a", pivot, load | r_0);
}

// The constants that push and turn the shims' joints
void nameDrives(const Name&, const MountAdjustment& a, const RealVector& force) {
    const auto drive = [](const Name& name, const Real& shim, const ShimJoint& joint) {
        // The same three names are given for each shim; this component sets them apart by the
        // adjuster's name and has to live until the last of them is given.
        const Component adjuster(name);
        alsoNamed("s_ref", "Reference position of flange [m]", shim);
        alsoNamed("flange.s", "Absolute position of flange [m]", joint.s);
        alsoNamed("support.s", "Absolute position of flange [m]", 0);
    };
    drive("adjuster_1", a.k_1, a.adjust_1);
    drive("adjuster_2", a.k_2, a.adjust_2);
    drive("adjuster_3", a.k_3, a.adjust_3);
    // The shims take the force of the chassis cut element by element: x goes to the first and z to
    // the third. The second takes y, which is named by the function for the lower mounts alone;
    // here it would be named for the upper mounts too.
    alsoNamed("adjuster_1.flange.f", pull, force.x, -1);
    alsoNamed("adjuster_3.flange.f", pull, force.z, -1);
    alsoNamed("const_T[1].y", output, a.k_1);
    alsoNamed("const_T[2].y", output, a.k_2);
    alsoNamed("const_T[3].y", output, a.k_3);

    alsoNamed("const_R.y", output, a.k_R);
    alsoNamed("adjuster_R.phi_ref", "Reference angle of flange [rad|deg]", a.k_R);
    alsoNamed("adjuster_R.flange.phi", angle, a.phi);
    alsoNamed("adjuster_R.flange.tau", "Cut torque in the flange [N.m]", a.revolute_b.t.z);
    alsoNamed("revolute.axis.phi", angle, a.phi);
    alsoNamed("revolute.support.phi", angle, a.phi0);
    alsoNamed("revolute.fixed.flange.phi", angle, a.phi0);
}

// The part that upper and lower mounts have in common. It takes no Name, so its names go under
// those of the caller. The compliance leads out to the bushes and back: toCompliance ends at
// toCompliance_b, fromCompliance starts there, and its frame_b is at the chassis frame again,
// where fixedTranslation begins.
void nameJoints(const ControlArmMounts& m, const Frame& mount, const ArmEnds& arm) {
    const ControlArmMounts::Cuts& cuts = m.cuts;
    const Joint chassis(m.chassisFrame), atChassis = with(cuts.chassis, chassis),
                                         atBushes = with(cuts.bushes, at(m.toCompliance_b, chassis));
    end("chassisFrame[1]", chassis);
    // The joint for chassisFrame[1] is given without a cut load, so the third element of the force
    // is tied to the mount's cut separately.
    alsoNamed(Label("chassisFrame[1].f").element(3), cutForce, cuts.chassis.f.z);
    end("compliance_ChassisMount[1].frame_a", atChassis, load);
    end("compliance_ChassisMount[1].toCompliance.frame_a", atChassis);
    end("compliance_ChassisMount[1].toCompliance.frame_b", atBushes.reaction(), place | t);
    end("compliance_ChassisMount[1].fromCompliance.frame_a", atBushes, load);
    end("compliance_ChassisMount[1].fromCompliance.frame_b", atChassis.reaction());
    end("compliance_ChassisMount[1].frame_b", atChassis.reaction());
    end("fixedTranslation.frame_a", atChassis, place | t);
    nameJoints("adjustment", m.adjustment, cuts, at(m.shims_a, chassis), mount.r_0);
    end("adjustment.revolute.frame_b", Joint(mount));
    nameDrives("adjustment", m.adjustment, cuts.chassis.f);
    end("arm_1", arm.inner_1);
    end("arm_2", arm.inner_2);
    end("joint_2.frame_a", arm.inner_2);
}

void nameJoints(const Name&, const UpperControlArmMounts& m, const ArmEnds& arm, const VectorWithDer& outer) {
    const Joint mount = with(m.adjustment.revolute_b, m.mount), shims = at(m.shims_a, Joint(m.chassisFrame)),
                joint = with(m.jointCut, at(*arm.inner_1.r_0, mount));
    nameJoints(m, m.mount, arm);
    // At the point where the shims begin, the upper mounts have their own variables at
    // fixedTranslation.frame_b, the lower ones at adjustment.frame_a. The two ends therefore
    // cannot move into the shared function as they are.
    end("fixedTranslation.frame_b", with(m.cuts.shim_1, shims).reaction(), place | t);
    end("adjustment.frame_a", with(m.cuts.shim_1, shims));
    end("adjustment.frame_b", mount, frame);
    end("fixedTranslation1.frame_a", mount.reaction());
    end("fixedTranslation1.frame_b", joint, load);
    end("upperControlArmMount.frame_a", joint.reaction(), t);
    end("upperControlArmMount.frame_b", arm.inner_1, load);
    // A relative position only measures, so its frame has the mount's axes and no load. For r_1
    // the caller passes rollControlFrame.r_0, where the lower arm meets the upright; r_2 is the
    // inner end of the upper arm.
    end("relativePosition.frameInput", free(joint));
    point("relativePosition.r_1", outer);
    point("relativePosition.r_2", m.linkage.upperControlArm.frame.r_0);
    difference("relativePosition.r_rel", m.upperControlArmMount.r_a);
}

void nameJoints(const Name&, const LowerControlArmMounts& m, const ArmEnds& arm) {
    const MountJoint& joint_1 = m.joint_1;
    // Between mount and joint the axes stay the same and only the point moves. The force is
    // therefore that of revolute_b at both, while the torque changes with the lever and is taken
    // from torque_b.
    const Joint mount = with(m.adjustment.revolute_b, joint_1.frame_a),
                shims = with(m.cuts.shim_1, at(m.shims_a, Joint(m.chassisFrame))),
                joint = with(m.adjustment.revolute_b.f, joint_1.torque_b, at(*arm.inner_1.r_0, mount));
    nameJoints(m, joint_1.frame_a, arm);
    end("fixedTranslation.frame_b", shims.reaction());
    end("adjustment.frame_a", shims, place | t);
    end("adjustment.frame_b", mount);
    end("joint_1.frame_a", mount.reaction(), frame);
    end("joint_1.toJoint_a.frame_a", mount.reaction());
    end("joint_1.toJoint_a.frame_b", joint, t);
    end("joint_1.motion.frame_a", joint.reaction());
    end("joint_1.motion.frame_b", arm.inner_1, load);
    end("joint_1.toJoint_b.frame_a", arm.inner_1.reaction());
    end("joint_1.toJoint_b.frame_b", arm.inner_1);
    end("joint_1.frame_b", arm.inner_1);
    // The angles are measured between mount and arm; free keeps the joint's load off these frames.
    end("joint_1.relativeAngles.frame_a", free(mount));
    end("joint_1.relativeAngles.frame_b", free(arm.inner_1));
    end("joint_1.relativeAngles.relativeAngles.frame_a", free(mount));
    end("joint_1.relativeAngles.relativeAngles.frame_b", free(arm.inner_1));
    alsoNamed("joint_1.relativeAngles.relativeAngles.R_rel", joint_1.motion.R_rel);
    alsoNamed("joint_1.relativeAngles.angles", joint_1.relativeAngles.angles);
    alsoNamed("joint_1.motion.axis.phi", angle, joint_1.motion.phi);
    alsoNamed("joint_1.motion.support.phi", angle, joint_1.motion.phi0);
    alsoNamed("joint_1.motion.fixed.flange.phi", angle, joint_1.motion.phi0);
    alsoNamed("adjustment.adjuster_2.flange.f", pull, m.cuts.chassis.f.y, -1);
}

void nameJoints(const Name&, const ControlArm& arm, const ArmEnds& ends) {
    // The body's frame is at the first inner joint, and linkEnd is a point of the same body where
    // the adjustment starts. The underscore in end_ keeps the function end within reach.
    const Joint inner = on(arm.body.body), end_ = at(arm.linkEnd, inner),
                shim = with(arm.adjustmentCut, end_);
    // The ends say what the arm does to its neighbours. As a connector of the arm itself, arm_1
    // therefore takes the reaction.
    end("arm_1", ends.inner_1.reaction());
    end("arm_2", ends.inner_2, r_0);
    end("outerJoint", ends.outer);
    end("body.frame_a", inner);
    end("body.frame_b", free(end_));
    // Along link_1 the force is that of the adjustment's cut, but the torque at the inner end
    // differs by the lever and is linkTorque. The load runs through this link alone: link_2 and
    // body.frame_b are given without any.
    end("link_1.frame_a", with(arm.adjustmentCut.f, arm.linkTorque, inner), t);
    end("link_1.frame_b", shim.reaction(), place | t);
    third("link_1.frame_b.t", arm.linkEndTorque, arm.adjustmentCut.t, -1);
    end("link_2.frame_a", ends.inner_2);
    end("link_2.frame_b", free(end_));
    end("adjustment.frame_a", shim, load);
    end("adjustment.frame_b", ends.outer);
    connectors("adjustment.adjust", shim, ends.outer);
    // Both ends of this compliance, and of its two halves, are at one joint with opposite loads,
    // so there is no deflection between them.
    connectors("compliance_OuterJoint", ends.outer.reaction(), ends.outer);
    connectors("compliance_OuterJoint.toCompliance", ends.outer.reaction(), ends.outer);
    connectors("compliance_OuterJoint.fromCompliance", ends.outer.reaction(), ends.outer);
}

// From both arms and the trackrod to the wheel

struct UprightEnds {
    Joint lowerArm, upperArm, trackrod, pivot, upperEnd, hub, wheel;    // what happens to the upright there
};

void nameJoints(const Name&, const OuterJoints& o, const UprightEnds& ends, const VectorWithDer& trackrod) {
    const UniversalSpherical& rod = o.upright;
    Joint head = with(rod.cut_ia, rod.frame_ia);
    // The rod's head is at the lower outer joint, so it shares the lower arm's acceleration there.
    // Its angular acceleration is the rod's own, which CornerMechanics::accelerateUpright stores.
    head.a_0 = ends.lowerArm.a_0;
    head.z_a = &o.rodAcceleration;
    end("lowerControlArm", ends.lowerArm);
    end("upperControlArm", ends.upperArm, f);
    end("uprightFrame", ends.pivot);
    connectors("toJoint_a", ends.lowerArm, ends.lowerArm.reaction());
    end("upright.frame_a", ends.lowerArm, r_0 | der_r_0 | load);
    end("upright.frame_b", ends.upperArm, r_0 | der_r_0 | f);
    end("upright.frame_ia", head, frame | load);
    end("steeringPivot.frame_a", head.reaction(), der_w);
    end("steeringPivot.frame_b", ends.pivot, load);
    connectors("toJoint_b", ends.pivot.reaction(), ends.pivot);
    // Only the axes of the rod's head are needed to resolve the vector from the lower outer joint,
    // r0_a, to the trackrod's point.
    end("relativePosition.frameInput", free(head));
    point("relativePosition.r_1", trackrod);
    point("relativePosition.r_2", rod.r0_a);
    difference("relativePosition.r_rel", o.steeringPivot.r_a);
}

void shimEnds(const Name&, const Joint& frame_a, const Joint& frame_b, int own_a, int own_b) {
    end("frame_a", frame_a, own_a);
    end("frame_b", frame_b, own_b);
    // own_a and own_b hold for the outer pair only. The adjust pair inside gets both joints whole,
    // as further names.
    connectors("adjust", frame_a, frame_b);
}

// Its frame and all that stands on it
void nameStruts(const UprightBody& u, const UprightEnds& ends) {
    const UprightCuts& cuts = u.cuts;
    const UprightStruts& s = u.struts;
    // The struts built on none locate points and carry no load; only those to the pivot, the wheel
    // and the trackrod are given cuts. This variable hides the enumerator of the same name, hence
    // Own::none below.
    const Joint body = on(u.bodyFrame), none = free(body);
    const Joint upper = at(s.toUpperJoint, none), behindShim_1 = at(s.behindShim_1, none),
                lower = with(cuts.shim_16, body), ofWheel = with(cuts.uprightFrame_b, body);
    end("adjuster_16.frame_a", ends.pivot.reaction());
    end("adjuster_16.frame_b", lower, t);
    end("adjuster_16.adjust.frame_a", ends.pivot.reaction());
    end("adjuster_16.adjust.frame_b", lower, load);
    // The sign is 1 here, unlike at the other shims: frame_b is given the load on the upright
    // itself, in the same sense as the pivot's, and not a reaction.
    third("adjuster_16.frame_b.t", cuts.shim_16_b, *ends.pivot.t, 1);
    end("toUprightFrame.frame_a", ofWheel.reaction(), t);
    end("toUprightFrame.frame_b", ofWheel, load);

    end("fixedTranslationB.frame_a", none);
    end("fixedTranslationB.frame_b", upper, r_0);
    // Two shims in a row lead from the strut to the upper joint. The end of the first is the start
    // of the second, so both must use the same behindShim_1.
    shimEnds("adjuster_1", upper, behindShim_1, Own::none, r_0);
    shimEnds("adjuster_14", behindShim_1, ends.upperEnd, Own::none, Own::none);
    end("fixedTranslationD.frame_a", none);
    end("fixedTranslationD.frame_b", at(s.toWheel, none));
    end("fixedTranslationBC.frame_a", upper);
    end("fixedTranslationBC.frame_b", at(s.upperJointToTrackrod, none), r_0);
    end("fixedTranslationCWC.frame_a", at(s.toTrackrod, none));
    end("fixedTranslationCWC.frame_b", at(s.trackrodToWheel, none), r_0);
    end("fixedTranslationBWC.frame_a", upper);
    end("fixedTranslationBWC.frame_b", at(s.upperJointToWheel, none), r_0);

    // The trackrod's force is the same at both ends of this strut. Its torque is not, so the outer
    // end has toTrackrod_b.
    const Joint toTrackrod = with(cuts.trackrod.f, cuts.toTrackrod_b, at(s.toTrackrod, body)),
                behindShim_6 = with(cuts.shim_15_b, at(s.behindShim_6, body));
    end("fixedTranslationC.frame_a", with(cuts.trackrod, body).reaction(), t);
    end("fixedTranslationC.frame_b", toTrackrod, r_0 | t);
    // This shim is passed from the body outwards, adjuster_15 from the trackrod inwards, and they
    // meet behind shim 6. That is why the meeting point is a reaction at this frame_b and the
    // joint itself at the other.
    shimEnds("adjuster_6", toTrackrod.reaction(), behindShim_6.reaction(), Own::none, r_0 | t);
    third("adjuster_6.frame_b.t", cuts.shim_6_b, cuts.shim_15_b.t, -1);
    shimEnds("adjuster_15", ends.trackrod, behindShim_6, r_0, load);
}

// Behind the compliance: hub, camber and toe, bearing
void nameHub(const UprightBody& u, const UprightEnds& ends) {
    const UprightCuts& cuts = u.cuts;
    // The compliance separates two bodies: its inner side moves with bodyFrame, its outer side
    // with bodyHub. Both ends of toCompliance are on the inner side, so the deflection lies across
    // fromCompliance.
    const Joint inner = with(cuts.compliance_a, on(u.bodyFrame)),
                outer = with(cuts.hubCompliance, on(u.bodyHub)), hub = with(cuts.hubShim, ends.hub);
    end("compliance.frame_a", inner, load);
    connectors("compliance.toCompliance", inner, inner.reaction());
    end("compliance.fromCompliance.frame_a", inner);
    end("compliance.fromCompliance.frame_b", outer, load);
    end("compliance.frame_b", outer, t);
    end("adjuster_7.frame_a", with(cuts.shim_7_a, on(u.bodyHub)), load);
    end("adjuster_7.frame_b", hub, t);
    end("adjuster_7.adjust.frame_a", with(cuts.shim_7_a, on(u.bodyHub)));
    end("adjuster_7.adjust.frame_b", hub, load);
    end("applyCamberToe.frame_a", with(cuts.camberToe_a, ends.hub), load);

    // The wheel's axis is x behind the bearing and y in front of it.
    const RealMatrix& T = u.hubBearing_2.wheelCarrier.R.T;
    // Camber and toe turn the axes, so those of the hub no longer hold, nor does the angular
    // acceleration resolved in them. Both are cleared; the axes are named element by element
    // below, and the rotation is taken from wheelTurns.
    Joint turned = with(cuts.camberToe_b, ends.hub);
    turned.T = nullptr;
    turned.z_a = nullptr;
    turned.w = &u.wheelTurns;
    end("applyCamberToe.frame_b", turned, w | load);
    // The end above cleared only its own copy. Here turned still has wheelTurns and the load,
    // which this side takes as the reaction.
    end("hubBearing_2.position.frame_a", turned.reaction());
    axesBeforeBearing("applyCamberToe.frame_b.R.T", T);
    axesBeforeBearing("hubBearing_2.position.frame_a.R.T", T);
    end("hubBearing_2.position.frame_b", ends.wheel, frame);
}

void nameJoints(const Name&, const UprightBody& u, const UprightEnds& ends) {
    // The connectors to the outside come first. nameStruts and nameHub then name the inside under
    // the same Name, as they take none of their own.
    end("frame_a", ends.pivot.reaction());
    end("frame_b", ends.upperEnd);
    end("frame_c", ends.trackrod, load);
    end("frame_d", free(at(u.struts.toWheel, on(u.bodyFrame))), r_0);
    end("frameHub", ends.hub, load);
    end("wheelhub.bearingFrame", ends.wheel, load);
    nameStruts(u, ends);
    nameHub(u, ends);
}

void nameJoints(const Name&, const Upright& upright, const UprightEnds& ends) {
    end("lowerControlArm", ends.lowerArm);
    end("upperControlArm", ends.upperArm, der2_r_0);
    end("trackRod", ends.trackrod, t);
    end("uprightUpperJoint", ends.upperEnd, r_0);
    end("frameHub", ends.hub, frame | t);
    end("wheelhub.bearingFrame", ends.wheel);
    nameJoints("outerJoints", upright.outerJoints, ends, upright.linkage.trackrod.trackrod.r0_a);
    nameJoints("upright", upright.upright, ends);
    // Completes the torque that nameStruts leaves out at toUprightFrame.frame_a. The third element
    // belongs to the trackrod, which is reached through the linkage, and nameStruts is not given
    // that.
    third("upright.toUprightFrame.frame_a.t", upright.upright.cuts.uprightFrame,
          upright.linkage.trackrod.uprightTorque, -1);
}

// Rods

void nameJoints(const Name&, const Trackrod& t_, const Joint& rack, const Joint& upright) {
    const UniversalSpherical& rod = t_.trackrod;
    // The position is the rod's own, but the acceleration comes from trackrodJoint, which
    // accelerateUpright derives from the frame that holds the trackrod. The parameter is called t_
    // so that the enumerator t stays usable below.
    const Joint inner = with(rod.cut_a, at(rod.r0_a, t_.linkage.upright.outerJoints.trackrodJoint, rack)),
                axes = with(rod.cut_ia, rod.frame_ia), nothing = free(axes);
    Joint outer = upright.reaction();
    end("frame_b", outer);
    end("frame_c", nothing);
    // The compliance has no deflection, so its connectors share the rack's joint. The distance
    // comes with fixedTranslation_a: the rack's joint has the steering torque that the rod's force
    // makes with this lever, the inner end the rod's own cut.
    connectors("compliance_frame_a", rack, rack.reaction());
    connectors("compliance_frame_a.toCompliance", rack, rack.reaction());
    connectors("compliance_frame_a.fromCompliance", rack, rack.reaction());
    connectors("fixedTranslation_a", rack, inner.reaction());
    end("trackrod.frame_a", inner, r_0 | der_r_0 | load);
    end("trackrod.frame_b", outer, r_0 | der_r_0 | f);
    end("trackrod.frame_ia", axes, frame | load);
    connectors("fixedTranslation_b", upright, outer);
    connectors("fixedTranslation_c", nothing, nothing);
    const OuterJoints& joints = t_.linkage.upright.outerJoints;
    alsoNamed("jointAggregation.steeringAxis", "Unit vector of the steering axis [1]",
              joints.steeringPivot.e);
    alsoNamed("jointAggregation.r0LCAOJ2TOJ", "Vector from lower outer joint to trackrod outer joint [m]",
              joints.steeringPivot.r_b);
}

void nameJoints(const Name&, const RockerPushrod& p, const Joint& chassis, const Joint& hub) {
    const SuspensionLinkage& l = p.linkage;
    // The chassis comes with the rocker's load at its own origin. Moved to the pivot the force
    // stays the same, while the torque loses the part due to the lever and is pivotTorque.
    const Joint pivot = with(l.rockerOnChassis.f, p.pivotTorque, at(p.toCompliance_b, chassis)),
                foot = with(p.pushrod.rod1.cut_a, at(p.pushrodBody.frame_a.r_0, hub));
    end("chassisFrame", chassis);
    end("frameHub", hub.reaction());
    // The rocker body's motion with the load of rockerFrame; the joint called rocker below has the
    // same motion without it.
    end("rockerFrame", with(l.rockerFrame, on(p.rockerBody)));
    connectors("fixedTranslation", hub.reaction(), foot.reaction());
    end("compliance.frame_a", chassis);
    end("compliance.toCompliance.frame_a", chassis);
    end("compliance.toCompliance.frame_b", pivot.reaction(), place | t);
    connectors("compliance.fromCompliance", pivot, pivot.reaction());
    end("compliance.frame_b", pivot.reaction());

    const UniversalSpherical& rod = p.pushrod.rod1;
    const Joint rocker = on(p.rockerBody), pushrod = on(p.pushrodBody);
    end("pushrod.frame_a", foot);
    end("pushrod.frame_b", pivot, t);
    end("pushrod.frame_ia", with(rod.cut_ia, pushrod));
    end("pushrod.frame_ib", rocker);
    // The pushrod's head, resolved in the rocker's axes. It marks a point, so the load is taken
    // off.
    end("pushrod.frame_im", free(at(rod.r0_b, rocker)));
    end("rockerBody.frame_a", rocker, frame);
    end("pushrodBody.frame_a", with(rod.cut_ia, pushrod).reaction(), frame);
}
}    // namespace

void SuspensionLinkage::nameJoints() const {
    const OuterJoints& joints = upright.outerJoints;
    const UprightCuts& cuts = upright.upright.cuts;
    const Joint body = on(upright.upright.bodyFrame), lowerArm = on(lowerControlArm.body.body),
                upperArm = on(upperControlArm.body.body);
    // Each end says what the upright takes there. The lower arm and the pivot share one point,
    // rollControlFrame.r_0, with one acceleration, but the first has the arm's axes and the second
    // those of the upright's body. The loads are cuts held elsewhere in the linkage, so the same
    // numbers reach both neighbours.
    const UprightEnds ends{
        .lowerArm = with(joints.upright.cut_a, at(rollControlFrame.r_0, lowerOuterJoint, lowerArm)),
        .upperArm =
            at(joints.upright.r0_b, upright.upperOuterJoint, upperArm).carries(joints.upperControlArm),
        .trackrod = with(cuts.trackrod, at(trackrod.trackrod.r0_b, body)),
        .pivot = with(joints.steeringPivot.cut_b, at(rollControlFrame.r_0, lowerOuterJoint, body)),
        .upperEnd = free(at(upright.upperJoint, body)),
        .hub = with(cuts.pushrod, at(upright.frameHub.r_0, body)),
        .wheel = with(cuts.wheelhub, upright.upright.hubBearing_2.wheelCarrier)};
    // What the upright takes from an arm, the arm takes with the opposite sign, so the outer ends
    // are reactions. This needs ends to be complete.
    const ArmEnds upper = endsOf(upperControlArm, upperControlArmMounts.upperControlArmMount.cut_b,
                                 ends.upperArm.reaction()),
                  lower = endsOf(lowerControlArm, lowerControlArmMounts.joint_1.motion.cut_b,
                                 ends.lowerArm.reaction());

    const Joint rack = with(trackrod.trackrod.cut_a.f, steeringTorque, steeringFrame);
    // One connector has the variables of the rack's end. On a steered corner that is
    // steeringFrame, and trackrod.frame_a is a further name for it; on any other corner
    // trackrod.frame_a has them itself and steeringFrame is not named.
    end(corner.steered ? "steeringFrame" : "trackrod.frame_a", rack, frame | t);
    if (corner.steered) end("trackrod.frame_a", rack);
    end("subFrame[1]", Joint(chassisFrame));
    // It shares the pivot's place and axes but takes no load. Its position, axes and acceleration
    // are its own, while the angular acceleration is still that of the upright's body.
    end("rollControlFrame", free(ends.pivot), frame | der2_r_0);
    end("rockerFrame", on(rockerPushrod.rockerBody));
    end("wheelhub.bearingFrame", ends.wheel);

    ::nameJoints("upperControlArmMounts", upperControlArmMounts, upper, rollControlFrame.r_0);
    ::nameJoints("upperControlArm", upperControlArm, upper);
    ::nameJoints("lowerControlArmMounts", lowerControlArmMounts, lower);
    ::nameJoints("lowerControlArm", lowerControlArm, lower);
    ::nameJoints("upright", upright, ends);
    ::nameJoints("trackrod", trackrod, rack, ends.trackrod);
    ::nameJoints("rockerPushrod", rockerPushrod, with(rockerOnChassis, chassisFrame), ends.hub);
}
