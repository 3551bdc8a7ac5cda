#pragma once
#include "mechanics/frame.h"

// Force, shown as one arrow along each axis of a frame.
struct ForceArrow : Component {
    ForceArrow(const Name& name, double thickness, const Given& scale = computed())
        : Component(name),
          scale("scale", "Force per length of arrows [N/m]", scale),
          diameter("diameter", "Diameter of arrows [m]", parameter(thickness)) {}

    Real scale;
    Real diameter;

    // computed
    RealVector r_0{"r_0", "Position of the origin, resolved in world frame [m]"};
    RealOrientation R{"R"};
    RealVector length{"length", "Lengths of the arrows, negative against an axis [m]"};
    RealVector headLength{"headLength", "Lengths of the arrows' heads [m]"};
    RealVector lineLength{"lineLength", "Lengths of the arrows' lines [m]"};
    static constexpr const char* headPlace = "Start of the arrow's head, resolved in world frame [m]";
    RealVector x_head{"x_arrowHead.r", headPlace};
    RealVector y_head{"y_arrowHead.r", headPlace};
    RealVector z_head{"z_arrowHead.r", headPlace};

    // The force is resolved in the frame.
    void point(const Vector& origin, const Orientation& frame, const Vector& force);

private:
    void point(Real& itsLength, Real& head, Real& line, RealVector& headStart, const Vector& axis,
               double force);
};
