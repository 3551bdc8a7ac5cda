#include "system/total_mass.h"

void TotalMass::createRegistry() {}    // to be written
void TotalMass::emptyRegistry() {}     // to be written
