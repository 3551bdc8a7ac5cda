/*
 * Holds the state of the surrounding air, from which the density follows.
 */
#pragma once
#include "variables/variables.h"

struct Atmosphere : Component {
    using Component::Component;

    Real ambientPressure{"ambientPressure", "Ambient pressure [Pa]", parameter(101300, {.nominal = 100000})};
    Real T{"T", "Ambient temperature [K|degC]", parameter(293.15, {.nominal = 300})};
    Real R{"R", "Gas constant of air [J/(kg.K)]", constant(287.0512249529787)};
    RealVector v{"v", "Wind velocity, resolved in world frame [m/s]", parameter(0.0)};
    Real RT{"RT", "Pressure per density [J/kg]"};
    /* With the default values RT is 287.05 * 293.15 = 84149, and the density 101300 / 84149 =
       1.204. */
    Real rho{"rho", "Density of air [kg/m3]"};

    void density();
};
