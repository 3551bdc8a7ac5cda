#pragma once
#include "mechanics/columns.h"

// A value on its way to the next equation. Run with this type, the equations compute only what is left over
// at the end, as with doubles.
class Passing {
public:
    Passing(double value = 0) : value(value) {}
    explicit operator double() const { return value; }

    friend Passing operator+(Passing a, Passing b) { return a.value + b.value; }
    friend Passing operator-(Passing a, Passing b) { return a.value - b.value; }
    friend Passing operator*(Passing a, double k) { return a.value * k; }
    friend Passing operator*(double k, Passing a) { return k * a.value; }
    friend Passing operator/(Passing a, double k) { return a.value / k; }
    friend Passing operator*(Passing, Passing) = delete;

private:
    double value;
};
auto operator*(Passing s, const Spatial auto& a) { return Vector3{s * a.x, s * a.y, s * a.z}; }

inline Passing store(Real&, Passing value) { return value; }
inline Vector3<Passing> store(RealVector&, const Vector3<Passing>& value) { return value; }
