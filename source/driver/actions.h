#pragma once
#include "driver/run_files.h"
#include "experiment/sim_input.h"
#include <functional>

// A call of the program on its way.
struct ProgramCall {
    const Options& options;
    SimInput input = {};           // the experiment, and the values that were found for it
    bool indexAbscissa = false;    // the input signals have an index, no time
    bool hasRun = false;           // the model, since its last reset

    // In a series of runs
    int resultNumber = 0;                           // of the last result file
    bool outlivesFailures = false;                  // they are reported, and the next run follows
    std::optional<int> linearizeNumber = {};        // the run makes a linear model, with this number
    std::function<bool()> afterOutputPoint = {};    // false: the run cannot go on
};

// runFailed: another run may follow.
enum class ActionResult { succeeded, runFailed, failed };

ActionResult writeInputFile(ProgramCall&);
ActionResult performRun(ProgramCall&);    // initial values, and what the action does with them
