#pragma once
#include "mechanics/shape.h"

// Cylinder that shows one end of a damper or of a spring.
struct StrutPart : Component {
    StrutPart(const Name& name, const Carrier& end, const Paint& paint)
        : Component(name), vis("vis", end, {.type = "cylinder", .lengthDirection = computed()}, paint) {
        nameLooks("", vis);
    }
    Shape vis;

    void sizes(double length, double diameter) {
        vis.length = length;
        vis.width = vis.height = diameter;
    }
};
