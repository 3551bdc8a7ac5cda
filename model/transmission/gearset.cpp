/*
 * Carries torque and motion between an input and an output shaft through a clutch that opens in
 * neutral, a loss model and a ratio that follows the selected gear with a delay.
 * dependentParameters hands the given values to the parts, and select turns a gear into a ratio
 * and a clutch command. connect then reacts to that command, demand says what the clutch asks for
 * afterwards, and shift moves the ratio. The speed methods must come before the angle methods,
 * because place reads the rates that move and changeStates store.
 */
#include "transmission/gearset.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/guards.h"
#include "dsmodel/homotopy.h"
#include "dsmodel/pre_values.h"
#include "dsmodel/relations.h"
#include "matrixop/real_arrays.h"

void ZeroGearClutch::rest() {
    aClose = 0;
    w_rel.der = 0;
}

void ZeroGearClutch::connect() {
    const ModelCallArguments* const call = runningCall();
    const bool closed = command != 0, wasFree = pre(free);
    afterInitial = !call || !call->instance.initCallWord;
    // All three clauses are evaluated before the early return, so one that fires can't keep
    // another from being evaluated. If none fires, the discrete values keep what the last event
    // gave them.
    const bool hasClosed = whenFires(closes, closed && wasFree),
               hasOpened = whenFires(opens, !closed && !wasFree),
               hasStarted = whenFires(starts, afterInitial);
    if (!hasClosed && !hasOpened && !hasStarted) return;

    // A run that starts in neutral has opened long ago.
    const double time = runningInstance().modelTime;
    free = !closed;
    tauHold = closed ? 0 : double(tau);
    // With a shiftTime of 0.1 s and a start in neutral at time 0, startTime becomes -0.1 and
    // demand finds the fade already over: 1 - 0.1/0.1 = 0.
    startTime = afterInitial && !pre(afterInitial) && free ? time - shiftTime : time;
    // Constant deceleration that takes the slip to 0 in just shiftTime: 50 rad/s and 0.1 s give
    // -500 rad/s2.
    aClose = closed ? -divide(w_rel, shiftTime, Expression("%1", w_rel), Expression("%1", shiftTime)) : 0;
}

double ZeroGearClutch::demand() const {
    const double elapsed = runningInstance().modelTime - startTime;
    const Expression since("time-%1", startTime);
    // A tauHold of 40 N.m has faded to 30 after a quarter of shiftTime. modelMax keeps it at 0
    // once the time is over, where it would otherwise change sign.
    if (free)
        return tauHold * modelMax(0, 1 - divide(elapsed, shiftTime, since, Expression("%1", shiftTime)));
    return relation(isClosing, Side(elapsed, since), Is::less, shiftTime) ? aClose : 0.0;
}

static void shaft(Rotor& rotor, double inertia, double diameter, const SystemMass& system) {
    rotor.J = inertia;
    rotor.cylinderDiameter = diameter;
    rotor.nJ.x = rotor.J * rotor.e.x;
    rotor.enter(system);
}

void Gearset::dependentParameters(const SystemMass& system, const World& world) {
    gearLosses.T = TConst;
    gearLosses.lossData = lossData;
    gearLosses.smoothness = lossesSmoothness;
    gearLosses.extrapolation = lossesExtrapolation;
    gearLosses.tc = tcLosses;
    gearLosses.includeLosses = includeLosses;

    variator.T = T;
    shaft(inputShaft, J_I, inputShaftDiameter, system);
    shaft(outputShaft, J_O, outputShaftDiameter, system);
    inputShaft.r_center = inputShaftLength / 2;
    outputShaft.r_center = -outputShaftLength / 2;
    fixedTranslation_InputToOutput.span(fixedTranslation_InputToOutput.r, world);
    bearing.takeSwitch();
    bearing.load({0, 0, 0});    // the housing carries the shafts
    for (int i = 0; i < 8; i++) ratioSource[i].k = ratios[i];
}

void Gearset::select(int gear) {
    inNeutral = gear == neutral;
    kinematicClutch_ZeroGearDisconnect.command = inNeutral ? 0 : 1;
    for (int i = 0; i < 8; i++) gearSelector.u[i] = ratioSource[i].k;
    // With both shares 1 and an offset of 2, reverse is number 1, neutral 2 and gear 3 number 5,
    // the fifth of the ratios, 1.85. Subscripts count from 1, and the limits 1 and 8 below keep
    // them inside the array.
    gearSelector.index = adjustToNRatios[0] * gear + adjustToNRatios[1] * nRatiosOffset;

    const Running call("%1.u[min(8, max(1, %1.index))]", gearSelector);
    const int number = modelFloor(modelMin(8, modelMax(1, gearSelector.index)));
    variator.ratio = RealElement(RealView(gearSelector.u.data(), {8}), {number});
    ratio_calculated = gear == 0 ? 0 : double(variator.ratio);
    gearLosses.selectGear(gear);
}

// The ratio never disappears, since the driveline would lose its speed then.
void Variator::shift() {
    constexpr double smallest = 1e-15;
    ModelInstance& m = runningInstance();
    const double sign = modelRelationCrossing(start[0], ratio_s, Is::greater, 0) ? 1
                        : modelRelationCrossing(start[1], ratio_s, Is::less, 0)  ? -1
                                                                                 : 0;
    ratio_i = modelHomotopy(sign == 0 ? 0 : ratio_s + sign * smallest, ratio_s, m);
    // First-order lag: from ratio 3 to 2.3 with T = 0.05 s it begins at -14 per second and slows
    // as the gap closes.
    ratio_s.der = divide(ratio - ratio_s, T, Expression("%1-%2", ratio, ratio_s), Expression("%1", T));
    const bool moves = greater(moving[0], ratio_s, 0) || relation(moving[1], ratio_s, Is::less, 0);
    ratio_i.der = modelHomotopy(moves ? double(ratio_s.der) : 0, ratio_s.der, m);
}

void Gearset::move(double w_out, const RealMatrix& chassis, const RealMatrix& der_chassis) {
    outputShaft.w = w_out;
    mounting1D.move(chassis, der_chassis);
    variator.w_b = outputShaft.w - mounting1D.phi.der;
}
void Gearset::startInputShaft() {
    variator.w_a = variator.ratio_i * variator.w_b;
    inputShaft.w = variator.w_a + mounting1D.phi.der;
}

void Gearset::place(double propshaft, const RealMatrix& chassis) {
    mounting1D.place(chassis);
    outputShaft.phi = propshaft;
    outputShaft.phi.der = outputShaft.w;
    variator.phi_b = outputShaft.phi - mounting1D.phi;
    gearLosses.phi_a = kinematicClutch_ZeroGearDisconnect.phi_rel + inputShaft.phi;
    variator.phi_a = gearLosses.phi_a - mounting1D.phi;
    variator.w_a = gearLosses.phi_a.der - mounting1D.phi.der;
    bearing.place(inputShaft.phi);
}
void Gearset::startAngles(double propshaft, const RealMatrix& chassis) {
    mounting1D.start(chassis);
    outputShaft.phi = propshaft;
    // Makes place find gearLosses.phi_a equal to the propshaft's angle: input 0.2 and propshaft
    // 0.5 give phi_rel 0.3, and 0.3 + 0.2 is 0.5 again.
    kinematicClutch_ZeroGearDisconnect.phi_rel = outputShaft.phi - inputShaft.phi;
}

Vector Gearset::resist(const Vector& w) {
    inputShaft.resist(w);
    outputShaft.resist(w);
    return inputShaft.torque + outputShaft.torque;
}
double Gearset::resistAcceleration(double z) {
    for (Rotor* shaft : {&inputShaft, &outputShaft}) shaft->torque.x = -shaft->nJ.x * z;
    return inputShaft.torque.x + outputShaft.torque.x;
}

void Gearset::changeStates() {
    ZeroGearClutch& zeroGear = kinematicClutch_ZeroGearDisconnect;
    inputShaft.phi.der = inputShaft.w;
    outputShaft.phi.der = outputShaft.w;
    zeroGear.phi_rel.der = zeroGear.w_rel;
    gearLosses.phi_a.der = zeroGear.w_rel + inputShaft.w;
    gearLosses.lose(zeroGear.tau);
}

void Gearset::startValues() {
    inputShaft.w = w_start;
    outputShaft.w = w_start * ratio_start;
    kinematicClutch_ZeroGearDisconnect.w_rel = 0;
    kinematicClutch_ZeroGearDisconnect.rest();
}
