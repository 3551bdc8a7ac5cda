/*
 * Carries an integration from where it stands to TOUT, TSTOP, a root or another reason to stop.
 * RPDAB1 checks the input, starts or resumes, and then takes turns between prepareStep and
 * takeStep until one of them gives an Ending. The state in call.state.bdf lasts between calls: TN
 * is how far the steps have come, while call.T is the point handed back, often behind TN and
 * filled by interpolation. An ending through finish returns 0, even for a negative status, and one
 * through fail returns 1.
 */
#include "integrators/bdf/checks.h"
#include "integrators/bdf/history.h"
#include "integrators/bdf/start.h"
#include "integrators/bdf/step.h"
#include "integrators/error_norms.h"
#include "integrators/methods.h"
#include "integrators/roots.h"
#include <algorithm>
#include <cmath>
#include <optional>

// DASSL, IDASSL and ODASSL: one kind of steps with three correctors.

// Nothing, or what the call returns.
using Ending = std::optional<int>;

static int finish(CoreCall& call, CallStatus status) {
    BdfState& s = call.state.bdf;
    // This takes over call.T, so T has to be set before finish is called, as finishAt does.
    s.roots.TLAST = call.T;
    call.IDID = status;
    call.INFO.state = int(status) < 0 ? CallState::failed : CallState::resume;
    call.realControl.hNext = s.H;
    call.realControl.tReached = s.TN;
    call.intControl.orderNext = s.K;
    return 0;
}

static void interpolate(CoreCall& call, double t, double* YP) {
    const BdfState& s = call.state.bdf;
    // A KOLD of 0 is raised to 1, so values can be asked for before a step has set it.
    RPDA_interp(s, std::max(s.KOLD, 1), t, call.Y.data(), YP);
}

static int finishAt(CoreCall& call, double t, CallStatus status) {
    interpolate(call, t, call.YP.data());
    call.T = t;
    return finish(call, status);
}

static int fail(CoreCall& call) {
    const BdfState& s = call.state.bdf;
    call.T = s.TN;
    RPDA_interp(s, std::clamp(s.KOLD, 1, s.K), s.TN, call.Y.data(), call.YP.data());
    call.INFO.state = CallState::failed;
    return 1;
}

// Only DASSL and ODASSL do.
static bool watchesCrossings(const CoreCall& call) { return call.method != Method::IDASSL && call.NG > 0; }

static SearchedStep searchedStep(CoreCall& call) {
    BdfState& s = call.state.bdf;
    // Each evaluation overwrites call.Y, and E serves as room for the derivatives. An ending at a
    // root interpolates again at T0, so Y fits the T that is returned.
    return {s.TN, s.PSI[0], 6 * UROUND, [&call](double t) { interpolate(call, t, call.state.bdf.E.data()); }};
}

static Ending endAtRoot(CoreCall& call, RootResult result) {
    switch (result) {
    case RootResult::none: return {};
    case RootResult::root: return finishAt(call, call.state.bdf.roots.T0, CallStatus::root);
    case RootResult::rootAfterFailure:
        return finishAt(call, call.state.bdf.roots.T0, CallStatus::rootAfterFailure);
    case RootResult::staysZero: return refuse(call, {20});
    default: return fail(call);
    }
}

static void limitStep(CoreCall& call) {
    BdfState& s = call.state.bdf;
    const double HMAX = call.realControl.HMAX, TSTOP = call.realControl.TSTOP;
    if (HMAX > 0 && std::abs(s.H) > HMAX) s.H = std::copysign(HMAX, s.H);
    // The product with H makes one test serve both directions. From 1 with H = 0.5 and TSTOP = 1.2
    // it is 0.3 * 0.5 > 0, and H becomes 0.2; from 1 with H = -0.5 and TSTOP = 0.8 it becomes
    // -0.2.
    if (call.INFO.keepTSTOP && (s.TN + s.H - TSTOP) * s.H > 0) s.H = TSTOP - s.TN;
}

// Ends the call if the steps have come to TOUT or TSTOP, or if each one is wanted.
static Ending arrive(CoreCall& call) {
    const BdfState& s = call.state.bdf;
    const double TSTOP = call.realControl.TSTOP, near = 100 * UROUND * (std::abs(s.TN) + std::abs(s.H));
    // TOUT is tested first: a step may go past it, and the values are then interpolated back to
    // it.
    if ((s.TN - call.TOUT) * s.H >= 0) return finishAt(call, call.TOUT, CallStatus::interpolated);
    // TOUT may lie on the last bit of the way.
    if (call.INFO.keepTSTOP && std::abs(s.TN - TSTOP) <= near)
        return finishAt(call, (TSTOP - call.TOUT) * s.H > 0 ? call.TOUT : TSTOP, CallStatus::reached);
    // TN must be ahead of T, or a resumed call would hand back the same point without a step.
    if (call.INFO.everyStep && (s.TN - call.T) * s.H > 0) return finishAt(call, s.TN, CallStatus::stepTaken);
    return {};
}

static Ending start(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    if (!startBdf(call, model)) return fail(call);
    if (int(call.IDID) < 0) return finishAt(call, call.T, call.IDID);
    if (watchesCrossings(call)) {
        interpolate(call, call.T, s.E.data());
        if (const Ending ending = endAtRoot(call, startRootSearch(call, model, s.roots, searchedStep(call))))
            return ending;
    }
    // Without a step there is nothing to search or to hand back yet, and the loop in RPDAB1 takes
    // the first one.
    if (s.TN == call.T) return {};

    // The start derivatives took a step.
    if (watchesCrossings(call))
        if (const Ending ending = endAtRoot(call, searchRoots(call, model, s.roots, searchedStep(call))))
            return ending;
    return arrive(call);
}

static Ending resume(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    // The limit in prepareStep counts from here, so each resumed call gets its full number of
    // steps.
    s.stepsBefore = call.intControl.steps;
    // The last step may reach beyond the T that was returned. The rest of it is searched first,
    // and arrive may then serve a new TOUT without another step.
    if (watchesCrossings(call))
        if (const Ending ending = endAtRoot(call, resumeRootSearch(call, model, s.roots, searchedStep(call))))
            return ending;
    return arrive(call);
}

// A reason to end the call instead of taking another step.
static Ending prepareStep(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    const int mostSteps = call.method == Method::ODASSL && call.NG == 0 ? 5000 : 500;
    if (call.intControl.steps - s.stepsBefore >= mostSteps) return finishAt(call, s.TN, CallStatus::muchWork);
    if (errorWeights(call, s.PHI.data(), s.WT.data()) >= 0)
        return finishAt(call, s.TN, CallStatus::zeroWeight);
    const double R = 100 * UROUND * RPDA_norm(call, s.PHI.data());
    if (R > 1) {
        call.realControl.toleranceFactor = R;
        // The caller's tolerances themselves are raised: with R = 3, 1e-6 becomes 3e-6. The factor
        // is also left in toleranceFactor.
        for (double& tolerance : call.RTOL) tolerance *= R;
        for (double& tolerance : call.ATOL) tolerance *= R;
        return finishAt(call, s.TN, CallStatus::tolerancesTooSmall);
    }
    if (call.method == Method::DASSL && model.keepStepValues) model.keepStepValues(s.TN);
    // This comes before every step, as H may have changed since the last one.
    limitStep(call);
    return {};
}

static Ending takeStep(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    const double HMIN = smallestStep(call), TSTOP = call.realControl.TSTOP;
    if (!RPDAZ5(call, model)) return fail(call);
    if (int(call.IDID) < 0) {
        // Nothing is interpolated here: Y and YP stay as RPDAZ5 left them.
        call.T = s.TN;
        return finish(call, call.IDID);
    }
    // The sign of HOLD makes an overshoot positive in both directions. One smaller than HMIN is
    // taken as rounding, and TN is put on TSTOP itself.
    const double excess = (s.TN - TSTOP) * std::copysign(1.0, s.HOLD);
    if (call.INFO.keepTSTOP && excess > 0 && excess < HMIN) s.TN = TSTOP;

    if (watchesCrossings(call))
        if (const Ending ending = endAtRoot(call, searchRoots(call, model, s.roots, searchedStep(call))))
            return ending;
    // A root returns before this, so stepEvent is not asked then. Otherwise it is asked even when
    // arrive ends the call, and its status replaces the one that arrive gave.
    const Ending ending = arrive(call);
    if (!call.INFO.askStepEvent || !model.stepEvent()) return ending;
    // T may still be a rounding error ahead, at the last TSTOP.
    const bool stays = ending || (s.TN - call.T) * s.HOLD <= 0;
    return finishAt(call, stays ? call.T : s.TN, CallStatus::stepEvent);
}

int RPDAB1(CoreCall& call, const CoreCallbacks& model) {
    if (const InputFault fault = bdfFault(call)) return refuse(call, fault);
    Ending ending = call.INFO.state == CallState::start ? start(call, model) : resume(call, model);
    if (!ending) ending = prepareStep(call, model);
    while (!ending) {
        ending = takeStep(call, model);
        // The next step is prepared only after one that didn't end the call, so its limits and
        // tolerances are those of the new TN.
        if (!ending) ending = prepareStep(call, model);
    }
    return *ending;
}

// The name of the entry changes nothing; call.method decides where the methods differ.
int RPDAB1_odassl(CoreCall& call, const CoreCallbacks& model) { return RPDAB1(call, model); }

int RPDAA1_inline(CoreCall& call, const CoreCallbacks& model) { return RPDAB1(call, model); }
