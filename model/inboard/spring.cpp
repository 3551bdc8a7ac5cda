#include "dsmodel/guards.h"
#include "inboard/inboard_suspension.h"

SpringModel::SpringModel(const Name& name, int firstTable)
    : ForceLaws(name, alongLine),
      nonLinearSpring("nonLinearSpring", "stiffness", "Spring rate over deflection [N/m]", firstTable),
      forceCurveSpring("forceCurveSpring", "force", "Force over deflection [N]", firstTable + 1) {}

Spring::Spring(const Name& name, const InboardSuspension& suspension, const SpringDesign& design)
    : Component(name),
      suspension(suspension),
      design(design),
      springModel("springModel", design.firstTable) {}

void Spring::mountsAndRates() {
    r0FT = design.frameTop;
    r0FB = design.frameBase;
    r0ST = design.top;
    r0SB = design.base;
    springPreload = design.setup.springPreload;
    offset = design.setup.preload_9;
    f_crit = suspension.f_crit;
    diameter = suspension.springDiameter;
    wireDiameter = suspension.springWireDiameter;
    springColour = design.colour;
    colour = suspension.colour;
    specularCoefficient = suspension.specularCoefficient;
    designLength = springModel.length.useNaturalLength ? 0 : shapeLength(r0ST, r0SB);
    springModel.length.f0 = springPreload;
    springModel.rates();
}

void SpringModel::handOver(ForceElement& element, SpringLength& itsLength, int law) const {
    element.initialDamping = initialDamping;
    itsLength.useNaturalLength = length.useNaturalLength;
    itsLength.s0 = length.s0;
    itsLength.f0 = uses(law) ? length.f0 : 0.0;
}
void SpringModel::rates() {
    linearSpring.take(*this);
    handOver(linearSpring, linearSpring.length, 1);
    linearSpring.stiffness = c;
    nonLinearSpring.take(*this);
    handOver(nonLinearSpring, nonLinearSpring.length, 2);
    nonLinearSpring.table = stiffnessTable;
}

void Spring::forceCurve() { springModel.forceCurve(); }
void SpringModel::forceCurve() {
    nonLinearSpring.readLimits();
    forceCurveSpring.take(*this);
    handOver(forceCurveSpring, forceCurveSpring.length, 3);
    forceCurveSpring.table = forceTable;
}

void Spring::barsAndAdjuster() {
    springModel.forceCurveSpring.readLimits();
    fixedTranslation_SpringTop.span(r0ST - r0FT, translationDiameter);
    fixedTranslation_SpringBase.span(r0SB - r0FB, translationDiameter);
    adjusterOffset = offset;
    adjusterFrequency = f_crit;
    adjusterDisplacement = adjusterOffset;
}

void Spring::displaySizes() {
    for (Plate* plate : {&topPlate, &bottomPlate}) {
        plate->length = diameter * 0.1;
        plate->width = diameter + wireDiameter;
        plate->height = diameter + wireDiameter;
    }
}
