#pragma once
#include "signals/signal_table.h"
#include "trajectory/trajectory.h"

// What the result file of the current instance holds, by its output settings: names, constants in "data_1",
// and the columns of "data_2". Column i grows by the value at resultValueIndex[i] of the row of signals.
// Null, after a message, without the memory for it.
std::unique_ptr<Atrajectory> sigResultDescription(std::vector<int>& resultValueIndex, bool nameItIndex);

// Whether a signal stays out of the results under its own name.
bool sigResultExcluded(const SignalRecord&, bool lperf, bool markMode);
