/*
 * Declares the belt of a tyre as a rotating mass with a hinge, and the shape that shows it.
 * TyreBelt takes its parameters from the wheel in dependentParameters and passes the dimensions on
 * to its visualiser, which refers to the belt's own r_0 for its place. paint later recolours the
 * shape from slip and load.
 */
#pragma once
#include "control_bus.h"
#include "mechanics/hinge_shape.h"
#include "mechanics/rotating_body.h"
#include "mechanics/shape.h"

// A declaration is enough here, as TyreBelt keeps a reference only.
struct Wheel;

// The tyre as it is drawn. Its colour tells when it slides, and when it hardly touches the road.
struct TyreVisualiser : Component {
    TyreVisualiser(const Name& name, const RealVector& place) : Component(name), place(place) {
        storeOnRequest();
    }
    // Held by reference, so the vector must outlive this object.
    const RealVector& place;    // of the belt, resolved in world frame

    Real width{"width", "Wheel width [m]"};
    Real radius{"radius", "Radius of tyre [m]"};
    Real radiusRim{"radiusRim", "Radius of rim [m]"};
    Colour colour{"colour", "Colour of tyre", parameter(40, 40, 40)};
    Colour slidingColour{"slidingColour", "Colour of sliding tyre", parameter(255, 0, 0)};
    Colour contactColour{"contactColour", "Colour of tyre without load", parameter(0, 0, 255)};
    Real slidingStart{"slidingStart",
                      "Slip, against that of the highest force, from which the colour changes [1]",
                      parameter(0.75)};
    Real fzMin{"fzMin", "Load below which the tyre takes this colour [N]", parameter(100)};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.2)};

    // computed
    RealOrientation frame{"frame.R"};    // turns with the wheel
    Real slipRatio{"slipRatio", "Slip against that of the highest force [1]"};
    Real slipTransition{"slipTransition", "Share of the colour of a sliding tyre [1]"};
    Real ratio{"ratio", "What the load lacks of fzMin [1]"};
    Real contactTransition{"contactTransition", "Share of the colour of a tyre without load [1]"};
    // Stands last because its initialiser uses place, frame, width and specularCoefficient, and
    // members are built in the order of declaration. sizes fills in the diameter, the x of r_shape
    // and extra; mixColours fills in the colour.
    Shape tyre{"tyre",
               {place, frame},
               {.type = "tyre", .r_shape = {computed(), 0, 0}, .length = sameAs(width), .extra = computed()},
               {computed(), sameAs(specularCoefficient)}};

    void sizes();
    void paint(const WheelBus::TyreForces& slip, double load);

private:
    // Uses both shares as they stand, so sizes and paint set them first.
    void mixColours();
};

// The belt of the tyre, a ring that turns with the rim.
struct TyreBelt : Component {
    TyreBelt(const Name& name, const Wheel& wheel) : Component(name), wheel(wheel) {}
    const Wheel& wheel;

    Settled settled;
    Real m{"m", "Mass [kg]"};
    Real I_xx{"I_xx", "Moment of inertia about the axis [kg.m2]"};
    Real I_yy{"I_yy", "Moment of inertia across the axis [kg.m2]"};
    Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
    Real rRim{"rRim", "Radius of rim [m]"};
    Real width{"width", "Wheel width [m]"};

    // components
    Moving moving;
    HingeShape revolute{"revolute"};
    RealOrientation R_rel{"revolute.R_rel"};    // against its carrier
    // Centre of mass at the origin and no products of inertia: the belt is balanced, and I_xx and
    // I_yy are enough to describe it.
    RotatingBody beltMass{"beltMass", {.r_CM = parameter(0.0), .products = parameter(0.0)}};
    // Must be declared before beltVisualiser, which is given it on construction.
    VectorWithDer r_0{"beltMass.r_0", "Position of the belt, resolved in world frame [m]"};
    TyreVisualiser beltVisualiser{"beltVisualiser", r_0};

    void dependentParameters();
};
