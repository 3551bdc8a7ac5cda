/*
 * Drives the Adams steps from call to call. INIT leads from a first evaluation through the set-up
 * to a run under way; the loop in advance then asks whether TOUT is reached, whether too much work
 * was done, whether the model wants an event and whether the tolerances can be met, before it
 * takes a step. X and YY follow the steps and can lie ahead of T and Y, which the caller sees,
 * until goToX brings them together. A call can therefore be answered by interpolation without a
 * new step.
 */
#include "integrators/call_endings.h"
#include "integrators/deabm/adams_step.h"
#include "integrators/error_norms.h"
#include "integrators/first_step.h"
#include "integrators/input_checks.h"
#include "integrators/methods.h"
#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

static double sign(double value) { return std::copysign(1., value); }

// The steps go past TOUT, if TSTOP allows it; results between them are interpolated.

static InputFault inputFault(const CoreCall& call) {
    const DeabmState& s = call.state.deabm;
    const double T = call.T, TOUT = call.TOUT, TSTOP = call.realControl.TSTOP;
    if (call.INFO.state == CallState::failed) return {21};
    if (call.NEQ < 1) return {2, {}, {call.NEQ}};
    if (const InputFault fault = toleranceFault(call)) return fault;
    // TSTOP must lie in the direction of TOUT and not before it: with T = 0 and TOUT = 1 a TSTOP
    // of 0.5 is refused.
    if (call.INFO.keepTSTOP &&
        (sign(TOUT - T) != sign(TSTOP - T) || std::abs(TSTOP - T) < std::abs(TOUT - T)))
        return {15, {TSTOP, T}};
    // The checks below compare with an earlier call, which a start does not have.
    if (call.INFO.state == CallState::start || s.INIT == DeabmState::unknown) return {};
    if (TOUT == T) return {25, {T}};
    // An output or event that lies a rounding error ahead is reached without a call.
    if (std::abs(T - s.TOLD) > 1e-9 * std::abs(T)) return {26, {s.TOLD, T}};
    if (s.INIT == DeabmState::underWay && s.DELSGN * (TOUT - T) < 0) return {27, {TOUT}};
    return {};
}

static void start(CoreCall& call) {
    DeabmState& s = call.state.deabm;
    s.INIT = DeabmState::unknown;
    for (std::vector<double>* v : {&s.YY, &s.YP, &s.WT}) v->assign(call.NEQ, 0);
    s.INTOUT = s.eventPending = s.STIFF = false;
    s.KSTEPS = s.KLE4 = 0;
    call.intControl.steps = call.intControl.evaluations = call.intControl.rejected = 0;
}

// Goes through all states even after a find, so that one call raises all missing tolerances and
// the next can go on.
static bool hasZeroTolerances(CoreCall& call) {
    bool found = false;
    for (int i = 0; i < call.NEQ; i++) {
        if (call.RTOL[i] + call.ATOL[i] > 0) continue;
        call.RTOL[i] = 4 * UROUND;
        found = true;
    }
    return found;
}

static int endCallAt(CoreCall& call, double T, CallStatus status) {
    call.T = call.state.deabm.TOLD = T;
    return endCall(call, status);
}

// To the end of the last step.
static void goToX(CoreCall& call) {
    DeabmState& s = call.state.deabm;
    call.T = s.X;
    std::copy(s.YY.begin(), s.YY.end(), call.Y.begin());
    s.INTOUT = false;
}

static int endCallAtX(CoreCall& call, CallStatus status) {
    goToX(call);
    return endCallAt(call, call.T, status);
}

// The model is asked once about an event after the last step.
static bool wantsEvent(CoreCall& call, const CoreCallbacks& model) {
    // The flag is cleared even if the model is not asked. After an interpolated result it stays
    // set until a call gets as far as X.
    const bool pending = std::exchange(call.state.deabm.eventPending, false);
    return pending && call.INFO.askStepEvent && model.stepEvent();
}

// Nothing, or what the call returns.
using Ending = std::optional<int>;

static Ending arrive(CoreCall& call, const CoreCallbacks& model) {
    DeabmState& s = call.state.deabm;
    const double TSTOP = call.realControl.TSTOP;
    // X may have passed TOUT in an earlier call, so this comes before any step. The interpolation
    // leaves X and YY where they are for the calls to come.
    if (s.X == call.TOUT)
        return endCallAtX(call, wantsEvent(call, model) ? CallStatus::stepEvent : CallStatus::reached);
    if ((s.X - call.TOUT) * s.DELSGN > 0) {
        interpolateAdams(call, call.TOUT, call.Y.data());
        return endCallAt(call, call.TOUT, CallStatus::interpolated);
    }
    // Steps cannot pass TSTOP. Once X has met it but for rounding, the rest of the way to TOUT is
    // left to slideToTOUT.
    if (call.INFO.keepTSTOP && std::abs(TSTOP - s.X) < 4 * UROUND * std::abs(s.X)) {
        goToX(call);
        if (!slideToTOUT(call, s.YP.data())) return endCall(call, CallStatus::errorTests);
        return endCallAt(call, call.TOUT,
                         wantsEvent(call, model) ? CallStatus::stepEvent : CallStatus::interpolated);
    }
    if (call.INFO.everyStep && s.INTOUT)
        return endCallAtX(call, wantsEvent(call, model) ? CallStatus::stepEvent : CallStatus::stepTaken);
    return {};
}

// Steps of earlier calls count only if the model is stiff: a long run is no reason to warn.
static Ending checkWork(CoreCall& call, int stepsBefore) {
    DeabmState& s = call.state.deabm;
    // With 480 attempts before this call and 900 now, 420 count and the run goes on; if STIFF is
    // set all 900 count and the call ends.
    if (s.KSTEPS - (s.STIFF ? 0 : stepsBefore) <= 500) return {};
    s.KSTEPS = 0;
    if (!std::exchange(s.STIFF, false)) return endCallAtX(call, CallStatus::muchWork);
    s.KLE4 = 0;
    return endCallAtX(call, CallStatus::stiff);
}

static Ending checkWeights(CoreCall& call) {
    DeabmState& s = call.state.deabm;
    if (errorWeights(call, s.YY.data(), s.WT.data()) >= 0) return endCallAtX(call, CallStatus::zeroWeight);
    double squares = 0;
    for (int i = 0; i < call.NEQ; i++) {
        // The steps multiply by WT, so the weights are inverted here, anew for the present YY
        // before each step.
        s.WT[i] = 1 / s.WT[i];
        squares += s.YY[i] * s.WT[i] * (s.YY[i] * s.WT[i]);
    }
    const double rounding = 2 * UROUND * std::sqrt(squares);
    if (rounding <= 0.5) return {};
    // The tolerances lie below the rounding errors of the solution.
    s.EPS = 2 * rounding * (1 + 4 * UROUND);
    // A rounding of 3 makes EPS a little more than 6. With tolerances that much larger the same
    // solution gives a rounding just below 0.5, and the next call passes.
    for (double& tolerance : call.RTOL) tolerance *= s.EPS;
    for (double& tolerance : call.ATOL) tolerance *= s.EPS;
    return endCallAtX(call, CallStatus::tolerancesTooSmall);
}

// Many steps of low order in a row are a sign of a stiff model.
static void watchOrder(DeabmState& s) {
    s.KLE4++;
    if (s.KOLD > 4) s.KLE4 = 0;
    // The fiftieth step in a row of order 4 or less sets STIFF. A later step of higher order ends
    // the row, but STIFF stays until checkWork reports it or a start clears it.
    if (s.KLE4 > 49) s.STIFF = true;
}

static bool chooseFirstStep(CoreCall& call, const CoreCallbacks& model) {
    DeabmState& s = call.state.deabm;
    const std::optional<double> H =
        findFirstStep({s.X, s.H, s.YY, s.YP, s.WT}, [&](double t, const auto& y, auto& yp) {
            return evaluateAdams(call, model, t, y, yp);
        });
    s.H = H.value_or(s.H);
    return H.has_value();
}

static Ending takeStep(CoreCall& call, const CoreCallbacks& model) {
    DeabmState& s = call.state.deabm;
    const double TSTOP = call.realControl.TSTOP, rest = TSTOP - s.X;
    // Until a step was accepted H is only a proposal, at first the whole way to TOUT, and a size
    // is looked for.
    if (s.KOLD == 0 && !chooseFirstStep(call, model)) return endFailedCall(call);
    if (call.INFO.keepTSTOP && std::abs(s.H) > std::abs(rest)) s.H = rest;
    const AdamsStep result = takeAdamsStep(call, model);
    if (result == AdamsStep::modelFailed) return endFailedCall(call);
    if (result == AdamsStep::tooSmall) return endCallAtX(call, CallStatus::errorTests);
    // X + rest can miss TSTOP by a rounding error, so X is set exactly. HOLD equals rest only if
    // the step was accepted at that length, not after a reduction.
    if (call.INFO.keepTSTOP && s.HOLD == rest) s.X = TSTOP;
    watchOrder(s);
    s.INTOUT = s.eventPending = true;
    return {};
}

static int advance(CoreCall& call, const CoreCallbacks& model) {
    DeabmState& s = call.state.deabm;
    if (hasZeroTolerances(call)) return endCall(call, CallStatus::tolerancesTooSmall);
    if (s.INIT == DeabmState::unknown) {
        if (!evaluateAdams(call, model, call.T, call.Y, s.YP)) return endFailedCall(call);
        s.INIT = DeabmState::derivativeKnown;
        // Without a direction no step can be chosen. The derivatives are kept, and the next call
        // goes on from derivativeKnown.
        if (call.TOUT == call.T) return endCallAt(call, call.T, CallStatus::reached);
    }
    if (s.INIT == DeabmState::derivativeKnown) {
        s.INIT = DeabmState::underWay;
        s.X = call.T;
        std::copy_n(call.Y.begin(), call.NEQ, s.YY.begin());
        s.H = call.TOUT - call.T;
        s.DELSGN = sign(s.H);
        startAdamsSteps(call);
    }
    const int stepsBefore = s.KSTEPS;
    for (;;) {
        // An ending found here needs no work at all; the weights come last because the step uses
        // them for the YY it starts from.
        if (const Ending ending = arrive(call, model)) return *ending;
        if (const Ending ending = checkWork(call, stepsBefore)) return *ending;
        if (wantsEvent(call, model)) return endCallAtX(call, CallStatus::stepEvent);
        if (const Ending ending = checkWeights(call)) return *ending;
        if (const Ending ending = takeStep(call, model)) return *ending;
    }
}

int RPDOA1(CoreCall& call, const CoreCallbacks& model) {
    DeabmState& s = call.state.deabm;
    const double T = call.T;
    if (s.repeatedCalls >= 5 && s.TLAST == T) return refuse(call, {24, {T}});
    if (const InputFault fault = inputFault(call)) return refuse(call, fault);
    if (call.INFO.state == CallState::start || s.INIT == DeabmState::unknown) start(call);
    s.EPS = 1;
    if (advance(call, model) != 0) return 1;

    // Counts calls that left T where it was; after five of them another call at the same T is
    // refused. Those that ended with tolerances too small are left out, since the next call meets
    // larger ones.
    if (call.T != T)
        s.repeatedCalls = 0;
    else if (call.IDID != CallStatus::tolerancesTooSmall)
        s.repeatedCalls++;
    s.TLAST = T;
    call.realControl.hNext = s.H;
    call.realControl.toleranceFactor = s.EPS;
    call.realControl.tReached = s.X;
    call.intControl.orderNext = s.KORD;
    return 0;
}
