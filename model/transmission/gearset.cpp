#include "transmission/gearset.h"
#include "dsmodel/guards.h"
#include "matrixop/real_arrays.h"
#include <algorithm>

void ZeroGearClutch::rest() {
    aClose = 0;
    w_rel.der = 0;
}

void Gearset::losses() {
    gearLosses.T = TConst;
    gearLosses.lossData = lossData;
    gearLosses.smoothness = lossesSmoothness;
    gearLosses.extrapolation = lossesExtrapolation;
    gearLosses.tc = tcLosses;
    gearLosses.includeLosses = includeLosses;
}

static void shaft(Rotor& rotor, double inertia, double diameter, const SystemMass& system) {
    rotor.J = inertia;
    rotor.cylinderDiameter = diameter;
    rotor.nJ.x = rotor.J * rotor.e.x;
    rotor.enter(system);
}
void Gearset::shafts(const SystemMass& system, const World& world) {
    variator.T = T;
    shaft(inputShaft, J_I, inputShaftDiameter, system);
    shaft(outputShaft, J_O, outputShaftDiameter, system);
    fixedTranslation_InputToOutput.span(fixedTranslation_InputToOutput.r, world);
    bearing.takeSwitch();
}

void Gearset::gearRatios() {
    for (int i = 0; i < 8; i++) ratioSource[i].k = ratios[i];
}

void Gearset::select(int gear) {
    inNeutral = gear == neutral;
    kinematicClutch_ZeroGearDisconnect.command = inNeutral ? 0 : 1;
    for (int i = 0; i < 8; i++) gearSelector.u[i] = ratioSource[i].k;
    gearSelector.index = adjustToNRatios[0] * gear + adjustToNRatios[1] * nRatiosOffset;

    const Running call("%1.u[min(8, max(1, %1.index))]", gearSelector);
    const int number = modelFloor(modelMin(8, modelMax(1, gearSelector.index)));
    variator.ratio = RealElement(RealView(gearSelector.u.data(), {8}), {number});
}

void Gearset::displaySizes() {
    inputMarker.size(inputShaft.cylinderDiameter * 0.02);
    outputMarker.size(outputShaft.cylinderDiameter * 0.02);
    f_axial = std::max(0.0, double(bearing.constraint.f_min));
    f_normal = f_axial;
    bearing.pipes();
}

void Gearset::startValues() {
    inputShaft.w = w_start;
    outputShaft.w = w_start * ratio_start;
}
