#include "dsmodel/guards.h"
#include "functions/vectors.h"
#include "inboard/inboard_suspension.h"

DamperModel::DamperModel(const Name& name, int firstTable)
    : ForceLaws(name, alongLine),
      nonLinearDamperTable("nonLinearDamperTable", alongLine,
                           {"damping", "Damping rate over velocity [N.s/m]", "id_1", firstTable}),
      forceCurveDamper("forceCurveDamper", alongLine,
                       {"damping", "Force over velocity [N]", "id", firstTable + 1}) {}

Damper::Damper(const Name& name, const InboardSuspension& suspension, const DamperDesign& design)
    : Component(name),
      suspension(suspension),
      design(design),
      r0FT("r0FT", "Frame at the top [m]", design.frameTop),
      damperModel("damperModel", design.firstTable) {}

void Damper::mountsAndRates() {
    r0FB = design.rockerPivot;
    r0DT = design.top;
    r0DB = design.base;
    diameter = suspension.damperDiameter;
    colour = suspension.damperColour;
    translationDiameter = suspension.damperTranslationDiameter;
    translationColour = suspension.colour;
    specularCoefficient = suspension.specularCoefficient;
    damperModel.rates();
}
void DamperModel::rates() {
    cFriction = fFriction * 1000;
    dFriction = fFriction;
    linearDamper.take(*this);
    linearDamper.initialDamping = initialDamping;
    linearDamper.damping = d;
    nonLinearDamperTable.take(*this);
    nonLinearDamperTable.initialDamping = initialDamping;
    nonLinearDamperTable.table = dampingTable;
}

void Damper::forceCurve() { damperModel.forceCurve(); }
void DamperModel::forceCurve() {
    nonLinearDamperTable.readLimits();
    forceCurveDamper.take(*this);
    forceCurveDamper.initialDamping = initialDamping;
    forceCurveDamper.table = forceTable;
}

void Damper::gasForceAndLine() {
    damperModel.gasForce();
    bumpStopFixedT = bumpStopT;
    fixedTranslation_DamperTop.span(r0DT - r0FT, translationDiameter);
    fixedTranslation_DamperBase.span(r0DB - r0FB, translationDiameter);
    line();
    inerterFixedT = inerterT;
}
void DamperModel::gasForce() {
    forceCurveDamper.readLimits();
    linearSpring.f0 = includeStiffness ? f0 : 0.0;
    linearSpring.stiffness = includeStiffness ? stiffness : 0.0;
    linearSpring.T = T;
}

void Damper::displaySizes() {
    baseLength = motion.s_offset * 0.75;
    baseWidth = diameter * 0.5;
    baseHeight = diameter * 0.5;
    topLength = motion.s_offset * 0.5;
}

void Damper::line() {
    const RealVector& along = motion.nAxis_ia;
    motion.nAxis_ia = r0DB - r0DT;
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
    motion.e2_ia = normalizeWithAssert(cross(motion.n1_a, motion.eAxis_ia));
    motion.e3_ia = cross(motion.eAxis_ia, motion.e2_ia);

    motion.sphereDiameter = diameter;
    motion.cylinderLength = suspension.world.defaultJointLength;
    motion.cylinderDiameter = suspension.world.defaultJointWidth;
}
