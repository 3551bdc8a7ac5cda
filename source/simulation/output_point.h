#pragma once

// Evaluates everything that the results hold at the time and states that the run has reached. False: the
// model cannot be evaluated there.
bool integOutputPoint();

// Runs the terminal section of the model, which may change its outputs Y. Whether it succeeded.
bool integTerminate(double* Y);
