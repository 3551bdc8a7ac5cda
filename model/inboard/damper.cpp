/*
 * Models a damper between chassis and rocker as a line with a universal joint at its top and a
 * spherical one at its base. dependentParameters derives the design geometry first, and the motion
 * is later measured against it. place, move and accelerate then go from positions to second
 * derivatives, each using what the earlier ones stored in motion. push turns length and speed into
 * a pull, adds the load that a spring has left in motion, and stores what acts at both mounts.
 */
#include "dsmodel/guards.h"
#include "dsmodel/relations.h"
#include "functions/vectors.h"
#include "inboard/inboard_suspension.h"

static const char* const endsTogether = "\nDistance between frame_a and frame_b of a JointUPS joint\n"
                                        "became zero. This is not allowed. If this occurs during\n"
                                        "initialization, the initial conditions are probably wrong.";
static const char* const singularPosition =
    "\nA Modelica.Mechanics.MultiBody.Joints.Assemblies.JointUPS joint (consisting of\n"
    "a universal, prismatic and spherical joint) is in the singular\n"
    "configuration of the universal joint. This means that axis 1 of\n"
    "the universal joint defined via parameter \"n1_a\" is parallel to vector\n"
    "\"eAxis_ia\" that is directed from the origin of frame_a to the\n"
    "origin of frame_b. You may try to use another \"n1_a\" vector.\n";

// Takes two consecutive table numbers: with firstTable = 5 the damping table gets 5 and the force
// curve 6, so the next damper needs at least 7 to keep its tables apart.
DamperModel::DamperModel(const Name& name, int firstTable)
    : ForceLaws(name, damperAlongLine),
      nonLinearDamperTable("nonLinearDamperTable", 3, damperAlongLine,
                           {"damping", "Damping rate over velocity [N.s/m]", "id_1", firstTable}),
      forceCurveDamper("forceCurveDamper", 2, damperAlongLine,
                       {"damping", "Force over velocity [N]", "id", firstTable + 1}) {
    nameJoints();
}

Damper::Damper(const Name& name, const InboardSuspension& suspension, const DamperDesign& design)
    : Component(name),
      suspension(suspension),
      design(design),
      damperModel("damperModel", design.firstTable),
      motion("motion", design.relation),
      axisCylinder("motion.axisCylinder", damperBase,
                   {.type = "cylinder",
                    .lengthDirection = sameAs(motion.eAxis_ia),
                    .widthDirection = sameAs(motion.e2_ia),
                    .length = 0.01,
                    .width = sameAs(motion.axisDiameter),
                    .height = sameAs(motion.axisDiameter)},
                   paint),
      sphericalShape_b("motion.sphericalShape_b", damperBase, motion.sphereDiameter, paint),
      sphericalShape_a("motion.sphericalShape_a", damperTop, motion.sphereDiameter, paint) {
    connect(damperTop.R, motion.R_ib);
    connect(damperBase.R, motion.R_ib);
}

void Damper::dependentParameters() {
    r0FB = design.rockerPivot;
    r0DT = design.top;
    r0DB = design.base;
    diameter = suspension.damperDiameter;
    colour = suspension.damperColour;
    translationDiameter = suspension.damperTranslationDiameter;
    translationColour = suspension.colour;
    specularCoefficient = suspension.specularCoefficient;
    damperModel.dependentParameters();
    bumpStopFixedT = bumpStopT;
    fixedTranslation_DamperTop.span(r0DT - r0FT, translationDiameter);
    fixedTranslation_DamperBase.span(r0DB - r0FB, translationDiameter);
    // Needs r0DT, r0DB and diameter from above, and must run before shapes, which reads the
    // s_offset and eAxis_ia set here.
    line();
    inerterFixedT = inerterT;
    shapes();
}
void DamperModel::dependentParameters() {
    cFriction = fFriction * 1000;
    dFriction = fFriction;
    linearDamper.take(*this);
    linearDamper.initialDamping = initialDamping;
    linearDamper.damping = d;
    nonLinearDamperTable.take(*this);
    nonLinearDamperTable.initialDamping = initialDamping;
    nonLinearDamperTable.table = dampingTable;
    forceCurveDamper.take(*this);
    forceCurveDamper.initialDamping = initialDamping;
    forceCurveDamper.table = forceTable;
    // Without the gas force both values are zero, so pull can evaluate the spring in either case
    // and gets 0 - 0 * s_rel.
    linearSpring.f0 = includeStiffness ? f0 : 0.0;
    linearSpring.stiffness = includeStiffness ? stiffness : 0.0;
    linearSpring.T = T;
}

void Damper::shapes() {
    for (StrutPart* part : {&basePart, &topPart}) part->sizes(motion.s_offset, diameter);
    basePart.vis.lengthDirection = -1 * motion.eAxis_ia;
    topPart.vis.lengthDirection = motion.eAxis_ia;
    sphericalShape_b.centre();
    sphericalShape_a.centre();
}

void Damper::line() {
    const RealVector& along = motion.nAxis_ia;
    motion.nAxis_ia = r0DB - r0DT;
    // The helper axis must not be parallel to the damper, or the cross product below would vanish.
    // So it is z, or y if the damper itself stands along z. A line of (0.3, 0.4, 0) gives n1_a =
    // (0.8, -0.6, 0), one of (0, 0, -0.2) gives (1, 0, 0).
    const bool vertical = along.x == 0 && along.y == 0;
    nAxis.y = vertical ? 1 : 0;
    nAxis.z = vertical ? 0 : 1;
    motion.n1_a =
        unit(cross(along, nAxis),
             Expression("(%2*%6-%3*%5)*(%2*%6-%3*%5)+(%3*%4-%1*%6)*(%3*%4-%1*%6)+(%1*%5-%2*%4)*(%1*%5-%2*%4)",
                        along.x, along.y, along.z, nAxis.x, nAxis.y, nAxis.z));
    motion.s_offset = shapeLength(r0DB, r0DT);

    motion.eAxis_ia = normalizeWithAssert(along);
    const Running call("Modelica.Math.Vectors.normalizeWithAssert(cross(%1, %2))", motion.n1_a,
                       motion.eAxis_ia);
    // Axis 2 is at right angles to axis 1 and to the line. e3_ia completes the right-handed set
    // that asBuilt takes as columns.
    motion.e2_ia = normalizeWithAssert(cross(motion.n1_a, motion.eAxis_ia));
    motion.e3_ia = cross(motion.eAxis_ia, motion.e2_ia);

    motion.sphereDiameter = diameter;
    motion.cylinderLength = suspension.world.defaultJointLength;
    motion.cylinderDiameter = suspension.world.defaultJointWidth;
}

// Forces

double DamperModel::pull(double time) {
    // The laws differ in what they look up: the linear one has a fixed rate, 7000 * 0.1 = 700, the
    // damping table yields a rate that is still to be multiplied by v, and the force curve yields
    // the force itself.
    const double v = v_rel;
    const Expression speed("%1", v_rel);
    forceCurveDamper.act(0, forceCurveDamper.valueAt(v, speed), v, time);
    linearDamper.act(0, linearDamper.picked() ? linearDamper.damping * v : 0, v, time);
    // With f0 = 200, stiffness = 1000 and s_rel = -0.01 the law gives -10 and the spring 210. That
    // adds -210 to f, so the compressed gas pushes the ends apart.
    linearSpring.lawForce = linearSpring.Characteristic == 1 ? linearSpring.stiffness * s_rel : 0;
    linearSpring.force = linearSpring.f0 - linearSpring.lawForce;
    currentRate = nonLinearDamperTable.valueAt(v, speed);
    nonLinearDamperTable.act(0, currentRate * v, v, time);
    return f = -(forceCurveDamper.force + linearDamper.force + linearSpring.force +
                 nonLinearDamperTable.force);
}

void DamperModel::lostPower() {
    linearLoss = linearDamper.lawForce * v_rel;
    tableLoss = nonLinearDamperTable.lawForce * v_rel;
    curveLoss = forceCurveDamper.lawForce * v_rel;
}

// Motion

void DamperLine::place(const Frame& chassis, const Vector& line) {
    rAxis_0 = line;
    axisLength = norm(rAxis_0);
    modelAssert(greater(relation, axisLength, 1e-15), Expression("%1 > 1E-15", axisLength), endsTogether);
    rAxis_a = chassis.R.T * line;
    const Vector r = rAxis_a;
    const Vector e{divide(r.x, axisLength, Expression("%1", rAxis_a.x), Expression("%1", axisLength)),
                   r.y / axisLength, r.z / axisLength};
    eAxis_a = e;
    findAxis2(e);
    // Near this position axis 2 loses its direction, so the check comes before e2_a and e3_a enter
    // the rotation below.
    modelAssert(length2_n2_a > 1e-10, Expression("noEvent(%1 > 1E-10)", length2_n2_a), singularPosition);
    UniversalAxes::place(e);
    // Read from the right: the rows e, e2_a and e3_a resolve a chassis vector along the present
    // axes, and asBuilt puts these components on the design axes. With the axes as built, the
    // product is the identity.
    R_ia_a.T = asBuilt() * Matrix{e, e2_a, e3_a};
    R_ib.T = R_ia_a.T * chassis.R.T;
}

double DamperLine::move(const Frame& chassis, const Vector& der_line) {
    rAxis_0.der = der_line;
    rAxis_a.der = relativeVelocity(chassis, rAxis_0, der_line);
    der_rAxis_a_L = rAxis_a.der / axisLength;
    UniversalAxes::move(der_rAxis_a_L);
    R_ia_a.w = asBuilt() * w_rel_ia1;
    R_ib.w = R_ia_a.T * chassis.R.w + R_ia_a.w;
    // Only the velocity along the line changes its length: a line of (0.3, 0, 0.4) and a velocity
    // of (0.1, 0, 0) give 0.03 / 0.5 = 0.06.
    return dot(rAxis_0, der_line) / axisLength;
}

double DamperLine::accelerate(const Frame& chassis, const Vector& z_a, const Vector& der2_line) {
    rAxis_0.der2 = der2_line;
    const Vector r = rAxis_0, v = rAxis_0.der, turn = der_rAxis_a_L;
    const double speed = dot(r, v) / axisLength;
    eAxis_a.der = unitDerivative(eAxis_a, axisLength, rAxis_a.der);
    turnAxes(eAxis_a, eAxis_a.der);
    // Quotient rule: turn is already the velocity divided by axisLength, so speed * turn accounts
    // for the changing length.
    der_rAxis_a_L.der = (relativeAcceleration(chassis, z_a, r, v, der2_line) - speed * turn) / axisLength;
    z_ia_a = asBuilt() * UniversalAxes::accelerate(turn, Vector(der_rAxis_a_L.der));
    // Motion across the line counts too: r = (0.5, 0, 0) and v = (0, 0, 1) give 1 / 0.5 = 2 even
    // if der2_line is zero.
    return (dot(r, der2_line) + dot(v, v) - speed * speed) / axisLength;
}

// Has to run before support, which reads both loads. The torques are taken about the damper's
// ends.
void DamperLine::push(const Vector& force, const Vector& springTop, const Vector& springBase) {
    top.f = -1 * force;
    base.f = force;
    top.t = cross(springTop, top.f);
    base.t = cross(springBase, base.f);
}

void DamperLine::support(double pull) {
    const Matrix toChassis = transpose(R_ia_a.T);
    const Vector torque = toChassis * (top.t + base.t), e2 = e2_a, e3 = e3_a, n1 = n1_a;
    f_c_a = toChassis * top.f;
    t_cd_a = torque;
    // The universal joint passes no torque about n1 or e2, so a force across the line at the base
    // balances these parts: 10 N.m about e2 at a length of 0.5 m needs 20 N along e3. dot(n1, e3)
    // nears zero in the singular position that place checks for. pull acts along the line and adds
    // no torque.
    f_bd_a = (dot(e2, torque) * e3 - dot(n1, torque) / dot(n1, e3) * e2) / axisLength + pull * eAxis_a;
}

void Damper::place(const Frame& chassis, const Frame& rocker) {
    damperBase.r_0 = position(rocker, fixedTranslation_DamperBase.r);
    damperTop.r_0 = position(chassis, fixedTranslation_DamperTop.r);
    motion.place(chassis, damperBase.r_0 - damperTop.r_0);
    // Zero in the design position and negative when shortened: a length of 0.20 against 0.21 gives
    // -0.01.
    damperModel.s_rel = motion.axisLength - motion.s_offset;
}
void Damper::move(const Frame& chassis, const Frame& rocker) {
    damperBase.r_0.der = velocity(rocker, fixedTranslation_DamperBase.r);
    damperTop.r_0.der = velocity(chassis, fixedTranslation_DamperTop.r);
    damperModel.v_rel = motion.move(chassis, damperBase.r_0.der - damperTop.r_0.der);
}

void Damper::push(const Frame& chassis, const Frame& rocker, const Vector& springForce, double time) {
    // The spring's load must have reached motion through DamperLine::push before this, since
    // support reads it.
    motion.support(damperModel.pull(time));
    const Vector onBase = springForce - transpose(chassis.R.T) * motion.f_bd_a;
    const Vector atRocker = -1 * (rocker.R.T * onBase), atChassis = chassis.R.T * onBase;
    store(strutBase, Load<double>{atRocker, {0, 0, 0}}.at(fixedTranslation_DamperBase.r));
    // No part about n1_a or e2_a remains in this sum, because support chose f_bd_a to cancel them.
    topTorque = motion.t_cd_a + cross(motion.rAxis_a, motion.f_bd_a);
    store(strutTop, Load<double>{atChassis, -1 * Vector(topTorque)}.at(fixedTranslation_DamperTop.r));
}

void Damper::accelerate(const Frame& chassis, const FrameAcceleration<double>& ofChassis, const Frame& rocker,
                        const FrameAcceleration<double>& ofRocker) {
    const Vector base =
        store(baseAcceleration, acceleration(rocker, ofRocker, fixedTranslation_DamperBase.r));
    const Vector top = store(topAcceleration, acceleration(chassis, ofChassis, fixedTranslation_DamperTop.r));
    damperModel.v_rel.der = motion.accelerate(chassis, ofChassis.z_a, base - top);
    // Needs z_ia_a, which motion.accelerate has just set.
    z_ib = angularAcceleration(chassis, ofChassis.z_a, motion.R_ia_a, Vector(motion.z_ia_a));
}
