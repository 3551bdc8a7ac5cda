#pragma once

// Inputs without a source keep their values.
void dsuEvaluate(double T, double* U);

// The next jump of an input trajectory. Without a trajectory nothing is changed.
void dsuNextEvent(double& nextTime, bool& pending);
void dsuEventDone();    // from now on the values after the jump count
