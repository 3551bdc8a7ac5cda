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

// The same for the origin of a frame whose place another step computes.
struct PointMotion {
    explicit PointMotion(const char* point)
        : v_0(Label(point).der(1), framePlace), a_0(Label(point).der(2), framePlace) {}
    RealVector v_0, a_0;

    void moveWith(const Frame& frame, const FrameAcceleration<double>& a, const Vector& r) {
        v_0 = velocity(frame, r);
        a_0 = acceleration(frame, a, r);
    }
};
