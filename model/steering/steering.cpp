#include "steering/steering.h"

void Steering::rackPoints() {}     // to be written
void Steering::rackInertia() {}    // to be written
void Steering::rackAxes() {}       // to be written
void Steering::wheelPlace() {}     // to be written
