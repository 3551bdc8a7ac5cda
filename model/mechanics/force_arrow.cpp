#include "mechanics/force_arrow.h"
#include "dsmodel/guards.h"

void ForceArrow::point(const Vector& origin, const Orientation& frame, const Vector& force) {
    r_0 = origin;
    R = frame;
    point(length.x, headLength.x, lineLength.x, x_head, frame.T.e_x, force.x);
    point(length.y, headLength.y, lineLength.y, y_head, frame.T.e_y, force.y);
    point(length.z, headLength.z, lineLength.z, z_head, frame.T.e_z, force.z);
}

// A short arrow is all head.
void ForceArrow::point(Real& itsLength, Real& head, Real& line, RealVector& headStart, const Vector& axis,
                       double force) {
    itsLength = reciprocal(scale) * force;
    const double size = std::abs(itsLength);
    head = modelMin(size, diameter * 5);
    line = size - head;
    headStart = r_0 + std::copysign(line, itsLength) * axis;
}
