#include "engine/engine_maps.h"
#include "engine/engine_friction.h"
#include "functions/conversions.h"

void EngineFriction::oilTemperature(double coolant) { lookup2D.u2s = to_degC(coolant); }

// A hollow cylinder.
void EngineMaps::crank(const World& world) {
    RigidShaft& c = crankShaft;
    c.m_Thermal = c.m;
    c.length = crankLength;
    c.outerDiameter = crankDiameter;
    const double inner = c.innerDiameter / 2, outer = c.outerDiameter / 2;
    const double squares = inner * inner + outer * outer;
    c.I_xx = c.m * 0.5 * squares;
    c.I_yy = c.m * 0.08333333333333333 * (squares * 3 + c.length * c.length);
    c.dependentParameters(world);
}

void EngineMaps::bearingAndTorque() {
    bearing.looks = bearingLooks;
    bearing.takeSwitch();
    lookup2D_map.take(torqueMap);
}

void EngineMaps::fuel() {
    thermalEfficiency.calorificValue = calorificValue;
    thermalEfficiency.fuelCalorificValue = thermalEfficiency.calorificValue;
}

void FuelUsage::consumption() {
    lookup2D_EfficiencyTable.yK = massMagnitudeGain;
    lookup2D_EfficiencyTable.take(BSFCTable);
}
