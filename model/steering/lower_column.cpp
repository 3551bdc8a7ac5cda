/*
 * Models the lower steering column, a shaft that can plunge between two joints, from the pinion up
 * to the steering wheel. Parameters are set first, then findTurns settles whether each joint
 * passes a turn on with the same or the opposite sign. Angles, speeds and accelerations run down
 * from the upper end through place, move and accelerate. Torques run the other way, from the
 * pinion up through twist. The last methods only fill in what results show.
 */
#include "dsmodel/guards.h"
#include "functions/smooth_sign.h"
#include "mechanics/kinematics.h"
#include "suspension/front_axle.h"
#include <numbers>

using std::numbers::pi;

PlungingShaft::PlungingShaft(const Name& name)
    : Component(name),
      body("body", {.own = parameter(),
                    .mass = {.products = parameter(0),
                             .r_CM = {computed(), 0, 0},
                             .n_x = parameter(1, 0, 0),
                             .n_y = parameter(0, 1, 0),
                             .r_CM_InLocal = parameter(true)},
                    .rOrigin = parameter(0),
                    .cylinderDiameter = computed()}) {
    connect(shaft.rodLength, rod1Length);
    connect(body.frame_a, shaft.frame_ia);
    connect(shaft.w_rel_ia1, shaft.R_rel_ia.w);    // it is built along its x axis
    connect(shaft.w_rel_ia1.der, shaft.z_rel_ia);
    // Both ends share one speed and one acceleration, so move and accelerate write those of
    // shaft_a alone. The angles stay separate because of the phase offset.
    connect(shaft_b.w, shaft_a.w);
    connect(shaft_b.w.der, shaft_a.w.der);
}

LowerColumn::LowerColumn(const Name& name, const Steering& steering) : Component(name), steering(steering) {
    // The upper joint follows the end of the rod, which is why placeShaft and moveShaft set only
    // the lower joint themselves.
    connect(joint_b.r_0, shaft.shaft.r0_b);
    connect(joint_b.v_0, shaft.shaft.r0_b.der);
}

void LowerColumn::dependentParameters() {
    // Comes first: the ends, the body, the joints and the display sizes read the length, diameter
    // and inertias set here.
    shaftData();
    shaftEnds();
    shaftBody();
    joints();
    shaft.displaySizes();
}

void LowerColumn::shaftData() {
    // The length as built. The plunge is measured against it later.
    shaft.length = shapeLength(steering.r0SCLJ, steering.r0SCUJ);
    shaft.outerDiameter = steering.lowerShaftOuterDiameter;
    shaft.m = steering.mLC;
    shaft.I_xx = steering.I_xx_LC;
    shaft.I_yy = steering.I_yy_LC;
    shaft.w_start = w_start;
    shaft.relativeStates = relativeStates;

    UniversalSpherical& shape = shaft.shaft;
    shape.rodWidth = shaft.outerDiameter;
    shape.rodHeight = shaft.outerDiameter;
    shape.sphereDiameter = shaft.outerDiameter * relativeJointSize;
    shape.cylinderLength = shape.sphereDiameter;
    shape.cylinderDiameter = shaft.outerDiameter * relativePinDiameter;
    shape.build({1, 0, 0}, "1");    // only for its axes; the length follows from both ends
}

void LowerColumn::shaftEnds() {
    for (Rotor* end : {&shaft.shaft_a, &shaft.shaft_b}) {
        // The inertia about the axis is split evenly: 0.002 gives 0.001 at either end.
        end->J = shaft.I_xx / 2;
        end->cylinderDiameter = steering.axle.world.defaultJointWidth * 2;
        end->axis();
        end->enter(steering.axle.systemMass);
    }
}

void LowerColumn::shaftBody() {
    const World& world = steering.axle.world;
    RigidBody& body = shaft.body;
    body.mass.m = shaft.m;
    // r_CM counts from the middle of the shaft, the body from its lower end. A length of 0.4 and
    // an r_CM of 0.02 give 0.22.
    body.mass.r_CM.x = shaft.length / 2 + shaft.r_CM;
    body.mass.inertia.I_11 = shaft.I_xx;
    body.mass.inertia.I_22 = shaft.I_yy;
    body.mass.inertia.I_33 = shaft.I_yy;
    body.sphereDiameter = world.defaultBodyDiameter;
    body.cylinderDiameter = body.sphereDiameter / 3;
    body.dependentParameters(steering.axle.systemMass, world);
}

void LowerColumn::joints() {
    // Only the lower joint gets the start values as they are. Those of the upper joint wait for
    // the turn ratio in findTurns.
    joint_a.phi_start = phi_start;
    joint_a.w_start = w_start;
    joint_a.z_start = z_start;
    for (ColumnJoint* joint : {&joint_a, &joint_b}) joint->dependentParameters(shaft, steering.axle.world);
}

void ColumnJoint::dependentParameters(const PlungingShaft& shaft, const World& world) {
    outerDiameter = shaft.outerDiameter;
    // From turns per second to radians per second: 10 becomes about 62.8.
    w_crit = f_crit * 2 * pi;
    rigidShaft.m = m;
    // The thermal mass follows the mass, so it has to be set after it.
    rigidShaft.m_Thermal = rigidShaft.m;
    rigidShaft.length = length;
    rigidShaft.outerDiameter = outerDiameter;
    rigidShaft.r_CM = r_CM;
    rigidShaft.I_xx = I_xx;
    rigidShaft.I_yy = I_yy;
    rigidShaft.dependentParameters(world);
    compliance.damping_start = compliance.damping * compliance.relativeStart;
    shapes.sizes();
}

void PlungingShaft::displaySizes() {
    marker_a.size(outerDiameter * 0.01);
    marker_b.size(outerDiameter * 0.01);
    sphericalShape_a.centre();
    sphericalShape_b.centre();
}

// Motion

void TurnBehindJoint::bend(double by) {
    angle = by;
    // Below a right angle both axes point roughly the same way and a turn keeps its sign. From a
    // right angle on, it changes: an angle of 2.5 gives the ratio -1. The sign of the angle itself
    // plays no part.
    signChoice = std::fabs(angle) < pi / 2;
    ratio = signChoice ? 1 : -1;
}

static constexpr Vector e_x{1, 0, 0};
// Lies between 0 and pi and needs no unit vectors. Unlike an arc cosine it stays accurate for
// nearly parallel axes. For (1, 0, 0) and (1, 1, 0) both arguments are 1, which gives pi / 4.
static double angleBetween(const Vector& a, const Vector& b) {
    return std::atan2(length(cross(a, b)), dot(a, b));
}

// Given in the chassis frame, while upperEnd is given in the frame of the steering wheel's
// bearing. Each must be turned into a position with its own frame.
Vector LowerColumn::lowerEnd() const {
    return steering.steeringLinkage.toColumMount.r + joint_a.rigidShaft.shaftLength.fixedTranslation.r;
}
Vector LowerColumn::upperEnd() const {
    return steering.steeringWheelModel.steeringColumn.shaftLength.fixedTranslation.r -
           joint_b.rigidShaft.shaftLength.fixedTranslation.r;
}

void LowerColumn::bend() {
    // The sign tells to which side of bendAxis the upper axis leans. The size is held at 0.001 or
    // more before the smooth sign is applied.
    const Vector upperAxis = steering.fixedTranslation.rotation.R_rel.T.e_x;
    bendAngle = smoothSign(dot(bendAxis, cross(e_x, upperAxis)), 100'000) *
                std::max(angleBetween(e_x, upperAxis), 0.001);
}

void LowerColumn::findTurns() {
    const Frame& chassis = steering.axle.leftLinkage.chassisFrame;
    // Aims the rod at both ends, so the chassis and the bearing must have their places by now. The
    // ratios found below serve all later motion and torques and are not found again there.
    shaft.shaft.aim(chassis.R, position(chassis, lowerEnd()),
                    position(steering.steeringWheelModel.bearing, upperEnd()));
    const Vector shaftAxis = shaft.shaft.eRod_a, upperAxis = steering.fixedTranslation.rotation.R_rel.T.e_x;
    shaft.resolveRotations.bend(angleBetween(e_x, shaftAxis));
    shaft.resolveRotations1.bend(angleBetween(shaftAxis, upperAxis));

    bend();
    // Needs the bendAngle just set. The ratio of the whole column comes from this one angle, not
    // from the two joints.
    wholeColumn.bend(bendAngle);
    // With a ratio of -1, a start angle of 0.2 becomes -0.2.
    joint_b.phi_start = wholeColumn.ratio * phi_start;
    joint_b.w_start = wholeColumn.ratio * w_start;
    joint_b.z_start = wholeColumn.ratio * z_start;
}

// Goes down from the steering wheel's angle to the pinion's. With phi 0.5, an upper offset of 0.1,
// an upper ratio of -1, a phase offset of 0.2, a lower ratio of 1 and no lower offset, phi_b is
// 0.4, shaft_b turns to -0.4, shaft_a to -0.6, and phi_a is -0.6.
void LowerColumn::place(double phi) {
    phi_b = phi - joint_b.offset;
    shaft.shaft_b.phi = shaft.resolveRotations1.ratio * phi_b;
    shaft.shaft_a.phi = shaft.shaft_b.phi - shaft.phaseOffset;
    shaft.phi_a = shaft.resolveRotations.ratio * shaft.shaft_a.phi;
    phi_a = shaft.phi_a - joint_a.offset;
}
void LowerColumn::move(double w) {
    // The offsets are constant and drop out of the speeds. A ratio is 1 or -1 and so its own
    // inverse, which lets one factor serve both directions.
    shaft.shaft_a.w = shaft.resolveRotations1.ratio * w;
    w_a = shaft.resolveRotations.ratio * shaft.shaft_a.w;
    for (Rotor* end : {&shaft.shaft_a, &shaft.shaft_b}) end->phi.der = end->w;
}
void LowerColumn::accelerate(double der_w) {
    shaft.shaft_a.w.der = shaft.resolveRotations1.ratio * der_w;
    w_a.der = shaft.resolveRotations.ratio * shaft.shaft_a.w.der;
}

void LowerColumn::placeShaft() {
    const Frame& chassis = steering.axle.leftLinkage.chassisFrame;
    joint_a.r_0 = position(chassis, steering.steeringLinkage.toColumMount.r);
    UniversalSpherical& rod = shaft.shaft;
    rod.place(chassis.R, position(chassis, lowerEnd()),
              position(steering.steeringWheelModel.bearing, upperEnd()));
    shaft.rod1Length = distance(rod.r0_b, rod.r0_a);
    // Positive when the shaft is drawn out beyond its length as built: 0.41 against 0.40 gives
    // 0.01.
    shaft.s_plunge = shaft.rod1Length - shaft.length;
}
void LowerColumn::moveShaft() {
    const Frame& chassis = steering.axle.leftLinkage.chassisFrame;
    joint_a.v_0 = velocity(chassis, steering.steeringLinkage.toColumMount.r);
    UniversalSpherical& rod = shaft.shaft;
    rod.move(chassis.R, velocity(chassis, lowerEnd()),
             velocity(steering.steeringWheelModel.bearing, upperEnd()));
    // The part of the ends' relative velocity that lies along the rod. For a rod (3, 4, 0) of
    // length 5 and a velocity (1, 0, 0) it is 3 / 5 = 0.6. The length comes from placeShaft, which
    // must run before and must not find both ends in one point.
    shaft.s_plunge.der = dot(rod.rRod_0, rod.rRod_0.der) / shaft.rod1Length;
    // Damping acts against the plunge: drawing out at 0.02 with a damping of 100 gives -2.
    rod.f_rod = -shaft.s_plunge.der * shaft.d_plunge;
}

// Torques, from the pinion to the steering wheel

void ColumnJoint::JointCompliance::twist(double angle) {
    phi_rel = angle;
    // Without Characteristic 1 there is no spring torque. With a stiffness of 100, an angle of
    // 0.03 and a phi0 of 0.01 it is 2.
    tau_c = Characteristic == 1 ? stiffness * (phi_rel - phi0) : 0;
    // With a natural angle the preload tau0 is left out, and the torque in the example is -2.
    tau = (useNaturalAngle ? 0.0 : tau0) - tau_c;
}
double ColumnJoint::passOn(double torque) {
    // The link carries what the compliance does not, so the sum returned is the torque with its
    // sign turned. A compliance torque of -2 and a torque of 5 give -3 in the link and -5 in
    // return.
    tau_link = -(compliance.tau + torque);
    return compliance.tau + tau_link;
}

void PlungingShaft::twist() {
    // Adds up the torques from the lower end to the upper one. Each rotor takes what its own
    // acceleration needs, and the nJ terms add the share of the body's angular acceleration. Both
    // accelerations must therefore be known before.
    tauBelow = resolveRotations.ratio * tau_a;
    tauBetween = shaft_a.J * shaft_a.w.der - tauBelow + dot(shaft_a.nJ, body.z_a);
    tauAbove = shaft_b.J * shaft_b.w.der + tauBetween + dot(shaft_b.nJ, body.z_a);
    tau_b = resolveRotations1.ratio * tauAbove;
}

// The compliances are twisted first because passOn reads their torque. The pinion's torque then
// goes through the lower joint, the shaft and the upper joint. Without acceleration and with both
// ratios 1, a pinion torque of 5 becomes -5, then 5 above the shaft, and returns as -5.
double LowerColumn::twist(double phi, double pinionTorque) {
    joint_b.compliance.twist(phi - phi_b);
    joint_a.compliance.twist(shaft.phi_a - phi_a);
    shaft.tau_a = joint_a.passOn(pinionTorque);
    shaft.twist();
    return joint_b.passOn(shaft.tau_b);
}

// What results show

// Smooth where both axes are nearly parallel.
static double jointAngle(const Vector& a, const Vector& b, const TurnBehindJoint& turn) {
    const Vector across = cross(a, b);
    // The squared length of the cross product is never negative, so the smooth sign does not turn
    // the angle round but fades it out towards parallel axes.
    const double angle = smoothSign(dot(across, across), 100'000) * angleBetween(a, b);
    // For a joint beyond a right angle the rest up to pi is shown: 2.5 appears as about 0.64.
    return turn.signChoice ? angle : pi - angle;
}
void PlungingShaft::bendJoints(const Vector& pinionAxis, const Vector& upperAxis) {
    const Vector axis = body.frame_a.R.T.e_x;
    jointAngle_a = jointAngle(pinionAxis, axis, resolveRotations);
    jointAngle_b = jointAngle(axis, upperAxis, resolveRotations1);
}

// Each end shows how far it has turned.
void PlungingShaft::turnMarkers() {
    // Each marker covers half of the present length, and the second one starts at the middle.
    marker_a.length = marker_b.length = rod1Length / 2;
    marker_a.turn({0, 0, 0}, outerDiameter, outerDiameter, shaft_a.phi);
    marker_b.turn({rod1Length / 2, 0, 0}, outerDiameter, outerDiameter, shaft_b.phi);
}

void LowerColumn::show(double phi, double w, double der_w) {
    shaft.bendJoints(steering.axle.leftLinkage.chassisFrame.R.T.e_x,
                     steering.steeringWheelModel.bearing.R.T.e_x);
    bend();
    // Comes out as the phase offset, by the way place sets both angles.
    shaft.phi_rel = shaft.shaft_b.phi - shaft.shaft_a.phi;
    // The wheel's angle is brought to the pinion's sense of turning before the two are compared;
    // speed and acceleration follow the same rule.
    phi_rel = wholeColumn.ratio * phi - phi_a;
    w_rel = wholeColumn.ratio * w - w_a;
    w_rel.der = wholeColumn.ratio * der_w - w_a.der;
    const SteeringWheel& wheel = steering.steeringWheelModel;
    upperJoint.moveWith(wheel.bearing, wheel.steeringColumn.shaftLength.fixedTranslation.r);
    shaft.turnMarkers();
    joint_a.shapes.turn(phi_a);
    joint_b.shapes.turn(phi_b);
}
