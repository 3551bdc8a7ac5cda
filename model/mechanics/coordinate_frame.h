/*
 * Holds the sizes of three labelled arrows, which all follow from one axis length. The constructor
 * presets length and labelStart, and sizes() sets both again together with the sizes that need the
 * world.
 */
#pragma once
#include "mechanics/world.h"

// Coordinate system, shown as three arrows with letters.
struct CoordinateFrame : Component, Settled {
    // Both known values come from the argument length, which hides the member; 2 gives a
    // labelStart of 2.1.
    explicit CoordinateFrame(const Name& name, double length = 0)
        : Component(name),
          length("length", "Length of axes [m]", known(length)),
          labelStart("labelStart", "Position of axis labels [m]", known(length * labelDistance)) {
        alsoCopied("lineWidth", "Width of arrow lines [m]", diameter);
    }

    Boolean animation{"animation", "=true if the arrows are shown",
                      constant(true, {.stored = Stored::never})};
    Real length;
    Real diameter{"diameter", "Diameter of arrows [m]"};
    Real headLength{"headLength", "Length of arrow heads [m]"};
    Real headWidth{"headWidth", "Width of arrow heads [m]"};
    Real lineLength{"lineLength", "Length of arrow lines [m]"};
    Real scaledLabel{"scaledLabel", "Size of axis labels [m]"};
    static constexpr double labelDistance = 1.05;
    Real labelStart;

    void sizes(double axisLength, const World& world);
};
