/*
 * Draws an end piece of a strut as a cylinder whose size is a fixed share of the strut's measures.
 * The owner calls sizes() once those are known and sets the direction itself.
 */
#pragma once
#include "mechanics/shape.h"

// Cylinder that shows one end of a damper or of a spring.
struct StrutPart : Component {
    struct Sizes {
        double length, diameter = 1;
    };
    StrutPart(const Name& name, const Carrier& end, const Sizes& relative, const Paint& paint)
        : Component(name),
          relativeLength("relativeLength", "Length of shape against the strut's [1]",
                         parameter(relative.length)),
          relativeDiameter("relativeDiameter", "Diameter of shape against the strut's [1]",
                           parameter(relative.diameter)),
          vis("vis", end, {.type = "cylinder", .lengthDirection = computed()}, paint) {
        nameLooks("", vis);
    }
    Real relativeLength, relativeDiameter;
    Shape vis;

    void sizes(double length, double diameter) {    // of the strut
        // A spring 0.07 m wide passes that as length; with a share of 0.1 the plate is 0.007 m
        // thick.
        vis.length = length * relativeLength;
        vis.width = vis.height = diameter * relativeDiameter;
    }
};
