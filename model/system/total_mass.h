#pragma once
#include "functions/mass_properties.h"
#include "mechanics/orientation_rates.h"
#include "mechanics/system_mass.h"

// The mass of the whole car, and the registry in which all systems enter theirs.
struct TotalMass : Component {
    using Component::Component;
    const OwnTable slot = massRegistry;

    // the chassis
    RealVector r_0{"r_0", "Position of the chassis, resolved in world frame [m]"};
    RealMatrix T{"T", "Orientation to resolve the inertia and cog relative to"};
    FrameRates rates{""};

    Integer registry{"massProperties.id", "Identification of the registry"};
    Real m{"m", "Mass of the car [kg]"};
    RealVector r_cm{"r_cm", "Centre of mass, resolved in chassisFrame [m]"};
    RealMatrix I_cm{"I_cm", "Inertia tensor about the centre of mass, resolved in chassisFrame [kg.m2]"};

    MassMarker marker{"", 0.075, parameter(255, 0, 0)};

    void emptyRegistry();    // before all systems enter it
    void sumUp();            // once all systems are there
};
