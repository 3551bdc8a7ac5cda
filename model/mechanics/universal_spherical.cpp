/*
 * Computes the geometry and motion of a rigid rod between a universal and a spherical joint. build
 * settles the rod's length and its axes in frame_ia. Then aim, checkDirection, turn and move
 * follow in that order: aim yields eRod_a, checkDirection the axis 2 that turn scales, and turn
 * the matrices that move multiplies with.
 */
#include "mechanics/universal_spherical.h"
#include "dsmodel/guards.h"
#include "dsmodel/relations.h"
#include "mechanics/kinematics.h"

static const char* const singularPosition =
    "\nA Modelica.Mechanics.MultiBody.Joints.UniversalSpherical joint (consisting of\n"
    "a universal joint and a spherical joint connected together\n"
    "by a rigid rod) is in the singular configuration of the\n"
    "universal joint. This means that axis 1 of the universal\n"
    "joint defined via parameter \"n1_a\" is parallel to vector\n"
    "\"rRod_ia\" that is directed from the origin of frame_a to the\n"
    "origin of frame_b.\n"
    "   You may try to use another \"n1_a\" vector. If this fails,\n"
    "use instead Modelica.Mechanics.MultiBody.Joints.SphericalSpherical, if this is\n"
    "possible, because this joint aggregation does not have a\n"
    "singular configuration.\n";

namespace {
// Puts off filling in the root's text until a string is asked for. It holds a reference, so square
// has to outlive it.
struct RootOf {
    const LateText& square;
    operator std::string() const { return fillIn("sqrt(%1)", {square}); }
};
}    // namespace

void UniversalSpherical::nameAxes() {
    const Name rotation("R_rel_ia1");
    static constexpr const char* axes = "Transformation matrix from frame_a to rod and axes [1]";
    alsoNamed(Label("T").element(1), axes, eRod_a);
    alsoNamed(Label("T").element(2), axes, e2_a);
    alsoNamed(Label("T").element(3), axes, e3_a);
    alsoNamed("w", frameTurning, w_rel_ia1);
}

void UniversalSpherical::build(const Vector& rod, const LateText& square) {
    rodLength = squareRoot(dot(rod, rod), square);
    eRod_ia = reciprocal(rodLength, RootOf{square}) * rod;
    // The three axes form a right-handed set: n1_a = (0, 0, 1) and a rod along (1, 0, 0) give
    // e2_ia = (0, 1, 0) and e3_ia = (0, 0, 1).
    n2_ia = cross(n1_a, eRod_ia);
    e2_ia = axis(n2_ia);
    e3_ia = cross(eRod_ia, e2_ia);
    R_rel_ia2 = transpose({eRod_ia, e2_ia, e3_ia});

    // A rod without mass carries nothing.
    store(cut_ia, Load<double>{});
    for (RealVector* load : {&f_ia_a, &t_ia_a, &f_b_a1}) *load = {0, 0, 0};
}

void UniversalSpherical::aim(const RealOrientation& R_a, const Vector& start, const Vector& end) {
    r0_a = start;
    r0_b = end;
    rRod_0 = end - start;
    rRod_a = R_a.T * rRod_0;
    eRod_a = axis(rRod_a);
}

void UniversalSpherical::checkDirection() {
    findAxis2(eRod_a);
    // For a unit n1_a this is the squared sine of the angle between axis 1 and the rod, so the
    // limit is a sine of 1e-5. It has to pass before turn, which divides by the root of this
    // value.
    modelAssert(greater(relation, length2_n2_a, 1e-10), Expression("%1 > 1E-10", length2_n2_a),
                singularPosition);
}

void UniversalSpherical::turn(const RealOrientation& R_a) {
    UniversalAxes::place(eRod_a);
    R_rel_ia.T = R_rel_ia2 * Matrix{eRod_a, e2_a, e3_a};
    frame_ia.R.T = R_rel_ia.T * R_a.T;
}

void UniversalSpherical::move(const RealOrientation& R_a, const Vector& der_start, const Vector& der_end) {
    r0_a.der = der_start;
    r0_b.der = der_end;
    rRod_0.der = der_end - der_start;
    // The cross product takes out the turning of frame_a itself, so a rod that stands still in
    // frame_a gets a zero derivative here.
    rRod_a.der = R_a.T * rRod_0.der - cross(R_a.w, rRod_a);
    der_rRod_a_L = rRod_a.der / rodLength;
    UniversalAxes::move(der_rRod_a_L);
    R_rel_ia.w = R_rel_ia2 * w_rel_ia1;
    frame_ia.R.w = R_rel_ia.T * R_a.w + R_rel_ia.w;
    // The dot product is the current length of rRod_a, whereas der_rRod_a_L is scaled with the
    // rodLength from build.
    eRod_a.der = unitDerivative(eRod_a, dot(eRod_a, rRod_a), rRod_a.der);
    turnAxes(eRod_a, eRod_a.der);
}
