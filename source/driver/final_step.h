#pragma once
#include "driver/actions.h"

// After a run: the terminal section of the model, and the last point with what it has changed. Whether all
// went well.
bool simTerminalSection();

// The end of every call: final states, open files, status files and the command of the user. Takes and
// returns the exit code.
int simFinalStep(ProgramCall&, int exitCode);
