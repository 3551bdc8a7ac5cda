#pragma once
#include "mechanics/load.h"

// Engine and gearbox lie across the car: their x axis points to the left, their y axis backwards.
constexpr Matrix acrossTheCar{{0, 1, 0}, {-1, 0, 0}, {0, 0, 1}};
template <class T> Vector3<T> inPowertrain(const Vector3<T>& v) { return {v.y, -1 * v.x, v.z}; }
inline Matrix inPowertrain(const Matrix& T) { return {T.e_y, -1 * T.e_x, T.e_z}; }
inline Orientation inPowertrain(const Orientation& R) { return {inPowertrain(R.T), inPowertrain(R.w)}; }

// A part of it that lies at r in the chassis.
inline void placeAcross(Frame& part, const Frame& chassis, const Vector& r) {
    part.r_0 = position(chassis, r);
    part.r_0.der = velocity(chassis, r);
    part.R = inPowertrain(Orientation(chassis.R));
}

template <class T> Vector3<T> inChassis(const Vector3<T>& v) { return {-1 * v.y, v.x, v.z}; }
template <class T> Load<T> inChassis(const Load<T>& load) { return {inChassis(load.f), inChassis(load.t)}; }
