/*
 * Takes a run from its present time to the target of a host, given as a step size or as a time.
 * Both ways start the instance, compare the interval with the fixed step size and meet in step(),
 * which anchors the inputs, lays the fixed steps and moves the end of the run to the target.
 * integrate() then calls aadsbs until the target, an early return or a failure. The answer is kept
 * in the host state, and once it says that the run is over, further steps get the same answer.
 */
#include "instance/host_call.h"
#include "instance/instance_api.h"
#include "instance/instance_services.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "simulation/method_registry.h"
#include "simulation/run_driver.h"
#include <cmath>
#include <utility>

// A step of the host is a run to an end of its own. Whatever happens, the run gets its end back.

namespace {

class StepEnd {
public:
    // The limit lies a rounding error before the target, so a run that stops just short of it
    // still counts as there.
    StepEnd(RunState& run, double target, double rounding)
        : run(run),
          tEnd(std::exchange(run.tEnd, target)),
          tEndLimit(std::exchange(run.tEndLimit, target - rounding)) {}
    ~StepEnd() {
        run.tEnd = tEnd;
        run.tEndLimit = tEndLimit;
    }
    StepEnd(const StepEnd&) = delete;

private:
    RunState& run;
    const double tEnd, tEndLimit;
};

}    // namespace

static bool isAtEnd(const RunState& run) { return run.core.T >= run.tEndLimit; }

// An event that waited at the end of the last step comes first, and so does what the host has set since then.
// Returns whether there is one.
static bool resume(RunState& run) {
    integEventFlags& flags = run.eventFlags;
    const bool waits = run.afterResults == RunStatus::ended && flags.pending;
    if (run.afterResults == RunStatus::ended) run.afterResults = RunStatus::outputPoint;
    if (run.ACTION == RunAction::start) return false;
    // Without a waiting event the flags of the last step are dropped, and a new event is due only
    // if the host has set values.
    if (!waits) flags = {.pending = simIUSER().valuesSet != 0};
    flags.outputDue = true;
    if (flags.pending) run.ACTION = RunAction::integrate;
    return flags.pending;
}

// The last step has stored the point before the event.
static void dropStoredRow(RunState& run) {
    if (run.resultState == ResultState::nothing) return;
    run.resultState = ResultState(int(run.resultState) - 1);
    run.counters.nResultPoints--;
}

static int answerOf(RunStatus status, bool atEnd) {
    switch (status) {
    case RunStatus::outputPoint: return atEnd ? StepAnswer::reached : StepAnswer::outputPoint;
    case RunStatus::ended: return atEnd ? StepAnswer::reached : StepAnswer::ended;
    case RunStatus::terminated: return StepAnswer::terminated;
    default: return StepAnswer::failed;
    }
}

static int integrate(RunState& run, bool returnEarly) {
    const double start = run.core.T;
    const bool resumesEvent = resume(run);
    for (;;) {
        instKeepOutputs();
        const RunStatus status = aadsbs();
        if (status == RunStatus::outputPoint) {
            // If the run has not moved, the event gave a second row for the starting time. The
            // earlier one is taken back before the new one is stored.
            if (resumesEvent && run.core.T == start) dropStoredRow(run);
            if (resStoreRow()) return StepAnswer::failed;
        }
        const int answer = answerOf(status, isAtEnd(run));
        if (answer != StepAnswer::outputPoint || returnEarly) return answer;
    }
}

// Fixed steps

static double longestFixedStep(const SimInstance& instance) {
    const double MaxFixedStep = instance.experiment.MaxFixedStep;
    return MaxFixedStep > 0 || instance.method.grid != 1 ? MaxFixedStep : instance.run.DT;
}

// Steps of one length lead to the target.
static void layFixedSteps(SimInstance& instance, double target) {
    CoreCall& core = instance.run.core;
    const double longest = longestFixedStep(instance), interval = target - core.T;
    if (!integMethodProperties(core.method).fixedStep || longest <= 0) return;
    // Rounds the number of steps up, so that none is longer than allowed: an interval of 1 with at
    // most 0.3 gives 4 steps of 0.25. The 1e-6 keeps a quotient like 3.0000001 from giving a
    // fourth step, and the 1.0 avoids a division by 0.
    core.realControl.HMAX = interval / std::max(std::ceil(interval / longest - 1e-6), 1.0);
    core.gridStart = core.T;
    core.gridSteps = 0;
}

// Whether the host's step is made of whole fixed ones, as far as there are several.
static bool fitsFixedSteps(const SimInstance& instance, double interval) {
    const double longest = instance.experiment.MaxFixedStep, steps = interval / longest;
    const bool fixed = integMethodProperties(instance.run.core.method).fixedStep && longest > 0;
    // An interval of 0.3 with steps of 0.1 passes; 0.25 gives 2.5 and does not. One shorter than a
    // fixed step passes too, since layFixedSteps covers it with a single step.
    return !fixed || steps < 1 || std::abs(steps - std::floor(steps + 0.5)) <= 1e-6;
}
static void reportMisfit(const SimInstance& instance, double interval, const char* remark) {
    modelMessage(
        clocSprintf("Error: Communication step-size %g is not an exact multiple of fixed step-size %g%s",
                    interval, instance.experiment.MaxFixedStep, remark));
}

// One step

static bool isOver(const HostState& host) {
    return host.answer != StepAnswer::reached && host.answer != StepAnswer::outputPoint;
}

static int refuse(double target, double T) {
    simMessage(
        2, clocSprintf("The target time %g of a step must not lie before the current time %g.\n", target, T));
    return StepAnswer::failed;
}

static int step(SimInstance& instance, double target, double rounding, bool returnEarly) {
    HostState& host = instance.host;
    RunState& run = instance.run;
    const bool hasBegun = run.ACTION != RunAction::start;
    if (isOver(host)) return host.answer;
    if (!host.hostFlag && hasBegun && isAtEnd(run)) return StepAnswer::ended;
    // A refused target leaves host.answer alone, so the host may try again with a later one.
    if (!std::isfinite(target) || target < run.core.T - rounding) return refuse(target, run.core.T);
    if (!host.hostFlag) target = std::min(target, run.tEnd);
    // Within the rounding there is nothing to integrate. A run that has not begun goes on to
    // aadsbs even so.
    if (hasBegun && target - rounding <= run.core.T) return StepAnswer::reached;

    instInputDerivativesAnchor(&instance, run.core.T);
    layFixedSteps(instance, target);
    const StepEnd end(run, target, rounding);
    host.loopEntered = true;
    host.answer = StepAnswer::failed;    // unless it comes back
    host.answer = integrate(run, returnEarly);
    // The anchor is the exact target, not the T where the run stopped, so rounding errors do not
    // add up over many steps of simApiDoStep.
    host.stepAnchor = host.answer == StepAnswer::reached ? target : run.core.T;
    instJacobianOutdated();
    return host.answer;
}

int simApiDoStep(SimInstance* instance, double stepSize) {
    return hostCall(instance, [&](SimInstance& i) -> int {
        if (!startInstance(i)) return StepAnswer::failed;
        HostState& host = i.host;
        if (host.stepAnchorState == 0 && !fitsFixedSteps(i, stepSize)) reportMisfit(i, stepSize, "");
        // From here on simApiDoStep reports no misfit, unless checkInterval sets the state back to
        // 0.
        host.stepAnchorState = std::max(host.stepAnchorState, 1);
        double target = host.stepAnchor + stepSize;
        // Time goes on, also where the run is a rounding error ahead or the step is shorter than one.
        if (stepSize > 0) target = std::max(target, std::nextafter(i.run.core.T, HUGE_VAL));
        return step(i, target, 1e-9 * std::abs(stepSize), false);
    });
}

// What it finds first counts for all further steps.
static void checkInterval(SimInstance& instance, double interval) {
    int& state = instance.host.stepAnchorState;
    if (state > 1) return;
    const double MaxFixedStep = instance.experiment.MaxFixedStep;
    // Such an interval decides nothing, so the next one is looked at again.
    if (interval <= 0 || MaxFixedStep <= 0 || interval < MaxFixedStep) {
        state = 0;
        return;
    }
    state = fitsFixedSteps(instance, interval) ? 2 : 3;
    if (state == 3) reportMisfit(instance, interval, " (not repeating)");
}

int simApiAdvance(SimInstance* instance, double& time, int returnEarly) {
    return hostCall(instance, [&](SimInstance& i) -> int {
        if (!startInstance(i)) return StepAnswer::failed;
        checkInterval(i, time - i.run.core.T);
        const double roundingLimit = 1e-14;
        // Relative to the time: at 1000 a target up to 1e-10 ahead of the run counts as reached.
        const int answer = step(i, time, 10 * roundingLimit * std::abs(time), returnEarly);
        // Only a stop before the target tells the host where the run is; otherwise time keeps what
        // the host passed.
        if (answer == StepAnswer::outputPoint) time = i.run.core.T;
        return answer;
    });
}

int simApiAdvanceTo(SimInstance* instance, double time) { return simApiAdvance(instance, time, 0); }
