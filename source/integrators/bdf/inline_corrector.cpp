/*
 * Gives a model a Newton solver for its own equations within a step. inlineNewtonSolve evaluates
 * the residuals into F, renews the factored matrix when JCALC says it is due, and applies changes
 * until their weighted norm is small enough. Its outcome is left in status, and the summed changes
 * of the components in error. Matrix, pivots, CJOLD and S stay in the InlineCorrector, so that a
 * later solution can reuse them; it must then have the same unknowns in the same order.
 */
#include "integrators/bdf/inline_corrector.h"
#include "integrators/error_norms.h"
#include "solvers/linpack.h"
#include <algorithm>
#include <cmath>

void resizeInlineCorrector(InlineCorrector& c, int NEQ, int count) {
    c.NEQ = NEQ;
    c.count = count;
    c.A.assign(count, 0);
    // Sized for the largest system; a smaller one of N unknowns uses the leading N * N elements of
    // the matrix.
    for (std::vector<double>* v : {&c.WT, &c.error, &c.F, &c.changed}) v->assign(NEQ, 0);
    c.matrix.assign(size_t(NEQ) * NEQ, 0);
    c.pivots.assign(NEQ, 0);
}

using Unknowns = std::vector<InlineUnknown>;
using Residuals = std::function<Evaluation(const double* X, double* F)>;

// How far the component moves with the unknown.
static double reach(const InlineCorrector& c, const InlineUnknown& unknown) {
    return unknown.derivative ? c.CJ : 1;
}

// Norm of the components' values, or of their changes, in units of the weights.
template <class Value> static double norm(const InlineCorrector& c, const Unknowns& unknowns, Value value) {
    double sum = 0;
    for (size_t j = 0; j < unknowns.size(); j++) sum += std::pow(value(j) / c.WT[unknowns[j].component], 2);
    return boundedNorm(std::sqrt(sum / unknowns.size()));
}

// By differences to the residuals in F.
static InlineCorrector::Status formMatrix(InlineCorrector& c, const Unknowns& unknowns, double* X,
                                          const Residuals& residuals) {
    const int N = int(unknowns.size());
    for (int j = 0; j < N; j++) {
        // The weight belongs to the component. A derivative moves it only by CJ per unit, so with
        // CJ = 0.1 and weight 0.01 the derivative's own scale is 0.1.
        const double kept = X[j], weight = c.WT[unknowns[j].component] / std::abs(reach(c, unknowns[j]));
        X[j] += std::sqrt(UROUND) * std::max(std::abs(kept), weight);
        // Taken from the stored numbers, because rounding may make it differ from the amount that
        // was added.
        const double change = X[j] - kept;
        const Evaluation result = residuals(X, c.changed.data());
        // Restored before the result is looked at, so a failed evaluation leaves X unchanged too.
        X[j] = kept;
        if (result != Evaluation::done) return InlineCorrector::failed;
        for (int i = 0; i < N; i++) c.matrix[i + size_t(j) * N] = (c.changed[i] - c.F[i]) / change;
    }
    int info;
    dgefa(c.matrix.data(), N, N, c.pivots.data(), info);
    return info == 0 ? InlineCorrector::solved : InlineCorrector::singular;
}

static InlineCorrector::Status renewMatrix(InlineCorrector& c, const Unknowns& unknowns, double* X,
                                           const Residuals& residuals) {
    c.JCALC = MatrixAge::current;
    c.CJOLD = c.CJ;
    // Earlier convergence says nothing about the new matrix; a first change must now be at most
    // 0.0033 to end the iteration.
    c.S = 100;
    return formMatrix(c, unknowns, X, residuals);
}

// Solves for the next change of the unknowns. Returns the norm of that of the components.
static double changeUnknowns(InlineCorrector& c, const Unknowns& unknowns, double* X) {
    const int N = int(unknowns.size());
    // CJ is a reciprocal here, so old and new stand the other way round than in the corrector of
    // BdfState. From CJOLD = 0.1 to CJ = 0.05 the factor is 2 / (1 + 2) = 0.67.
    const double factor = 2 / (1 + c.CJOLD / c.CJ);    // for a matrix with another CJ
    for (int j = 0; j < N; j++) c.F[j] *= factor;
    dgesl(c.matrix.data(), N, N, c.pivots.data(), c.F.data(), 0);
    for (int j = 0; j < N; j++) {
        X[j] -= c.F[j];
        // X is changed by the unknown's own step; from here on F holds the step of the component,
        // which error and the norm need.
        c.F[j] *= reach(c, unknowns[j]);
        c.error[unknowns[j].component] -= c.F[j];
    }
    return norm(c, unknowns, [&](size_t j) { return c.F[j]; });
}

InlineSolution inlineNewtonSolve(InlineCorrector& c, const Unknowns& unknowns, double* X,
                                 const Residuals& residuals) {
    InlineSolution solution{};
    // Size of the components themselves, so a derivative is first turned into its component by A +
    // CJ * X.
    const double XNORM = norm(c, unknowns, [&](size_t j) {
        const InlineUnknown& u = unknowns[j];
        return u.derivative ? c.A[u.component] + c.CJ * X[j] : X[j];
    });
    for (double OLDNRM = 0;;) {
        // Set ahead of each evaluation, so that an early return already carries the right status.
        c.status = InlineCorrector::failed;
        if (residuals(X, c.F.data()) != Evaluation::done) return solution;
        // Checked in each round, but renewMatrix makes it current, so one call forms at most one
        // matrix.
        if (c.JCALC == MatrixAge::due) {
            solution.matrices++;
            c.status = renewMatrix(c, unknowns, X, residuals);
            if (c.status != InlineCorrector::solved) return solution;
        }

        const double DELNRM = changeUnknowns(c, unknowns, X);
        const int M = solution.iterations++;
        c.status = InlineCorrector::slow;
        if (DELNRM == DBL_MAX) return solution;
        // Changes at the level of rounding errors end the iteration whatever the rate, which would
        // be mere noise.
        solution.converged = DELNRM <= 100 * UROUND * XNORM;
        if (!solution.converged) {
            if (M == 0) {
                OLDNRM = DELNRM;
            } else {
                // Changes of 0.5 and then 0.1 give the rate 0.2 and S = 0.25; 0.25 * 0.1 = 0.025
                // is below 0.33, so the second change is the last.
                const double RATE = std::pow(DELNRM / OLDNRM, 1.0 / M);
                if (RATE > 0.9) return solution;
                c.S = RATE / (1 - RATE);
            }
            solution.converged = c.S * DELNRM <= 0.33;
        }
        if (solution.converged) c.status = InlineCorrector::solved;
        // When the iterations run out, status is still slow, and correctByModel asks for a new
        // matrix if this one was old.
        if (solution.converged || solution.iterations == c.maxIterations) return solution;
    }
}
