#pragma once
#include "mechanics/columns.h"
#include "mechanics/frame.h"

// The axes of a universal joint that holds one end of a line. Axis 1 is fixed in frame_a, axis 2 stands
// across it and the line; e is the line's unit vector, all of them resolved in frame_a.
struct UniversalAxes : Component {
    UniversalAxes(const Name& name, const GivenVector& axis = computed())
        : Component(name), n1_a("n1_a", "Axis 1 of universal joint, resolved in frame_a [1]", axis) {}

    Settled settled;
    RealVector n1_a;
    Moving moving;
    VectorWithDer n2_a{"n2_a", "Vector along axis 2 of universal joint, resolved in frame_a [1]"};
    RealWithDer length2_n2_a{"length2_n2_a", "Square of the length of n2_a [1]"};
    RealWithDer length_n2_a{"length_n2_a", "Length of vector n2_a [m]"};
    VectorWithDer e2_a{
        "e2_a", "Unit vector in direction of axis 2 of the universal joint (e2_ia), resolved in frame_a [1]"};
    VectorWithDer e3_a{"e3_a", "Unit vector perpendicular to eRod_ia and e2_a, resolved in frame_a [1]"};
    VectorWithDer w_rel_ia1{"w_rel_ia1", "Angular velocity against frame_a, along the line and axes [rad/s]"};

    // The joint fails when axis 1 points along the line: test length2_n2_a between these two.
    void findAxis2(const Vector& e) {
        n2_a = cross(n1_a, e);
        length2_n2_a = dot(n2_a, n2_a);
    }
    void place(const Vector& e);

    // How the line's vector changes for an observer in frame_a, divided by its length, and how that changes.
    void move(const Vector& turn);
    void turnAxes(const Vector& e, const Vector& der_e);
    template <class T> Vector3<T> accelerate(const Vector& turn, const Vector3<T>& der_turn);
};

template <class T> Vector3<T> UniversalAxes::accelerate(const Vector& turn, const Vector3<T>& der_turn) {
    return store(w_rel_ia1.der,
                 Vector3<T>{(dot(e3_a.der, cross(n1_a, turn)) + dot(e3_a, cross(n1_a, der_turn)) -
                             w_rel_ia1.x * length_n2_a.der) /
                                length_n2_a,
                            -1 * (dot(e3_a.der, turn) + dot(e3_a, der_turn)),
                            dot(e2_a.der, turn) + dot(e2_a, der_turn)});
}
