/*
 * Finds events that a run almost triggered: pending time events shortly ahead, and crossing
 * functions that head for zero without changing sign. diagWatchRun hangs the functions into the
 * run's callbacks. diagSearched then keeps a mean magnitude and the last look of each function,
 * and where a step ends in an event it compares them with the new values. The findings go as
 * distances, marks and near values to the instance's EventLog, from which the event's rows are
 * made.
 */
#include "diagnostics/crossing_diagnostics.h"
#include "instance/sim_instance.h"
#include "simulation/events.h"
#include "simulation/method_registry.h"
#include <algorithm>
#include <cmath>

// Time events

// How far an event may lie ahead and still be near.
static double nearness() {
    // A fortieth of the run, or of 500 steps if that is shorter: a length of 10 with DT 0.001
    // gives 0.025 * 0.5 = 0.0125, without a step size 0.25.
    const SimInstance& instance = simInstance();
    const double length = instance.experiment.StopTime - instance.experiment.StartTime, DT = instance.run.DT;
    return 0.025 * std::max(0.0, DT > 0 ? std::min(length, 500 * DT) : length);
}

bool diagNearEvent(double T) {
    const RunState& run = simInstance().run;
    EventLog& log = simInstance().eventLog;
    // A pending event that T has already passed counts as near too, hence the absolute value; -1
    // stays free to mean none.
    const auto distance = [&](bool pending, double time) {
        const bool isNear = pending && time - T < nearness();
        return isNear ? std::abs(time - T) : -1;
    };
    log.timeEventDistance = distance(run.timeEventPending, run.nextTimeEvent);
    log.inputEventDistance = distance(run.inputEventPending, run.nextInputEvent);
    if (log.timeEventDistance >= 0 || log.inputEventDistance >= 0) log.nearFound = true;
    return log.nearFound;
}

// Crossing functions

struct Point {
    double time, value;
};

// Whether a function that did not cross zero was about to: `now` lies at the end of the step, the line
// through the other two points leads to zero soon.
static bool isNearMiss(Point first, Point second, double atStart, Point now, double nominal) {
    const double epsilon = runSettings().eventEpsilon;
    const double side = atStart < 0 ? -1 : 1;    // from here on as if it were above zero
    const double clearly = 10 * nominal * epsilon;
    const bool approaches = side * second.value < side * first.value - clearly;
    const bool stillDoes = side * now.value - epsilon <= side * atStart;
    if (!approaches || !stillDoes || side * now.value > 0.1 * nominal) return false;
    // The slope cannot be zero, since `approaches` demands a strict fall. From (0, 1) to (1, 0.05)
    // it is -0.95, so the line meets zero at about 1.053.
    const double slope = (second.value - first.value) / (second.time - first.time);
    return second.time - second.value / slope < now.time + nearness();
}

static void markCrossings(const CrossingDiagnostics& c, double T0, const double* G0, double T1,
                          const double* G1, const int* marks) {
    const bool fixedStep = integMethodProperties(simInstance().run.core.method).fixedStep;
    EventLog& log = simInstance().eventLog;
    log.marks.assign(c.nominals.size(), 0);
    log.nearValues.resize(c.nominals.size());
    for (size_t i = 0; i < c.nominals.size(); i++) {
        // At the first look of a run `before` equals `atStart`, so with a variable step nothing
        // can approach yet.
        const Point before{c.previousTime, c.previous[i]}, atStart{T0, G0[i]}, now{T1, G1[i]};
        if (marks[i]) {
            log.marks[i] = -1;
        } else if (isNearMiss(fixedStep ? atStart : before, fixedStep ? now : atStart, G0[i], now,
                              c.nominals[i])) {
            log.marks[i] = 1;
            log.nearValues[i] = G1[i];
            log.nearFound = true;
        }
    }
}

static void begin(CrossingDiagnostics& c, int n, double T, const double* G) {
    c = {.nominals = std::vector<double>(n), .previous = {G, G + n}, .previousTime = T, .updateCount = 1};
    for (int i = 0; i < n; i++) c.nominals[i] = std::max(std::abs(G[i]), 1e-9);
}

static void update(CrossingDiagnostics& c, double T, const double* G) {
    const int k = c.updateCount++;
    for (size_t i = 0; i < c.nominals.size(); i++) {
        // Running mean over k + 1 looks: a nominal of 2 after one look and a new value of -4 give
        // (4 + 1 * 2) / 2 = 3.
        c.nominals[i] = (std::abs(G[i]) + k * c.nominals[i]) / (k + 1);
        c.previous[i] = G[i];
    }
    c.previousTime = T;
}

void diagSearched(double T0, const double* G0, double T1, const double* G1, const int* marks, bool found) {
    SimInstance& instance = simInstance();
    CrossingDiagnostics& c = instance.crossings;
    // Another run of a series begins anew.
    if (c.updateCount < 0 || T0 < c.previousTime) begin(c, instance.run.core.NG, T0, G0);
    if (found || T1 * (1 + 2.2e-14) >= integNextTimeEvent(instance.run)) {
        diagNearEvent(T1);
        markCrossings(c, T0, G0, T1, G1, marks);
    }
    // Has to follow markCrossings, which needs the look before T0 to draw its line.
    update(c, T0, G0);
}

void diagWatchRun() {
    RunState& run = simInstance().run;
    run.callbacks.logStep = simTraces(Trace::steps) ? diagLogStep : nullptr;
    run.callbacks.searched = simTraces(Trace::events) ? diagSearched : nullptr;
    run.callbacks.correctorReport = [](double T, int n, const double* WT, const double* E, double norm) {
        diagCorrectorReport(T, n, WT, E, norm, 1);
    };
    run.nearEvent = diagNearEvent;
    run.stepSummary = diagStepSummary;
}
