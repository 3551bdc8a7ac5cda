#include "transmission/clutch.h"
#include "dsmodel/guards.h"

void Clutch::lining() {
    clutchPlates.mue = mue_pos;
    clutchPlates.cgeo = n * 0.5 * (outerDiameter + innerDiameter);
    clutchPlates.c = reciprocal(clutchPlates.z_max) * tau_max;
    clutchPlates.d = clutchPlates.c * 0.01;
    lockedThreshold = w_locked;
}

void Clutch::shapes(const World& world) {
    fixedTranslation.span(fixedTranslation.r, world);
    shaft_a.round(shaftDiameter);
    shaft_b.round(shaftDiameter);
    plate_a.round(outerDiameter * 1.05);
    plate_b.round(outerDiameter * 1.05);
    frictionMaterial.round(outerDiameter);
}
