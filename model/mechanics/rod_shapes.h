#pragma once
#include "mechanics/universal_spherical.h"

// How a rod is painted.
struct RodColours : Component {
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

// What the animation reads of a shape, apart from its place.
struct ShapeLook : Component {
    using Component::Component;

    Real length{"length", "Length of visual object [m]"};
    Real width{"width", "Width of visual object [m]"};
    Real height{"height", "Height of visual object [m]"};
    RealVector color{"color", "Color of shape"};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light"};
    RealVector size{"size", "Length, width and height [m]"};
    Real Material{"Material", "Packed colour and reflection"};

    void paint(const Vector& sizes, const Colour& colour, double reflection);
};

// Rod with a sphere on each joint. Its shapes hold all that they show themselves.
struct ShownRod : UniversalSpherical {
    ShownRod(const Name& name, int relation, const RodThickness& thickness = {},
             const GivenVector& colour = computed())
        : UniversalSpherical(name, relation, computed(), thickness), colours("", colour) {}

    RodColours colours;
    struct Beam : ShapeLook {
        using ShapeLook::ShapeLook;
        RealVector lengthDirection{"lengthDirection",
                                   "Vector in length direction, resolved in object frame [1]"};
        RealVector widthDirection{"widthDirection",
                                  "Vector in width direction, resolved in object frame [1]"};
        Real abs_n_x{"abs_n_x", "[1]"};
        RealVector n_z_aux{"n_z_aux", "[1]"};
        RealVector e_x{"e_x", "Unit vector in lengthDirection, resolved in object frame [1]"};
        RealVector e_y{
            "e_y",
            "Unit vector orthogonal to lengthDirection in the plane of lengthDirection and widthDirection, "
            "resolved in object frame [1]"};

        void axes(const RealVector& along, const RealVector& across);
    } rodShape{"rodShape"};
    struct Sphere : ShapeLook {
        using ShapeLook::ShapeLook;
        RealVector r_shape{
            "r_shape",
            "Position vector from origin of object frame to shape origin, resolved in object frame [m]",
            {computed(), 0, 0}};
    } sphericalShape_b{"sphericalShape_b"}, sphericalShape_a{"sphericalShape_a"};

    void shapes();
};
