#include "system/total_mass.h"
#include "dsmodel/evaluate.h"
#include "functions/mass_properties.h"

void TotalMass::createRegistry() { registry = MassProperties(slot, false); }
void TotalMass::emptyRegistry() { clearMassProperties(registry); }

void TotalMass::sumUp() {
    const MassValues all = getTotalMass(registry, r_0, runningInstance().modelTime);
    m = all.m;
    r_cm = all.r_CM;
    I_cm = all.I;
    marker.show(r_0 + transpose(T) * r_cm, m);
}
