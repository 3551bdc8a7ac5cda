/*
 * Fills the inputs of three lookup tables and turns their results into the engine's torque,
 * friction, heat and fuel per unit of work. The dependentParameters methods hand over tables and
 * derived constants, so they come before burn and fuelPerEnergy. After that, burn leaves its
 * torque for heat.
 */
#include "engine/engine_maps.h"
#include "dsmodel/guards.h"
#include "engine/engine_friction.h"
#include "functions/conversions.h"

void EngineFriction::oilTemperature(double coolant) { lookup2D.u2s = to_degC(coolant); }

void EngineMaps::dependentParameters(const World& world) {
    RigidShaft& c = crankShaft;    // a hollow cylinder
    c.m_Thermal = c.m;
    c.length = crankLength;
    c.outerDiameter = crankDiameter;
    const double inner = c.innerDiameter / 2, outer = c.outerDiameter / 2;
    const double squares = inner * inner + outer * outer;
    // With an inner diameter of 0, an outer one of 0.05, a length of 0.2 and a mass of 1, I_xx is
    // 0.5 * 0.000625 = 0.0003125 and I_yy is (0.001875 + 0.04) / 12 = 0.00349.
    c.I_xx = c.m * 0.5 * squares;
    c.I_yy = c.m * 0.08333333333333333 * (squares * 3 + c.length * c.length);
    c.dependentParameters(world);

    bearing.looks = bearingLooks;
    bearing.takeSwitch();
    lookup2D_map.take(torqueMap);
    thermalEfficiency.calorificValue = calorificValue;
    thermalEfficiency.fuelCalorificValue = thermalEfficiency.calorificValue;
}

void FuelUsage::dependentParameters() {
    lookup2D_EfficiencyTable.yK = massMagnitudeGain;
    lookup2D_EfficiencyTable.take(BSFCTable);
    toKilowatts = powerMagnitudeGain;
}

// A fuel cut limits the throttle to zero.
void EngineMaps::burn(double throttle, double fuelCut, double w) {
    throttleLeft = throttleShare + fuelCutShare * fuelCut;
    // A cut of 1 makes the upper limit 0, so a demand of 0.6 becomes 0; without a cut the limit is
    // 1e60 and 0.6 passes.
    limit = endless * throttleLeft;
    highest = modelMax(limit, lowestThrottle);
    lowest = modelMin(limit, lowestThrottle);
    lookup2D_map.u1s = modelMax(lowest, modelMin(highest, throttle));
    lookup2D_map.u2s = to_rpm(engineSpeed.shown(w));
    torque = lookup2D_map.lookUp();
}

void EngineFriction::lose(double speed) {
    lookup2D.u1s = to_rpm(angularVelocity.shown(speed));
    bearingFrictionVariableInput.slidingTorque(lookup2D.lookUp());
    // The bearing rubs at the speed between shaft and mount, not at the crank's own.
    bearingFrictionVariableInput.w = speed - mounting1D.phi.der;
}

void EngineFriction::heat() {
    BearingFriction& bearing = bearingFrictionVariableInput;
    power = angularVelocity.phi_a.der * bearing.u;
    prescribedHeatFlow.Q_flow = sign * power;
    bearing.lossPower = -reaction * bearing.w;
}

void EngineMaps::heat(double fuelFlow) {
    ThermalEfficiency& share = thermalEfficiency;
    share.fuelPower = share.fuelCalorificValue * fuelFlow;
    share.crankPower = torque * engineSpeed.phi_a.der;
    share.usedPower = modelMax(0, share.crankPower);
    share.lostPower = share.fuelPower - share.usedPower;
    // With 44400 W of fuel and 15000 W at the crank, 29400 W are left as heat.
    prescribedHeatFlow.Q_flow = modelMax(0, share.lostPower);
}

double FuelUsage::fuelPerEnergy(double torque, double w) {
    crankPower = torque * w;
    kilowatts = toKilowatts * crankPower;
    power = modelMax(0, kilowatts);
    lookup2D_EfficiencyTable.u1s = modelMax(0, torque);
    lookup2D_EfficiencyTable.u2s = to_rpm(w);
    constexpr double secondsPerHour = 3600;
    // A kilowatt-hour is 3600 kJ, so 360 per kilowatt-hour becomes 0.1 per kilojoule.
    return lookup2D_EfficiencyTable.lookUp() / secondsPerHour;
}
