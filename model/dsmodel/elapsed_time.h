#pragma once

// How long the model computes, in seconds. With mode 0 a reading begins: it is returned and stored in `last`,
// if there is one. Any other mode returns the time since the reading in `last`.
double modelElapsedTime(double* last, int mode);
double modelTimeSinceStart();    // since it was called first

// A host may bring its own clock, which answers in the place of modelElapsedTime. Null: the built-in one.
using TimerCounter = double (*)(double* last, int mode);
extern "C" TimerCounter setTimerCounterCB(TimerCounter callback);
