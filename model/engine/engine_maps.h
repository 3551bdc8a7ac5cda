/*
 * Holds the quantities around burning: throttle and speed give a torque, torque and fuel flow give
 * the heat that is lost, and torque and speed on the clutch give the fuel per unit of work.
 * EngineMaps covers the first two steps and FuelUsage the last. In EngineMaps, dependentParameters
 * comes first, then burn, then heat, since heat reads the torque that burn has looked up.
 */
#pragma once
#include "controllers/lookup_table.h"
#include "engine/heat_flow.h"
#include "mechanics/bearing.h"
#include "mechanics/mount.h"
#include "mechanics/rigid_shaft.h"
#include "mechanics/shaft_sensor.h"

// Crank shaft, and the torque of burning over throttle and speed.
struct EngineMaps : Component {
    using Component::Component;

    // given
    Real calorificValue{"calorificValue", "Calorific value of fuel [J/kg]", parameter(44.4e6)};
    Real crankLength{"crankLength", "Length of crank shaft [m]", parameter(0.2)};
    Real crankDiameter{"crankDiameter", "Diameter of crank shaft [m]", parameter(0.05)};
    BearingLooks bearingLooks{"", parameter()};
    TableRecord2D<4, 16> torqueMap{"torqueMap", givenTable};
    ShaftSensor engineSpeed{"engineSpeed"};

    // the fuel cut limits the throttle
    Real throttleShare{"add_FuelCutCorrection.k1", "Throttle without a fuel cut [1]", parameter(1)};
    // A full cut of 1 gives 1 - 1 = 0, so no throttle is left.
    Real fuelCutShare{"add_FuelCutCorrection.k2", "Change of throttle by a fuel cut [1]", parameter(-1)};
    Real throttleLeft{"gain_InfinteFuelCut.u", "Throttle that the fuel cut leaves, 0 closes it [1]"};
    // Large rather than infinite, because its product with a remaining throttle of 0 has to be 0,
    // and infinity times 0 is not a number.
    Real endless{"gain_InfinteFuelCut.k", "Limit for an open throttle, beyond all demands [1]",
                 parameter(1e60)};
    Real limit{"variableLimiter_FuelCutLimit.limit1", "The same as a limit, beyond all demands or 0 [1]"};
    // The larger of limit and lowestThrottle, while lowest takes the smaller, so the two limits
    // stay in order whatever the fuel cut gives.
    Real highest{"variableLimiter_FuelCutLimit.uMax", "Upper limit of throttle [1]"};
    Real lowest{"variableLimiter_FuelCutLimit.uMin", "Lower limit of throttle [1]"};
    Real lowestThrottle{"const_LowerInfiniteBoundary.k", "Lower limit of throttle [1]", parameter(-1e60)};

    // heat that does not reach the crank
    PrescribedHeatFlow prescribedHeatFlow{"prescribedHeatFlow"};
    // Works with a copy of the outer calorificValue, taken in dependentParameters, so a change of
    // that parameter counts once that method has run again.
    struct ThermalEfficiency : Component {
        using Component::Component;
        Real calorificValue{"calorificValue", "Calorific value of fuel [J/kg]"};
        Real fuelCalorificValue{"const_FuelCalorificValue.k", "Calorific value of fuel [J/kg]"};
        Real crankPower{"product_Power.y", "Power of burning at the crank [W]"};
        Real fuelPower{"feedback_PowerLoss.u1", "Power of the fuel [W]"};
        Real usedPower{"feedback_PowerLoss.u2", "Power that reaches the crank, none when it brakes [W]"};
        Real lostPower{"feedback_PowerLoss.y", "Power of the fuel that does not reach the crank [W]"};
    } thermalEfficiency{"thermalEfficiency"};

    // components
    RigidShaft crankShaft{"crankShaft", {.include3D = parameter(1), .m = parameter(1), .r_CM = parameter(0)}};
    Mount mounting1D{"mounting1D", "Angle of the crank's mount [rad|deg]"};
    Bearing bearing{"bearing", computed(), parameter(0.7)};
    LookupTable2D<4, 16> lookup2D_map{"lookup2D_map", 22};
    Real torque{"frame.t[1]", "Torque of burning [N.m]"};

    void dependentParameters(const World& world);

    void burn(double throttle, double fuelCut, double w);
    void heat(double fuelFlow);    // in kilograms per second
};

// How much fuel a unit of work takes, over torque and speed.
struct FuelUsage : Component {
    using Component::Component;

    Real massMagnitudeGain{"massMagnitudeGain", "Kilograms per gram [1]", parameter(0.001)};
    Real powerMagnitudeGain{"powerMagnitudeGain", "Kilowatts per watt [1]", parameter(0.001)};
    TableRecord2D<13, 15> BSFCTable{"BSFCTable", givenTable};
    Real toKilowatts{"gain_FromWattsTokW.k", "Kilowatts per watt [1]"};
    LookupTable2D<13, 15> lookup2D_EfficiencyTable{"lookup2D_EfficiencyTable", 23, computed()};
    Real crankPower{"gain_FromWattsTokW.u", "Power on the clutch [W]"};
    Real kilowatts{"gain_FromWattsTokW.y", "Power on the clutch [kW]"};
    // Stays at 0 while the engine brakes, unlike kilowatts, which keeps its sign.
    Real power{"product_BSFCPower.u1", "Power for which fuel is burnt [kW]"};

    void dependentParameters();

    // A braking torque is looked up as a torque of 0, at the given speed.
    double fuelPerEnergy(double torque, double w);    // in grams per kilojoule
};
