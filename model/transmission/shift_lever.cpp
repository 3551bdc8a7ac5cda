/*
 * Turns the lever's place into a gear number by finding the gate first and then the side of that
 * gate the lever is pushed to.
 */
#include "transmission/shift_lever.h"
#include "dsmodel/guards.h"
#include <algorithm>

void GearboxShiftActuation::dependentParameters() {
    crossGateWidth = crossGateDisplacement * gateShare;
    shiftOutput.crossGateDisplacement = crossGateDisplacement;
    shiftOutput.crossGateWidth = crossGateWidth;
    shiftOutput.reverseOnLeft = reverseOnLeft;
}

int GearboxShiftActuation::gearAt(double intoGear, double crossGate) {
    ShiftOutput& out = shiftOutput;
    const double gates = reciprocal(out.crossGateDisplacement);
    // Half a distance puts the edges midway between gates: 0.06 m at 0.05 m spacing gives
    // floor(1.7) = 1, so cgPosition 2 and, with a large enough intoGear, gear 3.
    const double gate = std::floor(gates * (crossGate + out.crossGateDisplacement / 2));
    out.cgPosition = modelFloor(gate * 2);

    if (intoGear > out.crossGateWidth / 2)
        out.gear2 = out.cgPosition + 1;
    else if (intoGear < -out.crossGateWidth / 2)
        out.gear2 = out.cgPosition + 2;
    else
        out.gear2 = 0;

    if (out.gear2 == 7 && !out.reverseOnLeft) return -1;
    return std::clamp(int(out.gear2), -1, 6);
}
