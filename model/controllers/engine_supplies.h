/*
 * Models coolant at a fixed temperature and a fuel tank mounted on the chassis. The parameters
 * pass through dependentParameters() first; show() then finds the tank's place from the chassis
 * frame.
 */
#pragma once
#include "mechanics/fixed_translation.h"
#include "mechanics/kinematics.h"
#include "mechanics/system_mass.h"

// Coolant that keeps its temperature.
struct EngineCoolantSystem : Component {
    using Component::Component;

    SystemMass systemMass{"systemMass"};
    // The default of 288.15 K is 15 degrees Celsius.
    Real T_coolant{"T_coolant", "Temperature of coolant [K|degC]", parameter(288.15, {.nominal = 300})};
    Real T{"fixedTemperature.T", "Temperature of coolant [K|degC]"};
    Real heatFlow{"fixedTemperature.port.Q_flow", "Heat flow out of the engine [W]"};

    void dependentParameters();
};

struct FuelTank : Component {
    using Component::Component;

    SystemMass systemMass{"systemMass"};
    RealVector offset{"offset", "Position of the tank, resolved in chassisFrame [m]",
                      parameter(-0.95, 0, -0.05)};
    // Set from offset in dependentParameters(); a later change of offset reaches show() only after
    // that has run again.
    RealVector localOffset{"localXYZ.offset", "Position of the tank, resolved in chassisFrame [m]"};
    Bar transform_ChassisFrameMount{"transform_ChassisFrameMount"};
    RealVector place{"transform_ChassisFrameMount.frame_b.r_0",
                     "Position of the tank, resolved in world frame [m]"};
    Real level{"FuelLevel.k", "Fuel level [l]", parameter(5)};
    Real noFuel{"noFuel.k", "=1 if the tank is empty [1]", parameter(0)};

    void dependentParameters(const World& world);
    void show(const Frame& chassis) { place = position(chassis, localOffset); }
};
