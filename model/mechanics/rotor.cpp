/*
 * Computes how a spinning rotor loads the body that carries it. axis() must run first, as the
 * other methods use e and nJ.
 */
#include "mechanics/rotor.h"
#include "dsmodel/guards.h"

void Rotor::axis() {
    e = unit(n);
    nJ = J * e;
}

void Rotor::resist(const Vector& frame_a) { torque = cross(frame_a, w * nJ); }

void Rotor::addTo(const SystemMass& system, const Frame& frame_a) {
    const Vector along = e;
    // J times the outer product of e with itself: inertia about the axis only.
    const Matrix inertia{along.x * nJ, along.y * nJ, along.z * nJ};
    addToTotal.add(system, ID, {0, r_center * along, inertia}, frame_a.r_0, frame_a.R.T);
}
