/*
 * Takes one step of variable order and size with backward differentiation formulas. RPDAZ5 repeats
 * attempts: enterStep prepares the coefficients, solveStep solves for the end, and estimateError
 * judges the result. acceptStep then sets order and size for the next step; otherwise leaveStep
 * goes back to XOLD before a retry function changes K and H. The correction in s.E is the basis of
 * all error estimates and is only read here, while s.DELTA serves as working space.
 */
#include "integrators/bdf/step.h"
#include "integrators/bdf/corrector.h"
#include "integrators/bdf/history.h"
#include "integrators/call_endings.h"
#include "integrators/error_norms.h"
#include <algorithm>
#include <cmath>
#include <optional>

namespace {
struct Failures {
    int NEF = 0, NCF = 0;    // error tests, corrector
};

// Errors of the step as if it had the order K, K - 1 or K + 1; the TERK compare the orders.
struct ErrorEstimate {
    double ERR = 0;    // accepted up to 1
    double TERK = 0, ERKM1 = 0, TERKM1 = 0;
    double EST = 0;    // of the order KNEW
    int KNEW = 0;
};
}    // namespace

double smallestStep(const CoreCall& call) {
    // Scales with the larger time, so that TN + H can still be told from TN.
    return 4 * UROUND * std::max(std::abs(call.state.bdf.TN), std::abs(call.TOUT));
}

static void logFailure(const CoreCall& call, const CoreCallbacks& model, double XOLD) {
    const BdfState& s = call.state.bdf;
    if (model.logStep) model.logStep(XOLD, s.H, s.K, 2, call.NEQ, s.WT.data(), s.E.data(), 0, 0, 1);
}

// Solves for the end of the step. If that fails with an old matrix, it is tried again with a new one.
static BdfResult solveStep(CoreCall& call, const CoreCallbacks& model, double XOLD) {
    BdfState& s = call.state.bdf;
    // The matrix contains CJ, so an old one fits only while CJ stays close to CJOLD. A doubled CJ
    // gives 2, beyond 5/3, and a new matrix is due.
    const double ratio = s.CJ / s.CJOLD;
    if (ratio < 0.6 || ratio > 5.0 / 3) s.JCALC = MatrixAge::due;
    s.S = 100;
    predictStep(call);
    BdfResult result = correctStep(call, model);
    if (result == BdfResult::needsMatrix) {
        logFailure(call, model, XOLD);
        s.JCALC = MatrixAge::due;
        predictStep(call);
        result = correctStep(call, model);
    }
    // Holds after a failure too, so the next attempt may start with this matrix if CJ has not
    // moved far.
    s.JCALC = MatrixAge::earlier;
    return result;
}

// First-order steps whose iterations often diverge are to grow slowly.
static void watchFirstOrder(CoreCall& call) {
    BdfState& s = call.state.bdf;
    if (call.method != Method::DASSL) return;
    if (s.K == 1) s.firstOrderSteps++;
    // True once a quarter of at least four first-order steps diverged, such as 2 of 8.
    s.firstOrderDamped = s.firstOrderSteps >= 4 && 4 * s.firstOrderDivergences >= s.firstOrderSteps;
}

static ErrorEstimate estimateError(CoreCall& call, const CoreCallbacks& model, double XOLD, double CK) {
    BdfState& s = call.state.bdf;
    const int K = s.K;
    const double ENORM = RPDA_norm(call, s.E.data());
    ErrorEstimate error;
    error.ERR = boundedNorm(CK * ENORM);
    if (model.logStep)
        model.logStep(XOLD, s.H, K, error.ERR > 1, call.NEQ, s.WT.data(), s.E.data(), error.ERR,
                      std::sqrt(1.0 / call.NEQ) * CK, 1);

    error.EST = s.SIGMA[K] * ENORM;
    // The factor of order plus one makes the orders comparable; EST itself goes without it to the
    // choice of step size.
    error.TERK = (K + 1) * error.EST;
    error.KNEW = K;
    if (K == 1) return error;

    // E alone measures order K. Adding column K of the differences gives the measure for K - 1,
    // and adding column K - 1 as well gives that for K - 2.
    for (int i = 0; i < call.NEQ; i++) s.DELTA[i] = differences(s, K)[i] + s.E[i];
    error.ERKM1 = s.SIGMA[K - 1] * RPDA_norm(call, s.DELTA.data());
    error.TERKM1 = K * error.ERKM1;
    bool lower = error.TERKM1 <= 0.5 * error.TERK;
    if (K > 2) {
        for (int i = 0; i < call.NEQ; i++) s.DELTA[i] += differences(s, K - 1)[i];
        const double TERKM2 = (K - 1) * s.SIGMA[K - 2] * RPDA_norm(call, s.DELTA.data());
        // Both lower orders must do no worse than K. With TERK 0.8, values of 0.6 and 0.7 lower
        // the order; at K = 2 the single value would have to be 0.4 or less.
        lower = std::max(error.TERKM1, TERKM2) <= error.TERK;
    }
    if (lower) {
        error.KNEW = K - 1;
        error.EST = error.ERKM1;
    }
    return error;
}

// Chooses the order with the smallest error. Only steps of constant size show that of the next order.
static void chooseOrder(CoreCall& call, ErrorEstimate& error, bool raisedBefore) {
    BdfState& s = call.state.bdf;
    const int K = s.K;
    // estimateError has already put the error of the lower order into EST.
    if (error.KNEW < K) {
        s.K = K - 1;
        return;
    }
    // The test against MXORD also keeps column K + 1 within PHI.
    if (K == s.MXORD || K + 1 >= s.NS || raisedBefore) return;
    for (int i = 0; i < call.NEQ; i++) s.DELTA[i] = s.E[i] - differences(s, K + 1)[i];
    const double TERKP1 = RPDA_norm(call, s.DELTA.data());
    if (K > 1 && error.TERKM1 <= std::min(error.TERK, TERKP1)) {
        s.K = K - 1;
        error.EST = error.ERKM1;
    } else if (TERKP1 < (K == 1 ? 0.5 : 1) * error.TERK) {
        s.K = K + 1;
        // TERKP1 includes the factor of its order plus one, here K + 2, which EST must not have.
        error.EST = TERKP1 / (K + 2);
        if (s.K >= 3) {
            s.firstOrderSteps = s.firstOrderDivergences = 0;
            s.firstOrderDamped = false;
        }
    }
}

// Expects the new order in s.K and its error in EST. H stays as it is for R between 1 and 2, which
// favours steps of constant size and an old matrix. At order 1 an EST of 0.005 gives R about 9.95,
// so H doubles; damped, the power of 20 turns that into 1.26 and H stays. The 0.0001 bounds R when
// EST is 0, and at power 20 it keeps R below 2.
static void chooseStepSize(BdfState& s, double EST) {
    const double power = s.K == 1 && s.firstOrderDamped ? 20 : s.K + 1;
    const double R = std::pow(2 * EST + 0.0001, -1 / power);
    if (R >= 2)
        s.H *= 2;
    else if (R <= 1)
        s.H *= std::clamp(R, 0.5, 0.9);
}

static void acceptStep(CoreCall& call, const CoreCallbacks& model, ErrorEstimate error) {
    BdfState& s = call.state.bdf;
    if (call.method == Method::DASSL && model.stepAccepted) model.stepAccepted(s.TN, 0);
    call.intControl.steps++;
    // The order of the finished step, kept because s.K changes below and extendHistory needs the
    // old one.
    const int K = s.K;
    // Must be read before KOLD is overwritten.
    const bool raisedBefore = K - s.KOLD == 1;
    s.KOLD = K;
    s.HOLD = s.H;
    noteStep(call, s.HOLD, s.KOLD);
    // Ends the starting phase, in which each step raises the order and doubles H. Because MXORD
    // ends it too, K++ cannot pass the limit.
    if (error.KNEW < K || K == s.MXORD) s.IPHASE = true;
    if (s.IPHASE) {
        chooseOrder(call, error, raisedBefore);
        chooseStepSize(s, error.EST);
    } else {
        s.K++;
        s.H *= 2;
    }
    extendHistory(s, K);
}

// Why a step gets no further attempt, or nothing.
using Reason = std::optional<CallStatus>;

static Reason retryAfterErrorTest(CoreCall& call, const ErrorEstimate& error, Failures& failures,
                                  double HMIN) {
    BdfState& s = call.state.bdf;
    call.intControl.rejected++;
    failures.NEF++;
    // The first two failures use the order that the estimate prefers, later ones order 1. Only the
    // first takes its factor from the error: an EST of 4 at order 2 gives 0.9 * 0.5 = 0.45. No
    // count of failures ends the attempts here, only an H below HMIN.
    s.K = failures.NEF <= 2 ? error.KNEW : 1;
    const double R = 0.9 * std::pow(2 * error.EST + 0.0001, -1.0 / (s.K + 1));
    s.H *= failures.NEF == 1 ? std::clamp(R, 0.25, 0.9) : 0.25;
    if (std::abs(s.H) < HMIN) return CallStatus::errorTests;
    return {};
}

static Reason retryAfterCorrector(CoreCall& call, BdfResult result, Failures& failures, double HMIN) {
    BdfState& s = call.state.bdf;
    call.intControl.correctorFailures++;
    // A shorter step would not help, so H is left alone and the step ends at once.
    if (result == BdfResult::residualStopped ||
        (result == BdfResult::residualFailed && call.method == Method::ODASSL))
        return CallStatus::residualStopped;
    s.H /= 4;
    const bool tooShort = std::abs(s.H) < HMIN;
    // Singular matrices have their own limit of three and do not add to NCF.
    if (result == BdfResult::singular) {
        if (++s.NSF >= 3 || tooShort) return CallStatus::singularMatrix;
    } else if (++failures.NCF >= 10 || tooShort) {
        if (failures.NEF >= 3) return CallStatus::correctorAndErrorTests;
        return result == BdfResult::residualFailed ? CallStatus::residualFailed : CallStatus::corrector;
    }
    return {};
}

static void giveUp(CoreCall& call, const CoreCallbacks& model, CallStatus reason) {
    BdfState& s = call.state.bdf;
    // For these two reasons E is not reported, as no correction explains the failure.
    const bool toldByE = reason != CallStatus::singularMatrix && reason != CallStatus::residualStopped;
    if (call.method == Method::DASSL && call.modelType == 1 && toldByE && model.correctorReport)
        model.correctorReport(s.TN, call.NEQ, s.WT.data(), s.E.data(), RPDA_norm(call, s.E.data()));
    // leaveStep has already put TN back, so this replaces the values of the failed attempt by
    // those of the history at the last good time.
    RPDA_interp(s, s.K, s.TN, call.Y.data(), call.YP.data());
    call.IDID = reason;
}

bool RPDAZ5(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    const double XOLD = s.TN, HMIN = smallestStep(call);
    Failures failures;
    // For ODASSL the count of singular matrices carries over from step to step.
    if (call.method != Method::ODASSL) s.NSF = 0;
    for (;;) {
        // Needed on every attempt, since a retry may have changed both K and H.
        const double CK = enterStep(s);
        const BdfResult result = solveStep(call, model, XOLD);
        ErrorEstimate error;
        if (result == BdfResult::done) {
            watchFirstOrder(call);
            error = estimateError(call, model, XOLD, CK);
            if (error.ERR <= 1) {
                acceptStep(call, model, error);
                call.IDID = CallStatus::stepTaken;
                return true;
            }
        } else if (result != BdfResult::modelFailed) {
            logFailure(call, model, XOLD);
        }

        // Any failed attempt ends the starting phase, so later steps choose order and size by
        // their errors.
        s.IPHASE = true;
        leaveStep(s, XOLD);
        // Comes after leaveStep, so that even a final failure leaves TN at the start of the step.
        if (result == BdfResult::modelFailed) return false;
        const Reason reason = result == BdfResult::done ? retryAfterErrorTest(call, error, failures, HMIN)
                                                        : retryAfterCorrector(call, result, failures, HMIN);
        if (reason) {
            giveUp(call, model, *reason);
            return true;
        }
    }
}
