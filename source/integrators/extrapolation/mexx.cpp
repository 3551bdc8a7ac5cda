/*
 * Integrates from T to TOUT with extrapolation steps whose size and number of columns both adapt.
 * MEXX_entry checks the input, sets up MexxState at a start and hands over to advance, which loops
 * over attempts: limitStep fits H to TOUT, tryStep computes columns, and prepareStep projects the
 * candidate. Then acceptStep moves T and Y and plans the next step, or shortenStep prepares
 * another attempt from the same T. H, KC, LASTREJ and the matrices in MexxState carry over from
 * one attempt to the next and between calls.
 */
#include "integrators/call_endings.h"
#include "integrators/error_norms.h"
#include "integrators/extrapolation/columns.h"
#include "integrators/extrapolation/projection.h"
#include "integrators/first_step.h"
#include "integrators/input_checks.h"
#include "integrators/methods.h"
#include <optional>

// x' = f(t, x, multipliers). The multipliers keep the constraints; each step ends on the invariants.

static InputFault inputFault(const CoreCall& call, int NF1) {
    const integRealControl& real = call.realControl;
    if (call.INFO.state == CallState::failed) return {21};
    if (NF1 < 1) return {2, {}, {NF1}};
    if (const InputFault fault = toleranceFault(call)) return fault;
    bool positive = false;
    for (int i = 0; i < NF1; i++) positive = positive || call.RTOL[i] > 0 || call.ATOL[i] > 0;
    if (!positive) return {8};
    if (real.HMAX < 0) return {10, {real.HMAX}};
    if (call.TOUT <= call.T) return {11, {call.TOUT, call.T}};
    if (real.H0 < 0) return {12};
    return {};
}

static void resize(MexxState& s) {
    const size_t NF1 = s.NF1, NF4 = s.NF4, m = s.NF4 + s.NF5, LD = NF1 + m;
    s.T.assign(s.KM * (2 * NF1 + NF4), 0);
    s.FL.assign(NF1 * NF4, 0);
    s.CX.assign(NF1 * m, 0);
    s.G.assign(NF4 * NF4, 0);
    s.PD.assign(s.NF5 > 0 ? LD * LD : 0, 0);
    s.pivotsG.assign(NF4, 0);
    s.pivotsPD.assign(LD, 0);
    for (std::vector<double>* v : {&s.SCAL, &s.f}) v->assign(NF1, 0);
    for (std::vector<double>* v : {&s.c, &s.mu}) v->assign(m, 0);
    for (std::vector<double>* v : {&s.xPrev, &s.xCur, &s.xNext, &s.candidate}) v->assign(NF1 + NF4, 0);
    // Longer than the states because correctByAll uses it as the right-hand side for states,
    // constraints and invariants together.
    s.d.assign(LD, 0);
}

// Few columns for loose tolerances.
static int firstColumns(const CoreCall& call) {
    const MexxState& s = call.state.mexx;
    double smallest = 1;
    for (int i = 0; i < s.NF1; i++) smallest = std::min(smallest, call.RTOL[i] + call.ATOL[i]);
    // A smallest sum of 1e-6 gives 1.5 + 3.6 = 5.1, thus 5 columns. With KM = 12 the plan lies
    // between 3 and 10, which leaves columns beyond it.
    const int columns = int(1.5 - 0.6 * std::log10(smallest));
    return std::min(s.KM, std::max(3, std::min(s.KM - 2, columns)));
}

// Must run before start, because smallState divides by RTOL. The new value lies above the limit,
// so a further call does not raise it again.
static bool raiseTolerances(CoreCall& call, int NF1) {
    bool raised = false;
    for (int i = 0; i < NF1; i++) {
        if (call.RTOL[i] > 100 * UROUND) continue;
        call.RTOL[i] = 101 * UROUND;
        raised = true;
    }
    return raised;
}

static void start(CoreCall& call, int NF1) {
    MexxState& s = call.state.mexx;
    s = {};
    s.NF1 = NF1;
    s.NF4 = call.NF4;
    s.NF5 = call.NF5;
    const int MAXORD = call.intControl.MAXORD;
    // A column adds 2 to the order: MAXORD 8 allows 4 columns and 0 allows maxColumns. Fewer than
    // 2 columns would give no error estimate.
    s.KM = MAXORD == 0 ? MexxState::maxColumns : std::clamp(MAXORD / 2, 2, MexxState::maxColumns);
    s.KC = firstColumns(call);
    resize(s);
    for (int i = 0; i < NF1; i++) s.SCAL[i] = std::max(std::abs(call.Y[i]), smallState(call, i));
    s.H = call.realControl.H0 > 0 ? call.realControl.H0 : call.TOUT - call.T;
    integIntControl& counts = call.intControl;
    counts.steps = counts.evaluations = counts.jacobians = counts.rejected = counts.correctorFailures = 0;
}

// Returns whether the step ends at TOUT.
static bool limitStep(CoreCall& call, double near) {
    MexxState& s = call.state.mexx;
    const double rest = call.TOUT - call.T;
    s.H = std::min(s.H, s.HMAX);
    // Otherwise a rest no longer than near could be left over, so the step takes it in.
    if (s.H < rest - near) return false;
    s.H = rest;
    return true;
}

enum class Trial { accepted, inaccurate, shortened, modelFailed };

// By how much the square root of the error may still shrink with the columns to come, one more than planned.
static double possibleGain(const MexxState& s, bool planned) {
    // With 0 a step whose ERR is above 1 is given up at once: no column is left, or one more than
    // planned was tried.
    if (s.KK > s.KC || s.KK == s.KM) return 0;
    // With KC = 3 the next column has 8 substeps, so ERR up to 64 may still be mended; one column
    // earlier the limit is the square of 6 * 8, which is 2304.
    if (s.KK == s.KC) return substeps[s.KC + 1];
    return planned ? substeps[s.KC] * substeps[s.KC + 1] : 1e100;
}

// Computes columns until one is good enough. Any may be at the start and before TOUT, when the plan says
// little; later only the last ones are looked at.
static Trial tryStep(CoreCall& call, const CoreCallbacks& model, bool planned) {
    MexxState& s = call.state.mexx;
    const int firstJudged = !planned ? 2 : s.LASTREJ ? s.KC : std::max(2, s.KC - 1);
    for (s.KK = 1; s.KK <= s.KM; s.KK++) {
        const ColumnResult result = MEXX_column(call, model, s.KK);
        if (result == ColumnResult::modelFailed) return Trial::modelFailed;
        if (result == ColumnResult::rejected) return Trial::shortened;
        if (s.KK < firstJudged) continue;
        if (s.ERR <= 1) return Trial::accepted;
        const double gain = possibleGain(s, planned);
        // The gain is 0 at column KM, so the loop returns there at the latest and KK stays a valid
        // index.
        if (s.ERR > gain * gain) return Trial::inaccurate;
    }
    return Trial::inaccurate;
}

static void shortenStep(CoreCall& call, Trial trial) {
    MexxState& s = call.state.mexx;
    call.intControl.rejected++;
    s.NCONS++;
    s.LASTREJ = true;
    if (trial == Trial::shortened) return;
    // Only columns up to KK have HH and W from this attempt. W[1] is never set, hence the test for
    // KC > 2.
    s.KC = std::min(s.KC, s.KK);
    if (s.KC > 2 && s.W[s.KC - 1] < 0.9 * s.W[s.KC]) s.KC--;
    s.H = s.HH[s.KC];
}

// How far the projection has moved the result.
static double projectionDistance(CoreCall& call) {
    MexxState& s = call.state.mexx;
    for (int i = 0; i < s.NF1; i++) s.d[i] = s.candidate[i] - s.T[i];
    return MEXX_norm(call, s.d.data());
}

// Compares the work W of neighbouring columns and wants a gain of more than a tenth before it goes
// down. When KK is within the plan, W of 10 and 12 for KK - 1 and KK choose KK - 1, 10 and 11 keep
// KK, and 10 and 9 go on to KK + 1 as far as KM - 1 allows.
static int bestColumns(const MexxState& s) {
    const int KK = s.KK;
    const double* W = s.W.data();
    if (KK == 2) return s.LASTREJ ? 2 : 3;
    int KOPT = KK;
    if (KK > s.KC) {
        KOPT = KK > 3 && W[KK - 2] < 0.9 * W[KK - 1] ? KK - 2 : KK - 1;
        if (W[KK] < W[KOPT]) KOPT = std::min(KK, s.KM - 1);
    } else {
        if (W[KK - 1] < 0.9 * W[KK]) KOPT = KK - 1;
        if (W[KK] < W[KK - 1]) KOPT = std::min(KK + 1, s.KM - 1);
    }
    return KOPT;
}

static void planStep(MexxState& s) {
    const int KK = s.KK, KOPT = std::clamp(bestColumns(s), 2, s.KM);
    if (s.LASTREJ) {
        // After a rejection the plan may neither go beyond KK nor lengthen the step.
        s.KC = std::min(KOPT, KK);
        s.H = std::min(s.H, s.HH[s.KC]);
    } else {
        s.KC = KOPT;
        // Column KK + 1 has no HH of its own yet, so the step grows with the work: from column 3
        // to 4 by 24 / 16 = 1.5.
        s.H = KK < KOPT ? s.HH[KK] * columnWork(KK + 1) / columnWork(KK) : s.HH[KOPT];
    }
    s.LASTREJ = false;
}

static void acceptStep(CoreCall& call, bool last) {
    MexxState& s = call.state.mexx;
    s.NCONS = 0;
    // Taking TOUT itself avoids a rounded sum. T and noteStep need H before planStep replaces it.
    call.T = last ? call.TOUT : call.T + s.H;
    std::copy(s.candidate.begin(), s.candidate.end(), call.Y.begin());
    std::copy_n(s.T.begin() + s.NF1 + s.NF4, s.NF1, call.YP.begin());
    noteStep(call, s.H, 2 * s.KK);
    planStep(s);
}

// Nothing when the states fulfil the constraints, else what the call returns.
static std::optional<int> prepareStep(CoreCall& call, const CoreCallbacks& model, double t,
                                      std::vector<double>& y) {
    switch (MEXX_matrix(call, model, t, y)) {
    case Projection::done: return {};
    case Projection::noConvergence: return endCall(call, CallStatus::corrector);
    case Projection::singular: return endCall(call, CallStatus::singularMatrix);
    case Projection::modelFailed: return endFailedCall(call);
    }
    return {};
}

// The columns of a long step may all miss what happens in it.
static bool limitFirstStep(CoreCall& call, const CoreCallbacks& model) {
    MexxState& s = call.state.mexx;
    std::vector<double> YP(s.NF1), WT(s.NF1);
    for (int i = 0; i < s.NF1; i++) WT[i] = 1 / (call.RTOL[i] * s.SCAL[i] + call.ATOL[i]);
    if (!MEXX_slopes(call, model, call.T, call.Y.data(), YP.data())) return false;
    const std::optional<double> H =
        findFirstStep({call.T, s.H, call.Y, YP, WT}, [&](double t, const auto& y, auto& yp) {
            return MEXX_slopes(call, model, t, y.data(), yp.data());
        });
    s.H = H.value_or(s.H);
    return H.has_value();
}

static int advance(CoreCall& call, const CoreCallbacks& model) {
    MexxState& s = call.state.mexx;
    const double near = UROUND * std::max(1., std::abs(call.TOUT));
    for (int attempts = 1; call.TOUT - call.T > near; attempts++) {
        if (s.first) {
            if (const std::optional<int> ending = prepareStep(call, model, call.T, call.Y)) return *ending;
            if (call.realControl.H0 == 0 && !limitFirstStep(call, model)) return endFailedCall(call);
        }
        const bool last = limitStep(call, near), planned = !s.first && !last;
        // Comes after limitStep, since that may have shortened H so far that a tenth of it no
        // longer changes T.
        if (s.NCONS > 20 || call.T + 0.1 * s.H == call.T) return endCall(call, CallStatus::errorTests);
        // The attempts count within one call, and the first step and one that reaches TOUT are let
        // through.
        if (planned && attempts >= 500) return endCall(call, CallStatus::muchWork);
        s.first = false;
        call.intControl.steps++;
        const Trial trial = tryStep(call, model, planned);
        if (trial == Trial::modelFailed) return endFailedCall(call);
        if (trial != Trial::accepted) {
            shortenStep(call, trial);
            continue;
        }

        std::copy_n(s.T.begin(), s.NF1 + s.NF4, s.candidate.begin());
        // This also factors the matrices for the next step, so the call at the top of the loop is
        // needed for the first step only.
        if (const std::optional<int> ending = prepareStep(call, model, call.T + s.H, s.candidate))
            return *ending;
        const double ERRP = projectionDistance(call);
        if (!(ERRP <= 10)) {
            s.H *= std::max(0.45, 0.9 / ERRP);
            // H is shortened already, and Trial::shortened keeps shortenStep from replacing it by
            // a value of HH.
            shortenStep(call, Trial::shortened);
            continue;
        }
        acceptStep(call, last);
        if (call.INFO.askStepEvent && model.stepEvent()) return endCall(call, CallStatus::stepEvent);
        if (call.INFO.everyStep && call.T < call.TOUT) return endCall(call, CallStatus::stepTaken);
    }
    call.T = call.TOUT;
    return endCall(call, CallStatus::reached);
}

int MEXX_entry(CoreCall& call, const CoreCallbacks& model) {
    MexxState& s = call.state.mexx;
    const int NF1 = call.modelType == 0 ? call.NEQ : call.NF1;
    if (const InputFault fault = inputFault(call, NF1)) return refuse(call, fault);
    if (call.INFO.state == CallState::start || s.NF1 == 0) {
        // Stays 0 when the call ends before start, so that the next one starts afresh.
        s.NF1 = 0;
        if (*std::min_element(call.ATOL.begin(), call.ATOL.begin() + NF1) <= 0)
            return endCall(call, CallStatus::zeroWeight);
        const bool raised = raiseTolerances(call, NF1);
        start(call, NF1);
        if (raised) return endCall(call, CallStatus::tolerancesTooSmall);
    }
    // Without a given limit HMAX is at least the longest interval asked for since the start.
    s.HMAX = call.realControl.HMAX > 0 ? call.realControl.HMAX : std::max(s.HMAX, call.TOUT - call.T);
    const int result = advance(call, model);
    call.realControl.hNext = s.H;
    call.realControl.tReached = call.T;
    call.intControl.orderNext = 2 * s.KC;
    return result;
}
