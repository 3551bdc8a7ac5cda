#include "simulation/output_grid.h"
#include "instance/sim_instance.h"
#include "simulation/events.h"
#include "simulation/method_registry.h"
#include <algorithm>
#include <cmath>

static double tolerance(double t) { return 2 * simInstance().method.teps * std::abs(t); }

bool isAtOutput(const RunState& run) {
    const double T = run.core.T;
    return run.tNext < T || std::abs(run.tNext - T) <= tolerance(T);
}

// Points are counted from the start, so that errors don't add up.
static void aimAtEquidistantPoint(RunState& run) {
    const double T = run.core.T, MaxFixedStep = simInstance().experiment.MaxFixedStep;
    int& k = run.counters.nGridIntervals;
    double steps = 1, step = run.DT;
    if (run.fixedSteps > 0 && MaxFixedStep > 0) {
        steps = run.fixedSteps;
        step = MaxFixedStep;
    }
    run.tNext = run.t0 + k * steps * step;
    if (std::abs(T - run.tNext) <= tolerance(T)) run.tNext = run.t0 + ++k * steps * step;
}

static void aimAtGivenPoint(RunState& run) {
    const int last = int(run.tgrid.size()) - 1;
    do run.tgridIndex++;
    while (run.tgridIndex < last && run.tgrid[run.tgridIndex] <= run.core.T);    // a long step passed them
    run.tNext = run.tgrid[std::min(run.tgridIndex, last)];
}

// The model chooses the interval, and may change it at every point.
static bool aimAtPointOfModel(RunState& run) {
    const double before = run.DT, MaxFixedStep = simInstance().experiment.MaxFixedStep;
    BLO3GETST(run.DT);
    if (!(run.DT > 0)) {
        run.counters.nGridIntervals--;
        return false;
    }
    if (run.DT != before) {
        run.incrementStart = run.core.T;
        run.incrementCount = 0;
    }
    run.incrementCount++;
    double interval = run.DT;
    if (run.fixedSteps > 0 && MaxFixedStep > 0)
        interval = std::max(1.0, std::floor(run.DT / MaxFixedStep + 0.5)) * MaxFixedStep;
    run.tNext = run.incrementStart + run.incrementCount * interval;
    return true;
}

static bool aimAtGridPoint(RunState& run) {
    run.counters.nGridIntervals++;
    switch (simInstance().method.grid) {
    case 2: aimAtGivenPoint(run); return true;
    case 3: run.tNext = run.tEnd; return true;
    case 4: return aimAtPointOfModel(run);
    default: aimAtEquidistantPoint(run); return true;
    }
}

// A point that lies hardly behind the end is the end.
static void cutOff(RunState& run) {
    if (run.tNext < run.tEndLimit) return;
    if (run.tNext - run.tEnd <= run.tEnd - run.tEndLimit) run.gridPoint = run.tEnd;
    run.tNext = run.tEnd;
}

// Each step of a host ends with an output point. The point of the grid that it has cut off is still ahead,
// and behind the last one the steps go on.
static bool aimWithHost(RunState& run) {
    const double T = run.core.T;
    if (simInstance().method.grid != 3 && run.gridPoint - T > tolerance(T)) {
        run.tNext = run.gridPoint;
    } else {
        if (!aimAtGridPoint(run)) return false;
        run.gridPoint = run.tNext;
    }
    if (simInstance().method.grid == 2 && run.tNext <= T) run.tNext = run.tEnd;
    cutOff(run);
    return true;
}

bool aimAtNextOutput(RunState& run) {
    if (simInstance().host.libraryStyle) return aimWithHost(run);
    const int grid = simInstance().method.grid;
    if (!aimAtGridPoint(run)) return false;
    if (grid != 2 && grid != 4) cutOff(run);
    return true;
}

// Fixed steps that show events take them to the output point.
static double targetTime(const RunState& run, double event) {
    if (std::abs(run.tNext - event) <= tolerance(std::min(run.tNext, event)))
        return std::max(run.tNext, event);
    const bool waits = integMethodProperties(run.core.method).fixedStep && simInstance().method.evgrid;
    return waits ? run.tNext : std::min(run.tNext, event);
}

void setTargetTimes(RunState& run) {
    CoreCall& core = run.core;
    const double event = integNextTimeEvent(run);
    core.TOUT = targetTime(run, event);

    // After an event that changed nothing the steps may pass the next one.
    double TSTOP = simInstance().method.dense <= 2 ? run.tNext : run.tEnd;
    if (simInstance().block.restartMode == 0) TSTOP = std::min(TSTOP, event);
    TSTOP = std::max(TSTOP, core.TOUT);
    if (core.INFO.state == CallState::resume) TSTOP = std::max(TSTOP, core.realControl.tReached);
    const double rounding = 1e-12;
    core.realControl.TSTOP = TSTOP + rounding * std::abs(TSTOP);
}
