/*
 * Finds consistent derivatives by one implicit Euler step, solved with damped Newton iterations.
 * RPDAZ3 keeps the starting Y and YP in the first two columns of differences, because the
 * iterations change both in place. Each attempt predicts Y, solves, and compares the change with
 * the error weights; after a failure the start is copied back and H shrinks. DELTA first holds the
 * residuals, then the correction that replaces them.
 */
#include "integrators/bdf/start_derivatives.h"
#include "integrators/bdf/history.h"
#include "integrators/bdf/iteration_matrix.h"
#include "integrators/bdf/step.h"
#include "integrators/error_norms.h"
#include <algorithm>
#include <cmath>

static constexpr int MAXIT = 10, MJAC = 5;    // iterations, and with one matrix
static constexpr double DAMP = 0.75;

static BdfResult evaluate(CoreCall& call, const CoreCallbacks& model, bool withMatrix) {
    BdfState& s = call.state.bdf;
    BdfResult result = evaluateResiduals(call, model, Purpose::step, s.DELTA.data());
    if (result != BdfResult::done || !withMatrix) return result;
    call.intControl.jacobians++;
    call.intControl.factorizations++;
    // The residuals must already be in DELTA, since a matrix made by differences is measured
    // against them. A success clears NSF, so only singular matrices in a row add up.
    result = RPDAZ8(call, model);
    if (result == BdfResult::done) s.NSF = 0;
    return result;
}

// With CJ = 1 / H, both changes together keep Y equal to the starting value plus H * YP, which the
// prediction established.
static void changeUnknowns(CoreCall& call) {
    const BdfState& s = call.state.bdf;
    for (int i = 0; i < call.NEQ; i++) {
        call.Y[i] -= s.DELTA[i];
        call.YP[i] -= s.CJ * s.DELTA[i];
    }
}

static BdfResult liftNegative(CoreCall& call) {
    BdfState& s = call.state.bdf;
    // Subtracting the negative part lifts an unknown to 0: -0.002 gives a DELTA of -0.002. Too
    // large a lift counts as divergence instead of bending the solution.
    for (int i = 0; i < call.NEQ; i++) s.DELTA[i] = std::min(call.Y[i], 0.0);
    if (RPDA_norm(call, s.DELTA.data()) > 0.33) return BdfResult::diverged;
    changeUnknowns(call);
    return BdfResult::done;
}

// Damped Newton iterations for the end of the step.
static BdfResult solveEulerStep(CoreCall& call, const CoreCallbacks& model, double YNORM) {
    BdfState& s = call.state.bdf;
    // Until there is a rate, S is so large that the first iteration passes only with a tiny
    // change.
    double S = 1e6, OLDNRM = 0;
    for (int M = 0; M < MAXIT; M++) {
        const BdfResult result = evaluate(call, model, M % MJAC == 0);
        if (result != BdfResult::done) return result;
        // The solution is linear in the residuals, so this shortens the correction itself to three
        // quarters.
        for (double& residual : s.DELTA) residual *= DAMP;
        RPDA_solve(call);
        changeUnknowns(call);

        const double DELNRM = RPDA_norm(call, s.DELTA.data());
        if (DELNRM == DBL_MAX) return BdfResult::diverged;
        if (M == 0) {
            OLDNRM = DELNRM;
        } else if (DELNRM > 100 * UROUND * YNORM) {
            // The mean reduction per iteration since the first. A fall from 0.4 to 0.1 at M = 2
            // gives RATE 0.5 and S 1, so the change still to come is about 0.1, and that passes.
            // The limit of 0.9 also keeps 1 - RATE away from zero.
            const double RATE = std::pow(DELNRM / OLDNRM, 1.0 / M);
            if (RATE > 0.9) return BdfResult::diverged;
            S = RATE / (1 - RATE);
        }
        if (DELNRM <= 100 * UROUND * YNORM || S * DELNRM <= 0.33)
            return call.INFO.nonNegative ? liftNegative(call) : BdfResult::done;
    }
    return BdfResult::diverged;
}

// The norm of the change over the step, which counts as its error.
static double eulerError(CoreCall& call) {
    BdfState& s = call.state.bdf;
    for (int i = 0; i < call.NEQ; i++) s.E[i] = call.Y[i] - differences(s, 0)[i];
    return RPDA_norm(call, s.E.data());
}

static void logAttempt(const CoreCall& call, const CoreCallbacks& model, double XOLD, int rejected,
                       double ERR) {
    const BdfState& s = call.state.bdf;
    const double scale = rejected < 2 ? std::sqrt(1.0 / call.NEQ) : 0;
    if (model.logStep)
        model.logStep(XOLD, s.H, 1, rejected, call.NEQ, s.WT.data(), s.E.data(), ERR, scale, 1);
}

bool RPDAZ3(CoreCall& call, const CoreCallbacks& model) {
    BdfState& s = call.state.bdf;
    s.firstOrderSteps = s.firstOrderDivergences = s.NSF = 0;
    s.firstOrderDamped = false;
    const double XOLD = s.TN, YNORM = RPDA_norm(call, call.Y.data()), HMIN = smallestStep(call);
    std::copy_n(call.Y.begin(), call.NEQ, differences(s, 0));
    std::copy_n(call.YP.begin(), call.NEQ, differences(s, 1));
    for (int NEF = 0, NCF = 0; NEF < 10 && NCF < 10 && s.NSF < 3;) {
        s.CJ = 1 / s.H;
        s.TN = XOLD + s.H;
        for (int i = 0; i < call.NEQ; i++) call.Y[i] += s.H * call.YP[i];
        const BdfResult result = solveEulerStep(call, model, YNORM);
        const double ERR = result == BdfResult::done ? eulerError(call) : 0;
        logAttempt(call, model, XOLD, result == BdfResult::done ? ERR > 1 : 2, ERR);
        // Y, YP and TN stay at the end of the step, while the differences still hold its start.
        if (result == BdfResult::done && ERR <= 1) {
            call.IDID = CallStatus::stepTaken;
            return true;
        }

        s.TN = XOLD;
        std::copy_n(differences(s, 0), call.NEQ, call.Y.begin());
        std::copy_n(differences(s, 1), call.NEQ, call.YP.begin());
        if (result == BdfResult::modelFailed) return false;
        if (result == BdfResult::residualStopped) break;
        if (result == BdfResult::done) {
            NEF++;
            // An ERR of 2 gives a factor of about 0.225.
            s.H *= std::clamp(0.9 / (2 * ERR + 0.0001), 0.1, 0.5);
        } else {
            (result == BdfResult::singular ? s.NSF : NCF)++;
            s.H /= 4;
        }
        if (std::abs(s.H) < HMIN) break;
    }
    call.IDID = CallStatus::startDerivatives;
    return true;
}
