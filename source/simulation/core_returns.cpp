/*
 * Turns a negative status of the integrator into a numbered message and a verdict on the run.
 * reportCoreReturn settles the code, counts it in the counters of the run, and either sends a
 * failure message and returns false, or lets warn speak and returns true, so that the caller
 * resumes the integration.
 */
#include "simulation/core_returns.h"
#include "instance/sim_instance.h"
#include "messages/numbered_messages.h"
#include "simulation/method_registry.h"
#include <algorithm>
#include <cmath>

// The first tolerance that the integrator has raised, as an example.
static void reportRaisedTolerances(const RunState& run, int level) {
    const CoreCall& core = run.core;
    const double Tolerance = simInstance().experiment.Tolerance;
    const auto report = [&](const char* name, int i, double value) {
        dserrs_(level, 49, {core.T, value}, {i}, {name});
    };
    // States without a relative tolerance keep 0.
    for (int i = 0; i < core.NEQ; i++)
        if (core.RTOL[i] != Tolerance && core.RTOL[i] != 0) return report("TolRel", i + 1, core.RTOL[i]);
    for (int i = 0; i < core.NEQ; i++)
        if (core.ATOL[i] != Tolerance) return report("TolAbs", i + 1, core.ATOL[i]);
    // Reached when no tolerance stands out. Index 0 names no component, as the others are counted
    // from 1.
    report("TOLABS/TOLREL NOT MODIFIED", 0, 0);
}

static void warn(const RunState& run, CallStatus code, int level) {
    const double T = run.core.T, TOUT = run.core.TOUT;
    switch (code) {
    case CallStatus::tolerancesTooSmall: reportRaisedTolerances(run, level); break;
    case CallStatus::stiff: dserrs_(level, 51, {T, run.previousTOUT, TOUT}); break;
    case CallStatus::denseOutput:
        dserrFormat(level,
                    "A too small choice of the output interval causes subroutine %s to work inefficiently.\n",
                    {}, {}, {integMethodProperties(run.core.method).name});
        break;
    default:
        if (run.stepSummary) run.stepSummary(T);
        dserrs_(level, 48, {T, run.previousTOUT, TOUT});
    }
}

// The message of a failure; 0: the run can go on.
static int failureMessage(CallStatus code) {
    switch (code) {
    case CallStatus::zeroWeight: return 50;
    case CallStatus::errorTests: return 59;
    case CallStatus::corrector: return 53;
    case CallStatus::singularMatrix: return 54;
    case CallStatus::correctorAndErrorTests: return 55;
    case CallStatus::residualFailed: return 56;
    case CallStatus::residualStopped: return 57;
    case CallStatus::startDerivatives: return 58;
    default: return 0;
    }
}

// Tolerances can be raised for ever when the solution is infinite.
static bool isInfinite(const CoreCall& core) {
    const auto isFinite = [](double tolerance) { return std::isfinite(tolerance); };
    // A NaN fails the test as well. Other statuses keep their own meaning, whatever the tolerances
    // are.
    return core.IDID == CallStatus::tolerancesTooSmall &&
           !(std::ranges::all_of(core.RTOL, isFinite) && std::ranges::all_of(core.ATOL, isFinite));
}

bool reportCoreReturn(RunState& run) {
    // What lies below startDerivatives has no name here and is counted and reported as muchWork.
    const bool known = run.core.IDID >= CallStatus::startDerivatives;
    // Infinite tolerances come first: resuming would raise them again without end, while
    // zeroWeight has a failure message and stops the run.
    const CallStatus code = isInfinite(run.core) ? CallStatus::zeroWeight
                            : known              ? run.core.IDID
                                                 : CallStatus::muchWork;
    // The codes are negative, so the minus makes the index. The count includes the present return.
    const int count = ++run.counters.nReturns[-int(code)];
    if (const int message = failureMessage(code)) {
        dserrs_(2, message, {run.core.T, run.core.realControl.hNext});
        return false;
    }
    const int error = simInstance().method.error;
    // With error 0 a code is reported at its first return and then kept quiet; otherwise each
    // return is reported. Level 2 needs error 2, all else gives 1.
    if (error != 0 || count == 1) warn(run, code, error == 2 ? 2 : 1);
    return true;
}
