#pragma once
#include "mechanics/kinematics.h"

// A frame that swings about its place and rocks about an axis.
struct Swing {
    Vector place, amplitude, axis;

    void set(Frame& frame, double t) const {
        frame.r_0 = place + std::sin(3 * t) * amplitude;
        frame.r_0.der = 3 * std::cos(3 * t) * amplitude;
        frame.R = planarRotation(axis, 0.1 * std::sin(2 * t), 0.2 * std::cos(2 * t));
    }
    FrameAcceleration<double> acceleration(double t) const {
        return {-9 * std::sin(3 * t) * amplitude, -0.4 * std::sin(2 * t) * axis};
    }
};
