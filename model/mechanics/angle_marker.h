#pragma once
#include "variables/variables.h"

// Stripe along a shaft that shows how far it has turned.
struct AngleMarker : Component {
    using Component::Component;
    Real width{"width", "Width of shape [m]"};
    Real height{"height", "Height of shape [m]"};

    void size(double thickness) {
        width = thickness;
        height = width;
    }
};
