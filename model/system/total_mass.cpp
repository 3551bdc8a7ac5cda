/*
 * Empties the registry of masses and later sums up what was entered in between.
 */
#include "system/total_mass.h"
#include "dsmodel/evaluate.h"
#include "functions/mass_properties.h"

void TotalMass::emptyRegistry() {
    registry = MassProperties(slot, false);
    clearMassProperties(registry);
}

void TotalMass::sumUp() {
    const MassValues all = getTotalMass(registry, r_0, runningInstance().modelTime);
    m = all.m;
    r_cm = all.r_CM;
    I_cm = all.I;
    // r_cm has the chassis' axes, so transpose(T) turns it into the world's before r_0 is added.
    marker.show(r_0 + transpose(T) * r_cm, m);
}
