/*
 * Shows a force as three arrows along the axes of the frame in which it is resolved. The
 * constructor ties the shapes to the lengths and the diameter kept here. For each new force,
 * point() first lets divide() split every arrow into head and line, then sets the directions and
 * the widths of the heads, and at last puts each head at the end of its line.
 */
#include "mechanics/force_arrow.h"
#include "dsmodel/guards.h"
#include "functions/smooth_sign.h"

static ShapeGiven lineAlong(const GivenVector& axis, const GivenVector& across, const Real& length,
                            const Real& diameter) {
    return {.type = "cylinder",
            .lengthDirection = axis,
            .widthDirection = across,
            .length = sameAs(length),
            .width = sameAs(diameter),
            .height = sameAs(diameter),
            .swings = true};
}
// Width and height are left out because they follow from the head's length; ArrowShapes::point()
// sets them.
static ShapeGiven headAlong(const GivenVector& axis, const GivenVector& across, const Real& length) {
    return {.type = "cone",
            .lengthDirection = axis,
            .widthDirection = across,
            .length = sameAs(length),
            .swings = true};
}

// Only the element along the arrow's own axis is computed. It takes the sign of the length, so an
// arrow turns round while the length of its shape stays positive.
static const GivenVector alongX{computed(), 0, 0}, alongY{0, computed(), 0}, alongZ{0, 0, computed()};
// The width direction must not be parallel to the arrow, hence y for the arrows along x and z, and
// x for the one along y.
static const GivenVector acrossX = constant(1, 0, 0), acrossY = constant(0, 1, 0);

// In a function of its own, since all names that are made in one expression hold each other.
template <class AnyShape>
static AnyShape make(const char* name, const Carrier& carrier, const ShapeGiven& given, const Paint& paint) {
    return AnyShape(name, carrier, given, paint);
}

// The lines start at r_0 and follow it by themselves. The heads are carried by R alone, because
// point() writes their place r.
ForceArrow::ForceArrow(const Name& name, double thickness, const Colours& colours, const Given& scale)
    : Component(name),
      scale("scale", "Force per length of arrows [N/m]", scale),
      diameter("diameter", "Diameter of arrows [m]", parameter(thickness)),
      x{make<Shape>("x_arrowLine", {r_0, R}, lineAlong(alongX, acrossY, lineLength.x, diameter),
                    paint(colours.x)),
        make<Shape>("x_arrowHead", Carrier(R), headAlong(alongX, acrossY, headLength.x), paint(colours.x))},
      y{make<FreeShape>("y_arrowLine", {r_0, R}, lineAlong(alongY, acrossX, lineLength.y, diameter),
                        paint(colours.y)),
        make<FreeShape>("y_arrowHead", Carrier(R), headAlong(alongY, acrossX, headLength.y),
                        paint(colours.y))},
      z{make<Shape>("z_arrowLine", {r_0, R}, lineAlong(alongZ, acrossY, lineLength.z, diameter),
                    paint(colours.z)),
        make<Shape>("z_arrowHead", Carrier(R), headAlong(alongZ, acrossY, headLength.z), paint(colours.z))} {}

Paint ForceArrow::paint(const Colour& colour) const { return {sameAs(colour), sameAs(specularCoefficient)}; }

void ForceArrow::point(const Vector& origin, const Orientation& frame, const Vector& force) {
    r_0 = origin;
    R = frame;
    // These three calls come first, since everything below reads the lengths that they store.
    divide(length.x, headLength.x, lineLength.x, force.x);
    divide(length.y, headLength.y, lineLength.y, force.y);
    divide(length.z, headLength.z, lineLength.z, force.z);
    labelStart = 1.05 * length;

    x.point(x.line.lengthDirection.x, x.head.lengthDirection.x, length.x, widthOfHead * headLength.x);
    y.point(y.line.lengthDirection.y, y.head.lengthDirection.y, length.y, widthOfHead * headLength.y);
    z.point(z.line.lengthDirection.z, z.head.lengthDirection.z, length.z, widthOfHead * headLength.z);
    // lineLength has no sign, so it borrows that of the arrow: a line of 0.2 m under a negative
    // force puts the head 0.2 m from the origin against the axis. frame.T.e_x is the frame's x
    // axis in world coordinates, as origin is.
    x.head.r = origin + std::copysign(lineLength.x, length.x) * frame.T.e_x;
    y.head.r = origin + std::copysign(lineLength.y, length.y) * frame.T.e_y;
    z.head.r = origin + std::copysign(lineLength.z, length.z) * frame.T.e_z;
}

// A short arrow is all head.
void ForceArrow::divide(Real& itsLength, Real& head, Real& line, double force) {
    // With a scale of 1000 N/m, a diameter of 0.02 m and heads of 5 diameters, -300 N gives a
    // length of -0.3, a head of 0.1 and a line of 0.2. With 50 N the arrow is 0.05 long, the head
    // takes it all and the line is 0.
    itsLength = reciprocal(scale) * force;
    const double size = std::abs(itsLength);
    head = modelMin(size, diameter * longestHead);
    line = size - head;
}

template <class AnyShape>
void ArrowShapes<AnyShape>::point(Real& alongLine, Real& alongHead, double length, double headWidth) {
    alongLine = signOf(length);
    alongHead = double(alongLine);
    // Equal width and height keep the cone round.
    head.width = headWidth;
    head.height = headWidth;
}
