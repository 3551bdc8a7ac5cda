#pragma once
#include <string>

// CTRL-C and the signal to end. Their handlers only note them; the gates, which a run passes after every call
// of its model and within the nonlinear solver, do the rest: one press shows how far the run is, two open a
// menu.

// Once the instance is reset and its log is open. Also hangs the gates into the model calls and the solver.
void simInstallInterrupts();
// At the very end, before the command of the user: from now on both signals act as in any program.
void simReleaseInterrupts();

// The gate. evaluations: of the nonlinear solver; -1: called from elsewhere. 1: the solver shall stop.
int simInterruptMenu(int evaluations = -1, int n = 0, const double* x = nullptr,
                     const char* const* names = nullptr);

// Waits until there is something to read. False: a signal came, which the next gate handles.
bool simWaitForInput(int descriptor);

// Ends the run in order: results, report, log and status files. Exit code 2.
[[noreturn]] void simFatalSignal(int signal);

// The same without memory, as far as that goes.
[[noreturn]] void simEndWithoutMemory();

// "true", "false" or "reset" behind the first letter of a log command. Returns whether it was "reset".
bool simLogSwitch(const std::string& text, int& word, int mask, const std::string& label);
