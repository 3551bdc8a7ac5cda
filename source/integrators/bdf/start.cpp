/*
 * Prepares the BdfState of a call for its first step. The arrays are sized first, then the weights
 * WT are taken from Y, and only then does firstStep take a norm. RPDAZ3 may shorten H and move TN,
 * so the history begins after it.
 */
#include "integrators/bdf/start.h"
#include "integrators/bdf/constraints.h"
#include "integrators/bdf/history.h"
#include "integrators/bdf/iteration_matrix.h"
#include "integrators/bdf/start_derivatives.h"
#include "integrators/bdf/step.h"
#include "integrators/error_norms.h"
#include <algorithm>
#include <cmath>

static void resize(CoreCall& call) {
    BdfState& s = call.state.bdf;
    s.MXORD = call.intControl.MAXORD == 0 ? 5 : call.intControl.MAXORD;
    // One column of NEQ values for each order from 0 to MXORD: order 5 with 3 unknowns needs 18
    // values.
    s.PHI.assign(size_t(s.MXORD + 1) * call.NEQ, 0);
    for (std::vector<double>* v : {&s.ALPHA, &s.BETA, &s.GAMMA, &s.PSI, &s.SIGMA}) v->assign(6, 0);
    s.WT.assign(call.NEQ, 0);
    s.E.assign(call.NEQ, 0);
    s.DELTA.assign(residualCount(call), 0);
    if (call.method == Method::ODASSL)
        resizeConstraints(call);
    else
        resizeMatrix(call);
    if (call.method == Method::IDASSL && call.INFO.inlineModel)
        resizeInlineCorrector(s.inlineCorrector, call.NEQ, call.inlineStates);
}

static void clearCounts(CoreCall& call) {
    integIntControl& counts = call.intControl;
    counts.steps = counts.evaluations = counts.crossings = counts.jacobians = counts.factorizations = 0;
    counts.rejected = counts.correctorFailures = 0;
    call.realControl.toleranceFactor = 1;
    BdfState& s = call.state.bdf;
    s.stepsBefore = 0;
    // For DASSL the first-order counters survive a restart, until RPDAZ3 or chooseOrder clears
    // them.
    if (call.method == Method::DASSL) return;
    s.firstOrderSteps = s.firstOrderDivergences = 0;
    s.firstOrderDamped = false;
}

// A thousandth of the way, or less where the solution would go too far.
static double firstStep(const CoreCall& call) {
    const integRealControl& real = call.realControl;
    double H0 = real.H0;
    if (H0 == 0) {
        H0 = 0.001 * std::abs(call.TOUT - call.T);
        const double slope = RPDA_norm(call, call.YP.data());
        // Keeps H0 times the slope within 0.5. A distance of 10 gives 0.01, but a slope norm of
        // 200 cuts that to 0.0025.
        if (slope > 0.5 / H0) H0 = 0.5 / slope;
        H0 = std::copysign(H0, call.TOUT - call.T);
    }
    if (real.HMAX > 0 && std::abs(H0) > real.HMAX) H0 = std::copysign(real.HMAX, H0);
    // The product with H0 is positive only beyond TSTOP, whichever way T runs.
    if (call.INFO.keepTSTOP && (call.T + H0 - real.TSTOP) * H0 > 0) H0 = real.TSTOP - call.T;
    return H0;
}

bool startBdf(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    resize(call);
    clearCounts(call);
    errorWeights(call, call.Y.data(), s.WT.data());
    s.TN = call.T;
    s.H = firstStep(call);
    call.IDID = CallStatus::stepTaken;
    const bool done = !call.INFO.findYP || call.method == Method::ODASSL || RPDAZ3(call, model);
    beginHistory(call);
    return done;
}
