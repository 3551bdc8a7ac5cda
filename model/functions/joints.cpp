/*
 * Solves the rod's length condition for the joint angle and compares both solutions with a guess.
 */
#include "functions/joints.h"
#include "dsmodel/guards.h"

bool selectBranch(double lengthConstraint, const Vector& e, double phi_guess, const Vector& r_a,
                  const Vector& r_b) {
    const Running function(
        "Brakmor.Mechanics.MultiBody.Joints.Internal.RevoluteWithLengthConstraint.selectBranch");
    // A*cos(phi) + B*sin(phi) + C = 0
    const double e_r_a = dot(e, r_a), e_r_b = dot(e, r_b);
    const double A = -2 * (dot(r_b, r_a) - e_r_b * e_r_a);
    const double B = dot(2 * r_b, cross(e, r_a));
    const double C = dot(r_a, r_a) + dot(r_b, r_b) - lengthConstraint * lengthConstraint - 2 * e_r_b * e_r_a;
    const double k1a = A * A + B * B - C * C;
    // A negative k1a means that no angle fits; with 0 in its place the two solutions fall
    // together.
    const double k2 = squareRoot(k1a < 0 ? 0 : k1a, "max(0, k1-C*C)");
    const double phi1 = std::atan2(-B * C - A * k2, -A * C + B * k2);
    const double phi2 = std::atan2(-B * C + A * k2, -A * C - B * k2);
    // At equal distances the positive root wins.
    return std::fabs(phi1 - phi_guess) <= std::fabs(phi2 - phi_guess);
}
