#pragma once
#include "mechanics/hinge_shape.h"
#include "mechanics/rotating_body.h"

struct Wheel;

// The tyre as it is drawn. Its colour tells when it slides, and when it hardly touches the road.
struct TyreVisualiser : Component {
    using Component::Component;

    Real width{"width", "Width of tyre [m]"};
    Real radius{"radius", "Radius of tyre [m]"};
    Real radiusRim{"radiusRim", "Radius of rim [m]"};
    Colour colour{"colour", "Colour of tyre", parameter(40, 40, 40)};
    Colour slidingColour{"slidingColour", "Colour of sliding tyre", parameter(255, 0, 0)};
    Colour contactColour{"contactColour", "Colour of tyre without load", parameter(0, 0, 255)};
    Real fzMin{"fzMin", "Load below which the tyre takes this colour [N]", parameter(100)};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.2)};

    Real tyreWidth{"tyre.width", "Width of shape [m]"};
    Real tyreHeight{"tyre.height", "Height of shape [m]"};
    Real tyreExtra{"tyre.extra", "Inner diameter per outer diameter [1]"};

    void sizes();
};

// The belt of the tyre, a ring that turns with the rim.
struct TyreBelt : Component {
    TyreBelt(const Name& name, const Wheel& wheel) : Component(name), wheel(wheel) {}
    const Wheel& wheel;

    Real m{"m", "Mass [kg]"};
    Real I_xx{"I_xx", "Moment of inertia about the axis [kg.m2]"};
    Real I_yy{"I_yy", "Moment of inertia across the axis [kg.m2]"};
    Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
    Real rRim{"rRim", "Radius of rim [m]"};
    Real width{"width", "Width of tyre [m]"};

    // components
    TyreVisualiser beltVisualiser{"beltVisualiser"};
    HingeShape revolute{"revolute"};
    RealOrientation R_rel{"revolute.R_rel"};    // against its carrier
    RotatingBody beltMass{"beltMass", {.r_CM = parameter(0.0), .products = parameter(0.0)}};
    RealVector r_0{"beltMass.r_0", "Position of the belt, resolved in world frame [m]"};

    void takeWheel();
    void massOfBody();
};
