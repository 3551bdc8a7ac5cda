#include "wheels/slip_forces.h"
#include "dsmodel/guards.h"
#include <algorithm>

void SlipForces::takeCoefficients(const TyreCoefficients& tyre, double verticalStiffness) {
    TyreCoefficients::operator=(tyre);
    cz_0 = verticalStiffness;
    const auto handOn = [&](auto&... parts) { (parts.take(*this), ...); };
    handOn(slipCalculation, pureLateral, pureLongitudinal, effectiveRadius, verticalDynamics,
           rollingResistanceTorque, overturningTorque, combinedLongitudinalSlip, combinedLateralSlip,
           aligningTorque);
}

void SlipForces::signs() {
    const int axes = coefficientsInISO ? 1 : -1, side = leftWheel ? 1 : -1;
    mirrorVy = -axes * side;
    convertAxesFy = axes * side;
    convertAxesTy = axes;
    mirrorAligningTorque = axes * side;
}

void SlipForces::constants(double inflationPressure) {
    dpi = reciprocal(verticalDynamics.pi0) * (inflationPressure - verticalDynamics.pi0);
    slipCalculation.fz0Prime = verticalDynamics.LFZ0 * verticalDynamics.fz0;
    effectiveRadius.cz = effectiveRadius.cz_0 * (effectiveRadius.PFZ1 * dpi + 1);
    slipCalculation.Cy = std::max(pureLateral.PCY1 * pureLateral.LCY, 0.0);
    pureLongitudinal.Cx = std::max(pureLongitudinal.PCX1 * pureLongitudinal.LCX, 0.0);
    aligningTorque.Ct = std::max(double(aligningTorque.QCZ1), 0.0);
}
