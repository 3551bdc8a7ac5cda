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

void Spring::mountsAndRates() {}     // to be written
void Spring::forceCurve() {}         // to be written
void Spring::barsAndAdjuster() {}    // to be written
