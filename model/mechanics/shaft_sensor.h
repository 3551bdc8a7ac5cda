#pragma once
#include "variables/variables.h"

// Shows how a shaft turns. What is forwards can be chosen.
struct ShaftSensor : Component {
    using Component::Component;

    Boolean invertSign{"invertSign", "=true if the shaft turns backwards", parameter(false)};
    RealWithDer phi_a{"phi_a", "Angle of the shaft as it is shown [rad|deg]"};

    double shown(double speed) const { return invertSign ? -speed : speed; }
    void measure(double phi, double w) {
        phi_a = shown(phi);
        phi_a.der = shown(w);
    }
};
