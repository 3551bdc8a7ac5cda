/*
 * Solves a nonlinear system without calling its equations: QarNLcore runs from phase to phase
 * until it needs an evaluation, puts the request in s.mode and returns. The next call resumes by
 * that mode, raised by Ask::failed if the evaluation failed; mode 0 ends the solve. A point leads
 * to a Jacobian, its factors, a step, a trial and a verdict, then to another step or a new
 * Jacobian. All state lives in Solve, and its work arrays keep their meaning across calls.
 * Residuals stay scaled from the factoring until a new Jacobian or the end.
 */
#include "messages/log.h"
#include "messages/text_format.h"
#include "solvers/nonlinear/linear_algebra.h"
#include "solvers/nonlinear/solve.h"
#include "solvers/solver_hooks.h"
#include <algorithm>
#include <cfloat>
#include <cmath>

namespace nonlinear {

// Powell's hybrid method: steps between the gradient and the Gauss-Newton direction within a trust region, on
// QR factors that rank-one updates keep up to date between the Jacobians.

static const double firstStepBound = 100;

void debugLine(const char* text, double value) { simConsoleWrite(clocSprintf("%s %.16G", text, value)); }

Phase ask(Solve& s, int mode) {
    s.mode = mode;
    return Phase::callersTurn;
}

// In debug mode a solve without success first goes through a scan, so mode 0 does not follow at
// once.
Phase finish(Solve& s, int info) {
    s.info = info;
    if (info != 1 && s.debug()) return startScan(s, false);
    return ask(s, 0);
}

double residualNorm(int n, const double* f) {
    const double norm = QarNLnorm(n, f);
    // The comparison is false for NaN too, so both NaN and infinity become the largest finite
    // norm, which later tests can compare.
    return norm <= DBL_MAX ? norm : DBL_MAX;
}

void scaleResiduals(Solve& s) {
    for (int i = 0; i < s.n; i++) s.f[i] *= s.rscale[i];
    s.fnorm = residualNorm(s.n, s.f);
}

void unscaleResiduals(Solve& s) {
    for (int i = 0; i < s.n; i++) s.f[i] /= s.rscale[i];
}

// result = Q' f
static void multiplyByQ(const Solve& s, const double* f, double* result) {
    // Holds only after qform has turned s.jac into Q; before, it contains the Householder vectors.
    for (int j = 0; j < s.n; j++) {
        const double* column = s.jac + j * std::ptrdiff_t(s.n);
        double sum = 0;
        for (int i = 0; i < s.n; i++) sum += column[i] * f[i];
        result[j] = sum;
    }
}

// ---- Start ----

static void clearState(Solve& s) {
    bool restart = s.mode >= -40 && s.mode <= -20;
    // Written with a negation so that a NaN counts as missing. Mode -10 then keeps the given
    // residuals but gets a new Jacobian.
    if (restart && !(s.rscale[0] > 0)) {    // no solve that it could go on from
        restart = false;
        s.mode = -10;
    }
    std::fill(s.work, s.work + 9, 0.0);
    std::fill(s.iwork, s.iwork + 20, 0);
    // With scales of 1, unscaling before the first Jacobian changes nothing.
    if (!restart) std::fill(s.rscale, s.rscale + s.n, 1.0);
    if (restart && s.mode < -30) {
        // Modes -40 to -31 are restarts that must not renew the Jacobian. For example -35 becomes
        // -25, which restart reads as a limit of 5 steps.
        s.mode += 10;
        if (s.n != 1) s.keepJacobian = 1;
    }
}

static Phase start(Solve& s) {
    s.info = 10;
    s.iter = 1;
    s.firstFromCaller = 1;
    const bool residualsGiven = s.mode >= -30 && s.mode <= -10;
    if (!residualsGiven) return ask(s, Ask::residuals);
    s.evaluations++;
    return Phase::pointEvaluated;
}

static Phase restart(Solve& s) {
    // Q, R and the row scales are still those of the earlier solve; just the residuals are new, so
    // Q' f is all that must be computed.
    scaleResiduals(s);
    multiplyByQ(s, s.f, s.qtf);
    s.delta = firstStepBound;
    if (s.mode > -30) s.stepsLeft = -20 - s.mode;
    return Phase::step;
}

// ---- Jacobian ----

Phase startDifferences(Solve& s) {
    s.differenceOutcome = 0;
    if (s.debugIterations()) simConsoleWrite("Compute numeric Jacobian");
    return Phase::differences;
}

static Phase pointEvaluated(Solve& s) {
    updateBracket(s);
    // Tells stepJudged that the next step comes from a new Jacobian.
    s.fresh = 1;
    if (s.mode <= -20) return restart(s);

    // Modes -19 to -11 bring the Jacobian along with the residuals.
    const bool given = s.mode <= -11, fromCaller = s.system.method == 1;
    const bool first = s.system.method == 3 && s.firstFromCaller;
    // Method 3 takes its first Jacobian from the caller and later ones from differences. Method 1
    // changes to differences once perturbing has been given up.
    const bool byDifferences = !first && (!fromCaller || s.perturbIndex == perturbationGivenUp);
    s.firstFromCaller = 0;
    if (given && !byDifferences) {
        s.jacobians++;
        if (fromCaller) {
            // Mode -11 sets no limit and -14 allows 3 steps. The mode then turns positive, as if
            // the Jacobian had been asked for, so that jacobianReady makes its singularity checks.
            s.stepsLeft = -11 - s.mode;
            s.mode = Ask::jacobian;
        }
        return Phase::jacobianReady;
    }
    // In debug mode the caller's Jacobian is there to compare with.
    if (byDifferences && !(fromCaller && s.debug())) return startDifferences(s);
    // jacobianEvaluated puts these residuals back if the evaluation fails.
    std::copy(s.f, s.f + s.n, s.wa4);
    return ask(s, Ask::jacobian);
}

static Phase jacobianEvaluated(Solve& s, bool failed) {
    if (failed) {
        std::copy(s.wa4, s.wa4 + s.n, s.f);
        return startDifferences(s);
    }
    s.jacobians++;
    const bool onlyToCompare = s.system.method == 1 && s.perturbIndex == perturbationGivenUp;
    return onlyToCompare ? startDifferences(s) : Phase::jacobianReady;
}

static Phase differences(Solve& s) {
    // Each evaluation leaves through ask and comes back here by way of resume, until QarNLnumJac
    // reports the end.
    switch (QarNLnumJac(s)) {
    case Difference::evaluate: return ask(s, Ask::difference);
    case Difference::finished: s.evaluations += s.n; return Phase::jacobianReady;
    case Difference::failed: break;
    }
    if (s.debug()) simConsoleWrite("Cannot evaluate numeric Jacobian");
    std::fill(s.wa1, s.wa1 + s.n, 0.0);
    return finish(s, 4);
}

// The size of each row for unknowns of their own size. False when one is not finite.
static bool measureRows(const Solve& s, double* size) {
    std::fill(size, size + s.n, 0.0);
    for (int k = 0; k < s.n; k++) {
        const double* column = s.jac + k * std::ptrdiff_t(s.n);
        // The nominal value lets a column count even where its unknown is zero.
        const double unknown = std::abs(s.x[k]) + s.nominal(k);
        for (int i = 0; i < s.n; i++) size[i] += std::abs(column[i]) * unknown;
    }
    return std::all_of(size, size + s.n, [](double value) { return std::isfinite(value); });
}

// Scales rows and residuals. Returns how many rows are zero, all of them solved; more than n if one is not.
static int scaleRows(Solve& s, const double* size) {
    int zeroRows = 0;
    for (int i = 0; i < s.n; i++) {
        if (s.debugIterations())
            simConsoleWrite(clocSprintf("Residual scale row %d, J_sum=%g", i + 1, size[i]));
        else if (s.debug() && size[i] == 0)
            simConsoleWrite(clocSprintf("Row %d of Jacobian is zero", i + 1));
        // An unsolved zero row adds n + 1, so the sum cannot match a count of zero diagonals. With
        // n = 3, one solved and one unsolved row give 1 + 4 = 5.
        if (size[i] == 0) zeroRows += s.f[i] == 0 ? 1 : s.n + 1;
        // The 1 in the divisor keeps the scale finite: a size of 4 gives 0.2, a zero row gives 1.
        s.rscale[i] = 1 / (size[i] + 1);
    }
    for (int k = 0; k < s.n; k++) {
        double* column = s.jac + k * std::ptrdiff_t(s.n);
        for (int i = 0; i < s.n; i++) column[i] *= s.rscale[i];
    }
    scaleResiduals(s);
    return zeroRows;
}

static void reportCondition(const Solve& s, const double* diagonal, bool singular) {
    if (!s.debug()) return;
    if (singular) {
        simConsoleWrite("Singular Jacobian matrix");
    } else if (s.debugIterations()) {
        const auto smaller = [](double a, double b) { return std::abs(a) < std::abs(b); };
        const auto [smallest, largest] = std::minmax_element(diagonal, diagonal + s.n, smaller);
        debugLine("Condition estimate of Jacobian matrix", std::abs(*largest / *smallest));
    }
}

static Phase jacobianReady(Solve& s) {
    if (!measureRows(s, s.wa2)) {
        // A Jacobian from the caller gets a second chance by differences; one that came from
        // differences does not.
        if (s.mode != Ask::difference) return startDifferences(s);
        std::fill(s.wa1, s.wa1 + s.n, 0.0);
        return finish(s, 4);
    }
    // Must precede scaleRows, since startSearch takes the residuals unscaled, as in updateFactors.
    if (s.n == 1 && slopeChangedSign(s)) return startSearch(s);

    const int zeroRows = scaleRows(s, s.wa2);
    double* diagonal = s.wa1;
    // From here wa2 is workspace; the row sizes in it have been used up by scaleRows.
    qrfac(s.n, s.jac, s.pivots, diagonal, s.wa2, s.system.names, s.x, s.system.trace);
    if (s.mode > 0) {
        const int zeros = std::count(diagonal, diagonal + s.n, 0.0);
        reportCondition(s, diagonal, zeros > 0);
        // If the zeros are as many as the solved zero rows, those rows explain the singularity and
        // moving an unknown is not tried.
        if (zeros > 0 && zeros != zeroRows && s.fnorm != 0 && s.perturbIndex != perturbationGivenUp &&
            !s.bracketed())
            return perturbUnknown(s);
    }
    if (s.perturbIndex > 0 && s.perturbRefNorm < s.fnorm) return halvePerturbation(s);
    return Phase::jacobianAccepted;
}

static Phase jacobianAccepted(Solve& s) {
    const int n = s.n;
    const double* diagonal = s.wa1;
    if (s.perturbIndex > 0) s.perturbIndex = noPerturbation;
    if (s.iter == 1) s.delta = firstStepBound;

    // R, and Q' f from the Householder vectors.
    std::copy(s.f, s.f + n, s.qtf);
    s.sing = 0;
    double* row = s.R;
    for (int j = 0; j < n; j++) {
        const double* v = s.jac + j * std::ptrdiff_t(n);
        if (v[j] != 0) {
            double sum = 0;
            for (int i = j; i < n; i++) sum += v[i] * s.qtf[i];
            const double factor = -sum / v[j];
            for (int i = j; i < n; i++) s.qtf[i] += v[i] * factor;
        }
        // R is packed by rows from the diagonal on: for n = 3 the rows start at 0, 3 and 5. The
        // diagonal comes from wa1, because s.jac holds Householder vectors there.
        row[0] = diagonal[j];
        for (int k = j + 1; k < n; k++) row[k - j] = s.jac[j + k * std::ptrdiff_t(n)];
        row += n - j;
        if (diagonal[j] == 0) s.sing = 1;
    }
    // Overwrites the vectors and the upper triangle with Q, so R and Q' f had to be taken out
    // before.
    qform(n, s.jac, s.wa2);

    for (int j = 0; j < n; j++) {
        const double scale = 1 / (std::abs(s.x[j]) + s.nominal(j));
        // The scales follow the unknowns at first. After six slow steps from new Jacobians they
        // can only fall.
        if (s.nslow2 < 6 || scale < s.diag[j]) s.diag[j] = scale;
    }
    return Phase::step;
}

// ---- Steps ----

static Phase step(Solve& s) {
    const int n = s.n;
    double *p = s.wa1, *trial = s.wa2, *scaled = s.wa3;
    dogleg(n, s.R, s.diag, s.qtf, s.delta, p, s.wa2, s.wa3, s.pivots, s.system.fullStep && s.nslow1 < 5);
    for (int j = 0; j < n; j++) {
        // dogleg gives the step with the opposite sign.
        p[j] = -p[j];
        trial[j] = s.x[j] + p[j];
    }
    if (s.bracketed()) {
        trial[0] = insideBracket(s, trial[0]);
        // The step is measured again, since pnorm and the prediction must describe the move really
        // made.
        p[0] = trial[0] - s.x[0];
    }
    for (int j = 0; j < n; j++) scaled[j] = s.diag[j] * p[j];
    s.pnorm = QarNLnorm(n, scaled);
    // Ties the first radius to the length of the first step, as firstStepBound is only a start.
    if (s.iter == 1) s.delta = std::min(s.delta, s.pnorm);

    // wa3 held the scaled step until pnorm was known. While the caller evaluates, wa3 and wa4 keep
    // the old point and its scaled residuals, and wa1 the step.
    std::copy(s.x, s.x + n, s.wa3);
    std::copy(trial, trial + n, s.x);
    std::copy(s.f, s.f + n, s.wa4);
    if (s.stepsLeft == 0) return ask(s, Ask::trial);
    // A limit of 3 asks for two evaluations, with 2 and 1 left; the third step ends the solve. A
    // limit of 0 is caught above and means none.
    if (--s.stepsLeft > 0) return ask(s, Ask::limitedTrial + s.stepsLeft);
    unscaleResiduals(s);    // the last step is not evaluated
    s.info = 1;
    return ask(s, 0);
}

static void takeBackTrial(Solve& s) {
    // Afterwards x and f are the old point again, and wa2 and wa4 the trial. Its residuals come
    // unscaled from the caller, so they are scaled here to be comparable.
    for (int i = 0; i < s.n; i++) {
        s.wa2[i] = s.x[i];
        s.x[i] = s.wa3[i];
        const double trialResidual = s.rscale[i] * s.f[i];
        s.f[i] = s.wa4[i];
        s.wa4[i] = trialResidual;
    }
}

// The residuals that the linear model expects after the step go to wa3.
static void compareWithPrediction(Solve& s) {
    const auto reduction = [&](double norm) { return 1 - (norm / s.fnorm) * (norm / s.fnorm); };
    const double *p = s.wa1, *row = s.R;
    for (int j = 0; j < s.n; j++) {
        double sum = s.qtf[j];
        // p is in the order of the unknowns, the columns of R in pivot order.
        for (int i = j; i < s.n; i++) sum += row[i - j] * p[s.pivots ? s.pivots[i] - 1 : i];
        s.wa3[j] = sum;
        row += s.n - j;
    }
    const double predicted = QarNLnorm(s.n, s.wa3);
    // If the norm falls from 2 to 1, the reduction is 0.75; without a fall it is -1, whatever the
    // size of the rise.
    s.actred = s.fnorm1 < s.fnorm ? reduction(s.fnorm1) : -1;
    s.prered = predicted < s.fnorm ? reduction(predicted) : 0;
    s.ratio = s.prered > 0 ? s.actred / s.prered : 0;

    if (!s.debugIterations()) return;
    debugLine("Old Residual", s.fnorm);
    debugLine("Predicted relative decrease", 1 - std::sqrt(1 - s.prered));
    if (s.fnorm1 < DBL_MAX)
        debugLine("Actual relative decrease", 1 - s.fnorm1 / s.fnorm);
    else
        simConsoleWrite("Failed to evaluate");
}

static void adjustTrustRegion(Solve& s) {
    if (s.ratio < 0.1) {
        s.ncsuc = 0;
        s.ncfail++;
        // A very large or failed first trial cuts the radius to a hundredth, others to half.
        s.delta *= s.iter == 1 && s.fnorm1 > 1e30 ? 0.01 : 0.5;
        return;
    }
    s.ncfail = 0;
    s.ncsuc++;
    if (s.ratio >= 0.5 || s.ncsuc > 1) s.delta = std::max(s.delta, 2 * s.pnorm);
    // Where the model was right within a tenth, the radius is set from the step even if it gets
    // smaller.
    if (std::abs(s.ratio - 1) <= 0.1) s.delta = 2 * s.pnorm;
}

// The limit lies below the 0.1 of adjustTrustRegion: a ratio of 0.01 takes the step and still
// shrinks the region.
static bool stepAccepted(const Solve& s) { return s.ratio >= 1e-4; }

static Phase trialEvaluated(Solve& s, bool failed) {
    // Must see the trial as the caller left it, before takeBackTrial restores the old point.
    if (!failed) updateBracket(s);
    takeBackTrial(s);
    s.evaluations++;
    // The largest norm gives actred -1 and so a ratio of at most 0: a failed trial is rejected
    // like a bad one.
    s.fnorm1 = failed ? DBL_MAX : residualNorm(s.n, s.wa4);
    if (s.debugIterations()) {
        if (failed)
            simConsoleWrite("Handled error by setting error to max");
        else
            debugLine("Scaled residual", s.fnorm1);
    }
    if (s.bracketed()) judgeBisection(s);

    compareWithPrediction(s);
    adjustTrustRegion(s);
    if (stepAccepted(s)) {
        std::copy(s.wa2, s.wa2 + s.n, s.x);
        std::copy(s.wa4, s.wa4 + s.n, s.f);
        s.iter++;
        s.fnorm = s.fnorm1;
    }
    return Phase::stepJudged;
}

// ---- Progress ----

// The reason to end the solve, or 10.
static int testProgress(Solve& s) {
    const auto within = [&](double tolerance) { return s.pnorm <= tolerance && s.fnorm <= tolerance; };
    if (within(s.strict) || s.fnorm == 0) return 1;

    int info = 10;
    // For n = 3 this is 800 evaluations with method 2 and 400 otherwise.
    const int budget = (s.system.method == 2 ? 200 : 100) * (s.n + 1);
    if (s.evaluations >= budget) info = 2;
    const double stepBound = 0.1 * std::max(0.1 * s.delta, s.pnorm);
    if (stepBound <= DBL_EPSILON) {
        if (s.debug()) debugLine("Cannot reach precision since step bound is", stepBound);
        info = 3;
    }
    if (s.nslow2 == 10) {
        if (s.debug()) simConsoleWrite("Too many Jacobian evaluations due to slow iterations");
        info = 4;
    }
    if (s.nslow1 == 45) {
        if (s.debug()) simConsoleWrite("Too many slow iterations with no progress");
        info = noProgress;
    }
    // Later reasons replace earlier ones, and each of them turns into success if step and
    // residuals are within the acceptable tolerance.
    return info != 10 && within(s.acceptable) ? 1 : info;
}

static Phase withNewJacobian(Solve& s) {
    // The new Jacobian brings new row scales, so the old ones must be taken off first.
    unscaleResiduals(s);
    return Phase::pointEvaluated;
}

static Phase updateFactors(Solve& s) {
    const int n = s.n;
    const bool tooFarOff = s.actred == -1 && (s.fnorm1 >= 10 * s.fnorm || s.fnorm1 == DBL_MAX);
    // After such a trial, or with residuals this small, the factors stay as they are; only an
    // accepted step needs a new Q' f.
    if (tooFarOff || s.fnorm <= 5e-12) {
        if (stepAccepted(s)) multiplyByQ(s, s.f, s.qtf);
        s.fresh = 0;
        return Phase::step;
    }

    double *p = s.wa1, *difference = s.wa2, *expected = s.wa3;
    multiplyByQ(s, s.wa4, difference);
    // Must be copied before the loop below turns difference into the update vector.
    if (stepAccepted(s)) std::copy(difference, difference + n, s.qtf);
    for (int j = 0; j < n; j++) {
        // The gap between actual and expected residuals corrects R along the step. A rejected
        // trial serves as well, since wa4 still holds its residuals.
        difference[j] = (difference[j] - expected[j]) / s.pnorm;
        p[j] = s.diag[j] * (s.diag[j] * p[j] / s.pnorm);
    }
    r1updt(n, s.R, p, difference, s.wa3, s.sing, s.pivots);
    if (n == 1 && !s.bracketed() && s.nslow1 >= 5) {
        unscaleResiduals(s);
        return startSearch(s);
    }
    if (s.sing) return withNewJacobian(s);
    // r1updt left its rotations in difference and wa3; Q and Q' f must take the same ones to stay
    // consistent with R.
    r1mpyq(n, n, s.jac, difference, s.wa3);
    r1mpyq(1, n, s.qtf, difference, s.wa3);
    s.fresh = 0;
    return Phase::step;
}

static Phase stepJudged(Solve& s) {
    s.nslow1 = s.actred >= 0.001 ? 0 : s.nslow1 + 1;
    // Counts only steps made straight from a new Jacobian; a reduction of 0.1 or more clears the
    // count.
    if (s.fresh) s.nslow2++;
    if (s.actred >= 0.1) s.nslow2 = 0;

    int info = testProgress(s);
    // Tested for equality, so a fourth failure in a row goes on with updated factors instead of
    // yet another Jacobian.
    if (info == 10 && s.ncfail == 3) {
        if (s.n == 1 || !s.keepJacobian) return withNewJacobian(s);
        info = 4;
    }
    if (info == 10) return updateFactors(s);
    unscaleResiduals(s);
    return finish(s, info);
}

// ---- Calls ----

// The user wants to see why the solve takes so long: back to the last accepted point and its residuals.
static Phase stop(Solve& s) {
    const int asked = s.mode > Ask::failed ? s.mode - Ask::failed : s.mode;
    const bool atTrial = asked == Ask::trial || (asked > 10 && asked < 20);
    s.info = noProgress;
    if (asked == Ask::scan) return endScan(s);
    if (atTrial || asked == Ask::search) {
        std::copy(s.wa3, s.wa3 + s.n, s.x);
        std::copy(s.wa4, s.wa4 + s.n, s.f);
        // Residuals saved by step are scaled, those saved for a search are not.
        if (atTrial) unscaleResiduals(s);
        return startScan(s, true);
    }
    if (asked == Ask::difference) {
        // One unknown was shifted for the difference; it goes back together with the residuals
        // kept in wa1.
        s.x[s.column] = s.unshifted;
        std::copy(s.wa1, s.wa1 + s.n, s.f);
    }
    std::fill(s.wa1, s.wa1 + s.n, 0.0);    // no step yet
    return startScan(s, true);
}

static Phase resume(Solve& s) {
    const bool failed = s.mode > Ask::failed;
    if (failed) s.mode -= Ask::failed;
    if (s.mode > 10 && s.mode < 20) return trialEvaluated(s, failed);
    switch (s.mode) {
    case Ask::residuals: s.evaluations++; return failed ? recoverPoint(s) : Phase::pointEvaluated;
    case Ask::jacobian: return jacobianEvaluated(s, failed);
    case Ask::difference:
        if (failed) {
            s.differenceOutcome = int(Difference::failed);
            if (s.debugIterations()) simConsoleWrite("Error for numeric Jacobian");
        }
        return Phase::differences;
    case Ask::trial: return trialEvaluated(s, failed);
    case Ask::scan: return failed ? endScan(s) : scanPointEvaluated(s);
    case Ask::search: return searchPointEvaluated(s, failed);
    case Ask::perturbed: return judgePerturbedPoint(s, failed);
    }
    // A positive mode that matches no request starts a new solve, and QarNLcore has cleared the
    // state only for modes up to 0.
    if (s.mode > 0) {
        s.mode = 0;
        clearState(s);
    }
    return Phase::start;
}

void QarNLcore(Solve& s) {
    // Comes before the interrupt, which reads the evaluation count.
    if (s.mode <= 0) clearState(s);
    const auto& interrupt = solverHooks().interrupt;
    const bool stopped = interrupt && interrupt(s.evaluations, s.n, s.x, s.system.names);
    Phase phase = stopped ? stop(s) : resume(s);
    while (phase != Phase::callersTurn) {
        switch (phase) {
        case Phase::start: phase = start(s); break;
        case Phase::pointEvaluated: phase = pointEvaluated(s); break;
        case Phase::differences: phase = differences(s); break;
        case Phase::jacobianReady: phase = jacobianReady(s); break;
        case Phase::jacobianAccepted: phase = jacobianAccepted(s); break;
        case Phase::step: phase = step(s); break;
        case Phase::stepJudged: phase = stepJudged(s); break;
        case Phase::callersTurn: break;
        }
    }
}

}    // namespace nonlinear
