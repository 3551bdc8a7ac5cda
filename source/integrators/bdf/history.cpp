/*
 * Keeps the solution as scaled divided differences in PHI and moves them from step to step.
 * enterStep rescales them for H and K and advances TN; predictStep then sums them into Y and YP,
 * so it must come after. A corrected step goes in by extendHistory, a rejected one is taken back
 * by leaveStep. beginHistory sets up the first step, and RPDA_interp reads the solution between
 * steps.
 */
#include "integrators/bdf/history.h"
#include "integrators/error_norms.h"
#include <algorithm>
#include <cmath>

double RPDA_norm(const CoreCall& call, const double* v) {
    const double* WT = call.state.bdf.WT.data();
    double sum = 0;
    // A root mean square, so that the number of unknowns does not move the limits it is compared
    // with.
    for (int i = 0; i < call.NEQ; i++) sum += (v[i] / WT[i]) * (v[i] / WT[i]);
    return boundedNorm(std::sqrt(sum / call.NEQ));
}

static void addMultiple(double* sum, double factor, const double* v, size_t n) {
    for (size_t i = 0; i < n; i++) sum[i] += factor * v[i];
}

void RPDA_interp(const BdfState& s, int order, double t, double* Y, double* YP) {
    const size_t n = s.WT.size();
    std::copy_n(s.PHI.begin(), n, Y);
    std::fill_n(YP, n, 0);
    // C is the product of the factors of the polynomial, D its derivative by t. At t = TN the
    // first factor is 0, and Y is just column 0.
    double C = 1, D = 0, GAMMA = (t - s.TN) / s.PSI[0];
    for (int j = 1; j <= order; j++) {
        // D needs C from before this factor is multiplied in, by the product rule.
        D = D * GAMMA + C / s.PSI[j - 1];
        C *= GAMMA;
        GAMMA = (t - s.TN + s.PSI[j - 1]) / s.PSI[j];
        addMultiple(Y, C, s.PHI.data() + j * n, n);
        addMultiple(YP, D, s.PHI.data() + j * n, n);
    }
}

void beginHistory(CoreCall& call) {
    BdfState& s = call.state.bdf;
    for (int i = 0; i < call.NEQ; i++) {
        differences(s, 0)[i] = call.Y[i];
        differences(s, 1)[i] = s.H * call.YP[i];
    }
    s.PSI[0] = s.H;
    s.PSI[1] = 2 * s.H;
    s.K = 1;
    s.KOLD = s.NS = 0;
    // No step has the size 0, so the next enterStep sees a change and computes new coefficients.
    s.HOLD = 0;
    s.IPHASE = false;
    s.CJOLD = 1 / s.H;
    s.JCALC = MatrixAge::due;
}

static void setCoefficients(BdfState& s) {
    s.BETA[0] = s.ALPHA[0] = s.SIGMA[0] = 1;
    s.GAMMA[0] = 0;
    double span = s.H;
    for (int j = 1; j <= s.K; j++) {
        const double lastSpan = s.PSI[j - 1];
        // PSI is overwritten while the old value moves on in lastSpan. If H doubles from h to 2h,
        // BETA[1] is 2h / h = 2, the new span 3h and ALPHA[1] 2/3.
        s.PSI[j - 1] = span;
        s.BETA[j] = s.BETA[j - 1] * span / lastSpan;
        span = lastSpan + s.H;
        s.ALPHA[j] = s.H / span;
        s.SIGMA[j] = j * s.SIGMA[j - 1] * s.ALPHA[j];
        s.GAMMA[j] = s.GAMMA[j - 1] + s.ALPHA[j - 1] / s.H;
    }
    s.PSI[s.K] = span;
}

double enterStep(BdfState& s) {
    if (s.H != s.HOLD || s.K != s.KOLD) s.NS = 0;
    s.NS = std::min(s.NS + 1, s.KOLD + 2);
    // After more than K + 1 equal steps the coefficients no longer change.
    if (s.K + 1 >= s.NS) setCoefficients(s);

    double ALPHAS = 0, ALPHA0 = 0;
    for (int j = 0; j < s.K; j++) {
        ALPHAS -= 1.0 / (j + 1);
        ALPHA0 -= s.ALPHA[j];
    }
    s.CJ = -ALPHAS / s.H;
    // Columns below NS have the factor BETA = 1, since the steps they span were equally long.
    for (int j = s.NS; j <= s.K; j++)
        for (size_t i = 0; i < s.WT.size(); i++) differences(s, j)[i] *= s.BETA[j];
    s.TN += s.H;
    // With equal steps of order 1 this is max(|0.5 - 1 + 1|, 0.5) = 0.5: the error is half the
    // norm of the correction.
    return std::max(std::abs(s.ALPHA[s.K] + ALPHAS - ALPHA0), s.ALPHA[s.K]);
}

void leaveStep(BdfState& s, double TOLD) {
    s.TN = TOLD;
    // Undoes enterStep only while H, K, NS and BETA are still those of the rejected step, so it
    // must run before a new size or order is chosen.
    for (int j = s.NS; j <= s.K; j++)
        for (size_t i = 0; i < s.WT.size(); i++) differences(s, j)[i] /= s.BETA[j];
    for (int j = 1; j <= s.K; j++) s.PSI[j - 1] = s.PSI[j] - s.H;
}

void predictStep(CoreCall& call) {
    BdfState& s = call.state.bdf;
    std::copy_n(differences(s, 0), call.NEQ, call.Y.begin());
    std::fill_n(call.YP.begin(), call.NEQ, 0);
    for (int j = 1; j <= s.K; j++) {
        addMultiple(call.Y.data(), 1, differences(s, j), call.NEQ);
        addMultiple(call.YP.data(), s.GAMMA[j], differences(s, j), call.NEQ);
    }
}

void extendHistory(BdfState& s, int order) {
    const size_t n = s.WT.size();
    if (order < s.MXORD) std::copy(s.E.begin(), s.E.end(), differences(s, order + 1));
    addMultiple(differences(s, order), 1, s.E.data(), n);
    // Goes downwards, as each column needs its higher neighbour already updated. With order 1,
    // columns 7 and 2 and E = 0.1 become 9.1 and 2.1: the prediction 9 plus its correction.
    for (int j = order - 1; j >= 0; j--) addMultiple(differences(s, j), 1, differences(s, j + 1), n);
}
