/*
 * Advances the Nordsieck history by one step of a predictor-corrector method with variable step
 * and order. Each attempt moves TN, predicts and corrects; if the corrector converges and the
 * error ratio DSM is at most 1, acceptStep adds the correction to the history and may plan the
 * next step. Otherwise the prediction is taken back first, and only then are step or order changed
 * for another attempt. chooseStep serves both paths, with the number of failed error tests telling
 * it which one it is on.
 */
#include "integrators/nordsieck/step.h"
#include "integrators/call_endings.h"
#include "integrators/nordsieck/corrector.h"
#include "integrators/nordsieck/formula_choice.h"
#include "integrators/nordsieck/history.h"
#include <algorithm>
#include <cmath>

static constexpr int MSBP = 20;         // steps with one matrix
static constexpr int MXNCF = 10;        // failures of the corrector in a step
static constexpr double CCMAX = 0.3;    // change of H EL0 that makes the matrix useless

// The margin absorbs rounding from rescaling H to HMIN.
static bool isSmallestStep(const integNordsieckState& s) { return std::abs(s.H) <= 1.00001 * s.HMIN; }

static void changeStep(integNordsieckState& s, double RH) {
    rescale(s, std::max(RH, s.HMIN / std::abs(s.H)));
}

// TN is restored from the saved value, as subtracting H again could leave a rounding error.
static void goBack(integNordsieckState& s, double TOLD) {
    s.TN = TOLD;
    retract(s);
}

namespace {
struct StepRatios {
    double lower = 0, same = 0, higher = 0;    // for the order below, this one and the next
};
}    // namespace

// A ratio left at 0 can't win: the higher order at MAXORD or after a failed step, the lower one at
// order 1. SAVF is overwritten as work space.
static StepRatios estimateRatios(const CoreCall& call, integNordsieckState& s, double DSM, bool accepted) {
    const NordsieckFormula& formula = RPDOZ_coeffs(s.METH, s.NQ);
    StepRatios ratios;
    if (accepted && s.NQ < s.MAXORD) {
        // This column is free while NQ < MAXORD. acceptStep stored the previous step's correction
        // there, and the difference of the two estimates the next derivative.
        const double* lastCorrection = historyColumn(s, s.MAXORD);
        for (int i = 0; i < call.NEQ; i++) s.SAVF[i] = s.ACOR[i] - lastCorrection[i];
        const double DUP = nordsieckNorm(call, s.SAVF.data()) / formula.errorHigher;
        ratios.higher = stepRatio(1.4, DUP, s.NQ + 2);
    }
    ratios.same = stepRatio(1.2, DSM, s.NQ + 1);
    if (s.NQ > 1) {
        const double DDN = nordsieckNorm(call, historyColumn(s, s.NQ)) / formula.errorLower;
        ratios.lower = stepRatio(1.3, DDN, s.NQ);
    }
    return ratios;
}

// LSODAR's Adams steps must stay stable as well. Returns the step in units of what the Lipschitz constant
// allows, or 0 where that doesn't matter.
static double keepStable(const CoreCall& call, integNordsieckState& s, StepRatios& ratios) {
    if (!choosesFormulas(call) || s.METH != 1) return 0;
    // The lower bound keeps the divisions below finite while no Lipschitz constant is known.
    const double PDH = std::max(std::abs(s.H) * s.PDLAST, 1e-6);
    if (s.NQ < s.MAXORD) ratios.higher = std::min(ratios.higher, stableStep(s.NQ + 1) / PDH);
    ratios.same = std::min(ratios.same, stableStep(s.NQ) / PDH);
    if (s.NQ > 1) ratios.lower = std::min(ratios.lower, stableStep(s.NQ - 1) / PDH);
    s.PDEST = 0;
    return PDH;
}

// Takes the order with the longest next step. False if no change is worth it.
static bool chooseStep(CoreCall& call, double DSM, int errorFailures) {
    integNordsieckState& s = call.state.nordsieck;
    StepRatios ratios = estimateRatios(call, s, DSM, errorFailures == 0);
    const double PDH = keepStable(call, s, ratios);

    int order = s.NQ;
    double RH = ratios.same;
    // Strict comparisons keep the present order when ratios are equal.
    if (ratios.higher > std::max(ratios.same, ratios.lower)) {
        RH = ratios.higher;
        order++;
    } else if (ratios.lower > ratios.same) {
        // After a failed error test, a lower order must not lengthen the step.
        RH = errorFailures > 0 ? std::min(ratios.lower, 1.0) : ratios.lower;
        order--;
    }
    // If keepStable cut the ratio to stableStep / PDH, then RH * PDH is that limit again; 1.00001
    // allows for rounding. Such a change is made even if it gains less than 10 percent.
    const bool heldByStability = order <= s.NQ && PDH > 0 && RH * PDH * 1.00001 >= stableStep(order);
    if (errorFailures == 0 && RH < 1.1 && !heldByStability) {
        s.IRFLAG = PDH >= stableStep(s.NQ);    // where the next order helps too little, BDF may
        s.IALTH = 3;
        return false;
    }
    if (errorFailures >= 2) RH = std::min(RH, 0.2);

    // Raising the order needs one more column. Column NQ changed by EL[NQ] times the correction,
    // and dividing by NQ + 1 turns this into the scaled next derivative; from order 2 to 3 the
    // factor is EL[2] / 3. It must be filled before setOrder changes NQ and before changeStep
    // rescales the columns.
    if (order > s.NQ) {
        const double factor = RPDOZ_coeffs(s.METH, s.NQ).EL[s.NQ] / order;
        double* column = historyColumn(s, order);
        for (int i = 0; i < call.NEQ; i++) column[i] = s.ACOR[i] * factor;
    }
    if (order != s.NQ) setOrder(s, order);
    changeStep(s, RH);
    return true;
}

static void acceptStep(CoreCall& call, const Correction& correction) {
    integNordsieckState& s = call.state.nordsieck;
    s.NST++;
    call.intControl.steps++;
    // Step, order and formulas are recorded before the choices below can change them.
    s.HU = s.H;
    s.NQU = s.NQ;
    noteStep(call, s.HU, s.NQU);
    s.MUSED = s.METH;
    const NordsieckFormula& formula = RPDOZ_coeffs(s.METH, s.NQ);
    for (int j = 0; j <= s.NQ; j++) {
        double* column = historyColumn(s, j);
        for (int i = 0; i < call.NEQ; i++) column[i] += formula.EL[j] * s.ACOR[i];
    }

    bool changed = choosesFormulas(call) && switchFormulas(call, correction.DSM, correction.PNORM);
    if (!changed && --s.IALTH == 0) changed = chooseStep(call, correction.DSM, 0);
    if (changed)
        s.RMAX = 10;
    else if (s.IALTH == 1 && s.NQ < s.MAXORD)
        std::copy(s.ACOR.begin(), s.ACOR.end(), historyColumn(s, s.MAXORD));    // for the next order
}

// After three failures the higher derivatives are not to be trusted.
static bool startAgainWithOrderOne(CoreCall& call, const CoreCallbacks& model) {
    integNordsieckState& s = call.state.nordsieck;
    // A tenth of the step, but not below HMIN. H has to change first because column 1 is rebuilt
    // with it; TN is already back at the start of the step.
    s.H *= std::max(s.HMIN / std::abs(s.H), 0.1);
    std::copy(historyColumn(s, 0), historyColumn(s, 1), s.Y.begin());
    if (model.F(Purpose::step, s.TN, s.Y.data(), s.SAVF.data()) != Evaluation::done) return false;
    call.intControl.evaluations++;
    for (int i = 0; i < call.NEQ; i++) historyColumn(s, 1)[i] = s.H * s.SAVF[i];
    s.IPUP = s.MITER > 0;
    s.IALTH = 5;
    if (s.NQ != 1) setOrder(s, 1);
    return true;
}

StepResult takeNordsieckStep(CoreCall& call, const CoreCallbacks& model) {
    integNordsieckState& s = call.state.nordsieck;
    const double TOLD = s.TN;
    s.JCUR = false;
    for (int correctorFailures = 0, errorFailures = 0;;) {
        // RC = 1.25 keeps the matrix, 1.35 renews it. After startHistory RC is 0, so the first
        // step asks for one too.
        const bool matrixIsOld = std::abs(s.RC - 1) > CCMAX || s.NST >= s.NSLP + MSBP;
        if (s.MITER > 0 && matrixIsOld) s.IPUP = true;
        s.TN += s.H;
        predict(s);
        const Correction correction = correct(call, model, TOLD);

        if (correction.result == Correction::converged) {
            if (choosesFormulas(call) && model.logStep)
                model.logStep(TOLD, s.H, s.NQ, correction.DSM > 1, call.NEQ, s.EWT.data(), s.ACOR.data(),
                              correction.DSM, 1 / RPDOZ_coeffs(s.METH, s.NQ).error, 0);
            // At the smallest step the result is accepted even with too large an error, since no
            // shorter attempt is possible.
            if (correction.DSM <= 1 || isSmallestStep(s)) {
                acceptStep(call, correction);
                return StepResult::accepted;
            }
        }

        goBack(s, TOLD);
        // After any failure the step may at most double, until an accepted step changes it and
        // sets 10 again.
        s.RMAX = 2;
        if (correction.result == Correction::modelFailed) return StepResult::modelFailed;
        if (correction.result == Correction::failed) {
            call.intControl.correctorFailures++;
            if (isSmallestStep(s) || ++correctorFailures == MXNCF) return StepResult::corrector;
            s.IPUP = s.MITER > 0;
            changeStep(s, 0.25);
        } else {
            call.intControl.rejected++;
            if (++errorFailures == 10) return StepResult::errorTests;
            // Two failures are answered by a new ratio, the second time of at most 0.2. From the
            // third on, each restarts at order one, and the tenth gives up.
            if (errorFailures < 3)
                chooseStep(call, correction.DSM, errorFailures);
            else if (!startAgainWithOrderOne(call, model))
                return StepResult::modelFailed;
        }
    }
}
