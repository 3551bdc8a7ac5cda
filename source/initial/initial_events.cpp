/*
 * Repeats a search for initial values until no crossing function changes sign between its start
 * and its solution. ivpSearchThroughEvents notes the crossing values, runs the search and lets
 * ivpHandleEvents evaluate the model again and pass an event if there was a crossing; the next
 * pass then starts from the state after the event. The crossing values live in the signal row of
 * the simulation instance, where a new evaluation replaces them, so the earlier ones are kept as a
 * copy.
 */
#include "initial/initial_events.h"
#include "instance/sim_instance.h"
#include <algorithm>
#include <cmath>

// Crossing functions

static bool evaluateCrossings() {
    RunState& run = simInstance().run;
    CallInfo info;
    return blockH(info, run.startPoint(), run.row.Z()) == 0;
}

static std::vector<double> ivpCrossingBaseline() {
    SignalRow& row = simInstance().run.row;
    evaluateCrossings();
    return {row.Z(), row.Z() + row.NZ};
}

// JCROSS: 1 upwards, -1 downwards, 0 both.
static bool anyCrossed(const std::vector<double>& before) {
    RunState& run = simInstance().run;
    const double* Z = run.row.Z();
    for (int i = 0; i < run.row.NZ; i++) {
        const int direction = run.core.JCROSS[i];
        // From -2 to 3 the product is negative: directions 0 and 1 count this, -1 does not. A
        // value of exactly 0 on either side is no crossing.
        if (before[i] * Z[i] < 0 && (direction == 0 || (direction > 0) == (Z[i] > 0))) return true;
    }
    return false;
}

// Events

enum class StartEvents { none, handled, failed, noValues };

static StartEvents ivpHandleEvents(IvpData& ivp, const std::vector<double>& before) {
    // The residues come first, so that the crossing functions are evaluated after the model has
    // been brought to the solution.
    if (!ivpEvaluateResidues(ivp) || !evaluateCrossings()) return StartEvents::noValues;
    if (!anyCrossed(before)) return StartEvents::none;
    simMessage(0, "Handling event during initialization\n");
    const EventOutcome outcome = ivpPassEvent();
    if (outcome == EventOutcome::terminate) modelMessage("Error: Terminate command at starting point.");
    // Any other outcome, terminate included, ends the whole search as failed.
    const bool passed = outcome == EventOutcome::restart || outcome == EventOutcome::noRestart;
    return passed ? StartEvents::handled : StartEvents::failed;
}

static bool holdsAfterEvent(IvpData& ivp) {
    return ivpEvaluateResidues(ivp) &&
           std::ranges::all_of(ivp.residue, [&](double r) { return std::abs(r) <= ivp.tolerance; });
}

SearchEnd ivpSearchThroughEvents(IvpData& ivp, int mostPasses, const std::function<bool()>& search) {
    for (int pass = 0; pass < mostPasses; pass++) {
        const std::vector<double> before = ivpCrossingBaseline();
        if (!search()) return SearchEnd::notStarted;
        switch (ivpHandleEvents(ivp, before)) {
        case StartEvents::none: return SearchEnd::settled;
        case StartEvents::noValues: return SearchEnd::noValues;
        case StartEvents::failed: return SearchEnd::eventFailed;
        case StartEvents::handled: break;
        }
    }
    // The last pass ended with an event too. The state after it is accepted without another search
    // if the residues are still within the tolerance.
    return holdsAfterEvent(ivp) ? SearchEnd::settled : SearchEnd::endlessEvents;
}

std::string ivpReasonOfEnd(SearchEnd end) {
    return end == SearchEnd::endlessEvents ? "The events at the solution do not come to an end.\n"
                                           : "The model fails at the solution or close to it.\n";
}
