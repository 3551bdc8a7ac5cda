#pragma once
#include "mechanics/kinematics.h"

// Point that moves with a part. Only the results need its place and its velocity.
struct MovingPoint : VectorWithDer2 {
    explicit MovingPoint(const char* name) : VectorWithDer2(name, "Position, resolved in world frame [m]") {}
    using VectorWithDer2::operator=;

    void moveWith(const Frame& frame, const Vector& r) {
        *this = position(frame, r);
        der = velocity(frame, r);
    }
};
