#pragma once
#include "simulation/run_state.h"

// Reports a negative IDID, a warning as often as the settings want it. Returns whether the run can go on.
bool reportCoreReturn(RunState& run);
