/*
 * Runs the parameters of dampers, springs and the torsion spring, changing between sections for
 * parameters and sections for external objects. A table is created after the parameters in front
 * of it, and the curve computed next comes before the second table. The first step asks the flag
 * of the section already open, the later ones the result of the call that opens theirs.
 */
#include "parameter/inboard_units.h"
#include "dsmodel/sections.h"

void damperParameters(Damper& damper, ModelCallArguments& call) {
    if (call.instance.sectionActiveFlag) damper.mountsAndRates();
    // The opening call runs even when the step behind it is skipped, so an early return here would
    // change the sequence of sections.
    if (openExternalObjects(call)) damper.damperModel.nonLinearDamperTable.create();
    if (openNewParameters(call)) damper.forceCurve();
    if (openExternalObjects(call)) damper.damperModel.forceCurveDamper.create();
    if (openNewParameters(call)) damper.gasForceAndLine();
}

void springParameters(Spring& spring, ModelCallArguments& call) {
    if (call.instance.sectionActiveFlag) spring.mountsAndRates();
    if (openExternalObjects(call)) spring.springModel.nonLinearSpring.create();
    if (openNewParameters(call)) spring.forceCurve();
    if (openExternalObjects(call)) spring.springModel.forceCurveSpring.create();
    if (openNewParameters(call)) spring.barsAndAdjuster();
}

void torsionParameters(TorsionSpring& spring, ModelCallArguments& call) {
    if (call.instance.sectionActiveFlag) spring.rateTable();
    if (openExternalObjects(call)) spring.nonLinearSpring.create();
    if (openNewParameters(call)) spring.torqueCurve();
    if (openExternalObjects(call)) spring.torqueCurveSpring.create();
    if (openNewParameters(call)) spring.rate();
}

void leftDamperParameters(InboardSuspension& suspension, ModelCallArguments& call) {
    if (call.instance.sectionActiveFlag) {
        suspension.takeSetup();
        suspension.mountPoints();
    }
    damperParameters(suspension.leftDamper, call);
}
void middleParameters(InboardSuspension& suspension, ModelCallArguments& call) {
    springParameters(suspension.leftSpring, call);
    // The right damper starts in the section that the left spring opened last, so its first step
    // depends on how that section was left.
    damperParameters(suspension.rightDamper, call);
}
