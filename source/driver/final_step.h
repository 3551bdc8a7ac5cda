#pragma once
#include "driver/actions.h"
#include <functional>

// Without memory, and after an error of the model, the part ends with a message and returns 0.
int simGuarded(const std::function<int()>& part);

// After a run: the terminal section of the model, and the last point with what it has changed. Whether all
// went well.
bool simTerminalSection();

void simResetModel();    // so that the next run finds it as this one did

// Final states, open files and status files. Takes and returns whether all went well.
bool simEndRun(ProgramCall&, bool succeeded);

// The end of every call of the program: the end of its run, and the command of the user. Takes and returns
// the exit code.
int simFinalStep(ProgramCall&, int exitCode);
