/*
 * Steers the loop in run(), which solves equations and sets flags in turn until the flags hold
 * still. beginPass decides before each pass whether another one is due, is allowed, or should give
 * way to the homotopy. At events, the relation values before and after decide() show how far a
 * step may go, and move() shortens it. end() finally turns the outcome into the status of the
 * call.
 */
#include "dsmodel/mixed_system.h"
#include "dsmodel/model_error.h"
#include "dsmodel/model_messages.h"
#include "messages/log.h"
#include <algorithm>

static void tell(const ModelCallArguments& call, const char* text) {
    if (!(call.IUSER->trace & Trace::quiet)) modelMessage(text);
}

// ---- Passes ----

bool MixedSystem::beginPass(ModelCallArguments& call) {
    constexpr int limit = 13;
    // A changed flag is reason enough for a pass; only when the flags hold still does a failed
    // solve get its own decision.
    if (!again && !repeatsFailure(call.instance)) return false;
    const bool last = passes == limit;
    // A failure in the last allowed pass of an initialization skips the homotopy and goes to
    // giveUp() directly.
    if (failed && !(last && section == Section::initialization)) {
        if (startsHomotopy(call)) return false;
        tell(call, "Fixed point iterating to handle problem.");
    }
    if (last) {
        giveUp(call);
        return false;
    }
    passes++;
    return true;
}

// An initialization ends with its failure. At an event the whole model may find a point from which it goes
// on.
bool MixedSystem::repeatsFailure(ModelInstance& m) {
    if (!failed || section == Section::initialization) return false;
    if (!m.eventModeWord) return true;
    // Clearing the failure lets end() succeed, and the marks make the whole model iterate once
    // more.
    m.iterateAgainWord = m.discreteChanged = m.keepNewInit = 1;
    failed = false;
    return false;
}

bool MixedSystem::startsHomotopy(ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    if (section != Section::initialization || !m.homotopyUsed || m.homotopyActive) return false;
    tell(call, "Solving using global homotopy-method.");
    m.homotopyActive = 1;
    // With an error code set, end() returns false without putting modelError in its place.
    m.errorCode = Status::startHomotopy;
    return true;
}

void MixedSystem::giveUp(const ModelCallArguments& call) {
    const int trace = call.IUSER->trace;
    const bool initializes = section == Section::initialization;
    if (trace & Trace::events || (initializes && !(trace & Trace::quiet)))
        modelMessageTime("Fix point iteration did not converge at time :", call.instance.modelTime);
    // Flags that still change after 13 passes are a failure, except in a simulation where another
    // iteration of the model has been requested already.
    failed = initializes || !call.instance.iterateAgainWord;
}

bool MixedSystem::end(ModelCallArguments& call) const {
    if (call.instance.errorCode) return false;
    if (failed) call.statusWord = Status::modelError;
    return !failed;
}

// ---- Shorter attempts ----

static double differenceOf(const Relation& relation) { return relation.evaluated ? relation.value : 0; }

void MixedSystem::keepDifferences(const ModelInstance& m) {
    for (int i = 0; i < relations.count; i++)
        differences[i] = differenceOf(m.relations[relations.first - 1 + i]);
}

// A step in which a relation changes its sign ends a little beyond that point, but not near the next one.
double MixedSystem::shareOfStep(const ModelCallArguments& call) const {
    constexpr double beyond = 0.001, apart = 1e-12;
    double first = 1, second = 1;
    for (int i = 0; i < relations.count; i++) {
        // Numbers count from 1, the list from 0.
        const double before = differences[i], now = call.instance.relations[relations.first - 1 + i].value;
        // A relation not evaluated before has a difference of 0 and so never shortens the step.
        if (!(before * now < 0)) continue;
        // Linear interpolation of the zero: from 2 to -6 it lies at 0.25 of the step.
        const double change = before / (before - now);
        if (change < first) {
            // Crossings closer together than 1e-12 count as one, or the second would leave no room
            // beyond the first.
            if (change < first - apart) second = first;
            first = change;
        } else if (change < second - apart && change > first + apart) {
            second = change;
        }
    }
    // A crossing within the last thousandth needs no shortening.
    if (first >= 1 - beyond) return 1;

    // With crossings at 0.25 and 0.5 the share is 0.251; with the second at 0.2508 it is the
    // middle, 0.2504.
    const double share = std::min(first + beyond, (first + second) / 2);
    if (call.IUSER->trace & Trace::events)
        modelMessageTime("Shorter attempt for mixed equation system", share);
    return share;
}

void MixedSystem::move(std::span<Real* const> variables, double share) {
    saved.resize(variables.size());
    for (size_t i = 0; i < variables.size(); i++) {
        Real& variable = *variables[i];
        // The first pass always has a share of 1, so saved is filled before it is used here.
        // Storing the shortened value makes the next step begin there.
        if (share < 1) variable = saved[i] + (variable - saved[i]) * share;
        saved[i] = variable;
    }
}
