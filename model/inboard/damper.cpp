#include "inboard/inboard_suspension.h"

DamperModel::DamperModel(const Name& name, int firstTable)
    : ForceLaws(name, alongLine),
      nonLinearDamperTable("nonLinearDamperTable", alongLine,
                           {"damping", "Damping rate over velocity [N.s/m]", "id_1.id", firstTable}),
      forceCurveDamper("forceCurveDamper", alongLine,
                       {"damping", "Force over velocity [N]", "id.id", firstTable + 1}) {}

Damper::Damper(const Name& name, const InboardSuspension& suspension, const DamperDesign& design)
    : Component(name),
      suspension(suspension),
      design(design),
      r0FT("r0FT", "Frame at the top [m]", design.frameTop),
      damperModel("damperModel", design.firstTable) {}

void Damper::mountsAndRates() {}     // to be written
void Damper::forceCurve() {}         // to be written
void Damper::gasForceAndLine() {}    // to be written
