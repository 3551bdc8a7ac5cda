/*
 * Describes how the body is drawn: a box as its outline and a coordinate frame whose axes bear the
 * letters x, y and z. BodyVisualiser owns the frame that both parts follow and hands it to them
 * when they are built. The starts of strokes and arrow heads are positions in the world, so they
 * must be renewed as the frame moves.
 */
#pragma once
#include "mechanics/coordinate_frame.h"
#include "mechanics/shape.h"

struct Joint;

// Coordinate frame whose axes bear letters, each drawn with a few strokes.
struct LetteredFrame : CoordinateFrame {
    LetteredFrame(const Name& name, const Frame& frame_a) : CoordinateFrame(name), frame_a(frame_a) {}
    // Declared before the strokes, because their constructor already reads it through the
    // enclosing frame; below them, the reference would not be bound yet at that point.
    const Frame& frame_a;

    Moving moving;
    struct Stroke : Component {
        Stroke(const Name& name, const LetteredFrame& frame);
        RealVector start{"frame_a.r_0", "Start of stroke, resolved in world frame [m]"};
        Shape shape;

        // line leads from the start to the end of the stroke, resolved in frame_a; its norm
        // becomes the length of the cylinder.
        void draw(const Vector& line);
    };
    Stroke x_1{"x_label.cylinders[1]", *this}, x_2{"x_label.cylinders[2]", *this};
    Stroke y_1{"y_label.cylinders[1]", *this}, y_2{"y_label.cylinders[2]", *this};
    Stroke z_1{"z_label.cylinders[1]", *this}, z_2{"z_label.cylinders[2]", *this},
        z_3{"z_label.cylinders[3]", *this};

    static constexpr const char* head = "Start of arrow head, resolved in world frame [m]";
    RealVector x_head{"x_arrowHead.r", head}, y_head{"y_arrowHead.r", head}, z_head{"z_arrowHead.r", head};

    void letters();
    void placeLetters();
};

// The body as it is drawn: an outline and the axes of the chassis.
struct BodyVisualiser : Component {
    explicit BodyVisualiser(const Name& name)
        : Component(name),
          outline("fixedShape.vis", frame_a,
                  {.type = "box",
                   .lengthDirection = sameAs(lengthDirection),
                   .widthDirection = sameAs(widthDirection),
                   .r_shape = sameAs(r_shape),
                   .length = sameAs(length),
                   .width = sameAs(width),
                   .height = sameAs(height)},
                  {sameAs(colour)}) {}

    Frame frame_a{"frame_a"};
    RealVector lengthDirection{"lengthDirection", "Vector in length direction of outline [1]",
                               parameter(-1, 0, 0)};
    RealVector widthDirection{"widthDirection", "Vector in width direction of outline [1]",
                              parameter(0, -1, 0)};
    RealVector r_shape{"r_shape", "Position of outline, resolved in chassisFrame [m]", parameter(0.0)};
    Colour colour{"colour", "Colour of outline", parameter(200, 0, 0)};
    Real length{"fixedShape.length", "Length of outline [m]", parameter(1.6)};
    Real width{"fixedShape.width", "Width of outline [m]", parameter(0.5)};
    Real height{"fixedShape.height", "Height of outline [m]", parameter(0.4)};
    // Declared after the parameters it repeats, so that they are built when sameAs takes them.
    FreeShape outline;
    LetteredFrame carLineCoordinate{"carLineCoordinate", frame_a};

    void nameJoints(const Joint& chassis);
};
