#include "system/total_mass.h"
#include "functions/mass_properties.h"

void TotalMass::createRegistry() { registry = MassProperties(massRegistry, false); }
void TotalMass::emptyRegistry() { clearMassProperties(registry); }

void TotalMass::markerSize() {
    cog.length = radius * 2;
    cog.width = cog.length;
    cog.height = cog.length;
}
