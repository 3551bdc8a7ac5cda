/*
 * Gives further names to what dampers, springs and anti-roll bar compute elsewhere, with a minus
 * where the other side of a cut is meant. An Inside object sets the component that the following
 * names belong to, for as long as it lives. A Joint gathers place, orientation, accelerations and
 * load; at, accelerates, carries and reaction adapt it before connector or connectors names a
 * frame from it. InboardSuspension::nameJoints starts the dampers and springs, while DamperModel
 * names its laws from its constructor.
 */
#include "inboard/inboard_suspension.h"
#include "mechanics/connector.h"

static constexpr Description stretch{"Length against the design position [m]"},
    speed{"Speed of lengthening [m/s]"};

// What acts along a line rests with its first flange and pulls at the second one.
static void actsAlong(const Component& law, const Real& s_rel, const Real& v_rel, const Real& f) {
    // s_rel gets no name here. DamperModel::nameJoints adds it for its three damping laws, and the
    // spring tables have one of their own.
    const Inside element(law);
    alsoNamed("v_rel", speed, v_rel);
    alsoNamed("flange_a.s", flangePosition, 0);
    slidingFlange("flange_b", s_rel, f, -1);
}

// ---- Damper ----

void DamperModel::nameJoints() {
    const std::pair<const ForceElement&, const Real&> laws[] = {
        {linearDamper, linearLoss}, {nonLinearDamperTable, tableLoss}, {forceCurveDamper, curveLoss}};
    for (const auto& [law, loss] : laws) {
        actsAlong(law, s_rel, v_rel, law.force);
        const Inside element(law);
        alsoNamed("s_rel", stretch, s_rel);
        // The loss leaves the law, hence the minus: 70 W lost show as -70.
        alsoNamed("heatPort.Q_flow", "Heat flow into the law [W]", loss, -1);
    }
    // Stays outside the loop, as the gas spring is no ForceElement and has no loss to name.
    actsAlong(linearSpring, s_rel, v_rel, linearSpring.force);
    fixedSlidingFlange("flange_a", f, -1);
    alsoNamed("flange_b.s", flangePosition, s_rel);
    // f pulls the ends together, so f = -210 appears here as 210.
    alsoNamed("fOut", "Force that pushes the ends apart [N]", f, -1);
}

// A part without force beside the damper.
static void idle(const Name&, const DamperModel& damper) {
    // The caller's Name lives for the length of the call and these names fall under it, so the
    // parameter itself is not used.
    alsoNamed("s_rel", stretch, damper.s_rel);
    alsoNamed("v_rel", speed, damper.v_rel);
    alsoNamed("flange_b.s", flangePosition, damper.s_rel);
}

// What its line shows comes from the damper.
void Damper::nameLineLooks() {
    const Inside line(motion);
    alsoCopied("sphereColour", "Colour of joint spheres", colour);
    alsoCopied("cylinderColour", "Colour of universal joint cylinders", colour);
    alsoCopied("axisColour", "Colour of axis cylinder", colour);
    alsoCopied("specularCoefficient", "Reflection of ambient light", specularCoefficient);
    alsoNamed("showUniversalAxes", "=true if the universal joint's axes are shown", false);
    alsoNamed("animation", "=true if it is shown", true);
    // The same columns as in asBuilt: for j = 2 the elements T[1,2], T[2,2] and T[3,2] show
    // e2_ia.x, e2_ia.y and e2_ia.z. Element numbers start at 1, the array at 0.
    const RealVector* const columns[] = {&motion.eAxis_ia, &motion.e2_ia, &motion.e3_ia};
    for (int j = 1; j <= 3; j++) {
        static constexpr const char* axes = "Line and axes of the joint as built, resolved in frame_ia [1]";
        const RealVector& axis = *columns[j - 1];
        alsoNamed(Label("R_ia2_a.T").element(1).element(j), axes, axis.x);
        alsoNamed(Label("R_ia2_a.T").element(2).element(j), axes, axis.y);
        alsoNamed(Label("R_ia2_a.T").element(3).element(j), axes, axis.z);
    }
}

void Damper::nameJoints(const Joint& chassis) {
    const RigidBody& rocker = design.rocker;
    const Joint onRocker = Joint(rocker.frame_a).accelerates(rocker.a_0, rocker.z_a);

    // from the chassis to the top, and from the rocker to the base
    Joint top = chassis.at(damperTop.r_0, topAcceleration);
    // Only the force is handed over. The torque at the mount is topTorque, which is dealt with
    // below.
    top.f = &strutTop.f;
    const Joint base = onRocker.at(damperBase.r_0, baseAcceleration).carries(strutBase.f);
    const Inside damper(*this);
    connector("strutTop", chassis);
    connector("strutBase", onRocker);
    connectors("fixedTranslation_DamperTop", chassis.carries(strutTop), top.reaction());
    connectors("fixedTranslation_DamperBase", onRocker.carries(strutBase), base.reaction());
    connectors("motion", top, base);
    // topTorque is declared under the name of the torque at frame_b of the top translation. The
    // line's frame_a meets that frame and so takes the opposite sign.
    alsoNamed("motion.frame_a.t", cutTorque, topTorque, -1);

    // The spring stands on the frames that turn with the line.
    const Joint turningTop = Joint(damperTop).accelerates(topAcceleration, z_ib),
                turningBase = Joint(damperBase).accelerates(baseAcceleration, z_ib);
    connector("motion.frame_ia", turningTop);
    // The Joint is empty because damperTop and damperBase are Frames with names of their own; just
    // their loads are added here.
    connector("damperTop", Joint().carries(motion.top));
    connector("damperBase", Joint().carries(motion.base));
    connector("damperTopVisualiser.frame_a", turningTop.carriesNothing());
    connector("damperBaseVisualiser.frame_a", Joint(turningBase).carriesNothing());

    nameLineLooks();
    fixedSlidingFlange("motion.bearing", damperModel.f);
    slidingFlange("motion.axis", damperModel.s_rel, damperModel.f, -1);
    idle("bumpStopModel", damperModel);
    idle("inerter", damperModel);
}

// ---- Spring ----

void Spring::nameFlanges() const {
    const SpringModel& spring = springModel;
    // This is the spring's own line, whereas line in Spring::nameJoints is the damper's.
    const SpringLine& line = motion;
    const Real &s_rel = spring.linearSpring.s_rel, &f = line.f;
    actsAlong(spring.linearSpring, s_rel, spring.v_rel, spring.linearSpring.force);
    for (const SpringTable* law : {&spring.nonLinearSpring, &spring.forceCurveSpring})
        actsAlong(*law, law->s_rel, spring.v_rel, law->force);
    fixedSlidingFlange("springModel.flange_a", f);
    slidingFlange("springModel.flange_b", s_rel, f, -1);
    alsoNamed("springModel.s_rel", stretch, s_rel);

    // The adjuster stands between the spring and its line.
    slidingFlange("adjuster.flange_a", s_rel, f);
    // The same f passes through the adjuster, so its ends differ in sign, and in position: s_rel
    // on the spring's side, line.s on the other.
    slidingFlange("adjuster.flange_b", line.s, f, -1);
    alsoNamed("adjuster.const.y", "Connector of Real output signal", adjusterDisplacement);
    alsoNamed("adjuster.adjuster.s_ref", "Reference position of flange [m]", adjusterDisplacement);
    fixedSlidingFlange("motion.flange_a", f, -1);
}

void Spring::nameJoints() {
    const Inside spring(*this);
    const Damper& damper = design.damper;
    // Not the spring's own motion: the damper's line holds the loads and the orientation that the
    // spring's seats use.
    const DamperLine& line = damper.motion;
    const Joint onTop = Joint(damper.damperTop)
                            .carries(line.top)
                            .accelerates(damper.topAcceleration, damper.z_ib)
                            .reaction(),
                onBase = Joint(damper.damperBase)
                             .carries(line.base)
                             .accelerates(damper.baseAcceleration, damper.z_ib)
                             .reaction();
    connector("springTop", onTop);
    connector("springBase", onBase);
    alsoNamed("setup", design.setup);
    alsoCopied("motion.lineShapeColor", "Colour of spring", springColour);
    alsoCopied("motion.lineShapeWidth", "Diameter of spring [m]", diameter);
    alsoCopied("motion.lineShapeHeight", "Diameter of spring wire [m]", wireDiameter);
    alsoCopied("motion.specularCoefficient", "Reflection of ambient light", specularCoefficient);
    alsoNamed("motion.animateLine", "=true if the spring is shown", true);

    // The seats turn with the damper, and only pull at the line between them.
    const Joint top = Joint(motion.top, line.R_ib).accelerates(motion.top.der2, damper.z_ib),
                base = Joint(motion.base, line.R_ib).accelerates(motion.base.der2, damper.z_ib);
    // The seats carry just f. The torques in line.top and line.base come from the seats' distance
    // to the damper's ends, so they appear with onTop and onBase.
    connectors("fixedTranslation_SpringTop", onTop, top.carries(line.top.f));
    connectors("fixedTranslation_SpringBase", onBase, base.carries(line.base.f));
    connector("springTopVisualiser.frame_a", top.carriesNothing());
    connector("springBottomVisualiser.frame_a", base.carriesNothing());
    const auto lineEnd = [&](const Name& name, const CutLoad& load) {
        Joint end(line.R_ib);
        end.z_a = &damper.z_ib;
        connector(name, end.carries(load.f).reaction());
    };
    lineEnd("motion.frame_a", line.top);
    lineEnd("motion.frame_b", line.base);
    nameFlanges();
}

// ---- Anti-roll bar ----

void AntiRollBar::nameJoints(const Joint& chassis) {
    const Joint onLeft = Joint(leftRocker.frame_a).accelerates(leftRocker.a_0, leftRocker.z_a),
                onRight = Joint(rightRocker.frame_a).accelerates(rightRocker.a_0, rightRocker.z_a);
    const Inside bar(*this);
    connector("leftRockerFrame", onLeft);
    connector("rightRockerFrame", onRight);
    alsoNamed("leftSetup", suspension.leftSetup);
    alsoNamed("rightSetup", suspension.rightSetup);
    connector("chassisFrame", chassis);

    // from both rockers over the drop links to the levers
    const auto end = [](const Joint& rocker, const DropLink& link) {
        // Moves the rocker's joint to the start of rod1, with the acceleration that the drop link
        // holds for that point.
        return rocker.at(link.rod1.r0_a, link.onRocker).carries(link.rod1.cut_a);
    };
    // jointUPSPR is on the left side, jointUPSPR1 on the right one.
    const Joint left = end(onLeft, jointUPSPR), right = end(onRight, jointUPSPR1);
    connectors("toDropLink_L", onLeft.carries(leftRockerFrame), left.reaction());
    connectors("toDropLink_R", onRight.carries(rightRockerFrame), right.reaction());
    connector("jointUPSPR.frame_a", left);
    connector("jointUPSPR1.frame_a", right);

    // The right half turns against the chassis, the left one against the right one.
    const Joint pivot = chassis.at(middle);
    connectors("toARBPivot", chassis.carries(chassisFrame), pivot.carries(pivotCut).reaction());
    connector("jointUPSPR1.frame_b", pivot);
    // The left joint's frame_b sits at middle like the right one's, yet turns with the right lever
    // instead of the chassis, and carries the load between the halves.
    connector("jointUPSPR.frame_b", Joint(middle, rightLever)
                                        .accelerates(middle.der2, rightAcceleration)
                                        .carries(betweenHalves)
                                        .reaction());
    connector("jointUPSPR.frame_ib", Joint().carriesNothing());
    alsoNamed("jointUPSPR.adjustment_1", "Adjustment of rod 1 [m]", jointUPSPR.fixedAdjustment_1);

    // A sensor sees each drop link's start from the joint. The left joint's place is the sensor's own.
    const auto seen = [](const Name& frame, const Joint& joint) {
        connector(frame, joint.copies(members::frame));
    };
    seen("jointUPSPR.relativeSensor.relativePosition.frame_a", Joint(rightLever));
    seen("jointUPSPR.relativeSensor.relativePosition.frame_b", Joint(jointUPSPR.rod1.r0_a));
    // this-> is needed, since the parameter chassis, a Joint, hides the member whose orientation
    // is meant.
    seen("jointUPSPR1.relativeSensor.relativePosition.frame_a", Joint(middle, this->chassis.R));
    seen("jointUPSPR1.relativeSensor.relativePosition.frame_b", Joint(jointUPSPR1.rod1.r0_a));

    // Behind the shims of the levers, which lie along their x axes.
    alsoNamed(Label("jointUPSPR.rod2.frame_b.t").element(1), cutTorque, 0);
    alsoNamed(Label("jointUPSPR1.rod2.frame_b.t").element(1), cutTorque, 0);

    // The torsion spring acts on the joint between both halves.
    const Real& phi = jointUPSPR.revolute.phi;
    shaftFlange("jointUPSPR.axis", phi, arbTorque, -1);
    // The bearing side is the reference, so its angle is 0 and the whole of phi shows at the axis.
    alsoNamed("jointUPSPR.bearing.phi", flangeAngle, 0);
    alsoNamed("jointUPSPR.revolute.bearing.tau", flangeTorque, bearing);
    nameLevers();
    nameTorsion();
}

// The levers only show how the bar turns. Its joints hold the forces.
void AntiRollBar::nameLevers() {
    // Each row is one half: a lever from the drop link to the corner, then a bar from the corner
    // on. The references lead to members that outlast this table, so the address of z_a taken
    // below stays valid after it is gone.
    const struct {
        const char *lever, *bar;
        const VectorWithDer& start;
        const RealVector& corner;
        const RealOrientation& R;
        const RealVector& z_a;
    } halves[] = {{"lever1", "lever2", jointUPSPR.rod1.r0_b, lever1End, leftLever, leftAcceleration},
                  {"lever3", "lever4", jointUPSPR1.rod1.r0_b, lever3End, rightLever, rightAcceleration}};
    for (const auto& [lever, bar, start, corner, R, z_a] : halves) {
        Joint first(start), next(corner, R), last(R);
        first.z_a = next.z_a = &z_a;
        connectors(lever, first.carriesNothing(), last.carriesNothing());
        // Set only after the lever has been named: the lever's second frame goes without z_a,
        // while the bar's gets it. Moving this line up would change what the lever shows.
        last.z_a = &z_a;
        connectors(bar, next.carriesNothing(), last.carriesNothing());
    }
}

// The bar is twisted by -phi, since its second flange is at rest.
static void actsAbout(const RevoluteWithLengthConstraint& joint) {
    // The relative angle is flange_b.phi - flange_a.phi, so a joint angle of 0.02 gives 0 - 0.02 =
    // -0.02. Speed and acceleration follow with the same sign.
    alsoNamed("phi_rel", "Relative rotation angle [rad|deg]", joint.phi, -1);
    alsoNamed("w_rel", "Relative angular velocity [rad/s]", joint.w, -1);
    alsoNamed("a_rel", "Relative angular acceleration [rad/s2]", joint.w.der, -1);
    alsoNamed("flange_a.phi", flangeAngle, joint.phi);
    alsoNamed("flange_b.phi", flangeAngle, 0);
}

void AntiRollBar::nameTorsion() {
    const RevoluteWithLengthConstraint& joint = jointUPSPR.revolute;
    // damper and spring are the bar's own torsional members here, not the struts' Damper and
    // Spring. Each law is paired with its torque, since actsAbout names none and the member is
    // called torque in one and force in the others.
    const std::pair<const Component&, const Real&> laws[] = {
        {damper, damper.torque},
        {spring.linearSpring, spring.linearSpring.force},
        {spring.nonLinearSpring, spring.nonLinearSpring.force},
        {spring.torqueCurveSpring, spring.torqueCurveSpring.force}};
    for (const auto& [law, itsTorque] : laws) {
        const Inside element(law);
        actsAbout(joint);
        alsoNamed("flange_b.tau", flangeTorque, itsTorque, -1);
    }
    {
        // The braces end this scope, so that springDamperWithDisconnect does not fall under
        // spring.
        const Inside all(spring);
        actsAbout(joint);
    }
    const Name both("springDamperWithDisconnect");
    actsAbout(joint);
    alsoNamed("flange_b.tau", flangeTorque, bearing, -1);
}

// ---- All of them ----

void InboardSuspension::nameJoints(const Joint& chassis) {
    const Joint left(axle.leftLinkage.rockerPushrod.rockerBody.frame_a),
        right(axle.rightLinkage.rockerPushrod.rockerBody.frame_a);
    {
        // This scope covers just the three frames. Each damper and spring opens its own Inside
        // later, after this one has ended.
        const Inside suspension(*this);
        connector("chassisFrame[1]", chassis);
        connector("rockerFrame_L", left.carries(axle.leftLinkage.rockerFrame).reaction());
        connector("rockerFrame_R", right.carries(axle.rightLinkage.rockerFrame).reaction());
    }
    for (Damper* damper : {&leftDamper, &rightDamper}) damper->nameJoints(chassis);
    for (Spring* spring : {&leftSpring, &rightSpring}) spring->nameJoints();
}
