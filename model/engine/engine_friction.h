/*
 * Turns crank speed and coolant temperature into a friction torque through a table over both, and
 * that torque into heat for the block. The path runs from oilTemperature and lose, which fill the
 * table's inputs, through bearingFrictionVariableInput to heat. The temperature has to be set
 * before lose, because lose does the lookup.
 */
#pragma once
#include "controllers/lookup_table.h"
#include "engine/bearing_friction.h"
#include "engine/heat_flow.h"
#include "mechanics/mount.h"
#include "mechanics/shaft_sensor.h"

// Friction of the engine over speed and oil temperature.
struct EngineFriction : Component {
    using Component::Component;

    TableRecord2D<5, 4> table{"table", givenTable};
    LookupTable2D<5, 4> lookup2D{"lookup2D", 21, parameter(1), "u1s"};
    ShaftSensor angularVelocity{"angularVelocity"};    // of the crank
    Real sign{"sign.k", "Share of friction that heats the block [1]", parameter(1)};
    PrescribedHeatFlow prescribedHeatFlow{"prescribedHeatFlow"};
    Real power{"productPower.y", "Power of sliding friction at the crank's speed [W]"};
    Mount mounting1D{"mounting1D", "Angle of the bearing's mount [rad|deg]"};
    Real mountAcceleration{Label("mounting1D.flange_b.phi").der(2), "Angle of the mount [rad|deg]"};
    Real torqueOnShaft{"flange_a.flange.tau", "Torque of burning and starter on the shaft [N.m]"};
    // The shaft feels the same torque with the opposite sign.
    Real reaction{"frame.t[1]", "Torque of the friction on the block, about the crank [N.m]"};
    BearingFriction bearingFrictionVariableInput{"bearingFrictionVariableInput"};

    void oilTemperature(double coolant);
    void lose(double speed);
    void heat();
};
