/*
 * Gathers four switches as constants, so they are fixed before a simulation runs:
 * three-dimensional effects and animation are on, the other two are off.
 */
#pragma once
#include "variables/variables.h"

// Switches that hold for the whole car.
struct SimControl : Component {
    using Component::Component;
    Boolean include3D{"include3D", "=true if turning parts act in three dimensions", constant(true)};
    Boolean usedAsLinearisationState{"usedAsLinearisationState", "=true to linearize by the bodies' states",
                                     constant(false)};
    Boolean initZeroDisp{"initZeroDisp", "=true to start without displacement of bearings", constant(false)};
    Boolean animation{"animation", "=true to show the car", constant(true)};
};
