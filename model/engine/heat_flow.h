#pragma once
#include "variables/variables.h"

// Heat that a part gives off. It may depend on the temperature of what takes it up.
struct PrescribedHeatFlow : Component {
    using Component::Component;

    Real T_ref{"T_ref", "Temperature of the given heat flow [K|degC]", parameter(293.15, {.nominal = 300})};
    Real alpha{"alpha", "Change of the heat flow with temperature [1/K]", parameter(0)};
    Real Q_flow{"Q_flow", "Heat flow at that temperature [W]"};

    double at(double temperature) const { return Q_flow * (1 + alpha * (temperature - T_ref)); }
};
