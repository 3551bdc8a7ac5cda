#pragma once
#include "mechanics/orientation_rates.h"

// The registry in which all systems of the car enter their masses.
struct TotalMass : Component {
    using Component::Component;

    // the chassis
    RealVector r_0{"r_0", "Position of the chassis, resolved in world frame [m]"};
    RealMatrix T{"T", "Transformation matrix from world frame to the chassis [1]"};
    FrameRates rates{""};

    Integer registry{"massProperties.id", "Identification of the registry"};

    // displayed: a marker at the centre of mass
    Real radius{"radius", "Radius of the marker [m]", parameter(0.075)};
    Colour colour{"colour", "Colour of the marker", parameter(255, 255, 0)};
    struct Marker : Component {
        using Component::Component;
        Real length{"length", "Length of shape [m]"};
        Real width{"width", "Width of shape [m]"};
        Real height{"height", "Height of shape [m]"};
    } cog{"cog"};

    void markerSize();
    void createRegistry();
    void emptyRegistry();    // before the first system of a pass enters it
};
