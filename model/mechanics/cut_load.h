#pragma once
#include "mechanics/load.h"

inline constexpr Description cutForce{"Cut force, resolved in the frame [N]", true},
    cutTorque{"Cut torque, resolved in the frame [N.m]", true};

// Force and torque with which the parts on both sides of a frame act on each other.
struct CutLoad : Component {
    using Component::Component;
    RealVector f{"f", cutForce};
    RealVector t{"t", cutTorque};
    operator Load<double>() const { return {f, t}; }
};
template <class T> const Load<T>& store(CutLoad& frame, const Load<T>& load) {
    store(frame.f, load.f);
    store(frame.t, load.t);
    return load;
}

// Those elements of a vector that are variables of their own. The others equal an element next to them.
template <int... element> struct Elements {
    Elements(const Label& label, Description description)
        : variables{Real(label.element(element), description)...} {}
    Real variables[sizeof...(element)];
};
template <int... element, class T>
const Vector3<T>& store(Elements<element...>& elements, const Vector3<T>& vector) {
    const T values[] = {vector.x, vector.y, vector.z};
    Real* variable = elements.variables;
    (store(*variable++, values[element - 1]), ...);
    return vector;
}

// Acceleration of a point whose position has another name, or none.
struct PointAcceleration : RealVector {
    explicit PointAcceleration(const char* point)
        : RealVector(Label(point).der(2), "Position, resolved in world frame [m]") {}
};
