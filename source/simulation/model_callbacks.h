#pragma once
#include "simulation/run_state.h"

// The integrators know scaled states only, Y = X / xScale, and neither inputs nor the block interface. These
// functions stand between them and the model.

void integCallbacks(RunState& run);    // what the integrators may ask; the watchers stay as they are

// Move the row to another point.
void evaluateInputs(RunState& run, double T);
void evaluateStates(RunState& run, double T, const double* Y);    // and the inputs

// The derivatives XD of the row. Returns 0 or the status of the model.
int evaluateDerivatives(RunState& run);

// Tells the model that the solution is known up to T.
void integStepAccepted(RunState& run, double T);
