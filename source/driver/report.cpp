/*
 * Writes to the log what a run has to say of itself: its start, its end or a status in between,
 * with events, times and counters. simReport is the entry; the report of the start also stores the
 * CPU clock from which the later reports measure, so it has to come first. The later reports work
 * on a summed copy of the counters and leave those of the run as they are. Two further functions
 * announce the solver for a DAE and store a result of one point after a failure.
 */
#include "driver/report.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "platform/clocks.h"
#include "simulation/method_registry.h"
#include "simulation/run_setup.h"

// Formats first and logs the finished text as one message. Strings are handed over as c_str(), and
// a temporary behind such a pointer lives until say returns.
template <class... Values> static void say(const char* format, Values... values) {
    simMessage(0, clocSprintf(format, values...));
}

// The start

static void reportRealTime(const MethodValues& method) {
    say("   Integration runs forever under control of\n   realtime interface (grid = 5)\n");
    // Values other than 0 and 1 all end in the last branch, the one that names the memory key.
    if (method.shared == 0)
        say("   There is no process communication/shared memory (shared = 0)\n");
    else if (method.shared == 1)
        say("   Using hardware clock, but no process communication (shared = 1)\n");
    else
        say("   Process communication takes place via shared memory (memkey = %d)\n", method.memkey);
}

static void reportStart() {
    SimInstance& instance = simInstance();
    const MethodProperties& method = integMethodProperties(instance.experiment.Algorithm);
    say("\nIntegration started at T = %.10g using integration method %s\n(%s)\n", instance.run.t0,
        method.name, method.description);
    if (instance.method.grid == 4) say("   Integration runs forever under control of model (grid = 4)\n");
    if (instance.method.grid == 5) reportRealTime(instance.method);
    // Taken after the messages, so that writing them is not counted as integration time.
    instance.times.cpuStart = cpuMilliseconds();
}

// The counters, with what the integrator has done since its last start.
static RunCounters totals(const RunState& run) {
    // Works on a copy. If the run holds 120 accepted steps and the integrator 30 more, each report
    // shows 150; adding to the run's own counters would count the 30 again after every probe.
    RunCounters counters = run.counters;
    counters.nAccepted += run.core.intControl.steps;
    counters.nCrossingEvals += run.core.intControl.crossings;
    counters.nJacobianEvals += run.core.intControl.jacobians;
    return counters;
}

static void listStates(RunState& run) {
    // & binds more tightly than ||: nothing is listed if the quiet bit is set or if there are no
    // derivatives.
    if (simIUSER().trace & Trace::quiet || blockVectors().F.empty()) return;
    say("States and derivatives:\n");
    // Names are cut at 400 characters, which bounds the length of a line.
    for (int i = 0; i < run.row.NX; i++)
        say("%.400s=%lg %lg\n", simComponentName(i).c_str(), run.row.X()[i], run.row.XD()[i]);
}

static void warnOfEvents(const RunCounters& counters, bool goesOn) {
    const int steps = counters.nAccepted;
    // With so few steps the shares below would say little.
    if (steps <= 20) return;
    const char* advice = goesOn
                             ? "Enable logging of events by pressing ctrl-c twice and then: log event "
                               "true\ncontinue"
                             : "Enable logging of event in Simulation/Setup/Debug/Events during simulation";
    // At most one warning appears, and state events come first. With 200 steps it takes 21 state
    // events, or else 19 time events or 19 input events, as the limits are 20 and 18.2.
    if (counters.nStateEvents > 0.1 * steps)
        say("  WARNING: You have many state events. It might be due to chattering.\n  %s\n", advice);
    else if (counters.nTimeEvents > 0.091 * steps)
        say("  WARNING: You have many time events. This is probably due to fast sampling.\n  %s\n", advice);
    else if (counters.nInputEvents > 0.091 * steps)
        say("  WARNING: You have many input events. This is probably due to fast sampling of input.\n  If you "
            "have smooth input please contact Torvane.\n");
}

static void reportTimes(const RunCounters& counters) {
    const RunTimes& times = simInstance().times;
    // The clock counts milliseconds: a difference of 2500 gives 2.5 seconds, and over 500 grid
    // intervals 5 milliseconds for each.
    const double seconds = (cpuMilliseconds() - times.cpuStart) / 1000;
    say("   CPU-time for integration                : %.3g seconds\n", seconds);
    // Also keeps the division below from meeting a zero.
    if (counters.nGridIntervals > 0)
        say("   CPU-time for one grid interval          : %.3g milliseconds\n",
            seconds * 1000 / counters.nGridIntervals);
    // cpuInit is in seconds already, unlike cpuStart, and is not converted.
    say("   CPU-time for initialization             : %.3g seconds\n", times.cpuInit);
}

static void reportCounters(const RunCounters& counters, const CoreCall& core, bool hasStates,
                           bool hasCrossings) {
    // The width of 40 puts the colon under those of the lines that are written with say because
    // their values are not integers.
    const auto line = [](const char* what, int count) { say("   %-40s: %d\n", what, count); };
    line("Number of result points", counters.nResultPoints);
    // A grid has one point more than it has intervals: 500 intervals make 501 points.
    line("Number of grid points", counters.nGridIntervals + 1);
    line("Number of accepted steps", counters.nAccepted);
    if (hasStates) line("Number of f-evaluations (dynamics)", counters.nFEvals);
    if (hasCrossings) line("Number of crossing function evaluations", counters.nCrossingEvals);
    if (hasStates) line("Number of Jacobian-evaluations", counters.nJacobianEvals);
    line("Number of model time events", counters.nTimeEvents);
    line("Number of input time events", counters.nInputEvents);
    line("Number of state events", counters.nStateEvents);
    line("Number of step events", counters.nStepEvents);
    // Step sizes and order come straight from the integrator; totals does not combine them with
    // anything.
    say("   Minimum integration stepsize            : %.3g\n", core.realControl.hSmallest);
    say("   Maximum integration stepsize            : %.3g\n", core.realControl.hLargest);
    line("Maximum integration order", core.intControl.orderLargest);
}

void simReport(Report report) {
    // The start leaves here, before the counters are summed, as it reports none of them.
    if (report == Report::start) return reportStart();
    RunState& run = simInstance().run;
    const double T = run.core.T;
    const RunCounters counters = totals(run);
    if (report == Report::probe) say("Integration status probed at T = %.10g\n", T);
    if (report == Report::success) say("Integration terminated successfully at T = %.10g\n", T);
    if (report == Report::failure) {
        say("Integration terminated before reaching \"StopTime\" at T = %.3g\n", T);
        listStates(run);
    }
    // Only a probe means that the run goes on, and so gets the advice that can be followed during
    // the run.
    warnOfEvents(counters, report == Report::probe);
    diagStepSummary(T);
    reportTimes(counters);
    reportCounters(counters, run.core, !blockVectors().F.empty(), run.row.NZ > 0);
}

int simSolverSetup() {
    const RunState& run = simInstance().run;
    // Other model types need no announcement and are accepted without a message.
    if (run.modelType != 1) return 0;
    if (run.analyticJacobian) {
        say("\nAnalytic Jacobians are not supported when integrating using DAE solver.\n");
        return 1;
    }
    say("\nThe translated model is a DAE. Integrating using DAE solver.\n");
    return 0;
}

// A failed opening returns before anything is announced or stored. After that the file is closed
// whatever the storing of the row gave.
int simFailurePoint(const std::string& path, bool indexAbscissa) {
    integStartRow();
    simInstance().run.resultState = ResultState::row;
    if (resOpen(path, indexAbscissa)) return 1;
    say("... \"%.140s\" creating (simulation result file)\n", path.c_str());
    resReportOnSignal();
    const int result = resStoreRow();
    // resClose stands first because || would skip it if result already told of a failure. The ||
    // also turns any nonzero code into 1.
    return resClose() || result;
}
