#pragma once
#include "experiment/sim_input.h"

// Starts the current instance's model and finds the values that its run begins with. The table of the
// experiment tells which variables are given, and takes the values found. defaultKinds: it shall not ask for
// another search.
// Results: 0, -1 where a solver stopped too early (what it reached stands), or 1 after a message.
int ivpCompute(SimInput&, bool defaultKinds);
int ivpSolve(SimInput&, bool defaultKinds, bool keepTable);    // keepTable: for a host that keeps its own
