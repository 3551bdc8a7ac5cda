/*
 * Integrates with explicit Runge-Kutta pairs; the table given to integrate is all that sets the
 * two entries apart. After the checks advance evaluates the start and picks a first step, and
 * takeSteps repeats computeStep and errorRatio, followed by a reduction or by acceptStep and
 * chooseStep. Stage 0 must hold the derivatives at T and Y before an attempt, so acceptStep renews
 * it, as advance does after a slide to TOUT. A rejected step leaves T and Y alone and is repeated
 * with a smaller H. Steps are fitted to end on TOUT, and nothing is interpolated.
 */
#include "integrators/call_endings.h"
#include "integrators/dopri/tables.h"
#include "integrators/error_norms.h"
#include "integrators/input_checks.h"
#include "integrators/methods.h"
#include <algorithm>
#include <cmath>

// The tolerances of the first state hold for all.

static constexpr double smallestRTOL = 3 * UROUND;

static double smallestStep(double t) { return 26 * UROUND * std::abs(t); }

static double* stage(CoreCall& call, int k) { return call.state.dopri.stages.data() + size_t(k) * call.NEQ; }

static bool evaluate(CoreCall& call, const CoreCallbacks& model, double t, const double* y, int k) {
    call.intControl.evaluations++;
    return model.F(Purpose::step, t, y, stage(call, k)) == Evaluation::done;
}

static InputFault inputFault(const CoreCall& call, bool continues) {
    const DopriState& s = call.state.dopri;
    const double RTOL = call.RTOL[0], ATOL = call.ATOL[0];
    if (call.NEQ < 1) return {2, {}, {call.NEQ}};
    if (RTOL < 0) return {6};
    if (ATOL < 0) return {7};
    if (!continues) return {};
    if (call.TOUT == call.T && call.IDID != CallStatus::tolerancesTooSmall) return {25, {call.T}};
    // After these failures only larger tolerances help.
    if (call.IDID == CallStatus::zeroWeight && ATOL == 0) return {21};
    // It is enough to raise one of the two tolerances above that of the failed call.
    if (call.IDID == CallStatus::errorTests && RTOL <= s.RTOL && ATOL <= s.ATOL) return {21};
    return {};
}

static void reset(CoreCall& call, const RungeKuttaPair& pair) {
    DopriState& s = call.state.dopri;
    s.stages.assign(size_t(pair.stages) * call.NEQ, 0);
    for (std::vector<double>* v : {&s.argument, &s.solution, &s.error}) v->assign(call.NEQ, 0);
    // HOLD of 0 tells chooseStep that there is no earlier step to predict from.
    s.HOLD = s.ERROLD = 0;
    s.crowdedCalls = 0;
    call.intControl.steps = call.intControl.evaluations = call.intControl.rejected = 0;
}

// As long as the slopes allow if the error grows with the full power of the step.
static double firstStep(CoreCall& call, const RungeKuttaPair& pair) {
    const double* slopes = stage(call, 0);
    const double distance = std::abs(call.TOUT - call.T);
    double H = distance;
    bool weighted = false;
    for (int i = 0; i < call.NEQ; i++) {
        const double TOL = call.RTOL[0] * std::abs(call.Y[i]) + call.ATOL[0], slope = std::abs(slopes[i]);
        if (!(TOL > 0)) continue;
        weighted = true;
        // H only shrinks, so the strictest state decides. With order 5, a TOL of 1e-6 and a slope
        // of 10 it becomes the fifth root of 1e-7, about 0.04.
        if (std::pow(H, pair.order) * slope > TOL) H = std::pow(TOL / slope, 1. / pair.order);
    }
    // The distance takes part so that the lower limit is not 0 for a start at T = 0.
    return std::max(weighted ? H : 0, smallestStep(std::max(std::abs(call.T), distance)));
}

// A step that comes near TOUT ends on it, and one that would leave a short rest goes half way.
static bool fitStep(CoreCall& call) {
    DopriState& s = call.state.dopri;
    const double distance = call.TOUT - call.T;
    if (std::abs(distance) >= 2 * std::abs(s.H)) return false;
    // With H = 0.1 a distance of 0.11 is covered in one stretched step, 0.15 is halved into 0.075,
    // and from 0.2 on H stays as it is.
    const bool last = std::abs(distance) <= std::abs(s.H) / 0.9;
    s.H = last ? distance : distance / 2;
    return last;
}

static void combineStages(CoreCall& call, const double* factors, int count, double* sum) {
    std::fill_n(sum, call.NEQ, 0);
    for (int k = 0; k < count; k++) {
        // Besides saving work this keeps an infinite slope from making NaN out of a factor of 0.
        if (factors[k] == 0) continue;
        const double *slopes = stage(call, k), factor = factors[k];
        for (int i = 0; i < call.NEQ; i++) sum[i] += factor * slopes[i];
    }
}

// y serves as work space for the sum first, so it must not be call.Y.
static void advanceState(CoreCall& call, const double* factors, int count, double* y) {
    combineStages(call, factors, count, y);
    for (int i = 0; i < call.NEQ; i++) y[i] = call.Y[i] + call.state.dopri.H * y[i];
}

static bool computeStep(CoreCall& call, const CoreCallbacks& model, const RungeKuttaPair& pair) {
    DopriState& s = call.state.dopri;
    // Stage 0 is already there, and stage k needs only the k stages before it.
    for (int k = 1; k < pair.stages; k++) {
        advanceState(call, pair.coefficients[k], k, s.argument.data());
        if (!evaluate(call, model, call.T + pair.nodes[k] * s.H, s.argument.data(), k)) return false;
    }
    advanceState(call, pair.weights, pair.stages, s.solution.data());
    // Limits a pair to 13 stages. The sum is formed without H, which errorRatio multiplies in.
    double errorWeights[13];
    for (int k = 0; k < pair.stages; k++) errorWeights[k] = pair.weights[k] - pair.lowerWeights[k];
    combineStages(call, errorWeights, pair.stages, s.error.data());
    return true;
}

// The largest error in units of what is tolerated; below 0 if a state has no tolerance.
static double errorRatio(const CoreCall& call) {
    const DopriState& s = call.state.dopri;
    // Together with the SCALE at the end this divides the error by RTOL times the mean size of the
    // state plus ATOL. With RTOL 1e-3, ATOL 1e-6 and a state near 1, an error of 5e-4 gives 5e-4 /
    // 1.001e-3, about 0.5. RTOL is not 0 here, since integrate ends a call that comes with so
    // small a value.
    const double SCALE = 2 / call.RTOL[0], AE = SCALE * call.ATOL[0];
    double largest = 0;
    for (int i = 0; i < call.NEQ; i++) {
        const double ET = std::abs(call.Y[i]) + std::abs(s.solution[i]) + AE;
        if (ET <= 0) return -1;
        const double ratio = std::abs(s.H * s.error[i]) / ET;
        if (!(ratio <= largest)) largest = boundedNorm(ratio);
    }
    return boundedNorm(SCALE * largest);
}

static double reduction(const RungeKuttaPair& pair, double ratio) {
    // With order 5 a ratio of 32 gives 0.9 / 2 = 0.45; a ratio of 1e5 would give 0.09 and is held
    // to 0.1.
    return std::max(0.1, 0.9 / std::pow(ratio, 1. / pair.order));
}

static bool acceptStep(CoreCall& call, const CoreCallbacks& model, const RungeKuttaPair& pair, bool last) {
    DopriState& s = call.state.dopri;
    // Adding H could miss TOUT by a rounding error, and the next call compares T with it.
    call.T = last ? call.TOUT : call.T + s.H;
    std::copy(s.solution.begin(), s.solution.end(), call.Y.begin());
    call.intControl.steps++;
    noteStep(call, s.H, pair.order);
    // Pairs whose last stage is the derivative at the new state save this evaluation by copying it
    // to stage 0.
    if (!pair.endsWithDerivative) return evaluate(call, model, call.T, call.Y.data(), 0);
    std::copy_n(stage(call, pair.stages - 1), call.NEQ, stage(call, 0));
    return true;
}

// Predicts the next error from the last two.
static void chooseStep(CoreCall& call, const RungeKuttaPair& pair, double ratio, bool rejected) {
    DopriState& s = call.state.dopri;
    const double exponent = 1. / pair.order, E = std::max(ratio, pair.smallestErrorRatio);
    double S;
    if (s.HOLD == 0) {
        S = ratio > pair.smallestErrorRatio ? 0.9 / std::pow(ratio, exponent) : pair.growthAfterFirstStep;
    } else {
        // An RTOL of 1e-6 makes c = 0.6; with two equal steps and both errors at 0.3 the power is
        // taken of 2, so order 5 lets the step grow by about 1.15. The limit of 0.1 keeps c
        // positive for large RTOL.
        const double c = -0.1 * std::log10(std::min(call.RTOL[0], 0.1));
        S = std::min(10., std::abs(s.H / s.HOLD) * std::pow(c * s.ERROLD / (E * E), exponent));
    }
    // Right after a rejection the step may not grow.
    if (rejected) S = std::min(S, 1.);
    s.HOLD = s.H;
    s.ERROLD = E;
    s.H = std::copysign(std::max(S * std::abs(s.H), smallestStep(call.T)), s.H);
}

static int takeSteps(CoreCall& call, const CoreCallbacks& model, const RungeKuttaPair& pair) {
    DopriState& s = call.state.dopri;
    const int stepsBefore = call.intControl.steps;
    bool last = fitStep(call), rejected = false;
    for (;;) {
        // Only accepted steps of this call count; rejected ones are limited by the smallest step
        // below.
        if (call.intControl.steps - stepsBefore > 500) return endCall(call, CallStatus::muchWork);
        if (!computeStep(call, model, pair)) return endFailedCall(call);
        const double ratio = errorRatio(call);
        if (ratio < 0) return endCall(call, CallStatus::zeroWeight);
        if (ratio > 1) {
            call.intControl.rejected++;
            rejected = true;
            // The reduced step no longer reaches TOUT, so T must not be set to it.
            last = false;
            s.H *= reduction(pair, ratio);
            if (std::abs(s.H) <= smallestStep(call.T)) return endCall(call, CallStatus::errorTests);
            continue;
        }
        if (!acceptStep(call, model, pair, last)) return endFailedCall(call);
        chooseStep(call, pair, ratio, rejected);
        // Asked before the test for TOUT, so that an event after the last step is not lost.
        if (call.INFO.askStepEvent && model.stepEvent()) return endCall(call, CallStatus::stepEvent);
        if (last) return endCall(call, CallStatus::reached);
        if (call.INFO.everyStep) return endCall(call, CallStatus::stepTaken);
        last = fitStep(call);
        rejected = false;
    }
}

static int advance(CoreCall& call, const CoreCallbacks& model, const RungeKuttaPair& pair) {
    DopriState& s = call.state.dopri;
    if (!s.started) {
        reset(call, pair);
        if (!evaluate(call, model, call.T, call.Y.data(), 0)) return endFailedCall(call);
        if (call.TOUT == call.T) {    // the next call starts
            call.IDID = CallStatus::reached;
            return 0;
        }
        s.H = firstStep(call, pair);
        s.started = true;
    }

    const double distance = call.TOUT - call.T;
    // firstStep gives a size without direction, and TOUT may also lie on the other side than in
    // the call before.
    s.H = std::copysign(s.H, distance);
    // Counts calls whose TOUT cuts the step to half or less. The comparison with exactly 100
    // reports this once and lets later calls go on.
    if (std::abs(s.H) >= 2 * std::abs(distance) && ++s.crowdedCalls == 100)
        return endCall(call, CallStatus::denseOutput);
    if (std::abs(distance) > smallestStep(call.T)) return takeSteps(call, model, pair);
    if (!slideToTOUT(call, stage(call, 0))) return endCall(call, CallStatus::errorTests);
    // The state has moved without a step, so stage 0 is renewed for the next call.
    if (!evaluate(call, model, call.T, call.Y.data(), 0)) return endFailedCall(call);
    return endCall(call, CallStatus::reached);
}

static int integrate(CoreCall& call, const CoreCallbacks& model, const RungeKuttaPair& pair) {
    DopriState& s = call.state.dopri;
    if (call.INFO.state == CallState::failed) return refuse(call, {21});
    const bool continues = call.INFO.state == CallState::resume && s.started;
    if (const InputFault fault = inputFault(call, continues)) return refuse(call, fault);
    s.started = continues;
    s.RTOL = call.RTOL[0];
    s.ATOL = call.ATOL[0];

    // RTOL is raised for the caller to see, and the call ends before any evaluation; the next one
    // can go on with it.
    if (call.RTOL[0] < smallestRTOL) {
        call.RTOL[0] = smallestRTOL;
        return endCall(call, CallStatus::tolerancesTooSmall);
    }
    const int result = advance(call, model, pair);
    call.realControl.hNext = s.H;
    call.realControl.tReached = call.T;
    return result;
}

// The stages are sized at the start for the pair in use, so a run is continued through the entry
// that began it.
int RPDOL1(CoreCall& call, const CoreCallbacks& model) { return integrate(call, model, DOPRI5); }
int RPDOM1(CoreCall& call, const CoreCallbacks& model) { return integrate(call, model, DOPRI8); }
