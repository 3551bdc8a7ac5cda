#include "mechanics/coordinate_frame.h"
#include <algorithm>

void CoordinateFrame::sizes(double length, const World& world) {
    diameter = world.frameDiameterFraction * length;
    headLength = std::min(diameter * 5, length);
    headWidth = diameter * 3;
    lineLength = std::max(length - headLength, 0.0);
    scaledLabel = diameter * 3;
    labelStart = length * 1.05;
}
