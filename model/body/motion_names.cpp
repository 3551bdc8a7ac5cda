/*
 * Names the places along the chain from the world's origin over the start point to the chassis:
 * the slides up, forward and sideways, then yaw, roll and pitch. nameJoints() leaves the slides to
 * nameSlides() and the hinges to nameHinges(), then names axes, flanges and the ground point
 * itself. Where a member of VehicleMotion already bears the label of a frame, that quantity is
 * left out here. A text passed where a Name is expected sets the prefix for the length of that
 * call.
 */
#include "body/vehicle_motion.h"
#include "mechanics/connector.h"
#include <string_view>
#include <tuple>

// What the joints between road and chassis call the places where they are joined.

// The start point and what slides along its axes do not turn.
static void doesNotTurn(const Name&) {
    // The Name made from the caller's text prefixes these labels, so
    // doesNotTurn("toStartPoint.frame_b") sets toStartPoint.frame_b.R.w[1] to [3] and their
    // derivatives to 0.
    for (int i = 1; i <= 3; i++) {
        alsoNamed(Label("R.w").element(i), frameTurning, 0);
        alsoNamed(Label("R.w").der(1).element(i), frameTurning, 0);
    }
}

// The source of the force pushes on the axis and holds itself on the support, so the support and
// the source's own flange take the opposite sign. With f_constant = 100 the three read 100, -100
// and -100.
static void slidingJoint(const Name&, const VehicleMotion::Translation& joint) {
    slidingFlange("axis", joint.s, joint.f_constant);
    fixedSlidingFlange("support", joint.f_constant, -1);
    slidingFlange("constantForce.flange", joint.s, joint.f_constant, -1);
}
static void turningJoint(const Name&, const VehicleMotion::Rotation& joint) {
    shaftFlange("axis", joint.phi, joint.tau_constant);
    fixedShaftFlange("support", joint.tau_constant, -1);
    shaftFlange("constantTorque.flange", joint.phi, joint.tau_constant, -1);
}

void VehicleMotion::nameSlides(const RealVector& a_0) const {
    // Along the start point's axes the force is the same everywhere.
    Joint start;
    start.T = &startFrame;
    start.f = &forceAtStart;
    start = start.copies(members::frame);
    for (const char* end : {"prismatic_z.frame_a", "prismatic_y.frame_b", "prismatic_x.frame_a",
                            "prismatic_x.frame_b", "prismatic_y.frame_a", "prismatic_z.frame_b"}) {
        // The last letter of the label decides the sign: prismatic_y.frame_b ends in b and gets
        // the load itself, prismatic_x.frame_a gets the reaction.
        const bool isFrame_a = std::string_view(end).ends_with("a");
        connector(end, isFrame_a ? start.reaction() : start);
        doesNotTurn(end);
    }
    doesNotTurn("toStartPoint.frame_b");
    // The slides follow one another as z, x, y, so the end of one is the start of the next: lifted
    // closes prismatic_z and driven opens prismatic_y. Both members already bear the labels of
    // prismatic_x's two frames, so that joint is missing from this list.
    alsoNamed("toStartPoint.frame_b.r_0", r0_start);
    alsoNamed("prismatic_z.frame_a.r_0", r0_start);
    alsoNamed("prismatic_z.frame_b.r_0", lifted);
    alsoNamed("prismatic_y.frame_a.r_0", driven);
    alsoNamed(Label("prismatic_z.frame_b.r_0").der(1), lifted.der);
    alsoNamed(Label("prismatic_y.frame_a.r_0").der(1), driven.der);
    // The last slide ends at the chassis' origin, so position, velocity and acceleration are the
    // chassis' own.
    alsoNamed("prismatic_y.frame_b.r_0", chassisFrame.r_0);
    alsoNamed(Label("prismatic_y.frame_b.r_0").der(1), chassisFrame.r_0.der);
    alsoNamed(Label("prismatic_y.frame_b.r_0").der(2), a_0);
}

void VehicleMotion::nameHinges(const RealVector& a_0) const {
    // All of them lie at the chassis' origin, one behind the other.
    Joint place;
    place.r_0 = &chassisFrame.r_0;
    place.v_0 = &chassisFrame.r_0.der;
    place.a_0 = &a_0;
    place = place.copies(members::frame);
    // Adds what belongs to the frame of the chassis alone: its angular acceleration and the rates
    // of its matrix.
    const auto withChassis = [&](Joint joint) {
        joint.z_a = &z_a;
        return joint.turns(rates);
    };

    // The start point stands on the world's origin.
    for (const char* origin : {"fixed.frame_b", "toStartPoint.frame_a"}) {
        const Name frame(origin);
        alsoNamed("r_0", framePlace, Vector{0, 0, 0});
        // The comparisons give the rows of the unit matrix: i = 2 yields (0, 1, 0).
        for (int i = 1; i <= 3; i++)
            alsoNamed(Label("R.T").element(i), frameAxes,
                      Vector{double(i == 1), double(i == 2), double(i == 3)});
        doesNotTurn("");
    }
    alsoNamed("fixed.frame_b.f", cutForce, cutAtOrigin.f, -1);
    alsoNamed("fixed.frame_b.t", cutTorque, cutAtOrigin.t, -1);
    // A null pointer leaves out what is named elsewhere: beforeRoll and behindRoll already sit
    // under revolute_x's two frames, and each hinge's cut is its own frame_b. The load handed in
    // is that of the hinge before, whose reaction acts on the frame being named.
    const auto joint = [&](const RealMatrix* T, const RealVector* w, const CutLoad* load) {
        Joint turned = place;
        turned.T = T;
        turned.w = w;
        return load ? turned.carries(load->f, load->t).reaction() : turned;
    };
    connector("revolute_z.frame_a", joint(&startFrame, nullptr, nullptr));
    doesNotTurn("revolute_z.frame_a");
    connector("revolute_z.frame_b", joint(&beforeRoll.T, &beforeRoll.w, nullptr));
    connector("revolute_x.frame_a", joint(nullptr, nullptr, &revolute_z.cut));
    const Label turning = Label("revolute_x.frame_a.R.w").der(1);    // only about the start point's z axis
    alsoNamed(turning.element(1), frameTurning, 0);
    alsoNamed(turning.element(2), frameTurning, 0);
    connector("revolute_x.frame_b", place);
    connector("revolute_y.frame_a", joint(&behindRoll.T, &behindRoll.w, &revolute_x.cut));
    connector("revolute_y.frame_b", withChassis(joint(&chassisFrame.R.T, &chassisFrame.R.w, nullptr)));
    // The same place and axes as revolute_y.frame_b, but with the opposite of that hinge's load.
    connector("chassisFrame", withChassis(joint(&chassisFrame.R.T, &chassisFrame.R.w, &revolute_y.cut)));
}

// A turn about one axis has two pairs of equal elements.
static void planar(const Label& cosine, const Label& sine, const Real& otherSine, const Real& otherCosine) {
    // Take the turn about y: the third row has the sine at element 1 and the cosine at 3, while
    // the first row has the cosine at 1 and minus the sine at 3. Second derivatives keep this
    // relation, so one stored row is enough.
    alsoCopied(cosine, nullptr, otherCosine);
    alsoCopied(sine, nullptr, otherSine, -1);
}

void VehicleMotion::nameJoints(const RealVector& a_0) const {
    const Inside inside(*this);
    // Row 1 of the pitch and row 2 of the roll, since SecondDerivatives stores row 3 of both.
    const Label pitches = Label("revolute_y.R_rel.T").der(2).element(1),
                rolls = Label("revolute_x.R_rel.T").der(2).element(2);
    const Real *pitchRow = der2.revolute_y_z.variables, *rollRow = der2.revolute_x_z.variables;
    planar(pitches.element(1), pitches.element(3), pitchRow[0], pitchRow[1]);
    planar(rolls.element(2), rolls.element(3), rollRow[0], rollRow[1]);
    nameSlides(a_0);
    nameHinges(a_0);
    static constexpr Description axis{"Axis of the joint, resolved in frame_a [1]"};
    for (const auto& [x, y, z] : {std::tuple{"prismatic_x.n", "prismatic_y.n", "prismatic_z.n"},
                                  {"revolute_x.n", "revolute_y.n", "revolute_z.n"}}) {
        alsoNamed(x, axis, Vector{1, 0, 0});
        alsoNamed(y, axis, Vector{0, 1, 0});
        alsoNamed(z, axis, Vector{0, 0, 1});
    }
    slidingJoint("prismatic_x", prismatic_x);
    slidingJoint("prismatic_y", prismatic_y);
    slidingJoint("prismatic_z", prismatic_z);
    turningJoint("revolute_x", revolute_x);
    turningJoint("revolute_y", revolute_y);
    turningJoint("revolute_z", revolute_z);

    Joint chassis = Joint(chassisFrame).turns(rates).copies(members::frame);
    chassis.a_0 = &a_0;
    chassis.z_a = &z_a;
    connector("groundCoordinates.frame_a", chassis.copies(members::der_T).carriesNothing());
    // Stands at the point found on the road with the road's axes; its velocity and turning stay
    // null and get no names.
    Joint road;
    road.r_0 = &groundCoordinates.rG_0;
    road.T = &roadAxes;
    connectors("relativeAngles", road.carriesNothing(), chassis.carriesNothing());
    alsoNamed("groundCoordinates.r0", groundCoordinates.rG_0);
    for (const char* name :
         {"wheelID", "groundCoordinates.wheelID", "groundCoordinates.normal.wheelID",
          "groundCoordinates.groundCoordinates.wheelID", "groundCoordinates.positionGround.wheelID",
          "groundCoordinates.wheelIdentifier", "groundCoordinates.normal.wheelIdentifier",
          "groundCoordinates.groundCoordinates.wheelIdentifier",
          "groundCoordinates.positionGround.wheelIdentifier"})
        alsoNamed(name, "Number of the place on the road, -1 as the road does not count it", -1);
    // Differs from groundCoordinates.r0 above: the outer label means the point found on the road,
    // this inner one the place from which watch() starts the search.
    alsoNamed("groundCoordinates.groundCoordinates.r0", chassisFrame.r_0);
}
