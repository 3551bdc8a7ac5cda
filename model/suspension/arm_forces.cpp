/*
 * Splits the load of a suspension arm between its two inner joints. axes builds the arm's own axes
 * and lever arms, and split needs them, so axes has to run first.
 */
#include "suspension/arm_forces.h"
#include "dsmodel/guards.h"

void ArmForces::axes() {
    r_1_2 = r0IJ_1 - r0IJ_2;
    // The inner joints must lie apart and the outer joint off their axis, or the arm has no plane.
    rotationAxis = unit(r_1_2);
    r_1_OJ = r0OJ - r0IJ_1;
    r_2_OJ = r0OJ - r0IJ_2;
    perpAxis = unit(r_1_OJ);
    const Running call("Modelica.Mechanics.MultiBody.Frames.TransformationMatrices.from_nxy(%1, %2)",
                       rotationAxis, perpAxis);
    TCA = TransformationMatrices::from_nxy(rotationAxis, perpAxis);
    const Matrix T = TCA;
    r_1_2_CA = T * r_1_2;
    r_1_OJ_CA = T * r_1_OJ;
    r_2_OJ_CA = T * r_2_OJ;
}

// Both joints share what pushes along their axis. The rest follows from the balance of the torques.
void ArmForces::split(const Load<double>& outerJoint, const Load<double>& mass, const Vector& toOuterJoint) {
    mass_t = mass.at(-1 * toOuterJoint).t;
    const Matrix T = TCA;
    const Vector f = -1 * (T * (outerJoint.f + mass.f)), t = -1 * (T * (outerJoint.t + mass_t));
    f_OJ_CA = f;
    t_OJ_CA = t;

    const double perWidth = reciprocal(r_1_2_CA.x);
    const double upwards_1 = reciprocal(r_1_OJ_CA.y) * t.x, upwards_2 = reciprocal(r_2_OJ_CA.y) * t.x;
    const double turn = f.x * r_1_OJ_CA.y - t.z;
    // With inner joints 0.4 apart, the outer joint 0.3 beside their middle and f = (100, 0, 0), t
    // = 0, turn is 30: the joints get (-50, 75, 0) and (-50, -75, 0).
    f_arm_1_CA = {-0.5 * f.x, perWidth * (turn - f.y * r_2_OJ_CA.x),
                  perWidth * (upwards_1 * r_2_OJ_CA.x + t.y)};
    f_arm_2_CA = {-0.5 * f.x, perWidth * (f.y * r_1_OJ_CA.x - turn),
                  -perWidth * (upwards_2 * r_1_OJ_CA.x + t.y)};
    f_arm_1 = transpose(T) * f_arm_1_CA;
    f_arm_2 = transpose(T) * f_arm_2_CA;
}
