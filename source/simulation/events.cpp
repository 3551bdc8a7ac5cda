/*
 * Takes the run past the events at the present time and settles which result rows are kept around
 * them. integEvent evaluates the row before the event if it is wanted, saves the values in
 * run.before, lets inputs and model pass through passEvents, restarts the integrator from the
 * changed row if necessary, and evaluates the row behind the event. The eventFlags must be set
 * beforehand, and valuesSet may be cleared only when passEvents and countEvents have read it.
 */
#include "simulation/events.h"
#include "instance/sim_instance.h"
#include "messages/numbered_messages.h"
#include "results/input_signals.h"
#include "simulation/method_registry.h"
#include "simulation/model_callbacks.h"
#include "simulation/output_point.h"
#include <algorithm>
#include <cmath>
#include <utility>

// Time events

double integNextTimeEvent(const RunState& run) {
    const double never = std::numeric_limits<double>::infinity();
    const double ofModel = run.timeEventPending ? run.nextTimeEvent : never;
    const double ofInputs = run.inputEventPending ? run.nextInputEvent : never;
    const double first = std::min(ofModel, ofInputs), last = std::max(ofModel, ofInputs);
    // With teps 1e-6, events at 10 and 10.000001 differ by less than 1e-5 and give 10.000001. If
    // neither is pending, infinity less infinity is NaN, the comparison is false, and infinity is
    // returned.
    return last - first <= simInstance().method.teps * std::abs(first) ? last : first;
}

void noteTimeEvent(RunState& run, double TEVENT) {
    const double latest = 1e30;    // what lies behind it stands for none
    run.nextTimeEvent = TEVENT;
    // The event must lie strictly behind T. passEvents begins with TEVENT equal to T, so if that
    // value stays, no time event is pending.
    run.timeEventPending = run.core.T < TEVENT && TEVENT < latest;
}

// The integrator

void restartIntegrator(RunState& run) {
    integIntControl& work = run.core.intControl;
    // The counts move over and leave 0, so a second call adds nothing. This has to precede
    // integMethodRestart, which clears the crossings itself.
    run.counters.nAccepted += std::exchange(work.steps, 0);
    run.counters.nCrossingEvals += std::exchange(work.crossings, 0);
    run.counters.nJacobianEvals += std::exchange(work.jacobians, 0);
    integMethodRestart();
}

static bool restartFromRow(RunState& run) {
    restartIntegrator(run);
    // The states may have jumped, so the derivatives are computed anew before both go to the
    // integrator in its scale: X = 250 with xScale = 100 becomes Y = 2.5.
    if (evaluateDerivatives(run)) return false;
    for (int i = 0; i < run.row.NX; i++) {
        run.core.Y[i] = run.row.X()[i] / run.xScale[i];
        run.core.YP[i] = run.row.XD()[i] / run.xScale[i];
    }
    return true;
}

// Events

// Jumps that a long step has passed count as one.
static bool passInputJumps(RunState& run) {
    eventLogWrite(EventRow::item, 0, EventKind::inputTime);
    // The loop runs at least once, for the event that is due. With events at 1.0, 1.2 and 2.0 and
    // T = 1.5 it passes two and leaves 2.0 as the next. Equal times are accepted, a time that goes
    // back is a failure. The inputs are evaluated once, after the last jump.
    do {
        const double passed = run.nextInputEvent;
        dsuEventDone();
        dsuNextEvent(run.nextInputEvent, run.inputEventPending);
        if (run.inputEventPending && run.nextInputEvent < passed) {
            dserrs_(2, 61, {run.nextInputEvent, run.core.T});
            return false;
        }
    } while (run.inputEventPending && run.nextInputEvent <= run.core.T);
    dsuEvaluate(run.core.T, run.row.U());
    return true;
}

static EventOutcome passEvents(RunState& run, bool& restart) {
    const integEventFlags& flags = run.eventFlags;
    SignalRow& row = run.row;
    if (flags.inputTime && !passInputJumps(run)) return EventOutcome::failure;
    const bool inputsChanged = !std::equal(row.U(), row.U() + row.NU, run.before.U());
    EventOutcome outcome = EventOutcome::noRestart;
    // An input event that leaves U as it was does not call the model by itself. The time event
    // noted earlier then stays pending.
    if (flags.modelTime || flags.state || flags.step || inputsChanged || simIUSER().valuesSet) {
        double TEVENT = run.core.T;
        outcome = blockV(run.integCallInfo, {run.core.T, row.X(), row.XD(), row.U()}, TEVENT);
        noteTimeEvent(run, TEVENT);
    }
    // Values can change here while the time stays the same, which evaluateInputs would not notice.
    run.integCallInfo.computedLevel = 0;
    // A root after a failure asks for a restart even if the model does not.
    restart = inputsChanged || simIUSER().valuesSet || outcome == EventOutcome::restart ||
              run.core.IDID == CallStatus::rootAfterFailure;
    return outcome;
}

static void countEvents(RunState& run) {
    const integEventFlags& flags = run.eventFlags;
    // Values set by a host count as an input event, so this must run before valuesSet is cleared.
    const bool ofInputs = flags.inputTime || simIUSER().valuesSet;
    RunCounters& counters = run.counters;
    counters.nTimeEvents += flags.modelTime;
    counters.nInputEvents += ofInputs;
    counters.nStateEvents += flags.state;
    counters.nStepEvents += flags.step;
    counters.nEventPoints += simInstance().output.levent;
    eventLogWrite(EventRow::event, run.core.T,
                  flags.modelTime * EventKind::time + ofInputs * EventKind::inputTime +
                      flags.state * EventKind::state + flags.step * EventKind::step);
}

// What is stored of them

static bool storedValuesChanged(RunState& run) {
    const OutputSettings& output = simInstance().output;
    SignalRow &now = run.row, &before = run.before;
    const auto changed = [](bool isStored, const double* a, const double* b, int count) {
        // A group that is not stored never counts as changed, however much its values differ.
        return isStored && !std::equal(a, a + count, b);
    };
    return changed(output.lx, now.X(), before.X(), now.NX) ||
           changed(output.lu, now.U(), before.U(), now.NU) ||
           changed(output.ly, now.Y(), before.Y(), now.NY) ||
           changed(output.lw, now.W(), before.W(), now.NW) ||
           changed(output.lxd, now.XD(), before.XD(), now.NX);
}

static RunStatus store(RunState& run, ResultState rows, int pointsBefore, RunStatus afterwards) {
    run.resultState = rows;
    // integOutputPoint has counted each evaluation. The count is set again from the rows that are
    // kept, which may be fewer.
    run.counters.nResultPoints = pointsBefore + int(rows);
    run.afterResults = afterwards;
    // With rows to store, the caller first gets outputPoint, and the final status waits in
    // afterResults until begin delivers it at the next call. Without rows it is returned at once.
    return rows == ResultState::nothing ? afterwards : RunStatus::outputPoint;
}

bool takeValuesAtStart(RunState& run) {
    bool restart;
    const EventOutcome outcome = passEvents(run, restart);
    simIUSER().valuesSet = 0;
    // The integrator starts from the row whether passEvents asked for it or not. A termination at
    // this stage counts as a failure.
    return (outcome == EventOutcome::restart || outcome == EventOutcome::noRestart) && restartFromRow(run);
}

std::optional<RunStatus> integEvent(RunState& run) {
    const MethodValues& method = simInstance().method;
    const int points = run.counters.nResultPoints;

    // The point before the event. At the end of the run there is nothing else, but for hosts that suppress
    // all output: they look at the values themselves, also at those behind the event.
    const bool wantsRow = run.eventFlags.outputDue || method.evgrid;
    const ResultState rowBefore = wantsRow ? ResultState::row : ResultState::nothing;
    if (wantsRow && !integOutputPoint()) return RunStatus::failed;
    // The rest of the outputs failed: the row is still handed out, and the next call ends with the
    // failure.
    if (wantsRow && run.afterResults != RunStatus::outputPoint) return RunStatus::outputPoint;
    const bool isEnd = run.core.T >= run.tEnd && method.grid <= 3 && !simInstance().log.outputSuppressed;
    if (isEnd) return store(run, rowBefore, points, RunStatus::ended);

    // The event itself. After a failure the values before it are the last ones.
    run.before.values = run.row.values;
    const auto undo = [&] {
        run.row.values = run.before.values;
        return store(run, rowBefore, points, RunStatus::failed);
    };
    bool restart = false;
    const EventOutcome outcome = passEvents(run, restart);
    countEvents(run);
    const bool valuesSet = std::exchange(simIUSER().valuesSet, 0);
    if (outcome == EventOutcome::failure) return undo();
    const bool terminated = outcome == EventOutcome::terminate;
    // A terminated run integrates no further and needs no restart.
    if (restart && !terminated && !restartFromRow(run)) return undo();

    // The point after it.
    if (!wantsRow && !simInstance().output.levent)
        return terminated ? std::optional(RunStatus::terminated) : std::nullopt;
    if (!integOutputPoint()) return undo();
    // Two rows are kept only if evgrid is set and something stored has changed. Otherwise the row
    // behind the event stands alone, even if the one before it was evaluated.
    const bool both = method.evgrid && (valuesSet || storedValuesChanged(run));
    const RunStatus afterwards = terminated ? RunStatus::terminated : run.afterResults;
    return store(run, both ? ResultState::rowsOfEvent : ResultState::row, points, afterwards);
}
