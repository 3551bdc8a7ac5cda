/*
 * Integrates stiff systems with a linearly implicit Runge-Kutta method, which solves linear
 * systems with the Jacobian instead of iterating. RPDOR1 checks the input, prepares the state on a
 * first call and hands over to advance, which finds slopes, Jacobian and error weights in this
 * order and lets takeStep repeat a step until its error is accepted. What must outlive a call sits
 * in call.state.grk4t, where known tells which derivatives are still valid. If an output cuts a
 * step very short, the point before it is kept and the next call goes on from there.
 */
#include "integrators/call_endings.h"
#include "integrators/error_norms.h"
#include "integrators/input_checks.h"
#include "integrators/methods.h"
#include "solvers/linpack.h"
#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

// Four stages, each solved with the matrix I / (GAMMA h) - J. The last one has the slopes of the third.
static constexpr double GAMMA = 0.231;
// A stage already has the size of h f, so no further factor h is applied. With J = 0 and a
// constant slope f the stages are h f times 1, -0.1716, 2.3843 and -0.2396, and the third argument
// moves by 1.0452 - 0.9618 * 0.1716 = 0.8802 of the step, which is its node.
static constexpr double nodes[] = {0, 0.462, 0.8802083333333334};
static constexpr double arguments[3][2] = {{}, {0.462}, {1.0452075959031895, 0.9617751501660563}};
// Row k weighs the stages before k on the right-hand side of stage k, where their sum is divided
// by h.
static constexpr double couplings[4][3] = {{},
                                           {-5.071675338776316},
                                           {6.020152728650809, 0.15975068467270248},
                                           {-1.8563436186860984, -8.505380858179802, -2.084075136023188}};
static constexpr double timeFactors[] = {1, -0.17155700325732898, 2.3843244137615325, -0.23961465182046704};
// For a constant slope these add the stages up to h f and the errorFactors add them up to 0, so
// that such a solution shows no error.
static constexpr double solutionWeights[] = {0.9141833654740184, 1.0683501417119239, 0.14263724795512756,
                                             0.2962835903571477};
static constexpr double errorFactors[] = {-0.5317978980775235, -0.7100095661256977, 0.20172786521684036,
                                          0.2962835903571477};

static InputFault toleranceFaultOfAnyState(const CoreCall& call) {
    if (const InputFault fault = toleranceFault(call)) return fault;
    for (int i = 0; i < call.NEQ; i++)
        if (call.RTOL[i] == 0 && call.ATOL[i] == 0) return {13};
    return {};
}

static InputFault inputFault(const CoreCall& call) {
    const Grk4tState& s = call.state.grk4t;
    const bool starts = call.INFO.state == CallState::start;
    const double T = call.T, TOUT = call.TOUT, TSTOP = call.realControl.TSTOP;
    // Only the sign counts. On a first call start has not set the stored direction yet, so it
    // comes from the times, and the last check cannot fail then.
    const double direction = starts ? TOUT - T : s.direction;
    if (call.INFO.state == CallState::failed) return {21};
    if (call.NEQ <= 0) return {2, {}, {call.NEQ}};
    if (const InputFault fault = toleranceFaultOfAnyState(call)) return fault;
    if (!starts && !s.started) return {28};
    // With T = 0, TOUT = 2 and TSTOP = 1 the product is 2 * -1: the output lies beyond TSTOP. A
    // TOUT equal to T or TSTOP gives 0 and passes.
    if (call.INFO.keepTSTOP && (TOUT - T) * (TSTOP - TOUT) < 0) return {9, {TSTOP, TOUT}};
    if (call.INFO.keepTSTOP && (TSTOP - T) * direction < 0) return {15, {TSTOP, T}};
    if ((TOUT - T) * direction < 0) return {27, {TOUT}};
    return {};
}

static void start(CoreCall& call) {
    Grk4tState& s = call.state.grk4t;
    const size_t n = call.NEQ;
    // Clearing also sets H to 0, which makes advance ask firstStep, and known to nothing, so that
    // no derivatives of an earlier run are used.
    s = {};
    s.started = true;
    s.direction = call.TOUT >= call.T ? 1 : -1;
    for (std::vector<double>* v : {&s.YBACK, &s.f, &s.ft, &s.argument, &s.weights, &s.error}) v->assign(n, 0);
    for (std::vector<double>* v : {&s.J, &s.matrix}) v->assign(n * n, 0);
    s.k.assign(4 * n, 0);
    s.pivots.assign(n, 0);
    integIntControl& counts = call.intControl;
    counts.steps = counts.evaluations = counts.jacobians = counts.factorizations = counts.rejected = 0;
}

static bool evaluate(CoreCall& call, const CoreCallbacks& model, Purpose purpose, double t, const double* y,
                     double* yp) {
    call.intControl.evaluations++;
    return model.F(purpose, t, y, yp) == Evaluation::done;
}

static bool findSlopes(CoreCall& call, const CoreCallbacks& model) {
    Grk4tState& s = call.state.grk4t;
    // Raising known claims the earlier values as well, so slopes, Jacobian and time derivative
    // must be found in this order. They stay valid until acceptStep moves the point on.
    if (s.known >= Grk4tState::slopes) return true;
    if (!evaluate(call, model, Purpose::step, call.T, call.Y.data(), s.f.data())) return false;
    s.known = Grk4tState::slopes;
    return true;
}

static bool formDifferences(CoreCall& call, const CoreCallbacks& model) {
    Grk4tState& s = call.state.grk4t;
    s.argument = call.Y;
    for (int j = 0; j < call.NEQ; j++) {
        // The change points away from zero, so that y keeps its sign: -2 becomes -2.0000002, and 0
        // becomes 1e-9.
        const double y = call.Y[j], change = std::max(1e-9, 1e-7 * std::abs(y));
        s.argument[j] += y < 0 ? -change : change;
        double* column = s.J.data() + size_t(j) * call.NEQ;
        if (!evaluate(call, model, Purpose::jacobian, call.T, s.argument.data(), column)) return false;
        // Divides by the difference that is left after rounding, not by the intended change.
        for (int i = 0; i < call.NEQ; i++) column[i] = (column[i] - s.f[i]) / (s.argument[j] - y);
        s.argument[j] = y;
    }
    return true;
}

static bool askForJacobian(CoreCall& call, const CoreCallbacks& model) {
    std::vector<double>& J = call.state.grk4t.J;
    // Elements that the model does not write then count as 0 instead of keeping values from an
    // earlier point.
    std::fill(J.begin(), J.end(), 0);
    return model.JAC(call.T, call.Y.data(), nullptr, 0, J.data(), call.NEQ) == Evaluation::done;
}

static bool findJacobian(CoreCall& call, const CoreCallbacks& model) {
    Grk4tState& s = call.state.grk4t;
    if (s.known >= Grk4tState::jacobian) return true;
    if (!(call.INFO.useJAC ? askForJacobian(call, model) : formDifferences(call, model))) return false;
    call.intControl.jacobians++;
    s.known = Grk4tState::jacobian;
    return true;
}

// By a difference over a small part of the step, on the side of T that may be evaluated.
static bool findTimeDerivative(CoreCall& call, const CoreCallbacks& model, double hs) {
    Grk4tState& s = call.state.grk4t;
    if (s.known >= Grk4tState::timeDerivative) return true;
    // A step of 0.1 gives a change of 1e-8, steps below 0.01 give the least one of 1e-9. Later
    // attempts from the same point reuse the result, whatever their size.
    double change = s.direction * std::max(1e-9, 1e-7 * std::abs(hs));
    if (call.INFO.keepTSTOP && (call.T + change - call.realControl.TSTOP) * s.direction > 0) change = -change;
    if (!evaluate(call, model, Purpose::step, call.T + change, call.Y.data(), s.ft.data())) return false;
    for (int i = 0; i < call.NEQ; i++) s.ft[i] = (s.ft[i] - s.f[i]) / change;
    s.known = Grk4tState::timeDerivative;
    return true;
}

// False with the status that ends the call.
static bool findWeights(CoreCall& call, CallStatus& status) {
    Grk4tState& s = call.state.grk4t;
    // Until the last loop the weights are the errors allowed, afterwards their reciprocals. The
    // limit is about 3.16e-11: if the largest weight is 1e-12, the tolerances are raised by a
    // factor of 31.6 and the call ends.
    const double smallest = 1e-7 * std::sqrt(1e-7);
    const int weightless = errorWeights(call, call.Y.data(), s.weights.data());
    const double largest = *std::max_element(s.weights.begin(), s.weights.end());
    if (weightless >= 0) {
        call.intControl.worstState = weightless;
        status = CallStatus::zeroWeight;
        return false;
    }
    if (largest < smallest) {
        const double factor = call.realControl.toleranceFactor = smallest / largest;
        for (double& tolerance : call.RTOL) tolerance *= factor;
        for (double& tolerance : call.ATOL) tolerance *= factor;
        status = CallStatus::tolerancesTooSmall;
        return false;
    }
    for (double& weight : s.weights) weight = 1 / weight;
    return true;
}

// From the size of the Jacobian and the times.
static double firstStep(const CoreCall& call, double near) {
    const Grk4tState& s = call.state.grk4t;
    if (call.realControl.H0 != 0) return s.direction * std::abs(call.realControl.H0);
    double largestColumn = 0, largestRow = 0;
    for (int i = 0; i < call.NEQ; i++) {
        double column = 0, row = 0;
        for (int j = 0; j < call.NEQ; j++) {
            column += std::abs(s.J[size_t(i) * call.NEQ + j]);
            row += std::abs(s.J[size_t(j) * call.NEQ + i]);
        }
        largestColumn = std::max(largestColumn, column);
        largestRow = std::max(largestRow, row);
    }
    // The root of the largest column sum times the largest row sum bounds the norm of J. With T =
    // 0, TOUT = 1 and sums of 400 and 100, Q is max(100, 200) and the step 0.005.
    const double Q = std::max(100 / std::max(std::abs(call.T), std::abs(call.TOUT)),
                              std::sqrt(largestColumn * largestRow));
    return s.direction * std::max(1 / Q, 10 * near);
}

// An HMAX of 0 sets no limit. With 1 left to TSTOP, h = 1.2 becomes 1 and h = 0.9 becomes 0.5,
// which avoids a tiny last step, while h = 0.4 stays.
static double limitedStep(const CoreCall& call, double h) {
    const double direction = call.state.grk4t.direction, HMAX = std::abs(call.realControl.HMAX),
                 rest = call.realControl.TSTOP - call.T;
    if (HMAX > 0 && std::abs(h) > HMAX) h = direction * HMAX;
    if (!call.INFO.keepTSTOP) return h;
    if ((h - rest) * direction > 0) return rest;
    return (2 * h - rest) * direction > 0 ? rest / 2 : h;
}

// dgefa overwrites the matrix with its factors, so it is built anew for each hs, and J survives
// for further attempts. A zero pivot gives false, and takeStep tries a shorter step, which changes
// the diagonal.
static bool factorMatrix(CoreCall& call, double hs) {
    Grk4tState& s = call.state.grk4t;
    const size_t n = call.NEQ;
    for (size_t i = 0; i < n * n; i++) s.matrix[i] = -s.J[i];
    for (size_t i = 0; i < n; i++) s.matrix[i * (n + 1)] += 1 / (GAMMA * hs);
    int info;
    dgefa(s.matrix.data(), call.NEQ, call.NEQ, s.pivots.data(), info);
    call.intControl.factorizations++;
    return info == 0;
}

// Adds to what sum holds, so callers fill it first: with Y for a new state, with 0 for couplings
// and errors.
static void addStages(const CoreCall& call, const double* factors, int count, double* sum) {
    for (int j = 0; j < count; j++) {
        const double *stage = call.state.grk4t.k.data() + size_t(j) * call.NEQ, factor = factors[j];
        for (int i = 0; i < call.NEQ; i++) sum[i] += factor * stage[i];
    }
}

static bool computeStages(CoreCall& call, const CoreCallbacks& model, double hs) {
    Grk4tState& s = call.state.grk4t;
    std::vector<double>& slopes = s.error;    // free until the error is known
    slopes = s.f;
    for (int k = 0; k < 4; k++) {
        // The first stage takes the slopes at T and the last one finds those of the third still in
        // place, so an attempt costs two evaluations here.
        if (k == 1 || k == 2) {
            s.argument = call.Y;
            addStages(call, arguments[k], k, s.argument.data());
            const double t = call.T + nodes[k] * hs;
            if (!evaluate(call, model, Purpose::step, t, s.argument.data(), slopes.data())) return false;
        }
        double* stage = s.k.data() + size_t(k) * call.NEQ;
        std::fill_n(stage, call.NEQ, 0);
        addStages(call, couplings[k], k, stage);
        for (int i = 0; i < call.NEQ; i++)
            stage[i] = slopes[i] / GAMMA + stage[i] / hs + timeFactors[k] * hs * s.ft[i];
        // The right-hand side is replaced by the stage. With J = 0 the first one becomes GAMMA h *
        // f / GAMMA = h f, apart from the time term.
        dgesl(s.matrix.data(), call.NEQ, call.NEQ, s.pivots.data(), stage, 0);
    }
    return true;
}

static double errorNorm(CoreCall& call) {
    Grk4tState& s = call.state.grk4t;
    // The slopes of the last stage still lie here.
    std::fill(s.error.begin(), s.error.end(), 0);
    addStages(call, errorFactors, 4, s.error.data());
    int worst = 0;
    for (int i = 1; i < call.NEQ; i++)
        if (std::abs(s.error[i] * s.weights[i]) > std::abs(s.error[worst] * s.weights[worst])) worst = i;
    call.intControl.worstState = worst;
    return rmsNorm(call.NEQ, s.error.data(), s.weights.data());
}

// The next call goes on from here, not from the output.
static void keepPoint(CoreCall& call) {
    // Must run before T and Y change. known stays as it is, because f, J and ft belong to the
    // point that is kept.
    Grk4tState& s = call.state.grk4t;
    s.goesBack = true;
    s.TBACK = call.T;
    s.YBACK = call.Y;
}

static void exchangePoints(CoreCall& call) {
    std::swap(call.T, call.state.grk4t.TBACK);
    std::swap(call.Y, call.state.grk4t.YBACK);
}

// A step of which TOUT has left little is only taken for the output.
static void acceptStep(CoreCall& call, double h, double hs, double FAC) {
    Grk4tState& s = call.state.grk4t;
    const double full = std::abs(h), taken = std::abs(hs);
    if (taken <= 0.2 * full) {
        keepPoint(call);
    } else {
        s.rejected = false;
        s.known = Grk4tState::nothing;
    }
    if (taken < 0.8 * full) s.cutSteps++;

    // A short cut step may have a small error just because it is short, so the planned size stays
    // unless the error speaks against it. With h = 1, hs = 0.5 and FAC = 0.8 the next size is
    // max(0.625, 0.4) = 0.625; with FAC = 0.4 it stays 1.
    if (hs == h)
        s.H = hs / FAC;
    else
        s.H = taken < full * FAC ? s.direction * std::max(taken / FAC, full / 2.5) : h;
    // T + hs may miss TOUT by a rounding error, and advance compares the two exactly.
    call.T = hs == call.TOUT - call.T ? call.TOUT : call.T + hs;
    addStages(call, solutionWeights, 4, call.Y.data());
    call.intControl.steps++;
    noteStep(call, hs, 4);
}

// Nothing after an accepted step, else what the call returns.
static std::optional<int> takeStep(CoreCall& call, const CoreCallbacks& model, double h, int& stepsOfCall) {
    Grk4tState& s = call.state.grk4t;
    const bool first = s.H == 0;    // the search for its size does not count
    for (;;) {
        if (stepsOfCall > 500) return endCall(call, CallStatus::muchWork);
        // So small a step hardly moves T any more; repeated rejections or singular matrices end
        // here.
        if (call.T + 0.1 * h == call.T) return endCall(call, CallStatus::errorTests);
        h = limitedStep(call, h);
        const double rest = call.TOUT - call.T;
        const bool cut = std::abs(h) > std::abs(rest);
        const double hs = cut ? rest : h;
        if (!factorMatrix(call, hs)) {
            h = 0.75 * hs;
            continue;
        }
        if (!findTimeDerivative(call, model, hs) || !computeStages(call, model, hs))
            return endFailedCall(call);

        const double ERR = errorNorm(call);
        // The next size is hs / FAC: ERR = 16 gives 2 / 0.9 = 2.22 and a step 0.45 times as long.
        // The bounds allow growth by 2.5 at most, and none after a rejection. An accepted cut step
        // keeps FAC unbounded, as acceptStep weighs it against the planned size.
        double FAC = std::pow(ERR, 0.25) / 0.9;
        if (!cut || ERR > 1) FAC = std::clamp(FAC, s.rejected ? 1 : 0.4, 2.5);
        if (ERR <= 1 || !first) stepsOfCall++;
        if (ERR <= 1) {
            acceptStep(call, h, hs, FAC);
            return {};
        }
        if (!first) call.intControl.rejected++;
        s.rejected = true;
        h = hs / FAC;
    }
}

static bool wantsEvent(const CoreCall& call, const CoreCallbacks& model) {
    return call.INFO.askStepEvent && model.stepEvent();
}

// TOUT is too near for a step.
static int passTOUT(CoreCall& call, const CoreCallbacks& model) {
    Grk4tState& s = call.state.grk4t;
    // Comes before the slide, so that the next call starts from the computed point and hLast can
    // be taken from TBACK.
    keepPoint(call);
    if (!slideToTOUT(call, s.f.data())) return endCall(call, CallStatus::errorTests);
    call.realControl.hLast = call.T - s.TBACK;
    return endCall(call, wantsEvent(call, model) ? CallStatus::stepEvent : CallStatus::interpolated);
}

// Most steps are cut by outputs: said once.
static bool hasDenseOutput(CoreCall& call) {
    Grk4tState& s = call.state.grk4t;
    const int attempts = call.intControl.steps + call.intControl.rejected;
    // With 11 cut steps, 12 attempts are enough to say so (11 > 10.8), 13 are not (11 < 11.7).
    if (s.denseOutput || s.cutSteps <= 10 || s.cutSteps <= 0.9 * attempts) return false;
    return s.denseOutput = true;
}

static int advance(CoreCall& call, const CoreCallbacks& model) {
    Grk4tState& s = call.state.grk4t;
    // lastOutput is read before the exchange, so it is the time that the caller saw last, not the
    // point where the integration goes on.
    const double near = 1e-12 * std::max(std::abs(call.T), std::abs(call.TOUT)), lastOutput = call.T;
    if (s.goesBack) {
        s.goesBack = false;
        exchangePoints(call);
    }
    for (int stepsOfCall = 0;;) {
        // The slopes are needed by passTOUT, which slides along them, and the Jacobian by
        // firstStep, so both must be there before these calls.
        if (!findSlopes(call, model)) return endFailedCall(call);
        if (std::abs(call.TOUT - call.T) <= near) return passTOUT(call, model);
        if (!findJacobian(call, model)) return endFailedCall(call);
        CallStatus status;
        if (!findWeights(call, status)) return endCall(call, status);
        const double h = s.H != 0 ? s.H : firstStep(call, near);
        if (const std::optional<int> ending = takeStep(call, model, h, stepsOfCall)) return *ending;
        if ((call.T - lastOutput) * s.direction <= 0)
            continue;    // nothing happens before an output any more

        if (wantsEvent(call, model)) return endCall(call, CallStatus::stepEvent);
        if (hasDenseOutput(call)) return endCall(call, CallStatus::denseOutput);
        if (call.T == call.TOUT)
            return endCall(call, s.goesBack ? CallStatus::interpolated : CallStatus::reached);
        if (call.INFO.everyStep) return endCall(call, CallStatus::stepTaken);
    }
}

int RPDOR1(CoreCall& call, const CoreCallbacks& model) {
    if (const InputFault fault = inputFault(call)) return refuse(call, fault);
    if (call.INFO.state == CallState::start) start(call);
    const double lastOutput = call.T;
    const int result = advance(call, model);
    // Whatever ends a call before the last output, time does not run backwards.
    if ((call.T - lastOutput) * call.state.grk4t.direction < 0) {
        // T can only lie before the last output if advance went back, and then TBACK still holds
        // that output. If the output was at 1 and the call failed at 0.9, T becomes 1 again and
        // the next call goes on from 0.9.
        exchangePoints(call);
        call.state.grk4t.goesBack = true;
    }
    call.realControl.hNext = call.state.grk4t.H;
    call.realControl.tReached = call.T;
    return result;
}
