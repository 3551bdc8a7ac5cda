#pragma once
#include "mechanics/rigid_shaft.h"
#include "mechanics/shape.h"

// Stripe along a shaft that shows how far it has turned.
struct AngleMarker : Shape {
    AngleMarker(const Name& name, const Carrier& carrier, const Given& length, const Paint& paint = black);
    static constexpr Paint black{constant(0)};

    void size(double thickness) { width = height = thickness; }
    // On a shaft that starts there, as wide and as high.
    void turn(const Vector& start, double shaftWidth, double shaftHeight, double phi);
};

// What the car's data can say of a marker.
struct MarkerLooks : Component {
    using Component::Component;
    Colour colour{"markerColour", "Colour of the marker that shows the angle", parameter(0, 0, 0)};
    Real specularCoefficient{"markerReflection", "Reflection of ambient light by the marker", parameter(0.7)};
    Real thickness{"markerThickness", "Thickness of the marker per diameter of the shaft [1]",
                   parameter(0.02)};
};

// Shaft with its marker.
struct ShaftShapes : Component {
    ShaftShapes(const Name& name, const char* shaftName, const Carrier& carrier, const ShapeGiven& given,
                const Paint& paint, const MarkerLooks* looks = nullptr);
    ShaftShapes(const Name& name, const Carrier& carrier, const ShaftLength& shaftLength,
                const MarkerLooks* looks = nullptr);
    const MarkerLooks* const looks;    // none: it is black and thin
    Shape shaft;
    AngleMarker marker;

    void sizes() { marker.size(shaft.width * (looks ? double(looks->thickness) : 0.02)); }
    void turn(double phi) { marker.turn(shaft.r_shape, shaft.width, shaft.height, phi); }
};

// Part that turns with a shaft, drawn in axes of its own.
struct TurningPart : Component {
    struct Looks {
        const char* type = "cylinder";
        GivenVector r_shape = parameter(0);
        Given length = computed(), width = computed(), height = computed(), extra = 0;
        GivenVector color = parameter(155, 155, 155);
    };
    TurningPart(const Name& name, const Looks& looks);

    Settled settled;
    Real phiOffset{"phiOffset", "Angle of shape against the shaft [rad]", parameter(0)};
    RealVector phi_shape{"phi_shape", "Orientation of shape [rad]", parameter(0)};
    RealVector r_shape;
    Real length, width, height;
    Colour color;
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.7)};
    Moving moving;
    RealVector r_0{"frame_a.r_0", "Position of the shaft, resolved in world frame [m]"};
    RealOrientation R{"R"};
    RealOrientation drawn{"fixedRotation.frame_b.R"};
    Shape shape;

    void round(double diameter) { width = height = diameter; }
    void turn(const RealOrientation& bearing, double phi, double w);
};
