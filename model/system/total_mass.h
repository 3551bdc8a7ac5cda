#pragma once
#include "mechanics/orientation_rates.h"

// The mass of the whole car, and the registry in which all systems enter theirs.
struct TotalMass : Component {
    using Component::Component;

    // the chassis
    RealVector r_0{"r_0", "Position of the chassis, resolved in world frame [m]"};
    RealMatrix T{"T", "Transformation matrix from world frame to the chassis [1]"};
    FrameRates rates{""};

    Integer registry{"massProperties.id", "Identification of the registry"};
    Real m{"m", "Mass of the car [kg]"};
    RealVector r_cm{"r_cm", "Centre of mass, resolved in chassisFrame [m]"};
    RealMatrix I_cm{"I_cm", "Inertia tensor about the centre of mass, resolved in chassisFrame [kg.m2]"};

    // displayed: a marker at the centre of mass
    Real radius{"radius", "Radius of the marker [m]", parameter(0.075)};
    Colour colour{"colour", "Colour of the marker", parameter(255, 255, 0)};
    struct Marker : Component {
        using Component::Component;
        RealVector r{"r", "Centre of mass, resolved in world frame [m]"};
        Real length{"length", "Length of shape [m]"};
        Real width{"width", "Width of shape [m]"};
        Real height{"height", "Height of shape [m]"};
    } cog{"cog"};

    void markerSize();
    void createRegistry();
    void emptyRegistry();    // before the first system of a pass enters it
    void sumUp();            // once all systems are there
};
