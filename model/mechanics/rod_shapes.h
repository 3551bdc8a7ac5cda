#pragma once
#include "mechanics/shape.h"
#include "mechanics/universal_spherical.h"
#include "mechanics/world.h"

// How a rod is painted.
struct RodColours : Component, Settled {
    RodColours(const Name& name, const GivenVector& rod = computed())
        : Component(name), rodColour("rodColour", "Colour of rod", rod) {}

    Colour sphereColour{"sphereColour", "Colour of joint spheres"};
    Colour rodColour;
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};

    void set(const Colour& joints, const Colour& rod, double reflection) {
        sphereColour = joints;
        rodColour = rod;
        specularCoefficient = reflection;
    }
};

// Rod with a sphere on each joint. Its shapes hold all that they show themselves.
struct ShownRod : UniversalSpherical {
    ShownRod(const Name& name, int relation, const RodThickness& thickness = {},
             const GivenVector& colour = computed())
        : UniversalSpherical(name, relation, computed(), thickness), colours("", colour) {}

    RodColours colours;
    FreeShape rodShape{"rodShape",
                       {.type = "cylinder", .lengthDirection = computed(), .widthDirection = computed()},
                       sameAs(colours.rodColour)};
    static constexpr ShapeGiven sphere{.type = "sphere", .r_shape = {computed(), 0, 0}};
    Shape sphericalShape_b{"sphericalShape_b", sphere, sameAs(colours.sphereColour)};
    Shape sphericalShape_a{"sphericalShape_a", sphere, sameAs(colours.sphereColour)};

    void universalJoint(const World& world);    // as large as the world has it for joints
    void shapes();
    void placeShapes();
};
