/*
 * Publishes points, frames and axes of a linkage a second time, under the names that neighbouring
 * components use for them. Nothing is calculated: each member gets its name and the object in the
 * linkage that it stands for. Points with a derivative go through Point, which joins both parts,
 * while plain vectors are tied by sameAs.
 */
#include "suspension/suspension_linkage.h"

// The base makes the variable under its new name; the body then ties it to its source. Value and
// derivative are joined one by one, so that the velocity follows as well.
JoinedNames::Point::Point(const char* name, const VectorWithDer& point)
    : VectorWithDer(name, "Position, resolved in world frame [m]") {
    connect(*this, point);
    connect(der, point.der);
}

// The initialisers stand in the order of the declarations, which is the order C++ runs them in.
// The linkage's own parts are taken by reference, so they must exist before this object does. One
// source may serve two names, as rollControlFrame.R does for upright and uprightAtTrackrod.
JoinedNames::JoinedNames(const SuspensionLinkage& l)
    : Component(""),
      lowerMount("lowerControlArmMounts.joint_1.toJoint_a.frame_a", l.lowerControlArmMounts.joint_1.frame_a),
      lowerArm("lowerControlArm.link_1.frame_a", l.lowerControlArm.frame),
      lowerArmAtUpright("upright.lowerControlArm.R", l.lowerControlArm.frame.R),
      lowerOuterJoint("upperControlArmMounts.relativePosition.r_1", l.upright.outerJoints.upright.r0_a),
      uprightRod("upright.outerJoints.steeringPivot.frame_a", l.upright.outerJoints.upright.frame_ia),
      upperMount("upperControlArmMounts.relativePosition.frameInput.R", l.upperControlArmMounts.mount.R),
      upperInnerJoint("upperControlArmMounts.relativePosition.r_2", l.upperControlArm.frame.r_0),
      upperArm("upperControlArm.link_1.frame_a", l.upperControlArm.frame),
      upperOuterJoint("upright.upperControlArm.r_0", l.upright.outerJoints.upright.r0_b),
      trackrodInnerJoint("upright.outerJoints.relativePosition.r_1", l.trackrod.trackrod.r0_a),
      trackrodOuterJoint("upright.trackRod.r_0", l.trackrod.trackrod.r0_b),
      trackrod_c("trackrod.frame_c.r_0", l.trackrod.trackrod.r0_a),    // holds nothing
      pushrodHead("rockerPushrod.pushrod.frame_im.r_0", l.rockerPushrod.pushrod.rod1.r0_b),
      upright("trackrod.fixedTranslation_b.frame_a.R", l.rollControlFrame.R),
      uprightAtTrackrod("upright.trackRod.R", l.rollControlFrame.R),
      trackrodAxes("trackrod.fixedTranslation_c.frame_a.R", l.trackrod.trackrod.frame_ia.R),
      lowerArmAngles("lowerControlArmMounts.joint_1.relativeAngles.relativeAngles.R_rel",
                     l.lowerControlArmMounts.joint_1.motion.R_rel),
      steeringAxis("trackrod.jointAggregation.steeringAxis", "Unit vector of the steering axis [1]",
                   sameAs(l.upright.outerJoints.steeringPivot.e)),
      toTrackrod("trackrod.jointAggregation.r0LCAOJ2TOJ",
                 "Vector from lower outer joint to trackrod outer joint [m]",
                 sameAs(l.upright.outerJoints.steeringPivot.r_b)),
      alongUpperArm("upright.outerJoints.jointAggregation.r0UpperControlArm",
                    "Vector from inner joint 1 to outer joint of the upper control arm [m]",
                    sameAs(l.upperControlArmMounts.upperControlArmMount.r_b)),
      upperArmEnd("upperControlArm.body.frame_b.r_0", armPoint, sameAs(l.upperControlArm.linkEnd)),
      lowerArmEnd("lowerControlArm.body.frame_b.r_0", armPoint, sameAs(l.lowerControlArm.linkEnd)),
      upperMount_2("upperControlArmMounts.arm_2.r_0", armPoint, sameAs(l.upperControlArm.innerJoint_2)),
      lowerMount_2("lowerControlArmMounts.arm_2.r_0", armPoint, sameAs(l.lowerControlArm.innerJoint_2)) {}
