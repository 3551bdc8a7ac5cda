/*
 * Describes three arrows whose shapes are sized by a force. Scale, thickness and the proportions
 * of the heads are given, while the vectors below them are results of point(), to which the lines
 * and heads are tied.
 */
#pragma once
#include "mechanics/shape.h"

// Line and head of the arrow along one axis.
template <class AnyShape> struct ArrowShapes {
    AnyShape line, head;

    void point(Real& alongLine, Real& alongHead, double length, double headWidth);
};

// Force, shown as one arrow along each axis of a frame.
struct ForceArrow : Component {
    // Holds references, so the colours have to exist at least until the constructor has passed
    // them to the paint of each shape.
    struct Colours {
        const Colour &x, &y, &z;
    };
    ForceArrow(const Name& name, double thickness, const Colours& colours, const Given& scale = computed());

    // The force is divided by it: 1000 turns 200 N into an arrow of 0.2 m.
    Real scale;
    Real diameter;
    Real longestHead{"longestHead", "Length of the heads of long arrows per diameter [1]", parameter(5)};
    // A head that is 0.1 m long is 0.06 m wide by default.
    Real widthOfHead{"widthOfHead", "Width of arrow heads per length [1]", parameter(0.6)};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", parameter(0.7)};

    // computed
    RealVector r_0{"r_0", "Position of frame [m]"};
    RealOrientation R{"R"};
    RealVector length{"length", "Lengths of the arrows, negative against an axis [m]"};
    RealVector headLength{"headLength", "Lengths of the arrows' heads [m]"};
    RealVector lineLength{"lineLength", "Lengths of the arrows' lines [m]"};
    RealVector labelStart{"labelStart", "Positions of the axis labels [m]"};

    // The shapes stay behind the quantities they refer to, as members are constructed in the order
    // of their declaration.
    ArrowShapes<Shape> x;
    ArrowShapes<FreeShape> y;
    ArrowShapes<Shape> z;

    // The force is resolved in the frame.
    void point(const Vector& origin, const Orientation& frame, const Vector& force);

private:
    Paint paint(const Colour& colour) const;
    // Writes its first three arguments. Head and line add up to the absolute value of itsLength.
    void divide(Real& itsLength, Real& head, Real& line, double force);
};
