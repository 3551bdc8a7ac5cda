#pragma once
#include "mechanics/frame.h"

// The chassis moves freely against the start point: up, forward and sideways along its axes, then about the
// vertical axis, the longitudinal one and the lateral one.
struct VehicleMotion : Component {
    VehicleMotion(const Name& name, Frame& chassisFrame) : Component(name), chassisFrame(chassisFrame) {}
    Frame& chassisFrame;

    struct Translation : Component {
        using Component::Component;
        RealWithDer s{"s", "Distance from the start point [m]", state()};
        RealWithDer v{"v", "Velocity along the axis [m/s]", state()};
    };
    struct Rotation : Component {
        using Component::Component;
        RealWithDer phi{"phi", "Rotation angle [rad|deg]", state()};
        RealWithDer w{"w", "Angular velocity about the axis [rad/s]", state()};

        Orientation about(const Vector& axis) const { return planarRotation(axis, phi, w); }
    };
    Translation prismatic_x{"prismatic_x"};
    Translation prismatic_y{"prismatic_y"};
    Translation prismatic_z{"prismatic_z"};
    Rotation revolute_x{"revolute_x"};
    Rotation revolute_y{"revolute_y"};
    Rotation revolute_z{"revolute_z"};

    // The start point does not move.
    RealVector r0_start{"toStartPoint.r", "Position of the start point, resolved in world frame [m]"};
    RealMatrix startFrame{"toStartPoint.frame_b.R.T",
                          "Transformation matrix from world frame to the start point [1]",
                          {initially(1), initially(0), initially(0)},
                          {initially(0), initially(1), initially(0)},
                          {initially(0), initially(0), initially(1)}};

    RealVector z_a{"z_a", "Angular acceleration of the chassis, resolved in its frame [rad/s2]"};

    void place();
    void move();

private:
    static constexpr Given initially(double value) { return Given(Kind::auxiliary, value); }
};
