#include "mechanics/bearing.h"
#include "dsmodel/guards.h"

void Bearing::pipes() {
    bearingRatio = reciprocal(looks.bearingOuterDiameter) * looks.bearingInnerDiameter;
    housingRatio = reciprocal(looks.housingDiameter) * looks.bearingOuterDiameter;
}
