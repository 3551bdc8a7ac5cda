/*
 * Works out how a torsion bar of two halves follows the rockers through its drop links, and which
 * loads it returns to rockers and chassis. dependentParameters() takes the geometry from the
 * suspension. Then twist() places the right half on the chassis and the left half on the right
 * one, and turns the angle and speed between them into a torque and that into link forces.
 * moveDropLinks(), accelerate() and show() build on what twist() left in joints and rods, so they
 * come after it.
 */
#include "dsmodel/guards.h"
#include "inboard/inboard_suspension.h"

// The caller decides where the link's own shim comes from: the left link's is computed from
// shim_12, the right link's is a plain parameter.
DropLink::DropLink(const Name& name, const LoopRelations& relations, const Given& shim)
    : TwoRodLoop(name, true, relations,
                 {.phi_guess = parameter(0),
                  .rod2Diameter = parameter(0),
                  .shim_1 = shim,
                  .shim_2 = parameter(0),
                  .f_crit = 0,
                  .compliance = 0,
                  .enableCompliance = false,
                  .ownLooks = true}) {}

AntiRollBar::AntiRollBar(const Name& name, const RearInboardSuspension& suspension)
    : Component(name),
      suspension(suspension),
      chassis(suspension.axle.leftLinkage.chassisFrame),
      leftRocker(suspension.axle.leftLinkage.rockerPushrod.rockerBody),
      rightRocker(suspension.axle.rightLinkage.rockerPushrod.rockerBody),
      jointUPSPR("jointUPSPR", {58, 100}, computed()),
      jointUPSPR1("jointUPSPR1", {17, 101}, parameter(0)) {
    for (Frame* half : {&rightHalf, &leftHalf}) {
        connect(half->r_0, middle);
        connect(half->r_0.der, middle.der);
    }
    connect(rightHalf.R, rightLever);
    connect(leftHalf.R, leftLever);
    // The force on a rocker is the cut force at the start of its rod, so push() has just the
    // torques of the rocker frames left to compute.
    connect(leftRockerFrame.f, jointUPSPR.rod1.cut_a.f);
    connect(rightRockerFrame.f, jointUPSPR1.rod1.cut_a.f);
}

// The order counts: points and diameter have to be copied before levers and links are measured
// with them, and joint() runs a link's own dependentParameters() before dropLink() builds it.
void AntiRollBar::dependentParameters() {
    pointsAndLooks();
    leversAndJoints();
    spring.dependentParameters();
    dropLinks();
    for (DropLink* link : {&jointUPSPR, &jointUPSPR1}) link->displaySizes();
    leftShapes.sizes();
    rightShapes.sizes();
}

void AntiRollBar::pointsAndLooks() {
    r0RP_L = suspension.r0RP_L;
    r0ARBDL_L = suspension.r0ARBDL_L;
    r0ARBTB_L = suspension.r0ARBTB_L;
    r0ARBL_L = suspension.r0ARBL_L;
    r0RP_R = suspension.r0RP_R;
    r0ARBDL_R = suspension.r0ARBDL_R;
    r0ARBTB_R = suspension.r0ARBTB_R;
    r0ARBL_R = suspension.r0ARBL_R;

    fAntiRoll_L = suspension.leftSetup.shared.fAntiRoll;
    fAntiRoll_R = suspension.rightSetup.shared.fAntiRoll;
    manualOverride = suspension.manualOverride;
    diameter = suspension.diameter;
    colour = suspension.colour;
    jointColour = suspension.jointColour;
    specularCoefficient = suspension.specularCoefficient;
}

void AntiRollBar::leversAndJoints() {
    // The halves meet midway: with bar ends at y=0.3 and y=-0.3 the middle is at y=0, and lever2
    // and lever4 run there from either side.
    const Vector middle = (r0ARBTB_R + r0ARBTB_L) * 0.5;
    toDropLink_L.span(r0ARBDL_L - r0RP_L, diameter);
    toDropLink_R.span(r0ARBDL_R - r0RP_R, diameter);
    lever1.span(r0ARBTB_L - r0ARBL_L, diameter);
    lever2.span(middle - r0ARBTB_L, diameter);
    lever3.span(r0ARBTB_R - r0ARBL_R, diameter);
    lever4.span(middle - r0ARBTB_R, diameter);
    jointUPSPR.shim_1 = shim_12;
    joint(jointUPSPR, r0RP_L, r0ARBDL_L, r0ARBL_L);
    joint(jointUPSPR1, r0RP_R, r0ARBDL_R, r0ARBL_R);
    jointUPSPR1.fixedAdjustment_1 = 0;    // the bar is adjusted at its left link
    toARBPivot.span((r0ARBTB_L + r0ARBTB_R) * 0.5, diameter);
}

void AntiRollBar::joint(DropLink& link, const RealVector& rocker, const RealVector& onRocker,
                        const RealVector& onLever) const {
    link.rRod1_ia = onLever - onRocker;
    link.rRod2_ib = onLever - (r0ARBTB_L + r0ARBTB_R) * 0.5;
    // Normal of the plane through the link and the rocker pivot. A link of {0,0,-0.3} with the
    // pivot at {0,0.1,0} from its start gives {0.03,0,0}. It vanishes if the three points are in
    // one line.
    link.n1_a = cross(link.rRod1_ia, rocker - onRocker);
    link.n_b = r0ARBTB_R - r0ARBTB_L;
    link.manualOverride = manualOverride;
    link.rod1Diameter = diameter;
    for (Real* size : {&link.sphereDiameter, &link.revoluteDiameter, &link.revoluteLength,
                       &link.cylinderLength, &link.cylinderDiameter})
        *size = diameter * relativeJointSize;
    link.dependentParameters();
}

void AntiRollBar::dropLinks() {
    dropLink(jointUPSPR, r0ARBDL_L, r0ARBL_L);
    dropLink(jointUPSPR1, r0ARBDL_R, r0ARBL_R);
}
void AntiRollBar::dropLink(DropLink& link, const RealVector& onRocker, const RealVector& onLever) const {
    link.nAdjust_1 = direction(onRocker, onLever);
    link.eAdjust_1 = axis(link.nAdjust_1);
    link.eAdjust_2 = {1, 0, 0};
    link.rod2AdjustmentAxis = link.eAdjust_2;
    link.build();

    link.rod1Colours.set(jointColour, colour, specularCoefficient);
    link.cylinderColour = jointColour;
}

// Parameters of the laws

void TorsionSpring::handOver(ForceElement& element, TorsionPreload& itsPreload) {
    itsPreload.tau0 = element.picked() ? tau0 : 0.0;
}
void TorsionSpring::dependentParameters() {
    nonLinearSpring.take(*this);
    handOver(nonLinearSpring, nonLinearSpring.preload);
    nonLinearSpring.table = stiffnessTable;
    torqueCurveSpring.take(*this);
    handOver(torqueCurveSpring, torqueCurveSpring.preload);
    torqueCurvePhi0 = phi0;
    torqueCurveSpring.table = torqueTable;
    linearSpring.take(*this);
    handOver(linearSpring, linearSpring.preload);
    linearSpring.phi0 = phi0;
    linearSpring.stiffness = c;
}

// Torque. The elements turn by -phi.

void TorsionSpring::preload() {
    // phiPreload shifts the angle at which twist() reads the curve. It is the given rest angle or
    // the shift found for tau0, and 0 if the curve isn't picked or its preload is ignored.
    const TorsionPreload& its = torqueCurveSpring.preload;
    if (!torqueCurveSpring.picked())
        phiPreload = 0;
    else if (its.useNaturalAngle)
        phiPreload = torqueCurvePhi0;
    else
        phiPreload = ignoreTau0 ? 0 : torqueCurveSpring.shiftFor(its.tau0);
}

double TorsionSpring::twist(const Real& phi, double w, double time) {
    const auto act = [&](auto& element, double ofLaw) { element.act(element.preload, ofLaw, -w, time); };
    act(linearSpring, linearSpring.picked() ? -linearSpring.stiffness * (phi + linearSpring.phi0) : 0);
    // The rate is multiplied by the whole twist, so it is torque over angle and not a slope: 200
    // N.m/rad at phi=0.02 gives -4 N.m.
    currentRate = nonLinearSpring.valueAt(-phi, Expression(" -%1", phi));
    act(nonLinearSpring, -currentRate * phi);
    // A torque curve has its preload inside.
    TorsionTable& curve = torqueCurveSpring;
    act(curve, curve.valueAt(-(phi + phiPreload), Expression(" -(%1+%2)", phi, phiPreload)) + curve.preload);
    return torque = linearSpring.force + nonLinearSpring.force + curve.force;
}

// Needs the torque of the last twist(). With 5 N.m on flange_a the reaction is -5 and tau is 10.
// The angle under the curve's torque is held at 1e-5 or more, so that an untwisted bar doesn't
// divide by zero.
void TorsionSpring::show(const Real& phi) {
    reaction = -torque;
    tau = torque - reaction;
    const TorsionTable& curve = torqueCurveSpring;
    curveRate = curve.picked() ? std::fabs(curve.lawForce) / modelMax(1e-5, std::fabs(phi)) : 0;
}

double TorsionDamper::twist(double w, double time) {
    startTorque = fadingDamping(damping_start, decayTime, -w, time);
    return torque = (useNaturalAngle ? 0.0 : tau0) - (initialDamping ? startTorque : 0.0);
}

// The steps feed each other: placing gives phi, move() gives w, both go into the torque, and
// push() turns that into forces with the aux values found while placing.
void AntiRollBar::twist(double time, Branch choice) {
    placeRight(choice);
    placeLeft(choice);
    move();
    const RevoluteWithLengthConstraint& joint = jointUPSPR.revolute;
    arbTorque = damper.twist(joint.w, time) + spring.twist(joint.phi, joint.w, time);
    push();
}

// Motion

void DropLink::aim(const Frame& rocker, const Vector& start, const Frame& half) {
    leverEnd = position(half, rod2.r);
    rod1.aim(rocker.R, start, position(half, revolute.r_b));
    // The rod's direction goes from the rocker's frame to the world and on to the frame of the
    // half. push() divides a torque by aux: 50 N.m with an aux of 0.1 m takes 500 N.
    aux = revolute.lever(half.R.T * (transpose(rocker.R.T) * rod1.eRod_a));
}

void AntiRollBar::placeRight(Branch choice) {
    const Vector start = position(rightRocker.frame_a, toDropLink_R.r);
    jointUPSPR1.revolute.place(rightHalf, chassis, toARBPivot.r, start, choice);
    jointUPSPR1.aim(rightRocker.frame_a, start, rightHalf);
}
void AntiRollBar::placeLeft(Branch choice) {
    const Vector start = position(leftRocker.frame_a, toDropLink_L.r);
    jointUPSPR.revolute.place(leftHalf, rightHalf, {0, 0, 0}, start, choice);
    jointUPSPR.aim(leftRocker.frame_a, start, leftHalf);
}

// Sets the velocities of the rod starts, which DropLink::move() and accelerate() read later. The
// right half moves first because the left one moves relative to it.
void AntiRollBar::move() {
    VectorWithDer &right = jointUPSPR1.rod1.r0_a, &left = jointUPSPR.rod1.r0_a;
    right.der = velocity(rightRocker.frame_a, toDropLink_R.r);
    left.der = velocity(leftRocker.frame_a, toDropLink_L.r);
    jointUPSPR1.revolute.move(rightHalf, chassis, toARBPivot.r, right, right.der);
    jointUPSPR.revolute.move(leftHalf, rightHalf, {0, 0, 0}, left, left.der);
}

void DropLink::move(const Frame& rocker, const Frame& half) {
    rod1.turn(rocker.R);
    rod1.move(rocker.R, rod1.r0_a.der, velocity(half, revolute.r_b));
    leverEnd.der = velocity(half, rod2.r);
}
void DropLink::accelerate(const RigidBody& rocker, const Frame& half,
                          const FrameAcceleration<double>& ofHalf) {
    // onRocker must already hold the acceleration of the rod's start; the rod is given the
    // difference between its ends.
    const Vector end = acceleration(half, ofHalf, revolute.r_b);
    rod1.accelerate<double>(rocker.frame_a, rocker.z_a, end - onRocker);
}
void AntiRollBar::moveDropLinks() {
    jointUPSPR.rod1.checkDirection();
    jointUPSPR1.rod1.checkDirection();
    jointUPSPR.move(leftRocker.frame_a, leftHalf);
    jointUPSPR1.move(rightRocker.frame_a, rightHalf);
}

// The accelerations of chassis and rockers must be known by now. The result for the right half is
// the base for the left one, and its origin serves as the middle of both.
void AntiRollBar::accelerate(const FrameAcceleration<double>& ofChassis) {
    const VectorWithDer &right = jointUPSPR1.rod1.r0_a, &left = jointUPSPR.rod1.r0_a;
    const auto onRocker = [](const RigidBody& rocker, const Vector& r) {
        return acceleration(rocker.frame_a, FrameAcceleration<double>{rocker.a_0, rocker.z_a}, r);
    };
    store(jointUPSPR1.onRocker, onRocker(rightRocker, toDropLink_R.r));
    store(jointUPSPR.onRocker, onRocker(leftRocker, toDropLink_L.r));
    const FrameAcceleration<double> half = jointUPSPR1.revolute.accelerate<double>(
        rightHalf, chassis, ofChassis, toARBPivot.r, right, right.der, jointUPSPR1.onRocker);
    middle.der2 = half.a_0;
    rightAcceleration = half.z_a;
    const FrameAcceleration<double> other = jointUPSPR.revolute.accelerate<double>(
        leftHalf, rightHalf, half, {0, 0, 0}, left, left.der, jointUPSPR.onRocker);
    leftAcceleration = other.z_a;
    jointUPSPR1.accelerate(rightRocker, rightHalf, half);
    jointUPSPR.accelerate(leftRocker, leftHalf, other);
}

// Forces

Load<double> DropLink::push(double force, const Frame& rocker, const Frame& half) {
    // The rod is in balance: its start gets the opposite force, and a torque that cancels the one
    // of the end force about that start. An end force of {0,0,500} puts {0,0,-500} there.
    const Vector end = rod1.forceAtEnd<double>({0, 0, 0}, force);
    store(rod1.cut_a, Load<double>{-1 * end, cross(end, rod1.rRod_a)});
    rod1.f_b = half.R.T * (transpose(rocker.R.T) * end);
    const Vector onLever = -1 * Vector(rod1.f_b);
    store(shimTorque, cross(fixedAdjustment_2 * eAdjust_2, onLever));
    return {onLever, cross(revolute.r_b, onLever)};
}

// The left drop link holds the bar's torque, the right one what then turns the whole bar.
void AntiRollBar::push() {
    const RevoluteWithLengthConstraint &left = jointUPSPR.revolute, &right = jointUPSPR1.revolute;
    const Load<double> onLeft = store(
        jointUPSPR.revolute.cut_b, jointUPSPR.push(arbTorque / jointUPSPR.aux, leftRocker.frame_a, leftHalf));
    const Load<double> fromLeft = store(betweenHalves, onLeft.behind(left.R_rel.T));
    // The right link cancels the torque about its joint's axis: -30 N.m with an aux of 0.1 m needs
    // 300 N. The left load is already in the right half's frame, so both can be added.
    const double along = -dot(right.e, fromLeft.t) / jointUPSPR1.aux;
    const Load<double> onBar =
        store(jointUPSPR1.revolute.cut_b, fromLeft + jointUPSPR1.push(along, rightRocker.frame_a, rightHalf));

    // Turned into the chassis frame first and then moved from the pivot to its origin, as
    // toARBPivot.r is resolved in that frame.
    store(chassisFrame, store(pivotCut, -onBar.behind(right.R_rel.T)).at(toARBPivot.r));
    const CutLoad &leftEnd = jointUPSPR.rod1.cut_a, &rightEnd = jointUPSPR1.rod1.cut_a;
    // Moves the torque from the link's end to the rocker's frame: r={0,0.1,0} and f={0,0,200} add
    // {20,0,0} N.m.
    leftRockerFrame.t = leftEnd.t + cross(toDropLink_L.r, leftEnd.f);
    rightRockerFrame.t = rightEnd.t + cross(toDropLink_R.r, rightEnd.f);
}

void AntiRollBar::show() {
    const Matrix toLeft = transpose(leftLever.T), toRight = transpose(rightLever.T);
    lever1End = jointUPSPR.rod1.r0_b + toLeft * lever1.r;
    lever2End = lever1End + toLeft * lever2.r;
    lever3End = jointUPSPR1.rod1.r0_b + toRight * lever3.r;
    lever4End = lever3End + toRight * lever4.r;
    spring.show(jointUPSPR.revolute.phi);
    // spring.show() has just set the reaction to minus the spring's torque, so bearing equals
    // arbTorque and barTorque is twice that: damper 5 and spring -45 give -40 and -80 N.m.
    bearing = damper.torque - spring.reaction;
    barTorque = arbTorque + bearing;
    rightLeverTorque = cross(jointUPSPR1.revolute.r_b, jointUPSPR1.rod1.f_b);
    jointUPSPR.placeShape();
    jointUPSPR1.placeShape();
}
