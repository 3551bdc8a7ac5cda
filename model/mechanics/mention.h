/*
 * Runs equations for their side effect only: arithmetic on Mention yields an empty Mention, while
 * store() notes the address of the variable it is given. A vector is noted as x, y and z, in that
 * order.
 */
#pragma once
#include "mechanics/columns.h"
#include <vector>

// A number without a value. Equations that run with this type tell which variables they store.
struct Mention {
    Mention(double = 0) {}
    // Shared by all equations that run with Mention. store() only appends, so successive runs add
    // up and a variable stored twice appears twice.
    static inline std::vector<Real*> variables;

    friend Mention operator+(Mention, Mention) { return {}; }
    friend Mention operator-(Mention, Mention) { return {}; }
    friend Mention operator*(Mention, double) { return {}; }
    friend Mention operator*(double, Mention) { return {}; }
    friend Mention operator/(Mention, double) { return {}; }
};
auto operator*(Mention s, const Spatial auto& a) { return Vector3{s * a.x, s * a.y, s * a.z}; }

inline Mention store(Real& variable, Mention value) {
    Mention::variables.push_back(&variable);
    return value;
}
inline Vector3<Mention> store(RealVector& variable, const Vector3<Mention>& value) {
    return {store(variable.x, value.x), store(variable.y, value.y), store(variable.z, value.z)};
}
