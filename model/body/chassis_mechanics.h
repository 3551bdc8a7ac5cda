/*
 * Works out how the turning of the chassis accelerates once the accelerations of its yaw, roll and
 * pitch joints are known. The calculation follows the chain from the start point through yaw and
 * roll to pitch, each step building on the angular velocity and acceleration behind the joint
 * before it. angularAcceleration() returns the chassis' value and leaves the motion untouched,
 * while accelerate() also writes the derivatives of joints and frames into it. The angles and
 * speeds are read as plain orientations, so T runs through the accelerations alone.
 */
#pragma once
#include "body/vehicle_motion.h"
#include "mechanics/mount.h"

// How the joints between road and chassis accelerate.
template <class T> struct JointAccelerations { T x, y, z; };

// The angular acceleration of the chassis, and that of what is mounted on it to turn about the world's x
// axis.
template <class T> struct ChassisTurn {
    Vector3<T> z_a;
    T mount;
};

template <class T>
Vector3<T> angularAcceleration(const VehicleMotion& motion, const JointAccelerations<T>& der_w) {
    const Orientation yaw = motion.revolute_z.about({0, 0, 1}), roll = motion.revolute_x.about({1, 0, 0}),
                      pitch = motion.revolute_y.about({0, 1, 0});
    const Vector3<T> behindRoll =
        angularAcceleration(yaw.w, Vector3<T>{0, 0, der_w.z}, roll, {der_w.x, 0, 0});
    return angularAcceleration(roll.T * yaw.w + roll.w, behindRoll, pitch, {0, der_w.y, 0});
}

// How a frame's matrix accelerates when the frame does so with z.
template <class T> std::array<Vector3<T>, 3> secondDerivative(const Orientation& R, const Vector3<T>& z) {
    // The result is linear in z, so the part due to the present turning is taken with zero
    // acceleration and z is added row by row. With M the unit matrix and z = (0, 0, 1), the first
    // row gains (0, 1, 0), the second loses (1, 0, 0) and the third stays.
    const Matrix& M = R.T;
    const Matrix steady = secondDerivative(M, derivative(M, R.w), R.w, {0, 0, 0});
    return {steady.e_x + (z.z * M.e_y - z.y * M.e_z), steady.e_y + (z.x * M.e_z - z.z * M.e_x),
            steady.e_z + (z.y * M.e_x - z.x * M.e_y)};
}

// Stores what the joints' frames do, too.
template <class T> ChassisTurn<T> accelerate(VehicleMotion& motion, const JointAccelerations<T>& der_w) {
    VehicleMotion::SecondDerivatives& der2 = motion.der2;
    const Vector3<T> about_x{store(motion.revolute_x.w.der, der_w.x), 0, 0},
        about_y{0, store(motion.revolute_y.w.der, der_w.y), 0},
        about_z{0, 0, store(motion.revolute_z.w.der, der_w.z)};
    const Orientation yaw = motion.revolute_z.about({0, 0, 1}), roll = motion.revolute_x.about({1, 0, 0}),
                      pitch = motion.revolute_y.about({0, 1, 0});

    // A turn about z leaves the third row alone, so the first two are kept.
    const auto ofYaw = secondDerivative(yaw, about_z);
    store(der2.revolute_z_x, ofYaw[0]);
    store(der2.revolute_z_y, ofYaw[1]);
    const Orientation yawed{yaw.T * Matrix(motion.startFrame), yaw.w};
    const auto ofYawed = secondDerivative(yawed, about_z);
    store(der2.beforeRoll_x, ofYawed[0]);
    store(der2.beforeRoll_y, ofYawed[1]);

    store(der2.revolute_x_z, secondDerivative(roll, about_x)[2]);
    const Orientation rolled{roll.T * yawed.T, roll.T * yaw.w + roll.w};
    const Vector3<T> behindRoll =
        store(der2.behindRoll_w, angularAcceleration(yaw.w, about_z, roll, about_x));
    store(der2.behindRoll_z, secondDerivative(rolled, behindRoll)[2]);

    store(der2.revolute_y_z, secondDerivative(pitch, about_y)[2]);
    const Vector3<T> z_a = angularAcceleration(rolled.w, behindRoll, pitch, about_y);
    // The chassis' matrix, its angular velocity and rates.der are taken as they stand, so place()
    // and move() must have run for the same state.
    const Vector3<T> ofChassis = secondDerivative(Orientation(motion.chassisFrame.R), z_a)[2];
    const T der2_T32 = store(motion.rates.der2.e_z.y, ofChassis.y),
            der2_T33 = store(motion.rates.der2.e_z.z, ofChassis.z);
    return {z_a, mountAcceleration(motion.chassisFrame.R.T, motion.rates.der, der2_T32, der2_T33)};
}
