/*
 * Solves the implicit equation of a step by at most three iterations from the predicted point.
 * ACOR gathers the correction, Y holds the point that belongs to it and SAVF the derivatives at
 * that point. Without a matrix the residual itself is the next change; with one, the change comes
 * from a linear solve. If the iterations fail with a matrix from an earlier step, correct forms a
 * new one and begins again from the prediction.
 */
#include "integrators/nordsieck/corrector.h"
#include "integrators/error_norms.h"
#include "integrators/nordsieck/history.h"
#include "integrators/nordsieck/iteration_matrix.h"
#include "messages/log.h"
#include <algorithm>
#include <cmath>

static constexpr int MAXCOR = 3;    // iterations

namespace {
// The iterations from one predicted point.
struct Iterations {
    int M = 0;
    double DEL = 0, DELP = 0;    // norms of the last change and of the one before
    double RATE = 0;             // of convergence, the slowest
};
}    // namespace

// Solves for the next change of the correction and puts the new point into Y.
static double changeCorrection(CoreCall& call) {
    integNordsieckState& s = call.state.nordsieck;
    const double *predicted = historyColumn(s, 0), *slope = historyColumn(s, 1);
    // The residual H f - (slope + ACOR) is built in Y, which serves as work space until the last
    // loop. ACOR adds to the slope unscaled because EL[1] is 1 in the formulas.
    for (int i = 0; i < call.NEQ; i++) s.Y[i] = s.H * s.SAVF[i] - (slope[i] + s.ACOR[i]);
    if (s.MITER > 0) solveWithIterationMatrix(call, s.Y.data());
    const double DEL = nordsieckNorm(call, s.Y.data());
    for (int i = 0; i < call.NEQ; i++) {
        s.ACOR[i] += s.Y[i];
        s.Y[i] = predicted[i] + s.EL0 * s.ACOR[i];
    }
    return DEL;
}

static bool hasConverged(const CoreCall& call, integNordsieckState& s, Iterations& it, double PNORM) {
    const NordsieckFormula& formula = RPDOZ_coeffs(s.METH, s.NQ);
    if (choosesFormulas(call)) {
        // Changes near rounding level cannot shrink further. A zero change ends here too, before
        // the rule that asks Adams formulas for a second iteration.
        if (it.DEL <= 100 * PNORM * UROUND) return true;
        // The second iteration tells how fast the derivatives change with the state.
        if (it.M == 0 && s.METH == 1) return false;
    }
    if (it.M > 0) {
        // DELP is not zero here, since a zero change has already converged. The cap of 1024 keeps
        // the quotient bounded.
        const double rate = it.DEL <= 1024 * it.DELP ? it.DEL / it.DELP : 1024;
        it.RATE = std::max(it.RATE, rate);
        // The old rate fades by a factor of five: from 0.7 with a new rate of 0.1, CRATE becomes
        // max(0.14, 0.1) = 0.14.
        s.CRATE = std::max(0.2 * s.CRATE, rate);
    }
    const double CONIT = 0.5 / (s.NQ + 2);
    // A fast rate lets a larger change pass, as the next one would be smaller still. With CRATE
    // 0.14 the change counts 0.21 times; BDF of order 1 has error 2, so the limit is 2 * 0.5 / 3 =
    // 0.33.
    if (it.DEL * std::min(1.0, 1.5 * s.CRATE) > formula.error * CONIT) return false;
    if (choosesFormulas(call)) {
        // Without a matrix an iteration shrinks changes by about |H EL0| times the Lipschitz
        // constant, so this division estimates the constant. PDLAST keeps the last estimate that
        // was not zero, for rescale and switchToBDF.
        s.PDEST = std::max(s.PDEST, it.RATE / std::abs(s.H * s.EL0));
        if (s.PDEST != 0) s.PDLAST = s.PDEST;
    }
    return true;
}

// Iterates until the changes are small.
static Correction iterate(CoreCall& call, const CoreCallbacks& model, double PNORM) {
    integNordsieckState& s = call.state.nordsieck;
    std::fill(s.ACOR.begin(), s.ACOR.end(), 0);
    for (Iterations it;;) {
        it.DEL = changeCorrection(call);
        if (it.DEL == DBL_MAX) return {Correction::failed};
        if (hasConverged(call, s, it, PNORM)) {
            // From now on the matrix counts as old, so that a later failure may ask for a new one.
            s.JCUR = false;
            // After a single change from zero, ACOR is that change and its norm is already known.
            const double error = it.M == 0 ? it.DEL : nordsieckNorm(call, s.ACOR.data());
            return {Correction::converged, error / RPDOZ_coeffs(s.METH, s.NQ).error, PNORM};
        }
        it.M++;
        // DELP is set from the second iteration on, so growth can be judged no earlier.
        if (it.M == MAXCOR || (it.M >= 2 && it.DEL > 2 * it.DELP)) return {Correction::failed};
        it.DELP = it.DEL;
        const Evaluation result = model.F(Purpose::step, s.TN, s.Y.data(), s.SAVF.data());
        if (result == Evaluation::stop) return {Correction::modelFailed};
        if (result == Evaluation::failed) {
            simConsoleWrite("Solver will attempt to handle this problem.\n");
            return {Correction::failed};
        }
        call.intControl.evaluations++;
    }
}

Correction correct(CoreCall& call, const CoreCallbacks& model, double TOLD) {
    integNordsieckState& s = call.state.nordsieck;
    const double* predicted = historyColumn(s, 0);
    const double PNORM = nordsieckNorm(call, predicted);
    for (;;) {
        // A failed round has moved Y, and formIterationMatrix takes its differences from the
        // predicted point and the derivatives there.
        std::copy(predicted, predicted + call.NEQ, s.Y.begin());
        if (model.F(Purpose::step, s.TN, s.Y.data(), s.SAVF.data()) != Evaluation::done)
            return {Correction::modelFailed};
        call.intControl.evaluations++;
        if (nordsieckNorm(call, s.SAVF.data()) == DBL_MAX) {
            s.ACOR = s.SAVF;    // shows which state is to blame
            return {Correction::failed};
        }
        if (s.IPUP) {
            const MatrixResult matrix = formIterationMatrix(call, model);
            if (matrix == MatrixResult::failed) return {Correction::modelFailed};
            s.IPUP = false;
            // RC is the present H EL0 over the one in the matrix. setOrder and rescale keep it up
            // to date: halving H makes it 0.5.
            s.RC = 1;
            s.NSLP = s.NST;
            s.CRATE = 0.7;
            if (matrix == MatrixResult::singular) return {Correction::failed};
        }

        const Correction correction = iterate(call, model, PNORM);
        if (correction.result != Correction::failed) return correction;
        if (choosesFormulas(call) && model.logStep)
            model.logStep(TOLD, s.H, s.NQ, 2, call.NEQ, s.EWT.data(), s.ACOR.data(), 0, 0, 0);
        // A matrix from an earlier step may be the reason.
        if (s.MITER == 0 || s.JCUR) return correction;
        s.IPUP = true;
    }
}
