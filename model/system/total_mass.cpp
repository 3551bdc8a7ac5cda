#include "system/total_mass.h"
#include "functions/mass_properties.h"

void TotalMass::createRegistry() { registry = MassProperties(massRegistry, false); }
void TotalMass::emptyRegistry() { clearMassProperties(registry); }
