/*
 * Takes the orientations that the linkage has already worked out and feeds them to the rates of
 * the frames and joints between chassis and wheel. The first pass hands over rotations, the second
 * adds angular accelerations and then derives how the directions of the upright's rod accelerate.
 * Results come from the linkage's current rotations, speeds and accelerations, so those must be up
 * to date before either pass.
 */
#include "suspension/suspension_linkage.h"

void LinkageRates::move() {
    const OuterJoints& joints = linkage.upright.outerJoints;
    lowerMount.move(linkage.lowerControlArmMounts.joint_1.frame_a.R);
    lowerArm.move(linkage.lowerControlArm.frame.R);
    uprightRod.move(joints.upright.frame_ia.R);
    upright.move(linkage.rollControlFrame.R);
    UprightBody::HubBearing& hub = linkage.upright.upright.hubBearing_2;
    hub.rates.move(hub.wheelCarrier.R);

    lowerArmJoint.move(linkage.lowerControlArmMounts.joint_1.motion.R_rel);
    uprightRodJoint.move(joints.upright.R_rel_ia);
    steeringPivot.move(joints.steeringPivot.R_rel);
}

void LinkageRates::accelerate(const Vector& chassis) {
    const LowerControlArmMounts& mounts = linkage.lowerControlArmMounts;
    const OuterJoints& joints = linkage.upright.outerJoints;
    const Vector z = linkage.upright.upright.bodyFrame.z_a;
    lowerMount.accelerate(mounts.joint_1.frame_a.R, mounts.adjustment.R_rel.T * chassis);
    lowerArm.accelerate(linkage.lowerControlArm.frame.R, linkage.lowerControlArm.body.body.z_a);
    uprightRod.accelerate(joints.upright.frame_ia.R, joints.rodAcceleration);
    upright.accelerate(linkage.rollControlFrame.R, z);
    UprightBody::HubBearing& hub = linkage.upright.upright.hubBearing_2;
    hub.rates.accelerate(hub.wheelCarrier.R, linkage.upright.toWheelCarrier().T * z);
    hub.accelerate();

    const MountJoint::Motion& arm = mounts.joint_1.motion;
    const RevoluteWithLengthConstraint& pivot = joints.steeringPivot;
    // A revolute joint turns about one axis, so its relative angular acceleration is the scalar
    // w.der along e: 2 about {1, 0, 0} gives {2, 0, 0}.
    lowerArmJoint.accelerate(arm.R_rel, arm.w.der * arm.e);
    uprightRodJoint.accelerate(joints.upright.R_rel_ia, joints.upright.z_rel_ia);
    steeringPivot.accelerate(pivot.R_rel, pivot.w.der * pivot.e);
    accelerateRod();
    linkage.trackrod.accelerate(chassis);
}

void LinkageRates::accelerateRod() {
    const UniversalSpherical& rod = linkage.upright.outerJoints.upright;
    RodDirections& d = rodDirections;
    // The dot product is the rod's length, because eRod_a points along rRod_a. This step comes
    // first since the directions below build on it.
    d.eRod_a = unitSecondDerivative(rod.eRod_a, rod.eRod_a.der, dot(rod.eRod_a, rod.rRod_a), rod.rRod_a.der,
                                    rod.rRod_a.der2);
    // The product rule has no terms for a change of n1_a here, so n1_a must stay constant in
    // frame_a.
    d.n2_a = cross(rod.n1_a, d.eRod_a);
    // Second derivative of dot(n2_a, n2_a). For n2_a = {2, 0, 0} growing by {1, 0, 0} per second
    // it is 2 * (1 + 0) = 2.
    d.length2_n2_a = 2 * (dot(rod.n2_a.der, rod.n2_a.der) + dot(rod.n2_a, d.n2_a));
    d.length_n2_a = dot(rod.e2_a.der, rod.n2_a.der) + dot(rod.e2_a, d.n2_a);
    d.e2_a = unitSecondDerivative(rod.e2_a, rod.e2_a.der, rod.length_n2_a, rod.n2_a.der, d.n2_a);
    d.e3_a = cross(d.eRod_a, rod.e2_a) + 2 * cross(rod.eRod_a.der, rod.e2_a.der) + cross(rod.eRod_a, d.e2_a);
}
