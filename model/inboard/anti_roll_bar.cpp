#include "inboard/inboard_suspension.h"

static TwoRodLoopGiven dropLink(const Given& shim) {
    return {.phi_guess = parameter(0),
            .rod2Diameter = parameter(0),
            .shim_1 = shim,
            .shim_2 = parameter(0),
            .f_crit = 0,
            .compliance = 0,
            .enableCompliance = false};
}
AntiRollBar::AntiRollBar(const Name& name, const RearInboardSuspension& suspension)
    : Component(name),
      suspension(suspension),
      jointUPSPR("jointUPSPR", true, {58, 100}, dropLink(computed())),
      jointUPSPR1("jointUPSPR1", true, {17, 101}, dropLink(0)) {}

void AntiRollBar::pointsAndLooks() {}    // to be written
void AntiRollBar::levers() {}            // to be written
void AntiRollBar::leftJoint() {}         // to be written
void AntiRollBar::rightJoint() {}        // to be written
void AntiRollBar::pivot() {}             // to be written
void TorsionSpring::rateTable() {}       // to be written
void TorsionSpring::torqueCurve() {}     // to be written
void TorsionSpring::rate() {}            // to be written
