/*
 * Keeps the rates of the orientations along the way from chassis to wheel, and second derivatives
 * for the rod that leads to the upright. Both public methods read the linkage and store into the
 * members here: one takes rotations, the other angular accelerations, ending with the rod and the
 * track rod.
 */
#pragma once
#include "mechanics/orientation_rates.h"

struct SuspensionLinkage;

// How the orientations between chassis and wheel change, and the directions of the upright's rod.
struct LinkageRates : Component {
    explicit LinkageRates(SuspensionLinkage& linkage) : Component(""), linkage(linkage) {}
    // Held by reference, so the linkage must outlive this object.
    SuspensionLinkage& linkage;

    // frames
    FrameRates lowerMount{"lowerControlArmMounts.joint_1.frame_a.R"};
    FrameRates lowerArm{"upright.lowerControlArm.R"};
    // Named after frame_a of the steering pivot but fed with frame_ia of the upright's joint, so
    // those two must remain the same orientation.
    FrameRates uprightRod{"upright.outerJoints.steeringPivot.frame_a.R"};
    FrameRates upright{"rollControlFrame.R"};

    // against the frame before
    JointRates lowerArmJoint{"lowerControlArmMounts.joint_1.motion.R_rel"};
    JointRates uprightRodJoint{"upright.outerJoints.upright.R_rel_ia"};
    JointRates steeringPivot{"upright.outerJoints.steeringPivot.R_rel"};

    // second derivatives of the rod's directions
    struct RodDirections : Component {
        using Component::Component;
        RealVector eRod_a{
            Label("eRod_a").der(2),
            "Unit vector in direction of rRod_a, resolved in frame_a (needed for analytic loop handling) [1]"};
        RealVector n2_a{Label("n2_a").der(2), "Vector along axis 2 of universal joint [1]"};
        Real length2_n2_a{Label("length2_n2_a").der(2), "Square of the length of n2_a [1]"};
        Real length_n2_a{Label("length_n2_a").der(2), "Length of vector n2_a [m]"};
        RealVector e2_a{
            Label("e2_a").der(2),
            "Unit vector in direction of axis 2 of the universal joint (e2_ia), resolved in frame_a [1]"};
        RealVector e3_a{Label("e3_a").der(2),
                        "Unit vector perpendicular to eRod_ia and e2_a, resolved in frame_a [1]"};
    } rodDirections{"upright.outerJoints.upright"};

    void move();
    void accelerate(const Vector& chassis);    // its angular acceleration, resolved in its frame

private:
    void accelerateRod();
};
