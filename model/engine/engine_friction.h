#pragma once
#include "controllers/lookup_table.h"

// Sticks, slides forward or backward: mode 0, 1 or -1; 2 while it is free, 3 before the start.
struct BearingFriction : Component {
    using Component::Component;

    Real peak{"peak", "Friction at rest per sliding friction [1]", parameter(1)};
    Real w_small{"w_small", "Speed above which the bearing slides for sure [rad/s]", parameter(1e10)};
    Integer mode{"mode", "Mode of friction", discrete(3)};
    Boolean startForward{"startForward", "=true when forward sliding begins", discrete()};
    Boolean startBackward{"startBackward", "=true when backward sliding begins", discrete()};
    Boolean locked{"locked", "=true while the bearing sticks", discrete()};
    Real sa{"sa", "Path parameter of the friction curve"};
    Real tau0{"tau0", "Sliding friction at rest [N.m]"};
    Real tau0_max{"tau0_max", "Friction that the bearing can hold [N.m]"};
    Real w{"w", "Speed of the shaft in its bearing [rad/s]"};
};

// Friction of the engine over speed and oil temperature.
struct EngineFriction : Component {
    using Component::Component;

    TableRecord2D<5, 4> table{"table", givenTable};
    LookupTable2D<5, 4> lookup2D{"lookup2D", 21};
    Boolean invertSign{"angularVelocity.invertSign", "=true if the crank turns backwards", parameter(false)};
    Real sign{"sign.k", "Share of friction that heats the block [1]", parameter(1)};
    Real T_ref{"prescribedHeatFlow.T_ref", "Temperature of the given heat flow [K|degC]",
               parameter(293.15, {.nominal = 300})};
    Real alpha{"prescribedHeatFlow.alpha", "Change of the heat flow with temperature [1/K]", parameter(0)};
    RealWithDer phi{"mounting1D.flange_b.phi", "Angle of the bearing's mount [rad|deg]", state()};
    BearingFriction bearingFrictionVariableInput{"bearingFrictionVariableInput"};

    void takeTable() { lookup2D.take(table); }
    void oilTemperature(double coolant);
};
