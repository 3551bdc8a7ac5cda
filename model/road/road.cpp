#include "road/road.h"

void Road::friction() {}                 // to be written
void Road::createFrictionTable() {}      // to be written
void Road::dimensions(const Real&) {}    // to be written
void Road::gridPoints() {}               // to be written
void Road::visualiser() {}               // to be written
void Road::speedProfile() {}             // to be written
void Road::createVelocityTable() {}      // to be written
