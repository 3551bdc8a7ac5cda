/*
 * Sets up a new integration interval in two parts. startFault examines the caller's input and
 * reports the first thing that rules out a start. startHistory picks formulas and order limits,
 * sizes the arrays by them, evaluates the model once and derives the first step. The order there
 * matters: the slope lies unscaled in history column 1 until the step length has been computed
 * from it, and only then is it multiplied by H.
 */
#include "integrators/nordsieck/start.h"
#include "integrators/error_norms.h"
#include "integrators/nordsieck/history.h"
#include "integrators/nordsieck/iteration_matrix.h"
#include <algorithm>
#include <cmath>

// The first fault found is returned, so NEQ is known to be positive before the tolerances are
// looked at. An empty result means that nothing was found.
InputFault startFault(const CoreCall& call) {
    const double T = call.T, TOUT = call.TOUT;
    const integRealControl& real = call.realControl;
    if (call.NEQ <= 0) return {2, {}, {call.NEQ}};
    if (call.INFO.banded)
        if (const InputFault fault = bandFault(call)) return fault;
    if (choosesFormulas(call))
        if (const InputFault fault = crossingFault(call)) return fault;
    for (int order : {call.intControl.MAXORD, choosesFormulas(call) ? call.intControl.MAXORDS : 0})
        if (order < 0) return {3, {}, {order}};
    // H0 must point from T to TOUT: with T = 0, TOUT = 1 and H0 = -0.1 the product is negative. H0
    // = 0 passes and asks for a computed step.
    if ((TOUT - T) * real.H0 < 0) return {11, {TOUT, T}};
    if (real.HMAX < 0) return {10, {real.HMAX}};
    if (real.HMIN < 0) return {42, {real.HMIN}};
    if (const InputFault fault = toleranceFault(call)) return fault;
    // TSTOP may not lie before TOUT in the direction of integration: T = 0, TOUT = 2, TSTOP = 1
    // gives -1 * 2 < 0. TSTOP = TOUT is accepted.
    if (call.INFO.keepTSTOP && (real.TSTOP - TOUT) * (TOUT - T) < 0) return {9, {real.TSTOP, TOUT}};
    if (real.H0 == 0 && std::abs(TOUT - T) < 2 * UROUND * std::max(std::abs(T), std::abs(TOUT)))
        return {14, {TOUT, T}};
    return {};
}

// A given 0 stands for the full order of the formulas; larger requests are cut, so 20 becomes 12
// for Adams.
static int orderLimit(int given, int ofFormulas) {
    return given == 0 ? ofFormulas : std::min(given, ofFormulas);
}

static void chooseFormulas(CoreCall& call) {
    integNordsieckState& s = call.state.nordsieck;
    const integINFO& INFO = call.INFO;
    const int withMatrix = (INFO.useJAC ? 1 : 2) + (INFO.banded ? 3 : 0);
    s.MXORDN = orderLimit(call.intControl.MAXORD, 12);
    // With fixed formulas MAXORD limits both families: 7 gives MXORDN = 7 but MXORDS = 5.
    s.MXORDS = orderLimit(choosesFormulas(call) ? call.intControl.MAXORDS : call.intControl.MAXORD, 5);
    s.JTYP = withMatrix;
    if (choosesFormulas(call)) {
        s.METH = 1;
        s.MITER = 0;
    } else {
        s.METH = INFO.stiff ? 2 : 1;
        s.MITER = INFO.stiff != INFO.otherIteration ? withMatrix : 0;
    }
    s.MAXORD = s.METH == 2 ? s.MXORDS : s.MXORDN;
}

static void resize(CoreCall& call) {
    integNordsieckState& s = call.state.nordsieck;
    for (std::vector<double>* v : {&s.Y, &s.EWT, &s.SAVF, &s.ACOR}) v->assign(call.NEQ, 0);
    // One column more than the highest order, for the solution itself. Where formulas may switch,
    // the larger limit counts, so orders 12 and 5 give 13 columns and a switch needs no new size.
    const int columns = 1 + (choosesFormulas(call) ? std::max(s.MXORDN, s.MXORDS) : s.MAXORD);
    s.YH.assign(size_t(columns) * call.NEQ, 0);
    if (s.MITER > 0 || choosesFormulas(call)) resizeIterationMatrix(call);
}

// A tolerance for the whole solution; from ATOL where no state has a relative one.
static double typicalTolerance(const CoreCall& call) {
    double TOL = *std::max_element(call.RTOL.begin(), call.RTOL.begin() + call.NEQ);
    if (TOL <= 0)
        for (int i = 0; i < call.NEQ; i++)
            if (call.Y[i] != 0) TOL = std::max(TOL, call.ATOL[i] / std::abs(call.Y[i]));
    return std::clamp(TOL, 100 * UROUND, 0.001);
}

// So short that neither the interval nor the slope of the solution makes the first error too large.
static double firstStep(const CoreCall& call, const double* slope) {
    const double distance = std::abs(call.TOUT - call.T),
                 W0 = std::max(std::abs(call.T), std::abs(call.TOUT));
    const double TOL = typicalTolerance(call), n = nordsieckNorm(call, slope);
    // The two limits are combined smoothly. With a zero slope this is sqrt(TOL) * W0: TOL = 0.0001
    // and W0 = 100 give 1. A steeper slope makes it shorter.
    const double H0 = 1 / std::sqrt(1 / (TOL * W0 * W0) + TOL * n * n);
    return std::copysign(std::min(H0, distance), call.TOUT - call.T);
}

static double limitedFirstStep(const CoreCall& call, const double* slope) {
    const integRealControl& real = call.realControl;
    double H0 = real.H0;
    // Only a given H0 has to be cut at TSTOP. A computed one never exceeds the distance to TOUT,
    // and startFault has refused a TSTOP before that.
    if (H0 == 0)
        H0 = firstStep(call, slope);
    else if (call.INFO.keepTSTOP && (call.T + H0 - real.TSTOP) * H0 > 0)
        H0 = real.TSTOP - call.T;
    return real.HMAX > 0 && std::abs(H0) > real.HMAX ? std::copysign(real.HMAX, H0) : H0;
}

bool startHistory(CoreCall& call, const CoreCallbacks& model, InputFault& fault) {
    integNordsieckState& s = call.state.nordsieck;
    chooseFormulas(call);
    resize(call);
    s.TN = call.T;
    s.NQ = 1;
    s.EL0 = 1;
    s.RC = 0;
    setOrder(s, 1);
    s.RMAX = 10000;
    s.IALTH = 2;
    s.HMIN = call.realControl.HMIN;
    // HMXI is a reciprocal, so that 0 can mean no upper limit.
    s.HMXI = call.realControl.HMAX > 0 ? 1 / call.realControl.HMAX : 0;
    s.IPUP = s.MITER > 0;
    s.CRATE = 0.7;
    s.ICOUNT = 20;
    s.PDEST = s.PDLAST = s.HU = 0;
    s.IRFLAG = s.eventPending = false;
    s.NST = s.NSLAST = s.NSLP = s.NHNIL = s.unmoved = s.MUSED = s.NQU = 0;

    integIntControl& counts = call.intControl;
    counts.steps = counts.evaluations = counts.crossings = counts.jacobians = counts.factorizations = 0;
    counts.rejected = counts.correctorFailures = 0;
    call.realControl.toleranceFactor = 1;
    call.realControl.tSwitch = call.T;

    double *solution = historyColumn(s, 0), *slope = historyColumn(s, 1);
    std::copy(call.Y.begin(), call.Y.begin() + call.NEQ, solution);
    if (model.F(Purpose::step, s.TN, solution, slope) != Evaluation::done) return false;
    call.intControl.evaluations++;
    // The index is negative if all weights are usable; the fault counts states from 1. The
    // function still goes on and can return true, so the caller has to look at the fault as well.
    const int weightless = errorWeights(call, solution, s.EWT.data());
    if (weightless >= 0) fault = {43, {s.EWT[weightless]}, {weightless + 1}};
    for (double& weight : s.EWT) weight = 1 / weight;

    s.H = limitedFirstStep(call, slope);
    for (int i = 0; i < call.NEQ; i++) slope[i] *= s.H;
    return true;
}
