/*
 * Derives the sizes of the arrows from the axis length and the world's diameter fraction.
 */
#include "mechanics/coordinate_frame.h"
#include <algorithm>

void CoordinateFrame::sizes(double axisLength, const World& world) {
    length = axisLength;
    diameter = world.frameDiameterFraction * length;
    // The cap takes effect only if the fraction exceeds 0.2, as 5 * 0.2 is already the whole axis.
    headLength = std::min(diameter * 5, axisLength);
    headWidth = diameter * 3;
    lineLength = std::max(axisLength - headLength, 0.0);
    scaledLabel = diameter * 3;
    labelStart = length * labelDistance;
}
