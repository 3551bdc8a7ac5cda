#pragma once
#include "dsblock/block_calls.h"
#include "integrators/core.h"
#include "model_call.h"
#include "visit_fields.h"
#include <array>

// One value of every signal, at the positions that the signal table knows. The states and inputs are those of
// the time in front.
struct SignalRow {
    int NX = 0, NU = 0, NY = 0, NZ = 0, NW = 0;
    std::vector<double> values = std::vector<double>(1 + NX + NU + NY + NZ + NW + NX);

    double& time() { return values[0]; }
    double* X() { return values.data() + 1; }
    double* U() { return X() + NX; }
    double* Y() { return U() + NU; }
    double* Z() { return Y() + NY; }
    double* W() { return Z() + NZ; }
    double* XD() { return W() + NW; }
    BlockPoint point() { return {time(), X(), XD(), U()}; }
};

// Where the next call of the run driver goes on.
enum class RunAction { start = 1, afterStart, afterOutput, afterEvent, integrate };

// How a call of the run driver ended. After outputPoint the caller stores the results and calls again.
enum class RunStatus { outputPoint, ended, failed, terminated, wrongAction };

// What there is to store: `row`, or at an event both `before` and `row`.
enum class ResultState { nothing, row, rowsOfEvent };

struct integEventFlags {
    bool modelTime = false, inputTime = false, state = false, step = false;
    bool outputDue = false;    // T is an output point
    bool pending = false;      // an event has to be handled at T
};

struct RunCounters {
    int nResultPoints = 0, nGridIntervals = 0, nEventPoints = 0;
    int nFEvals = 0;       // for the steps
    int nAllFEvals = 0;    // those for Jacobians too
    int nFEvalsAtOutput = 0;
    int nAccepted = 0, nCrossingEvals = 0, nJacobianEvals = 0;    // up to the last start of the integrator
    int nTimeEvents = 0, nInputEvents = 0, nStateEvents = 0, nStepEvents = 0;
    std::array<int, 13> nReturns{};    // of the integrator with a negative IDID, by -IDID
};

// How the integrator fares, at the last output point.
struct PerformanceIndicators {
    double time = 0, step = 0;
    int evaluations = 0, order = 0;    // evaluations since the output point before
};

// A run from the set-up of its model to its end. The time that it has reached is core.T.
struct RunState {
    // The model, and where it starts. The integrators see X / xScale.
    int modelType = 0;
    bool stepEvents = false, analyticJacobian = false;
    std::vector<double> x0, xd0, xScale;

    // Now, and just before the last event or call of the integrator.
    SignalRow row, before;

    // The output grid. From tEndLimit on the end counts as reached.
    double t0 = 0, tEnd = 0, tEndLimit = 0;
    double DT = 0, tNext = 0, previousTOUT = 0;
    double gridPoint = 0;         // that tNext leads to; a host's step may end before it
    std::vector<double> tgrid;    // the points of grid 2
    int tgridIndex = 0;           // of the one that is aimed at
    double incrementStart = 0;    // grid 4: when the model chose its present increment
    int incrementCount = 0;       // and the intervals since then
    int fixedSteps = 0;           // in an interval; 0 for methods that choose their steps
    double fixedStepRate = 0;     // steps in a second, where MaxFixedStep says so

    // The next events of the model and of the inputs.
    bool timeEventPending = false, inputEventPending = false;
    double nextTimeEvent = 0, nextInputEvent = 0;

    // The run driver
    RunAction ACTION = RunAction::start;
    RunStatus status = RunStatus::outputPoint;          // of its last call
    RunStatus afterResults = RunStatus::outputPoint;    // of the next one, if the run ends there
    integEventFlags eventFlags;
    ResultState resultState = ResultState::nothing;
    int fLimit = 0;    // of evaluations; 0: none
    RunCounters counters;

    // The integrator, and its evaluations of the model
    CoreCall core;
    CallInfo integCallInfo;
    PerformanceIndicators performance;
    double announcedStep = -std::numeric_limits<double>::infinity();    // the last one that DASSL spoke of

    // A set-up makes these anew.
    CoreCallbacks callbacks;
    ColumnGroups columnGroups;
    std::vector<double> zeroXD;    // for models that subtract XD from their derivatives
    std::function<void(double T)> nearEvent, stepSummary;    // for diagnostics

    BlockPoint startPoint() { return {core.T, x0.data(), xd0.data(), row.U()}; }
};

void visitFields(SignalRow& r, auto&& visitor) {
    visitEach(r, visitor, r.values, leftOut(r.NX, r.NU, r.NY, r.NZ, r.NW));
}
void visitFields(integEventFlags& f, auto&& visitor) {
    visitEach(f, visitor, f.modelTime, f.inputTime, f.state, f.step, f.outputDue, f.pending);
}
void visitFields(RunCounters& c, auto&& visitor) {
    visitEach(c, visitor, c.nResultPoints, c.nGridIntervals, c.nEventPoints, c.nFEvals, c.nAllFEvals,
              c.nFEvalsAtOutput, c.nAccepted, c.nCrossingEvals, c.nJacobianEvals, c.nTimeEvents,
              c.nInputEvents, c.nStateEvents, c.nStepEvents, c.nReturns);
}
void visitFields(PerformanceIndicators& p, auto&& visitor) {
    visitEach(p, visitor, p.time, p.step, p.evaluations, p.order);
}
void visitFields(CallInfo& c, auto&& visitor) { visitEach(c, visitor, c.computedLevel, c.unseen); }
void visitFields(RunState& r, auto&& visitor) {
    visitEach(r, visitor, r.x0, r.xd0, r.xScale, r.row, r.before, r.t0, r.tEnd, r.tEndLimit, r.DT, r.tNext,
              r.previousTOUT, r.gridPoint, r.tgrid, r.tgridIndex, r.incrementStart, r.incrementCount,
              r.fixedSteps, r.fixedStepRate, r.timeEventPending, r.inputEventPending, r.nextTimeEvent,
              r.nextInputEvent, r.ACTION, r.status, r.afterResults, r.eventFlags, r.resultState, r.fLimit,
              r.counters, r.core, r.integCallInfo, r.performance, r.announcedStep,
              leftOut(r.modelType, r.stepEvents, r.analyticJacobian, r.callbacks, r.columnGroups, r.zeroXD,
                      r.nearEvent, r.stepSummary));
}
