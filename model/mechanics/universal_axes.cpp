/*
 * Completes the axes of a universal joint and their rates: place needs what findAxis2 left in
 * n2_a, move needs the axes from place, and turnAxes has to run before accelerate, which reads its
 * derivatives.
 */
#include "mechanics/universal_axes.h"
#include "dsmodel/guards.h"

void UniversalAxes::place(const Vector& e) {
    length_n2_a = squareRoot(length2_n2_a, Expression("%1", length2_n2_a));
    const Vector n2 = n2_a;
    e2_a = {divide(n2.x, length_n2_a, Expression("%1", n2_a.x), Expression("%1", length_n2_a)),
            n2.y / length_n2_a, n2.z / length_n2_a};
    e3_a = cross(e, e2_a);
}

void UniversalAxes::move(const Vector& turn) {
    w_rel_ia1 = {dot(e3_a, cross(n1_a, turn)) / length_n2_a, -dot(e3_a, turn), dot(e2_a, turn)};
}

void UniversalAxes::turnAxes(const Vector& e, const Vector& der_e) {
    n2_a.der = cross(n1_a, der_e);
    length2_n2_a.der = 2 * dot(n2_a, n2_a.der);
    length_n2_a.der = dot(e2_a, n2_a.der);
    // Taking away the part along e2_a leaves the turning of the unit vector without the change in
    // length.
    e2_a.der = (n2_a.der - length_n2_a.der * e2_a) / length_n2_a;
    e3_a.der = cross(der_e, e2_a) + cross(e, e2_a.der);
}
