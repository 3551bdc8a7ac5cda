#include "wheels/tyre_belt.h"
#include "dsmodel/guards.h"
#include "wheels/wheel.h"

void TyreBelt::takeWheel() {
    m = wheel.mBelt;
    I_xx = wheel.IBelt_xx;
    I_yy = wheel.IBelt_yy;
    rUnloaded = wheel.rUnloaded;
    rRim = wheel.rRim;
    width = wheel.width;
    beltVisualiser.width = width;
    beltVisualiser.radius = rUnloaded;
    beltVisualiser.radiusRim = rRim;
}

void TyreBelt::massOfBody() {
    beltMass.setMass(m, I_xx, I_yy);
    beltMass.shapeSizes();
    beltMass.innerCopy(wheel.world);
    beltMass.enter(wheel.systemMass);
    revolute.sizes(wheel.world);
}

void TyreVisualiser::sizes() {
    tyreWidth = radius * 2;
    tyreHeight = tyreWidth;
    tyreExtra = reciprocal(radius) * radiusRim;
}
