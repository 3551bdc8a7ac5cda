#pragma once
#include "mechanics/coordinate_frame.h"

// Coordinate frame whose axes bear letters, each drawn with a few strokes.
struct LetteredFrame : CoordinateFrame {
    using CoordinateFrame::CoordinateFrame;

    struct Stroke : Component {
        using Component::Component;
        RealVector lengthDirection{"lengthDirection", "Vector from start to end [m]"};
        Real length{"length", "Length of stroke [m]"};

        void draw(const Vector& line);
    };
    Stroke x_1{"x_label.cylinders[1]"}, x_2{"x_label.cylinders[2]"};
    Stroke y_1{"y_label.cylinders[1]"}, y_2{"y_label.cylinders[2]"};
    Stroke z_1{"z_label.cylinders[1]"}, z_2{"z_label.cylinders[2]"}, z_3{"z_label.cylinders[3]"};

    void letters();
};

// The body as it is drawn: an outline and the axes of the chassis.
struct BodyVisualiser : Component {
    using Component::Component;

    RealVector lengthDirection{"lengthDirection", "Vector in length direction of outline [1]",
                               parameter(-1, 0, 0)};
    RealVector widthDirection{"widthDirection", "Vector in width direction of outline [1]",
                              parameter(0, -1, 0)};
    RealVector r_shape{"r_shape", "Position of outline, resolved in chassisFrame [m]", parameter(0.0)};
    Colour colour{"colour", "Colour of outline", parameter(200, 0, 0)};
    Real length{"fixedShape.length", "Length of outline [m]", parameter(1.6)};
    Real width{"fixedShape.width", "Width of outline [m]", parameter(0.5)};
    Real height{"fixedShape.height", "Height of outline [m]", parameter(0.4)};
    LetteredFrame carLineCoordinate{"carLineCoordinate"};
};
