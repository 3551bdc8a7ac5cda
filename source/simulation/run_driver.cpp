/*
 * Drives the run from one result to the next as a small state machine. begin finds the entry from
 * ACTION and afterResults, and the loop in aadsbs follows Next until a step leaves with a status;
 * what has to last between calls is kept in run. A usual round checks the limits, aims at an
 * output point, sets the target times, integrates, classifies what was found at T, and handles it.
 * The eventFlags set by classify steer both handlePoint and checkLimits.
 */
#include "simulation/run_driver.h"
#include "instance/sim_instance.h"
#include "messages/numbered_messages.h"
#include "simulation/core_returns.h"
#include "simulation/events.h"
#include "simulation/method_registry.h"
#include "simulation/model_callbacks.h"
#include "simulation/output_grid.h"
#include "simulation/output_point.h"
#include <algorithm>
#include <cmath>

// What is done next in a call of the run driver.
enum class Next { point, limitCheck, outputPoint, targetTimes, coreCall, classification, leave };

static Next leave(RunState& run, RunStatus status) {
    run.status = status;
    return Next::leave;
}

// The limit tEndLimit is used rather than tEnd, so that rounding does not ask for one more tiny
// step. Grids above 3 don't end by time here.
static bool isOver(const RunState& run) {
    return run.core.T >= run.tEndLimit && simInstance().method.grid <= 3;
}

// Where a call begins

static Next startRun(RunState& run) {
    // Values from a host come first, as the derivatives and the first output point are computed
    // from the row.
    if (simIUSER().valuesSet && !takeValuesAtStart(run)) return leave(run, RunStatus::failed);
    if (evaluateDerivatives(run)) return leave(run, RunStatus::failed);
    // Otherwise YP stays as it is.
    const bool startsWithThem = simInstance().method.xd0c == 0;
    for (int i = 0; i < run.row.NX && startsWithThem; i++) run.core.YP[i] = run.row.XD()[i] / run.xScale[i];
    if (!integOutputPoint()) return leave(run, RunStatus::failed);
    run.ACTION = RunAction::afterStart;
    return leave(run, RunStatus::outputPoint);
}

static Next begin(RunState& run) {
    if (run.ACTION == RunAction::start) return startRun(run);
    // The last call returned outputPoint to have its rows stored first. Now the status that was
    // held back, such as terminated, is delivered.
    if (run.afterResults != RunStatus::outputPoint) return leave(run, run.afterResults);
    switch (run.ACTION) {
    case RunAction::afterStart:
        if (simInstance().method.grid == 5)
            return leave(run, RunStatus::failed);    // it needs a hardware clock
        return isOver(run) ? leave(run, RunStatus::ended) : Next::outputPoint;
    // The flags of the last point still hold, so checkLimits sees that output was due and aims at
    // the next point.
    case RunAction::afterOutput: return isOver(run) ? leave(run, RunStatus::ended) : Next::limitCheck;
    case RunAction::afterEvent: return Next::limitCheck;
    case RunAction::integrate: return Next::point;
    default: dserrs_(2, 46, {}, {int(run.ACTION)}); return leave(run, RunStatus::wrongAction);
    }
}

// The work between two output points

// After fixed steps whose last event changed nothing, the point that follows the run is the last one.
static void dropLastPoint(RunState& run) {
    const SimInstance& instance = simInstance();
    const bool fixedStep = integMethodProperties(run.core.method).fixedStep;
    if (instance.host.libraryStyle || !fixedStep || !instance.method.evgrid || !instance.block.restartMode ||
        run.core.T < run.tEndLimit)
        return;
    // integOutputPoint has already evaluated and counted the point. The caller still gets
    // outputPoint, but with nothing to store.
    run.resultState = ResultState::nothing;
    run.counters.nResultPoints--;
}

// Once the integration has taken a step, the run can do without a point.
static bool maySkipPoint() {
    if (!simIUSER().hasStepped) return false;
    if (!(simIUSER().trace & Trace::quiet))
        modelMessage("Skipping output point due to failure to evaluate model.");
    return true;
}

static Next handleOutput(RunState& run) {
    const MethodValues& method = simInstance().method;
    // With grid 3 each step counts as an interval: for nt = 5, intervals 5 and 10 are stored, 7 is
    // not. The end is stored in any case. nt must not be 0 there.
    const bool isStored = method.grid != 3 || run.counters.nGridIntervals % method.nt == 0 || isOver(run);
    if (!isStored) return Next::limitCheck;
    if (integOutputPoint()) {
        dropLastPoint(run);
        run.ACTION = RunAction::afterOutput;
        return leave(run, RunStatus::outputPoint);
    }
    if (!maySkipPoint()) return leave(run, RunStatus::failed);
    return isOver(run) ? leave(run, RunStatus::ended) : Next::limitCheck;
}

static Next handleEvent(RunState& run) {
    const bool traced = simIUSER().trace & Trace::events;
    if (traced && run.row.NZ == 0 && run.nearEvent) run.nearEvent(run.core.T);
    const std::optional<RunStatus> status = integEvent(run);
    // Nothing to store: the call goes on, and as the flags still show the event, checkLimits has
    // the target times set anew.
    if (!status) return Next::limitCheck;
    run.ACTION = RunAction::afterEvent;
    return leave(run, *status);
}

static Next handlePoint(RunState& run) {
    // Events go first, since integEvent also evaluates an output that is due at the same time.
    if (run.eventFlags.pending) return handleEvent(run);
    return run.eventFlags.outputDue ? handleOutput(run) : Next::limitCheck;
}

static Next checkLimits(RunState& run) {
    const int fmax = simInstance().method.fmax;
    // A limit below 1 switches the check off. When it is hit it grows by fmax, so that a further
    // call does not fail at once: 5000 with fmax = 5000 becomes 10000.
    if (run.fLimit >= 1 && run.counters.nAllFEvals >= run.fLimit) {
        dserrs_(2, 47, {run.core.T}, {run.fLimit, run.counters.nAllFEvals, fmax});
        run.fLimit += fmax;
        return leave(run, RunStatus::failed);
    }
    const integEventFlags& flags = run.eventFlags;
    // A new output point brings new target times with it. After an event alone, the output point
    // stays and the targets are renewed. With neither, the integrator goes on to the same TOUT.
    if (flags.outputDue) return Next::outputPoint;
    return flags.pending ? Next::targetTimes : Next::coreCall;
}

static Next aimAtOutput(RunState& run) {
    // Kept for the warnings, before setTargetTimes overwrites TOUT.
    run.previousTOUT = run.core.TOUT;
    // Points that the integrator chooses are no reason to start it anew.
    const MethodValues& method = simInstance().method;
    if (method.dense == 1 && method.grid != 3) restartIntegrator(run);
    return aimAtNextOutput(run) ? Next::targetTimes : leave(run, RunStatus::ended);
}

// The integrator

// What the model may have changed since the last call.
static void renewStepOptions(CoreCall& core) {
    core.nextTimeEvent = simDUSER().nextTimeEvent;
    core.alwaysCrossings = simIUSER().fixedStep != 0;
}

static void takeSolution(RunState& run) {
    const CoreCall& core = run.core;
    // The last evaluation may have been at a trial point, so the row is moved to the solution.
    evaluateStates(run, core.T, core.Y.data());
    // For the other methods XD is not touched here; evaluateDerivatives fills it when it is
    // needed.
    if (integMethodProperties(core.method).modelType != 1) return;
    for (int i = 0; i < run.row.NX; i++) run.row.XD()[i] = core.YP[i] * run.xScale[i];
}

// Time, states and inputs. The rest follows from them.
static void copyPoint(SignalRow& from, SignalRow& to) { std::copy(&from.time(), from.Y(), &to.time()); }

static Next integrate(RunState& run, const CoreFunction& integrator) {
    CoreCall& core = run.core;
    // No integrator starts for a way that is hardly more than a rounding error.
    const double shortest = 4e-14 * std::max(std::abs(core.T), std::abs(core.TOUT));
    // Without states there is nothing to integrate. At T = 100 a way of up to 4e-12 is jumped
    // over. The status interpolated makes classify look for time events and output as usual.
    if (run.row.NX == 0 || std::abs(core.TOUT - core.T) <= shortest) {
        core.T = core.TOUT;
        core.IDID = CallStatus::interpolated;
        return Next::classification;
    }

    // Must precede the integrator, whose callbacks move the row. leaveBadPoint may return to this
    // copy.
    copyPoint(run.row, run.before);
    renewStepOptions(core);
    const int result = integrator(core, run.callbacks);
    // Done before the result is looked at, so that a failed run also shows the point it has
    // reached.
    takeSolution(run);
    if (result) return leave(run, RunStatus::failed);
    if (int(core.IDID) >= 0) return Next::classification;
    if (!reportCoreReturn(run)) return leave(run, RunStatus::failed);
    core.INFO.state = CallState::resume;
    // The way to limitCheck passes by classify. Old flags would make checkLimits aim at another
    // output point or renew the targets, although TOUT has not been reached.
    run.eventFlags = {};
    const bool arrived = std::abs(core.TOUT - core.T) <= simInstance().method.teps * std::abs(core.T);
    return arrived ? Next::classification : Next::limitCheck;
}

// What there is at T.
static Next classify(RunState& run) {
    const double T = run.core.T, latest = T + simInstance().method.teps * std::abs(T);
    const CallStatus IDID = run.core.IDID;
    integEventFlags& flags = run.eventFlags;
    flags.state = IDID == CallStatus::root || IDID == CallStatus::rootAfterFailure;
    // The integrator has stopped for the root, so a step event at the same point has to be asked
    // for here.
    flags.step =
        IDID == CallStatus::stepEvent || (flags.state && run.stepEvents && run.callbacks.stepEvent());
    // A step on the way may come close to a time event, which the model would not yet see.
    const bool onTheWay = IDID == CallStatus::stepTaken;
    flags.modelTime = !onTheWay && run.timeEventPending && run.nextTimeEvent <= latest;
    flags.inputTime = !onTheWay && run.inputEventPending && run.nextInputEvent <= latest;
    flags.pending = flags.state || flags.step || flags.modelTime || flags.inputTime;
    // A step on the way is reported as output, and handleOutput decides whether it is stored.
    flags.outputDue = onTheWay || isAtOutput(run);
    return Next::point;
}

// A run does not end where the model cannot be evaluated.
static void leaveBadPoint(RunState& run) {
    // There is nothing to go back to, or the model can be evaluated where it is.
    if (run.before.time() == run.core.T || !evaluateDerivatives(run)) return;
    copyPoint(run.before, run.row);
    run.core.T = run.row.time();
    // The copy bypasses evaluateStates, so what the model computed at the bad point must be
    // declared void here.
    run.integCallInfo.computedLevel = 0;
}

RunStatus aadsbs(const CoreFunction& integrator) {
    RunState& run = simInstance().run;
    Next next = begin(run);
    for (;;) {
        switch (next) {
        case Next::point: next = handlePoint(run); break;
        case Next::limitCheck: next = checkLimits(run); break;
        case Next::outputPoint: next = aimAtOutput(run); break;
        case Next::targetTimes:
            setTargetTimes(run);
            next = Next::coreCall;
            break;
        case Next::coreCall: next = integrate(run, integrator); break;
        case Next::classification: next = classify(run); break;
        case Next::leave:
            // Applies to failures from any step, and before the caller sees the row.
            if (run.status == RunStatus::failed) leaveBadPoint(run);
            return run.status;
        }
    }
}
