/*
 * Computes one column of an extrapolated midpoint rule in which multipliers hold the constraints.
 * MEXX_column takes the substeps from T over H, stores their result as row j of the tableau,
 * combines it with the rows before and, from the second column on, derives ERR and a proposal for
 * the next step. The work goes through call.state.mexx, and the columns of a step must be computed
 * in the order 1, 2, 3, because each later one needs the rows before it. With constraints, G must
 * hold the factors made by MEXX_matrix.
 */
#include "integrators/extrapolation/columns.h"
#include "integrators/extrapolation/newton_rate.h"
#include "solvers/linpack.h"

double smallState(const CoreCall& call, int i) { return call.ATOL[i] / call.RTOL[i]; }

// Bounding an element at 1e20 keeps its square finite, and a quotient that is NaN fails the
// comparison and counts as 1e20 too.
double MEXX_norm(const CoreCall& call, const double* v) {
    const MexxState& s = call.state.mexx;
    double sum = 0;
    for (int i = 0; i < s.NF1; i++) {
        const double quotient = std::abs(v[i]) / (call.RTOL[i] * s.SCAL[i] + call.ATOL[i]);
        const double element = quotient < 1e20 ? quotient : 1e20;
        sum += element * element;
    }
    return std::sqrt(sum / s.NF1);
}

static double* row(MexxState& s, int j) { return s.T.data() + size_t(j - 1) * (2 * s.NF1 + s.NF4); }

bool MEXX_slopes(CoreCall& call, const CoreCallbacks& model, double t, const double* y, double* f) {
    call.intControl.evaluations++;
    return model.FPROB(Purpose::step, t, y, f, nullptr, nullptr) == Evaluation::done;
}

static bool evaluateConstraints(CoreCall& call, const CoreCallbacks& model, double t, const double* y) {
    call.intControl.evaluations++;
    return model.FPROB(Purpose::step, t, y, nullptr, call.state.mexx.c.data(), nullptr) == Evaluation::done;
}

// xNext = xBase + h f(tEval, xEval), with multipliers in xEval that keep the constraints at tNew.
static ColumnResult MEXX_iterate(CoreCall& call, const CoreCallbacks& model, NewtonRate& rate, double tEval,
                                 double tNew, const double* xBase, double* xEval, double* xNew, double h) {
    MexxState& s = call.state.mexx;
    rate.startAgain();
    // The multipliers of the base are the first guess for those at tEval.
    std::copy(xBase + s.NF1, xBase + s.NF1 + s.NF4, xEval + s.NF1);
    if (!MEXX_slopes(call, model, tEval, xEval, s.f.data())) return ColumnResult::modelFailed;
    for (int i = 0; i < s.NF1; i++) xNew[i] = xBase[i] + h * s.f[i];
    if (s.NF4 == 0) return ColumnResult::done;

    for (;;) {
        if (!evaluateConstraints(call, model, tNew, xNew)) return ColumnResult::modelFailed;
        dgesl(s.G.data(), s.NF4, s.NF4, s.pivotsG.data(), s.c.data(), 0);
        // A change of the multipliers by p moves xNew by about h FL p and the constraints by h G
        // p, so the solution of G p = c is divided by h.
        for (int i = 0; i < s.NF4; i++) xEval[s.NF1 + i] -= s.c[i] / h;
        if (!MEXX_slopes(call, model, tEval, xEval, s.f.data())) return ColumnResult::modelFailed;
        for (int i = 0; i < s.NF1; i++) {
            s.d[i] = xBase[i] + h * s.f[i] - xNew[i];
            xNew[i] += s.d[i];
        }
        const NewtonRate::Verdict verdict = rate.judge(MEXX_norm(call, s.d.data()), 0.01);
        if (verdict == NewtonRate::converged) return ColumnResult::done;
        if (verdict == NewtonRate::fails) break;
    }
    call.intControl.correctorFailures++;
    return ColumnResult::rejected;
}

// Whether the first two substeps show that the step is too long for an explicit rule. States at rest don't
// tell.
static bool isUnstable(CoreCall& call) {
    MexxState& s = call.state.mexx;
    for (int i = 0; i < s.NF1; i++) s.d[i] = s.xCur[i] - s.xPrev[i];
    const double DEL1 = MEXX_norm(call, s.d.data());
    if (DEL1 <= 1) return false;
    // For one state that goes from 0 to 1, the second difference exceeds 2 when the next value is
    // above 4 or below 0.
    for (int i = 0; i < s.NF1; i++) s.d[i] = s.xNext[i] - 2 * s.xCur[i] + s.xPrev[i];
    return MEXX_norm(call, s.d.data()) > 2 * DEL1;
}

// A half-explicit Euler step, midpoint steps to one behind the end of the step, and their mean there.
static ColumnResult takeSubsteps(CoreCall& call, const CoreCallbacks& model, int j) {
    MexxState& s = call.state.mexx;
    const double hs = s.H / substeps[j];
    NewtonRate rate;
    for (std::vector<double>* x : {&s.xPrev, &s.xCur}) std::copy_n(call.Y.begin(), x->size(), x->begin());
    double tPrev = call.T, t = call.T + hs;
    ColumnResult result =
        MEXX_iterate(call, model, rate, tPrev, t, s.xPrev.data(), s.xCur.data(), s.xNext.data(), hs);
    // With j = 1, T = 0 and H = 1 the Euler step ends at 0.5 and the midpoint steps at 1 and 1.5.
    // Afterwards xPrev, xCur and xNext belong to 0.5, 1 and 1.5, and f was last evaluated at 1.
    for (int i = 1; i <= substeps[j] && result == ColumnResult::done; i++) {
        std::swap(s.xPrev, s.xCur);
        std::swap(s.xCur, s.xNext);
        const double tNext = tPrev + 2 * hs;
        result =
            MEXX_iterate(call, model, rate, t, tNext, s.xPrev.data(), s.xCur.data(), s.xNext.data(), 2 * hs);
        if (result == ColumnResult::done && i == 1 && j <= 2 && isUnstable(call))
            return ColumnResult::rejected;
        tPrev = t;
        t = tNext;
    }
    for (int i = 0; i < s.NF1; i++) s.xCur[i] = (2 * s.xCur[i] + s.xPrev[i] + s.xNext[i]) / 4;
    return result;
}

// Goes from row j back to row 1, as each row needs the new one behind it. For j = 2 there are 4
// and 2 substeps, thus ratio 2 and factor 3, which cancels an error that grows with the square of
// the substep. Row j keeps its plain result.
static void extrapolate(MexxState& s, int j) {
    const int length = 2 * s.NF1 + s.NF4;
    for (int l = j; l > 1; l--) {
        const double ratio = double(substeps[j]) / substeps[l - 1], factor = ratio * ratio - 1;
        const double* better = row(s, l);
        double* before = row(s, l - 1);
        for (int i = 0; i < length; i++) before[i] = better[i] + (better[i] - before[i]) / factor;
    }
}

static void estimateError(CoreCall& call, int j) {
    MexxState& s = call.state.mexx;
    const double *best = row(s, 1), *second = row(s, 2), *single = row(s, j);
    for (int i = 0; i < s.NF1; i++) {
        s.SCAL[i] = std::max({std::abs(best[i]), std::abs(single[i]), smallState(call, i)});
        s.d[i] = best[i] - second[i];
    }
    s.ERR = MEXX_norm(call, s.d.data());
}

// Needs j > 1, as the exponent divides by 2 j - 2. For j = 2 and ERR = 0.2 the root is 0.5 and the
// next step 1.86 H; it stays between about 0.08 H and 3.16 H before HMAX applies.
static void proposeStep(MexxState& s, int j) {
    const double safety = 0.8, exponent = 1. / (2 * j - 2), smallest = std::pow(0.1, exponent);
    const double FAC = std::pow(s.ERR / safety, exponent) / 0.93;
    s.HH[j] = std::min(s.H / std::clamp(FAC, smallest, 4 / smallest), s.HMAX);
    s.W[j] = columnWork(j) / s.HH[j];
    // At least 0.8, so a later column with an error below that does not count as divergence.
    s.ERROLD = std::max(s.ERR, safety);
}

ColumnResult MEXX_column(CoreCall& call, const CoreCallbacks& model, int j) {
    MexxState& s = call.state.mexx;
    ColumnResult result = takeSubsteps(call, model, j);
    if (result == ColumnResult::done) {
        std::copy_n(s.xCur.begin(), s.NF1 + s.NF4, row(s, j));
        std::copy_n(s.f.begin(), s.NF1, row(s, j) + s.NF1 + s.NF4);
        if (j == 1) return result;
        extrapolate(s, j);
        estimateError(call, j);
        if (j > 2 && s.ERR >= s.ERROLD) result = ColumnResult::rejected;    // diverges
    }
    if (result == ColumnResult::done) proposeStep(s, j);
    // After many rejections it is not only a little too long.
    if (result == ColumnResult::rejected) s.H *= s.NCONS < 10 ? 0.5 : 0.1;
    return result;
}
