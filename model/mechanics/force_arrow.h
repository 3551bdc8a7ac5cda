#pragma once
#include "variables/variables.h"

// Force, shown as one arrow along each axis.
struct ForceArrow : Component {
    ForceArrow(const Name& name, double thickness, const Given& scale = computed())
        : Component(name),
          scale("scale", "Force per length of arrows [N/m]", scale),
          diameter("diameter", "Diameter of arrows [m]", parameter(thickness)) {}

    Real scale;
    Real diameter;
};
