#pragma once
#include "experiment/sim_input.h"

// The current instance takes its settings and start values from an experiment, and gives them back. The
// experiment has the variables of its model.

SimInput simInputFromInstance();
void simInputApply(const SimInput&);

// The inputs get their start values, and what a trajectory file brings for the start time. The path may be
// empty, for the usual file. indexAbscissa: its points have an index, no time. Returns 0, or 1 after a
// message.
int simInputSignals(const SimInput&, const std::string& path, bool printWarnings, bool& indexAbscissa);

// What another run needs to go on from here for as long as the experiment lasts.
void simInputFinalValues(SimInput&);

// States with a negative nominal value get a negative scale: their error is absolute.
void simFixStateScaleSigns(const SimInput&);
