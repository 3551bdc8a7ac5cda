#pragma once
#include "controllers/lookup_table.h"
#include "engine/bearing_friction.h"

// Friction of the engine over speed and oil temperature.
struct EngineFriction : Component {
    using Component::Component;

    TableRecord2D<5, 4> table{"table", givenTable};
    LookupTable2D<5, 4> lookup2D{"lookup2D", 21, parameter(1), "u1s"};
    Boolean invertSign{"angularVelocity.invertSign", "=true if the crank turns backwards", parameter(false)};
    Real sign{"sign.k", "Share of friction that heats the block [1]", parameter(1)};
    Real T_ref{"prescribedHeatFlow.T_ref", "Temperature of the given heat flow [K|degC]",
               parameter(293.15, {.nominal = 300})};
    Real alpha{"prescribedHeatFlow.alpha", "Change of the heat flow with temperature [1/K]", parameter(0)};
    Real shownAngle{"angularVelocity.phi_a", "Angle of the crank as it is shown [rad|deg]"};
    Real phi_frame{"mounting1D.phi_frame", "Angle of the frame that holds the mount [rad|deg]"};
    RealWithDer phi{"mounting1D.flange_b.phi", "Angle of the bearing's mount [rad|deg]", state()};
    Real mountAcceleration{Label("mounting1D.flange_b.phi").der(2), "Acceleration of the mount [rad/s2]"};
    Real torqueOnShaft{"flange_a.flange.tau", "Torque of burning and starter on the shaft [N.m]"};
    Real reaction{"frame.t[1]", "Torque of the friction on the block, about the crank [N.m]"};
    BearingFriction bearingFrictionVariableInput{"bearingFrictionVariableInput"};

    void takeTable() { lookup2D.take(table); }
    void oilTemperature(double coolant);
    void lose(double speed);
};
