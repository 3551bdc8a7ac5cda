#pragma once
#include "mechanics/load.h"

// How an arm's load is split between both inner joints. It is resolved in axes of the arm: x lies along the
// inner joints, z stands on the arm's plane.
struct ArmForces : Component {
    using Component::Component;

    // given, resolved in chassisFrame
    Settled settled;
    RealVector r0IJ_1{"r0IJ_1", "Position of inner joint 1 [m]"};
    RealVector r0IJ_2{"r0IJ_2", "Position of inner joint 2 resolved in and relative to chassisFrame [m]"};
    RealVector r0OJ{"r0OJ", "Position of outer joint  resolved in and relative to chassisFrame [m]"};

    // computed
    RealVector r_1_2{"r_1_2", "Vector between the r0IJ_1 and r0IJ_2, resolved in arm_1 orientation [m]"};
    RealVector rotationAxis{"rotationAxis", "Unit vector of the arm's axis of rotation [1]"};
    RealVector r_1_OJ{"r_1_OJ", "Vector from r0IJ_1 to r0OJ, resolved in arm_1 orientation [m]"};
    RealVector r_2_OJ{"r_2_OJ", "Vector from r0IJ_2 to r0OJ, resolved in arm_1 orientation [m]"};
    RealVector perpAxis{"perpAxis", "Unit vector from inner joint 1 to outer joint [1]"};
    RealMatrix TCA{
        "TCA",
        "Transformation from outerJoint orientation to Control Arm orientation, using the rotation axis "
        "as x and normal of the control arm plane az z"};
    RealVector r_1_2_CA{"r_1_2_CA",
                        "Vector between the r0IJ_1 and r0IJ_2, resolved in Control Arm orientation [m]"};
    RealVector r_1_OJ_CA{"r_1_OJ_CA", "Vector from r0IJ_1 to r0OJ, resolved in Control Arm orientation [m]"};
    RealVector r_2_OJ_CA{"r_2_OJ_CA", "Vector from r0IJ_2 to r0OJ, resolved in Control Arm orientation [m]"};

    // forces
    Moving moving;
    RealVector mass_t{"mass_t", "Torque that the arm's mass creates at the outer joint [N.m]"};
    RealVector f_OJ_CA{"f_OJ_CA", "Force at the outer joint, resolved in Control Arm orientation [N]"};
    RealVector t_OJ_CA{"t_OJ_CA", "Torque at the outer joint, resolved in Control Arm orientation [N.m]"};
    RealVector f_arm_1_CA{"f_arm_1_CA", "Force in inner joint 1, resolved in Control Arm orientation [N]"};
    RealVector f_arm_2_CA{"f_arm_2_CA", "Force in inner joint 2, resolved in Control Arm orientation [N]"};
    RealVector f_arm_1{"f_arm_1", "Force in inner joint 1, resolved in arm_1 orientation [N]"};
    RealVector f_arm_2{"f_arm_2", "Force in inner joint 2, resolved in arm_1 orientation [N]"};

    void axes();

    // The arm carries a load at its outer joint and its own mass, whose load is that at inner joint 1.
    void split(const Load<double>& outerJoint, const Load<double>& mass, const Vector& toOuterJoint);
};
