#pragma once
#include "experiment/sim_input.h"

// The current instance takes its settings and start values from an experiment, and gives them back. The
// experiment has the variables of its model.

SimInput simInputFromInstance();
void simInputApply(const SimInput&);

// What another run needs to go on from here for as long as the experiment lasts.
void simInputFinalValues(SimInput&);

// States with a negative nominal value get a negative scale: their error is absolute.
void simFixStateScaleSigns(const SimInput&);
