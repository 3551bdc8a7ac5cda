#pragma once
#include "mechanics/fixed_translation.h"
#include "mechanics/rigid_body.h"

struct BodyShapeGiven {
    BarGiven bar = {};
    MassGiven mass = {};
    GivenVector rMassOrigin = computed();
    Given sphereDiameter = computed();
    Given lengthInertiaFrame = parameter(0.5);
    GivenVector colourInertia = parameter(0, 230, 0);
    const char* colourOfFrame = "colour";    // its name in frameTranslation
};

// Bar with mass, such as a control arm or a brake caliper.
struct BodyShape : Bar {
    BodyShape(const Name& name, const Paint& paint, const BodyShapeGiven& data = {});

    Settled settled;
    Mass mass;
    RealVector rMassOrigin;
    BodyStart start{"", parameter(0)};
    Real sphereDiameter;
    Real lengthInertiaFrame;
    Colour colourInertia;

    RigidBody body;
    FixedTranslation frameTranslation;
    RealVector v_0{"v_0", "Velocity of frame_a, resolved in world frame [m/s]", sameAs(body.v_0)};

    // The shape and the body take over what the bar knows of them.
    void dependentParameters(const SystemMass& system, const World& world);
};
