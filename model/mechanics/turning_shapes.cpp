/*
 * Draws parts that turn with a shaft, in two ways. ShaftShapes leaves the shaft's shape unturned
 * and moves a thin marker around its surface, while TurningPart turns the orientation in which its
 * shape is drawn. Sizes and colours are tied to their sources in the constructors, so only the
 * turn() methods follow the angle.
 */
#include "mechanics/turning_shapes.h"

AngleMarker::AngleMarker(const Name& name, const Carrier& carrier, const Given& length, const Paint& paint)
    : Shape(name, carrier, {.type = "box", .r_shape = computed(), .length = length}, paint) {}

void AngleMarker::turn(const Vector& start, double shaftWidth, double shaftHeight, double phi) {
    // Only the start of the stripe moves, on an ellipse around the axis; the box itself is not
    // turned. At phi = 0 it lies half a width out along y, at 90 degrees half a height out along
    // z.
    r_shape = start + Vector{0, shaftWidth / 2 * std::cos(phi), shaftHeight / 2 * std::sin(phi)};
}

// The marker takes its length from shaft, which must therefore be declared before it. looks is
// kept as a pointer and has to outlive this object; when it is null, the marker is black.
ShaftShapes::ShaftShapes(const Name& name, const char* shaftName, const Carrier& carrier,
                         const ShapeGiven& given, const Paint& paint, const MarkerLooks* looks)
    : Component(name),
      looks(looks),
      shaft(shaftName, carrier, given, paint),
      marker("marker", carrier, sameAs(shaft.length),
             looks ? Paint{sameAs(looks->colour), sameAs(looks->specularCoefficient)} : AngleMarker::black) {}

// s.extra already is the ratio of inner to outer diameter that the pipe gets.
ShaftShapes::ShaftShapes(const Name& name, const Carrier& carrier, const ShaftLength& s,
                         const MarkerLooks* looks)
    : ShaftShapes(name, "shape", carrier,
                  {.type = "pipe",
                   .r_shape = sameAs(s.r_shape),
                   .length = sameAs(s.length),
                   .width = sameAs(s.width),
                   .height = sameAs(s.height),
                   .extra = sameAs(s.extra)},
                  {sameAs(s.color), sameAs(s.specularCoefficient)}, looks) {}

// shape is tied to r_0, drawn and the sizes, so it is declared after them. turn() does not set
// r_0: the position has to come from outside.
TurningPart::TurningPart(const Name& name, const Looks& looks)
    : Component(name),
      r_shape("r_shape", "Position of shape [m]", looks.r_shape),
      length("length", "Length of shape [m]", looks.length),
      width("width", "Width of shape [m]", looks.width),
      height("height", "Height of shape [m]", looks.height),
      color("color", "Colour of shape", looks.color),
      shape("shape", {r_0, drawn},
            {.type = looks.type,
             .r_shape = sameAs(r_shape),
             .length = sameAs(length),
             .width = sameAs(width),
             .height = sameAs(height),
             .extra = looks.extra},
            {sameAs(color), sameAs(specularCoefficient)}) {
    alsoNamed("lengthDirection", "Vector in length direction of shape [1]", Vector{1, 0, 0});
    alsoNamed("widthDirection", "Vector in width direction of shape [1]", Vector{0, 1, 0});
    alsoCopied("extra", "Additional parameter depending on shapeType", shape.extra);
    alsoNamed("animation", "=true if it is shown", true);
}

void TurningPart::turn(const RealOrientation& bearing, double phi, double w) {
    // phiOffset adds to the shaft's angle, so R is the orientation of the part and not of the
    // shaft alone.
    R = turnedBy(planarRotation({1, 0, 0}, phi + phiOffset, w), bearing);
    // Builds on the new R, so it has to come second. phi_shape turns the drawing about x, y and z
    // in that order and leaves R untouched.
    drawn = turnedBy(axesRotations({1, 2, 3}, phi_shape), R);
}
