#include "mechanics/rotor.h"
#include "dsmodel/guards.h"

void Rotor::axis() {
    e = unit(n);
    nJ = J * e;
}

void Rotor::resist(const Vector& frame_a) { torque = cross(frame_a, w * nJ); }
