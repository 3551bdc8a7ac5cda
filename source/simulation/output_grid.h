#pragma once
#include "simulation/run_state.h"

// The next output point becomes tNext. False: there is none, the run has ended.
bool aimAtNextOutput(RunState& run);

// Up to where the integrator shall go: the next output point, or a time event before it.
void setTargetTimes(RunState& run);

// Whether the run has come to the output point that it aims at.
bool isAtOutput(const RunState& run);
