#pragma once
#include "simulation/run_state.h"
#include <optional>

// The first of the next time events, or infinity. What lies within the tolerance is one event, at the later
// time.
double integNextTimeEvent(const RunState& run);
void noteTimeEvent(RunState& run, double TEVENT);    // the next one of the model

// Lets the inputs and the model pass the events at the present time, which eventFlags names, and evaluates
// what is to be stored of them. Returns how the call of the run driver ends; nothing: it goes on.
std::optional<RunStatus> integEvent(RunState& run);

// The model takes what a host has set since the start was prepared. Whether it can.
bool takeValuesAtStart(RunState& run);

// The integrator shall start anew. What it has counted goes into the counters of the run.
void restartIntegrator(RunState& run);
