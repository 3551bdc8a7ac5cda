#include "mechanics/rotor.h"
#include "dsmodel/guards.h"

void Rotor::axis() {
    e = unit(n);
    nJ = J * e;
}
