/*
 * Corrects the predicted Y and YP until they satisfy the model at TN, and leaves the whole
 * correction in E. correctStep hands IDASSL models with inline equations to correctByModel, the
 * others to correctByNewton. There each round evaluates the residuals into DELTA, renews the
 * matrix if it is due, solves for a change and lets judge decide from its norm. JCALC, CJOLD and S
 * outlive the step, so that one matrix and its measured convergence can serve several steps.
 */
#include "integrators/bdf/corrector.h"
#include "integrators/bdf/constraints.h"
#include "integrators/bdf/history.h"
#include "integrators/bdf/iteration_matrix.h"
#include "integrators/error_norms.h"
#include <algorithm>
#include <cmath>

namespace {
struct Iterations {
    int M = 0;
    double PNORM;         // of the predicted unknowns
    double OLDNRM = 0;    // of the first change
    int slow = 0;         // that were tolerated
};
enum class Progress { converged, converging, diverging };
}    // namespace

// DASSL has patience with models in DAE form.
static bool isPatient(const CoreCall& call) { return call.method == Method::DASSL && call.modelType == 1; }

// Where first-order steps diverged often, small changes are let through.
static Progress judgeSlowRate(CoreCall& call, const Iterations& it, double RATE) {
    BdfState& s = call.state.bdf;
    if (call.method == Method::DASSL && it.M == 1 && s.K == 1) s.firstOrderDivergences++;
    // Example with damping: a first change of 0.005 lets the iteration go on. One of 0.00005 is
    // even accepted from the third change on, if RATE is below 1.1.
    if (!s.firstOrderDamped || 100 * it.OLDNRM > 1) return Progress::diverging;
    return it.M > 1 && 10000 * it.OLDNRM <= 1 && RATE < 1.1 ? Progress::converged : Progress::converging;
}

static Progress judge(CoreCall& call, Iterations& it, double DELNRM) {
    BdfState& s = call.state.bdf;
    // This comes before the first change is stored, so OLDNRM never holds DBL_MAX.
    if (DELNRM == DBL_MAX) return Progress::diverging;
    if (DELNRM <= 100 * UROUND * it.PNORM) return Progress::converged;
    if (it.M == 0) {
        it.OLDNRM = DELNRM;
        // With damping, S from earlier steps is not trusted to end the iteration after a single
        // change.
        if (s.firstOrderDamped) return Progress::converging;
    } else {
        // The mean factor per iteration since the first change: from 1 to 0.04 in two further
        // changes is 0.2. S becomes 0.2 / 0.8 = 0.25, and 0.25 * 0.04 = 0.01 passes the test
        // below.
        const double RATE = std::pow(DELNRM / it.OLDNRM, 1.0 / it.M);
        // The counter rises only for patient calls, as && stops before it otherwise. Nine slow
        // changes are tolerated; the tenth goes to judgeSlowRate.
        if (RATE > 0.9 && !(isPatient(call) && ++it.slow <= 9)) return judgeSlowRate(call, it, RATE);
        // S would be infinite or negative here, and a negative one would pass as converged.
        if (RATE >= 1) return Progress::converging;
        s.S = RATE / (1 - RATE);
    }
    return s.S * DELNRM <= 0.33 ? Progress::converged : Progress::converging;
}

static BdfResult renewMatrix(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    call.intControl.jacobians++;
    call.intControl.factorizations++;
    s.JCALC = MatrixAge::current;
    s.CJOLD = s.CJ;
    // The old S was measured with the old matrix. From 100, a first change must have a norm of at
    // most 0.0033 to be accepted at once.
    s.S = 100;
    const BdfResult result = call.method == Method::ODASSL ? RPDAC4(call, model) : RPDAZ8(call, model);
    if (result == BdfResult::done) s.NSF = 0;
    return result;
}

// Solves for the next change. Returns its norm.
static double changeUnknowns(CoreCall& call) {
    BdfState& s = call.state.bdf;
    // Equals 1 when CJ has not changed. If CJ rose from 10 to 30, the matrix is too small in its
    // CJ part, and the change is cut to 2 / (1 + 3) = 0.5.
    const double factor = 2 / (1 + s.CJ / s.CJOLD);    // for a matrix with another CJ
    for (double& residual : s.DELTA) residual *= factor;
    if (call.method == Method::ODASSL)
        solveWithConstraints(call);
    else
        RPDA_solve(call);

    // For IDASSL only the leading unknowns have a derivative that must move with them.
    const int differentiated = call.method == Method::IDASSL ? call.inlineStates : call.NEQ;
    for (int i = 0; i < call.NEQ; i++) {
        call.Y[i] -= s.DELTA[i];
        s.E[i] -= s.DELTA[i];
    }
    for (int i = 0; i < differentiated; i++) call.YP[i] -= s.CJ * s.DELTA[i];
    return RPDA_norm(call, s.DELTA.data());
}

// Rounds unknowns below 0 up, if they are near enough.
static BdfResult liftNegative(CoreCall& call) {
    BdfState& s = call.state.bdf;
    for (int i = 0; i < call.NEQ; i++) s.DELTA[i] = std::min(call.Y[i], 0.0);
    if (RPDA_norm(call, s.DELTA.data()) > 0.33) return BdfResult::diverged;
    // The lift goes into E, from which extendHistory takes it; Y keeps its value here. With one
    // unknown of -0.001 and weight 0.01 the norm is 0.1, and E grows by 0.001.
    for (int i = 0; i < call.NEQ; i++) s.E[i] -= s.DELTA[i];
    return BdfResult::done;
}

// Newton's method, with one matrix for as many steps as it serves.
static BdfResult correctByNewton(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    // A patient call with 10 unknowns gets 25 iterations, one with 500 gets 100.
    const int MAXIT = isPatient(call) ? std::clamp(call.NEQ, 25, 100) : 4;
    Iterations it{.PNORM = RPDA_norm(call, call.Y.data())};
    if (it.PNORM == DBL_MAX) return BdfResult::diverged;
    for (;;) {
        BdfResult result = evaluateResiduals(call, model, Purpose::step, s.DELTA.data());
        // The residuals must be there first, since differences are taken against DELTA.
        if (result == BdfResult::done && s.JCALC == MatrixAge::due) result = renewMatrix(call, model);
        if (result != BdfResult::done) return result;
        // Not before the matrix is formed: the differences by groups and by strips use E as work
        // space.
        if (it.M == 0) std::fill(s.E.begin(), s.E.end(), 0);

        const Progress progress = judge(call, it, changeUnknowns(call));
        if (progress == Progress::converged)
            return call.INFO.nonNegative && call.method != Method::ODASSL ? liftNegative(call)
                                                                          : BdfResult::done;
        // After a failure with an older matrix a retry with a new one may help; with a current one
        // it would only repeat the failure.
        if (progress == Progress::diverging || ++it.M == MAXIT)
            return s.JCALC == MatrixAge::current ? BdfResult::diverged : BdfResult::needsMatrix;
    }
}

static void describeStep(const CoreCall& call, InlineCorrector& c) {
    const BdfState& s = call.state.bdf;
    c.H = s.H;
    c.ALPHAS = -s.CJ * s.H;
    // InlineCorrector counts the slope the other way round, Y over YP. With CJ = 10, Y = 2 and YP
    // = 5, A is 2 - 0.1 * 5 = 1.5, so that Y = A + c.CJ * YP.
    c.CJ = 1 / s.CJ;
    c.CJOLD = 1 / s.CJOLD;
    c.S = s.S;
    c.JCALC = s.JCALC;
    for (int i = 0; i < c.count; i++) c.A[i] = call.Y[i] - c.CJ * call.YP[i];
    std::copy(s.WT.begin(), s.WT.end(), c.WT.begin());
    std::fill(c.error.begin(), c.error.end(), 0);
    c.status = InlineCorrector::solved;
}

// The model solves the step itself.
static BdfResult correctByModel(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    InlineCorrector& c = s.inlineCorrector;
    describeStep(call, c);
    // E keeps the predicted unknowns during the call, because the model may overwrite Y.
    std::copy_n(call.Y.begin(), call.NEQ, s.E.begin());
    call.intControl.evaluations++;
    const Evaluation result = model.RESI(c, s.TN, call.Y.data(), call.YP.data());
    if (result != Evaluation::done)
        return result == Evaluation::failed ? BdfResult::residualFailed : BdfResult::residualStopped;

    s.CJOLD = 1 / c.CJOLD;
    s.S = c.S;
    s.JCALC = c.JCALC;
    // Reads the prediction from E while replacing it by the correction, element by element.
    for (int i = 0; i < call.NEQ; i++) s.E[i] = c.error[i] != 0 ? c.error[i] : call.Y[i] - s.E[i];
    switch (c.status) {
    case InlineCorrector::solved: return BdfResult::done;
    case InlineCorrector::singular: return BdfResult::singular;
    case InlineCorrector::slow:
        return s.JCALC == MatrixAge::current ? BdfResult::diverged : BdfResult::needsMatrix;
    default: return BdfResult::diverged;
    }
}

BdfResult correctStep(CoreCall& call, const CoreCallbacks& model) {
    const bool byModel = call.method == Method::IDASSL && call.INFO.inlineModel;
    return byModel ? correctByModel(call, model) : correctByNewton(call, model);
}
