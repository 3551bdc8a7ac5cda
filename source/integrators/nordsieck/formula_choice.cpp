#include "integrators/nordsieck/formula_choice.h"
#include "integrators/error_norms.h"
#include "integrators/nordsieck/history.h"
#include <algorithm>
#include <cmath>

static constexpr double RATIO = 5;    // of the step sizes, for a change to BDF

double stepRatio(double safety, double error, int power) {
    return 1 / (safety * std::pow(error, 1.0 / power) + safety * 1e-6);
}

// The error constant of a formula: CM1 for Adams, CM2 for BDF.
static double errorConstant(int METH, int order) {
    const NordsieckFormula& formula = RPDOZ_coeffs(METH, order);
    return formula.error * formula.EL[order];
}

namespace {
// What the other formulas would do after the last step.
struct Prospect {
    int order;
    double error;
    double RH;    // change of the step size
};
}    // namespace

static Prospect prospect(CoreCall& call, int METH, double DSM) {
    integNordsieckState& s = call.state.nordsieck;
    const int largest = METH == 2 ? s.MXORDS : s.MXORDN, order = std::min(s.NQ, largest);
    const double error = s.NQ <= largest
                             ? DSM * errorConstant(s.METH, order) / errorConstant(METH, order)
                             : nordsieckNorm(call, historyColumn(s, order + 1)) / errorConstant(METH, order);
    return {order, error, stepRatio(1.2, error, order + 1)};
}

// The Adams formulas must also stay stable.
static double stableRatio(double RH, double PDH, int order) {
    return PDH * RH > 1e-5 ? std::min(RH, stableStep(order) / PDH) : RH;
}

static void startFormulas(integNordsieckState& s, int METH, const Prospect& next) {
    s.METH = METH;
    s.MITER = METH == 2 ? s.JTYP : 0;
    s.MAXORD = METH == 2 ? s.MXORDS : s.MXORDN;
    s.IPUP = s.MITER > 0;
    s.ICOUNT = 20;
    s.PDLAST = 0;
    setOrder(s, next.order);
    rescale(s, std::max(next.RH, s.HMIN / std::abs(s.H)));
}

static bool switchToBDF(CoreCall& call, double DSM, double PNORM) {
    integNordsieckState& s = call.state.nordsieck;
    if (s.NQ > 5) return false;
    Prospect next = {std::min(s.NQ, s.MXORDS), 0, 2};
    if (DSM > 100 * PNORM * UROUND && s.PDEST != 0) {
        next = prospect(call, 2, DSM);
        const double RH1 = stableRatio(stepRatio(1.2, DSM, s.NQ + 1), s.PDLAST * std::abs(s.H), s.NQ);
        if (next.RH < RATIO * RH1) return false;
    } else if (!s.IRFLAG) {
        return false;    // only rounding errors, and nothing keeps the step short
    }
    startFormulas(s, 2, next);
    return true;
}

static bool switchToAdams(CoreCall& call, double DSM, double PNORM) {
    integNordsieckState& s = call.state.nordsieck;
    Prospect next = prospect(call, 1, DSM);
    next.RH = stableRatio(next.RH, s.PDNORM * std::abs(s.H), next.order);
    if (next.RH < stepRatio(1.2, DSM, s.NQ + 1)) return false;
    // Its error must stand out of the rounding errors.
    const double error = std::pow(std::max(0.001, next.RH), 1.0 / (next.order + 1)) * next.error;
    if (error <= 1000 * UROUND * PNORM) return false;
    startFormulas(s, 1, next);
    return true;
}

bool switchFormulas(CoreCall& call, double DSM, double PNORM) {
    integNordsieckState& s = call.state.nordsieck;
    if (--s.ICOUNT >= 0) return false;
    const bool switched = s.METH == 1 ? switchToBDF(call, DSM, PNORM) : switchToAdams(call, DSM, PNORM);
    if (switched) call.realControl.tSwitch = s.TN;
    return switched;
}
