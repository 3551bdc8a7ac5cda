#include "system/total_mass.h"
#include "dsmodel/evaluate.h"
#include "functions/mass_properties.h"

void TotalMass::createRegistry() { registry = MassProperties(massRegistry, false); }
void TotalMass::emptyRegistry() { clearMassProperties(registry); }

void TotalMass::markerSize() {
    cog.length = radius * 2;
    cog.width = cog.length;
    cog.height = cog.length;
}

void TotalMass::sumUp() {
    const MassValues all = getTotalMass(registry, r_0, runningInstance().modelTime);
    m = all.m;
    r_cm = all.r_CM;
    I_cm = all.I;
    cog.r = r_0 + transpose(T) * r_cm;
}
