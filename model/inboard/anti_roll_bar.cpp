#include "dsmodel/guards.h"
#include "inboard/inboard_suspension.h"

DropLink::DropLink(const Name& name, const LoopRelations& relations, const Given& shim)
    : TwoRodLoop(name, true, relations,
                 {.phi_guess = parameter(0),
                  .rod2Diameter = parameter(0),
                  .shim_1 = shim,
                  .shim_2 = parameter(0),
                  .f_crit = 0,
                  .compliance = 0,
                  .enableCompliance = false}) {}

AntiRollBar::AntiRollBar(const Name& name, const RearInboardSuspension& suspension)
    : Component(name),
      suspension(suspension),
      jointUPSPR("jointUPSPR", {58, 100}, computed()),
      jointUPSPR1("jointUPSPR1", {17, 101}, 0) {}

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

void AntiRollBar::levers() {
    const Vector middle = (r0ARBTB_R + r0ARBTB_L) * 0.5;
    toDropLink_L.span(r0ARBDL_L - r0RP_L, diameter);
    toDropLink_R.span(r0ARBDL_R - r0RP_R, diameter);
    lever1.span(r0ARBTB_L - r0ARBL_L, diameter);
    lever2.span(middle - r0ARBTB_L, diameter);
    lever3.span(r0ARBTB_R - r0ARBL_R, diameter);
    lever4.span(middle - r0ARBTB_R, diameter);
}
void AntiRollBar::pivot() { toARBPivot.span((r0ARBTB_L + r0ARBTB_R) * 0.5, diameter); }

void AntiRollBar::leftJoint() {
    jointUPSPR.shim_1 = shim_12;
    joint(jointUPSPR, r0RP_L, r0ARBDL_L, r0ARBL_L);
}
void AntiRollBar::rightJoint() { joint(jointUPSPR1, r0RP_R, r0ARBDL_R, r0ARBL_R); }

void AntiRollBar::joint(DropLink& link, const RealVector& rocker, const RealVector& onRocker,
                        const RealVector& onLever) const {
    link.rRod1_ia = onLever - onRocker;
    link.rRod2_ib = onLever - (r0ARBTB_L + r0ARBTB_R) * 0.5;
    link.n1_a = cross(link.rRod1_ia, rocker - onRocker);
    link.n_b = r0ARBTB_R - r0ARBTB_L;
    link.manualOverride = manualOverride;
    link.rod1Diameter = diameter;
    for (Real* size : {&link.sphereDiameter, &link.revoluteDiameter, &link.revoluteLength,
                       &link.cylinderLength, &link.cylinderDiameter})
        *size = diameter * 1.1;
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

void AntiRollBar::displaySizes() {
    jointUPSPR.displaySizes();
    jointUPSPR1.displaySizes();
}

void TorsionSpring::rateTable() {
    nonLinearSpring.take(*this);
    nonLinearSpring.preload.tau0 = preloadOf(2);
    nonLinearSpring.table = stiffnessTable;
}
void TorsionSpring::torqueCurve() {
    nonLinearSpring.readLimits();
    torqueCurveSpring.take(*this);
    torqueCurveSpring.preload.tau0 = preloadOf(3);
    torqueCurvePhi0 = phi0;
    torqueCurveSpring.table = torqueTable;
}
void TorsionSpring::rate() {
    torqueCurveSpring.readLimits();
    linearSpring.take(*this);
    linearSpring.preload.tau0 = preloadOf(1);
    linearSpring.phi0 = phi0;
    linearSpring.stiffness = c;
}
