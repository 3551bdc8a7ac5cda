/*
 * Carries a call of LSODE or LSODAR from T towards TOUT. integrate begins with start or resume,
 * then repeats arrive, stayBeforeTSTOP, prepareStep and takeStep until one of them gives an
 * Ending, which is what the call returns. The history in call.state.nordsieck outlives the call:
 * steps may run past TOUT, and later calls interpolate in the last one. INIT tells that a step has
 * been accepted, so that the history can be resumed.
 */
#include "integrators/error_norms.h"
#include "integrators/methods.h"
#include "integrators/nordsieck/history.h"
#include "integrators/nordsieck/start.h"
#include "integrators/nordsieck/step.h"
#include "integrators/roots.h"
#include "messages/numbered_messages.h"
#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

static constexpr int MXSTEP = 500;    // steps in a call

// Fatal, like a failure of the model: the call ends with the last good point.
static int fail(CoreCall& call) {
    const integNordsieckState& s = call.state.nordsieck;
    // Before the first accepted step there is no good point in the history, and T and Y stay as
    // they are.
    if (s.INIT) {
        call.T = s.TN;
        std::copy_n(s.YH.begin(), call.NEQ, call.Y.begin());
    }
    call.INFO.state = CallState::failed;
    return 1;
}

static int refuseCall(CoreCall& call, const InputFault& fault) {
    // ILLIN counts refusals since the last finish; from the fifth on, fault 22 replaces the actual
    // one.
    return refuse(call, ++call.state.nordsieck.ILLIN >= 5 ? InputFault{22} : fault);
}

static int finish(CoreCall& call, CallStatus status) {
    integNordsieckState& s = call.state.nordsieck;
    s.ILLIN = 0;
    s.roots.TLAST = call.T;
    call.IDID = status;
    // After a negative status integrate refuses further calls until the state is set anew.
    call.INFO.state = int(status) < 0 ? CallState::failed : CallState::resume;
    call.realControl.hNext = s.H;
    call.realControl.tReached = s.TN;
    call.intControl.orderNext = s.NQ;
    call.intControl.familyLast = s.MUSED;
    call.intControl.familyNext = s.METH;
    return 0;
}

static int finishAtTN(CoreCall& call, CallStatus status) {
    const integNordsieckState& s = call.state.nordsieck;
    call.T = s.TN;
    std::copy_n(s.YH.begin(), call.NEQ, call.Y.begin());
    return finish(call, status);
}

// Whether the model wants an event after the last step; it is asked once.
static bool wantsEvent(CoreCall& call, const CoreCallbacks& model) {
    // The flag is cleared even if the model is not asked. takeStep sets it again with the next
    // accepted step.
    const bool pending = std::exchange(call.state.nordsieck.eventPending, false);
    return pending && call.INFO.askStepEvent && model.stepEvent();
}

// A start without a way to go is no failure, unless it comes again and again.
static int startAtTOUT(CoreCall& call) {
    // start clears NTREP, so the fifth such call without a real start in between is refused.
    if (++call.state.nordsieck.NTREP >= 5) return refuseCall(call, {24, {call.T}});
    call.IDID = CallStatus::interpolated;
    return 0;
}

// Nothing, or what the call returns.
using Ending = std::optional<int>;

static SearchedStep searchedStep(CoreCall& call) {
    const integNordsieckState& s = call.state.nordsieck;
    return {s.TN, s.H, 3 * UROUND,
            [&call](double t) { interpolate(call.state.nordsieck, t, call.Y.data()); }};
}

static Ending endAtRoot(CoreCall& call, const CoreCallbacks& model, RootResult result) {
    if (result == RootResult::none) return {};
    if (result == RootResult::failed) return fail(call);
    call.T = call.state.nordsieck.roots.T0;
    const CallStatus root =
        result == RootResult::rootAfterFailure ? CallStatus::rootAfterFailure : CallStatus::root;
    // An event of the model takes precedence over the root in the status.
    return finish(call, wantsEvent(call, model) ? CallStatus::stepEvent : root);
}

static Ending start(CoreCall& call, const CoreCallbacks& model) {
    integNordsieckState& s = call.state.nordsieck;
    // If this start fails, fail must not bring back the point of an earlier integration.
    s.INIT = false;
    s.NTREP = 0;
    if (const InputFault fault = startFault(call)) return refuseCall(call, fault);
    InputFault fault;
    // A failure of the model ends the call here, while a fault in the input comes back through the
    // argument and is refused below.
    if (!startHistory(call, model, fault)) return fail(call);
    if (fault) return refuseCall(call, fault);
    if (s.H == 0) return finishAtTN(call, CallStatus::errorTests);    // the slope is no number
    // The search comes last because it needs the history and the step size.
    if (choosesFormulas(call) && call.NG > 0) {
        const RootResult result = startRootSearch(call, model, s.roots, searchedStep(call));
        if (result == RootResult::staysZero) return refuseCall(call, {20});
        if (result == RootResult::failed) return fail(call);
    }
    return {};
}

static Ending resume(CoreCall& call, const CoreCallbacks& model) {
    integNordsieckState& s = call.state.nordsieck;
    const double TSTOP = call.realControl.TSTOP;
    // The limit of MXSTEP counts from here, so each resumed call has its full number of steps.
    s.NSLAST = s.NST;
    if (choosesFormulas(call) && call.NG > 0) {
        const RootResult result = resumeRootSearch(call, model, s.roots, searchedStep(call));
        if (const Ending ending = endAtRoot(call, model, result)) return ending;
    }
    if (!call.INFO.keepTSTOP) return {};
    // The factor H makes the test fit both directions. With TN = 2, TSTOP = 1.5 and H = 0.1 the
    // product is 0.05, so the stop already lies behind.
    if ((s.TN - TSTOP) * s.H > 0) return refuseCall(call, {15, {TSTOP, s.TN}});
    if (!call.INFO.everyStep && (TSTOP - call.TOUT) * s.H < 0)
        return refuseCall(call, {9, {TSTOP, call.TOUT}});
    return {};
}

// Ends the call if the steps have come to TOUT or TSTOP, or if each one is wanted.
static Ending arrive(CoreCall& call, const CoreCallbacks& model) {
    integNordsieckState& s = call.state.nordsieck;
    const double TSTOP = call.realControl.TSTOP, near = 100 * UROUND * (std::abs(s.TN) + std::abs(s.H));
    CallStatus status;
    if ((s.TN - call.TOUT) * s.H >= 0) {
        // TOUT may lie inside the last step, and the solution is read from the history. If it lies
        // before that step, RPDOZ3 refuses and the call fails.
        if (!RPDOZ3(s, call.TOUT, 0, call.Y.data())) return fail(call);
        call.T = call.TOUT;
        status = CallStatus::interpolated;
        // The model is asked when T gets to TN, or here if a stop lies ahead.
        if (call.T != s.TN && !call.INFO.keepTSTOP) return finish(call, status);
    } else if (call.INFO.keepTSTOP && std::abs(s.TN - TSTOP) <= near) {
        std::copy_n(s.YH.begin(), call.NEQ, call.Y.begin());
        call.T = (TSTOP - call.TOUT) * s.H > 0 ? call.TOUT : TSTOP;    // the first on the last bit of the way
        status = CallStatus::reached;
    } else if (call.INFO.everyStep && (s.TN - call.T) * s.H > 0) {
        std::copy_n(s.YH.begin(), call.NEQ, call.Y.begin());
        call.T = s.TN;
        status = CallStatus::stepTaken;
    } else {
        return {};
    }
    return finish(call, wantsEvent(call, model) ? CallStatus::stepEvent : status);
}

static void stayBeforeTSTOP(CoreCall& call) {
    integNordsieckState& s = call.state.nordsieck;
    const double TSTOP = call.realControl.TSTOP;
    // A step that would pass TSTOP is cut to end a few rounding errors before it: from TN = 0.9
    // with H = 0.3 and TSTOP = 1, RH is about 1/3. arrive must have run before, or TN could
    // already be at the stop and RH zero.
    if (call.INFO.keepTSTOP && (s.TN + s.H * (1 + 4 * UROUND) - TSTOP) * s.H > 0)
        rescale(s, (TSTOP - s.TN) * (1 - 4 * UROUND) / s.H);
}

static Ending checkWeights(CoreCall& call) {
    integNordsieckState& s = call.state.nordsieck;
    const int weightless = errorWeights(call, s.YH.data(), s.EWT.data());
    // errorWeights gives the index of an unusable weight, or a negative number if there is none.
    // The message counts states from 1.
    if (weightless >= 0) {
        rpderr_(34, {s.TN, s.EWT[weightless]}, {weightless + 1});
        return fail(call);
    }
    // From here on EWT holds reciprocals, which the norms, increment and worstState expect.
    for (double& weight : s.EWT) weight = 1 / weight;
    return {};
}

// The tolerances must stay above the rounding errors of the solution.
static Ending checkTolerances(CoreCall& call) {
    const double limit = choosesFormulas(call) ? 0.01 : 1;
    const double rounding = UROUND * nordsieckNorm(call, call.state.nordsieck.YH.data());
    if (rounding <= limit) return {};
    // Twice what the limit asks for, to leave some room: for LSODAR a rounding of 0.04 against
    // 0.01 gives a factor of 8. The caller's tolerances are changed, so that a new call can go on
    // with them.
    const double factor = call.realControl.toleranceFactor = 2 * rounding / limit;
    for (double& tolerance : call.RTOL) tolerance *= factor;
    for (double& tolerance : call.ATOL) tolerance *= factor;
    return finishAtTN(call, CallStatus::tolerancesTooSmall);
}

static void warnOfShortStep(const CoreCall& call, integNordsieckState& s) {
    const int MXHNIL = choosesFormulas(call) ? 5 : 10;
    // Only steps too short to move TN reach the counter. After MXHNIL warnings, the last with a
    // note that no more follow, it stays silent.
    if (s.TN + s.H != s.TN || ++s.NHNIL > MXHNIL) return;
    rpderr_(36, {s.TN, s.H}, {});
    if (s.NHNIL == MXHNIL) rpderr_(50, {}, {MXHNIL});
}

static Ending prepareStep(CoreCall& call, const CoreCallbacks& model) {
    integNordsieckState& s = call.state.nordsieck;
    if (s.INIT) {
        // An event still pending belongs to a step that did not end the call in arrive. It must be
        // settled before the next step replaces that point.
        if (wantsEvent(call, model)) return finishAtTN(call, CallStatus::stepEvent);
        if (choosesFormulas(call) && model.keepStepValues) model.keepStepValues(s.TN);
        // Steps that are accepted without moving TN would otherwise go on without end, even over
        // several calls.
        if (s.unmoved >= MXSTEP) return finishAtTN(call, CallStatus::errorTests);
        if (s.NST - s.NSLAST >= MXSTEP) return finishAtTN(call, CallStatus::muchWork);
        if (const Ending ending = checkWeights(call)) return ending;
    }
    if (const Ending ending = checkTolerances(call)) return ending;
    warnOfShortStep(call, s);
    return {};
}

static int worstState(const integNordsieckState& s) {
    // Weighted as in the norms, so that the states compare in units of their tolerances. Of equal
    // shares the first state wins. After derivatives that are no use, ACOR holds them instead of a
    // correction.
    const auto share = [&](size_t i) { return boundedNorm(std::abs(s.ACOR[i] * s.EWT[i])); };
    size_t worst = 0;
    for (size_t i = 1; i < s.ACOR.size(); i++)
        if (share(i) > share(worst)) worst = i;
    return int(worst);
}

static Ending takeStep(CoreCall& call, const CoreCallbacks& model) {
    integNordsieckState& s = call.state.nordsieck;
    const double TOLD = s.TN;
    const StepResult result = takeNordsieckStep(call, model);
    if (result == StepResult::modelFailed) return fail(call);
    if (result != StepResult::accepted) {
        call.intControl.worstState = worstState(s);
        return finishAtTN(call,
                          result == StepResult::corrector ? CallStatus::corrector : CallStatus::errorTests);
    }
    s.INIT = s.eventPending = true;
    // Counts accepted steps in a row that left TN where it was; one that moves it starts the count
    // again.
    s.unmoved = s.TN == TOLD ? s.unmoved + 1 : 0;
    if (!choosesFormulas(call) || call.NG == 0) return {};
    return endAtRoot(call, model, searchRoots(call, model, s.roots, searchedStep(call)));
}

static int integrate(CoreCall& call, const CoreCallbacks& model) {
    // A call that wants to resume also starts anew if no step has been accepted yet.
    const bool starts = call.INFO.state == CallState::start || !call.state.nordsieck.INIT;
    if (call.INFO.state == CallState::failed) return refuseCall(call, {21});
    if (starts && call.T == call.TOUT) return startAtTOUT(call);
    if (const Ending ending = starts ? start(call, model) : resume(call, model)) return *ending;
    for (;;) {
        // Comes before the first step, because an earlier call may already have stepped past this
        // TOUT.
        if (const Ending ending = arrive(call, model)) return *ending;
        stayBeforeTSTOP(call);
        if (const Ending ending = prepareStep(call, model)) return *ending;
        if (const Ending ending = takeStep(call, model)) return *ending;
    }
}

// Both entries share one driver; choosesFormulas tells the methods apart by call.method.
int RPDOB1(CoreCall& call, const CoreCallbacks& model) { return integrate(call, model); }
int RPDOC1(CoreCall& call, const CoreCallbacks& model) { return integrate(call, model); }
