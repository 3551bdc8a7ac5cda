/*
 * Solves a revolute joint whose angle follows from a rod of fixed length between a point on frame
 * b and a given end point. hinge() sets the constant geometry first. place() then finds the angle
 * and places frame b, and move() differentiates the same formulas for the speed. move() relies on
 * the intermediate values and on the position of b that place() leaves behind.
 */
#include "mechanics/revolute_with_length_constraint.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/guards.h"
#include "dsmodel/relations.h"
#include "functions/joints.h"
#include "mechanics/kinematics.h"

static const char* const singularPosition =
    "\nSingular position of loop (either no or two analytic solutions;\n"
    "the mechanism has lost one-degree-of freedom in this position).\n"
    "Try first to use another Modelica.Mechanics.MultiBody.Joints.Assemblies.JointXXX component.\n"
    "In most cases it is best that the joints outside of the JointXXX\n"
    "component are revolute and NOT prismatic joints. If this also\n"
    "lead to singular positions, it could be that this kinematic loop\n"
    "cannot be solved analytically. In this case you have to build\n"
    "up the loop with basic joints (NO aggregation JointXXX components)\n"
    "and rely on dynamic state selection, i.e., during simulation\n"
    "the states will be dynamically selected in such a way that in no\n"
    "position a degree of freedom is lost.\n";

// followVelocity() treats e, r_b and e_r_b as constants, so they may not change while the joint
// moves.
void RevoluteWithLengthConstraint::hinge(const RealVector& n, const Vector& rodEnd) {
    e = axis(n);
    r_b = rodEnd;
    e_r_b = dot(e, r_b);
}
void RevoluteWithLengthConstraint::overrideSolution(bool override) {
    manualOverride = override;
    // Without an override positiveBranch is left alone, and place() may choose it from the guess.
    if (manualOverride) positiveBranch = branch;
}

void RevoluteWithLengthConstraint::place(Frame& b, const Frame& a, const Vector& r, const Vector& end,
                                         Branch choice) {
    // The rod's far end as seen from the joint, resolved in frame a.
    const Vector seen = a.R.T * (end - position(a, r));
    // Has to precede follow(), which reads positiveBranch to pick one of the two solutions.
    if (choice == Branch::nearestToGuess && !manualOverride)
        positiveBranch = selectBranch(lengthConstraint, e, phi_guess, seen, r_b);
    follow(seen);
    ::place(b, a, r, R_rel.T);
}
void RevoluteWithLengthConstraint::move(Frame& b, const Frame& a, const Vector& r, const Vector& end,
                                        const Vector& der_end) {
    followVelocity(relativeVelocity(a, end - b.r_0, der_end - velocity(a, r)));
    ::move(b, a, r, R_rel);
}

// False when no call is running, so the stricter assertion in follow() then passes.
static bool isLinearized() { return runningCall() && runningCall()->IUSER->perturbed == 2; }

// The rod's length demands A*cos(phi) + B*sin(phi) + C = 0, which has two solutions. Example: e =
// (0,0,1), r_a = r_b = (1,0,0) and length 1 give A = -2, B = 0, C = 1, k1a = 3, so phi is 60
// degrees on the positive branch and -60 on the other.
void RevoluteWithLengthConstraint::follow(const Vector& end) {
    r_a = end;
    e_r_a = dot(e, r_a);
    A = -2 * (dot(r_b, r_a) - e_r_b * e_r_a);
    B = 2 * dot(r_b, cross(e, r_a));
    C = dot(r_a, r_a) + dot(r_b, r_b) - lengthConstraint * lengthConstraint - 2 * e_r_b * e_r_a;
    k1 = A * A + B * B;
    // k1a/k1 is the squared sine of half the angle between the two solutions. At zero they
    // coincide, below zero the rod cannot reach.
    k1a = k1 - C * C;
    modelAssert(greater(relation, k1a, 1e-10), Expression("%1 > 1E-10", k1a), singularPosition);
    // Less than 0.01 rad from there, a linear model would be wrong: see nearSingularPosition.
    modelAssert(k1a > 1e-4 * k1 || !isLinearized(), Expression("%1 > 1E-4*%2", k1a, k1), singularPosition);
    // The root of a negative k1a would be NaN and spread into phi and the matrix.
    k2 = k1a > 0 ? std::sqrt(k1a) : 0;

    const double side = positiveBranch ? 1 : -1;
    // Sine and cosine are both scaled by k1, which is positive and so cancels in atan2.
    ksin_angle = -side * A * k2 - B * C;
    kcos_angle = side * B * k2 - A * C;
    phi = std::atan2(ksin_angle, kcos_angle);
    R_rel.T = planarRotation(e, phi).T;
}

static double productDer(const RealWithDer2& a, const RealWithDer2& b) { return a.der * b + a * b.der; }

// Differentiates follow() line by line with the values stored there, so follow() must run first
// and both must use the same branch.
void RevoluteWithLengthConstraint::followVelocity(const Vector& endVelocity) {
    r_a.der = endVelocity;
    e_r_a.der = dot(e, r_a.der);
    A.der = -2 * (dot(r_b, r_a.der) - e_r_b * e_r_a.der);
    B.der = 2 * dot(r_b, cross(e, r_a.der));
    C.der = 2 * (dot(r_a, r_a.der) - e_r_b * e_r_a.der);
    k1.der = productDer(A, A) + productDer(B, B);
    k1a.der = k1.der - productDer(C, C);
    // k2 is zero whenever k1a is not positive, so this also avoids a division by zero.
    k2.der = k1a > 0 ? 0.5 * k1a.der / k2 : 0;

    const double side = positiveBranch ? 1 : -1;
    ksin_angle.der = -side * productDer(A, k2) - productDer(B, C);
    kcos_angle.der = side * productDer(B, k2) - productDer(A, C);
    // Derivative of the arctangent. The denominator equals k1 squared, because k2 squared plus C
    // squared is k1.
    w = divide(kcos_angle * ksin_angle.der - ksin_angle * kcos_angle.der,
               ksin_angle * ksin_angle + kcos_angle * kcos_angle,
               Expression("%1*%2-%3*%4", kcos_angle, ksin_angle.der, ksin_angle, kcos_angle.der),
               Expression("%1^2+%2^2", ksin_angle, kcos_angle));
    R_rel.w = w * e;
}
