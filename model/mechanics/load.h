#pragma once
#include "mechanics/kinematics.h"
#include "mechanics/rigid_body.h"
#include "mechanics/rotating_body.h"

// What must act on a frame, in its axes, to carry all parts beyond it.
template <class T> struct Load {
    Vector3<T> f, t;

    // What it takes in front of a way r with the same axes, and in front of a joint that turns by R.
    Load at(const Vector& r) const { return {f, t + cross(r, f)}; }
    Load behind(const Matrix& R) const { return {transpose(R) * f, transpose(R) * t}; }
};
template <class A, class B> auto operator+(const Load<A>& a, const Load<B>& b) {
    return Load{a.f + b.f, a.t + b.t};
}
template <class A, class B> auto operator-(const Load<A>& a, const Load<B>& b) {
    return Load{a.f - b.f, a.t - b.t};
}
template <class T> Load<T> operator-(const Load<T>& load) { return {-1 * load.f, -1 * load.t}; }

// Newton: a mass with its centre at c in a frame of the orientation R. gravity is that of the world, upwards.
template <class T> Vector3<T> inertialForce(double m, const Vector& c, double gravity, const Orientation& R,
                                            const FrameAcceleration<T>& a) {
    return m * (R.T * (a.a_0 - Vector{0, 0, gravity}) + cross(a.z_a, c) + cross(R.w, cross(R.w, c)));
}

// Euler: a body that is fixed in a frame of the orientation R.
template <class T>
Load<T> loadOf(const RigidBody& body, const Orientation& R, const FrameAcceleration<T>& a) {
    const Vector c = body.r_CM_a;
    const Vector3<T> f = inertialForce(body.mass.m, c, body.g_0.z, R, a);
    return {f, body.itsI * a.z_a + cross(R.w, body.itsI * R.w) + cross(c, f)};
}
template <class T> Load<T> loadOf(const RigidBody& body, const FrameAcceleration<T>& a) {
    return loadOf(body, body.frame_a.R, a);
}

// A body that turns about the x axis of the frame, with the speed spin against it.
template <class T>
Load<T> loadOf(const RotatingBody& rotor, double spin, const Orientation& R, const FrameAcceleration<T>& a) {
    const RotatingBody::Internal& body = rotor.internal;
    const Vector c = body.r_CM;
    const Vector3<T> f = inertialForce(body.m, c, body.g_0.z, R, a);
    const Vector momentum = body.I * R.w + Vector{body.inertia.I_11 * spin, 0, 0};
    return {f, body.I * a.z_a + cross(R.w, momentum) + cross(c, f)};
}
