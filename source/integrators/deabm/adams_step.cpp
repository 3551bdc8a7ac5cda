/*
 * Takes steps of an Adams method whose order and step size vary, using modified divided
 * differences of the derivatives. An attempt predicts into P, evaluates the model there, turns D
 * into the miss of the predicted derivative and estimates the errors from it; if they pass, the
 * solution is corrected and evaluated a second time. Until then X, YY, YP, PHI and PSI stay as
 * they are, so a rejected attempt is repeated from them. The caller sets X, H, YY, YP and the
 * reciprocal weights WT before the first step.
 */
#include "integrators/deabm/adams_step.h"
#include "integrators/call_endings.h"
#include "integrators/error_norms.h"
#include <algorithm>
#include <cmath>
#include <utility>

static constexpr int maxOrder = DeabmState::maxOrder;

// Errors of the corrector with steps of constant size, by order.
static constexpr double GSTR[] = {0,      0.5,     0.0833,  0.0417,  0.0264,  0.0188,  0.0143,
                                  0.0114, 0.00936, 0.00789, 0.00679, 0.00592, 0.00524, 0.00468};

namespace {

struct Coefficients {
    double psi[maxOrder + 2], beta[maxOrder + 2], sigma[maxOrder + 3], g[maxOrder + 2];
};

// Estimates at the order of the step and at those below it.
struct Errors {
    double ERR, ERK, ERKM1 = 0;
    bool lowerOrder = false;
};

}    // namespace

static double* difference(CoreCall& call, int i) {
    return call.state.deabm.PHI.data() + size_t(i - 1) * call.NEQ;
}
static double* sum(CoreCall& call, int i) { return call.state.deabm.E.data() + size_t(i - 1) * call.NEQ; }

bool evaluateAdams(CoreCall& call, const CoreCallbacks& model, double t, const std::vector<double>& y,
                   std::vector<double>& yp) {
    call.intControl.evaluations++;
    return model.F(Purpose::step, t, y.data(), yp.data()) == Evaluation::done;
}

void startAdamsSteps(CoreCall& call) {
    DeabmState& s = call.state.deabm;
    s.PSI.assign(maxOrder + 2, 0);
    s.PHI.assign(size_t(maxOrder + 2) * call.NEQ, 0);
    s.E.assign(size_t(maxOrder + 1) * call.NEQ, 0);
    for (std::vector<double>* v : {&s.roundingError, &s.P, &s.D, &s.rounding}) v->assign(call.NEQ, 0);
    std::copy(s.YP.begin(), s.YP.end(), s.PHI.begin());
    s.KORD = 1;
    // KOLD of 0 tells that no step was accepted yet; HOLD of 0 makes the first attempt count as
    // one of a new size.
    s.KOLD = s.NS = 0;
    s.HOLD = 0;
    s.PHASE1 = true;
}

// With steps of one size beta and sigma are 1 throughout and g begins with 1, 1/2 and 5/12, where
// g[3] is 1/2 - 1/2 * 1/6. Entries above K + 1 are not set.
static Coefficients coefficients(const DeabmState& s) {
    Coefficients c;
    double w[maxOrder + 2] = {};
    const int K = s.KORD;
    c.psi[1] = s.H;
    c.beta[1] = c.sigma[1] = c.g[1] = 1;
    for (int i = 2; i <= K + 1; i++) {
        c.psi[i] = s.PSI[i - 1] + s.H;
        // PSI is 0 where no earlier step reaches; the factor is then 1 instead of a division by 0.
        c.beta[i] = s.PSI[i - 1] == 0 ? 1 : c.beta[i - 1] * c.psi[i - 1] / s.PSI[i - 1];
    }
    for (int i = 1; i <= K; i++) c.sigma[i + 1] = i * (s.H / c.psi[i]) * c.sigma[i];
    for (int q = 1; q <= K; q++) w[q] = 1. / (q * (q + 1));
    c.g[2] = w[1];
    for (int i = 3; i <= K + 1; i++) {
        for (int q = 1; q <= K + 2 - i; q++) w[q] -= s.H / c.psi[i - 1] * w[q + 1];
        c.g[i] = w[1];
    }
    return c;
}

// P becomes the prediction, column i of E the sum of the differences from i on.
static void predict(CoreCall& call, const Coefficients& c) {
    DeabmState& s = call.state.deabm;
    const int n = call.NEQ, K = s.KORD;
    std::fill(s.P.begin(), s.P.end(), 0);
    // The sums run from the highest difference down, so the column above must begin at 0. In the
    // end column 1 is the predicted derivative at X + H.
    std::fill_n(sum(call, K + 1), n, 0);
    for (int k = K; k >= 1; k--) {
        const double *phi = difference(call, k), *above = sum(call, k + 1), beta = c.beta[k], g = c.g[k];
        double* e = sum(call, k);
        for (int i = 0; i < n; i++) {
            const double scaled = beta * phi[i];
            e[i] = above[i] + scaled;
            s.P[i] += g * scaled;
        }
    }
    // What rounding takes away is kept, here and in the correction, and comes back with the next step.
    for (int i = 0; i < n; i++) {
        // roundingError is what the last accepted step added too much. It is taken off here, and
        // rounding notes the new excess.
        const double change = s.H * s.P[i] - s.roundingError[i];
        s.P[i] = s.YY[i] + change;
        s.rounding[i] = (s.P[i] - s.YY[i]) - change;
    }
}

static double norm(const CoreCall& call, const double* v, const double* w = nullptr) {
    const DeabmState& s = call.state.deabm;
    double squares = 0;
    for (int i = 0; i < call.NEQ; i++) {
        const double element = (w ? v[i] + w[i] : v[i]) * s.WT[i];
        squares += element * element;
    }
    return boundedNorm(std::sqrt(squares));
}

static Errors estimateErrors(CoreCall& call, const Coefficients& c) {
    const DeabmState& s = call.state.deabm;
    const int K = s.KORD;
    const double H = std::abs(s.H), *d = s.D.data(), dNorm = norm(call, d);
    // ERR compares the results of order K and K + 1 and decides on acceptance. At order 1, with g
    // of 1 and 1/2, it is half of H times the norm of D.
    Errors e = {H * dNorm * (c.g[K] - c.g[K + 1]), H * dNorm * c.sigma[K + 1] * GSTR[K]};
    if (K == 1) return e;
    // Sum K holds only the scaled difference K; with D added it estimates that difference at the
    // new point, as updateDifferences later forms it.
    e.ERKM1 = H * c.sigma[K] * GSTR[K - 1] * norm(call, sum(call, K), d);
    if (K == 2) {
        // No second estimate can confirm the first at order 2, so order 1 must promise half the
        // error.
        e.lowerOrder = e.ERKM1 <= 0.5 * e.ERK;
    } else {
        const double ERKM2 = H * c.sigma[K - 1] * GSTR[K - 2] * norm(call, sum(call, K - 1), d);
        e.lowerOrder = std::max(e.ERKM1, ERKM2) <= e.ERK;
    }
    return e;
}

// P becomes the solution, and D its derivatives.
static bool correct(CoreCall& call, const CoreCallbacks& model, const Coefficients& c) {
    DeabmState& s = call.state.deabm;
    // The term of the next order is added: at order 1 the factor is H/2, which turns the Euler
    // prediction into the trapezoidal rule.
    const double factor = s.H * c.g[s.KORD + 1];
    for (int i = 0; i < call.NEQ; i++) {
        const double prediction = s.P[i], change = factor * s.D[i] - s.rounding[i];
        s.P[i] = prediction + change;
        s.rounding[i] = (s.P[i] - prediction) - change;
    }
    return evaluateAdams(call, model, s.X + s.H, s.P, s.D);
}

static void updateDifferences(CoreCall& call, const Coefficients& c) {
    DeabmState& s = call.state.deabm;
    const int n = call.NEQ, K = s.KORD;
    double *last = difference(call, K + 1), *next = difference(call, K + 2);
    for (int i = 0; i < n; i++) {
        // The old column K + 1 must be read before it is overwritten; its change becomes column K
        // + 2, from which chooseOrder judges the next order.
        const double before = c.beta[K + 1] * last[i];
        last[i] = s.YP[i] - sum(call, 1)[i];
        next[i] = last[i] - before;
    }
    for (int k = 1; k <= K; k++) {
        double* phi = difference(call, k);
        const double* e = sum(call, k);
        for (int i = 0; i < n; i++) phi[i] = e[i] + last[i];
    }
    // PSI[i] is now the length of the last i steps: after steps of 0.1 and 0.2 it begins with 0.2
    // and 0.3.
    std::copy(c.psi + 1, c.psi + K + 2, s.PSI.begin() + 1);
}

// Returns the error that the last step would have had with the new order.
static double chooseOrder(CoreCall& call, const Errors& e) {
    DeabmState& s = call.state.deabm;
    const int K = s.KORD;
    if (e.lowerOrder || K == maxOrder) s.PHASE1 = false;
    if (s.PHASE1) {
        s.KORD++;
        return 0;
    }
    // Only after enough steps of one size the next order can be judged.
    const bool judged = !e.lowerOrder && K + 1 <= s.NS;
    const double ERKP1 = judged ? std::abs(s.H) * GSTR[K + 1] * norm(call, difference(call, K + 2)) : 0;
    // Order 1 is kept out because ERKM1 is 0 there and would win.
    if (e.lowerOrder || (judged && K > 1 && e.ERKM1 <= std::min(e.ERK, ERKP1))) {
        s.KORD--;
        return e.ERKM1;
    }
    if (!judged || K == maxOrder || ERKP1 >= (K == 1 ? 0.5 * e.ERK : e.ERK)) return e.ERK;
    s.KORD++;
    return ERKP1;
}

// ERK belongs to the order just chosen. Doubling multiplies the error by 2 to the power of order +
// 1, so at order 3 ERK may be at most 0.5 / 16 = 0.03125. Between that and 0.5 the size stays,
// which lets NS grow until a higher order can be judged.
static void chooseStep(DeabmState& s, double ERK) {
    const double tolerated = 0.5, H = std::abs(s.H);
    if (s.PHASE1 || tolerated >= std::ldexp(ERK, s.KORD + 1)) {
        s.H *= 2;
    } else if (tolerated < ERK) {
        // At order 1 an ERK of 0.72 gives a factor of about 0.83, while 0.6 would give 0.91 and is
        // held to 0.9.
        const double factor = std::clamp(std::pow(tolerated / ERK, 1. / (s.KORD + 1)), 0.5, 0.9);
        s.H = std::copysign(std::max(factor * H, 4 * UROUND * std::abs(s.X)), s.H);
    }
}

// False if the step would become too small.
static bool reduceStep(DeabmState& s, const Errors& e, int failures) {
    // The first failures halve the step and the third sets order 1. From the fourth on an ERK of 8
    // gives the factor 0.25, as the error of order 1 grows with the square of the step.
    double factor = 0.5;
    const bool isNumber = e.ERK < 1e100;
    if (failures > 3 && e.ERK > 2 && isNumber) factor = std::sqrt(0.5 / e.ERK);
    // estimateErrors does not set lowerOrder at order 1, so the order cannot fall below 1.
    if (failures >= 3)
        s.KORD = 1;
    else if (e.lowerOrder)
        s.KORD--;
    s.PHASE1 = false;
    s.H *= factor;
    s.NS = 0;
    return std::abs(s.H) >= 4 * UROUND * std::abs(s.X) && s.X + s.H != s.X;
}

// updateDifferences needs the new YP and the order of this attempt, so it comes after the swaps
// and before chooseOrder changes KORD.
static void acceptStep(CoreCall& call, const Coefficients& c, const Errors& e) {
    DeabmState& s = call.state.deabm;
    s.X += s.H;
    std::swap(s.YY, s.P);
    std::swap(s.YP, s.D);
    std::swap(s.roundingError, s.rounding);
    updateDifferences(call, c);
    s.KOLD = s.KORD;
    s.HOLD = s.H;
    noteStep(call, s.HOLD, s.KOLD);
    chooseStep(s, chooseOrder(call, e));
}

AdamsStep takeAdamsStep(CoreCall& call, const CoreCallbacks& model) {
    DeabmState& s = call.state.deabm;
    for (int failures = 1;; failures++) {
        // A new size starts the count again; it stops at KOLD + 1, the most that chooseOrder asks
        // for.
        if (s.H != s.HOLD) s.NS = 0;
        if (s.NS <= s.KOLD) s.NS++;
        const Coefficients c = coefficients(s);
        predict(call, c);
        call.intControl.steps++;
        s.KSTEPS++;
        if (!evaluateAdams(call, model, s.X + s.H, s.P, s.D)) return AdamsStep::modelFailed;
        for (int i = 0; i < call.NEQ; i++) s.D[i] -= sum(call, 1)[i];
        const Errors e = estimateErrors(call, c);
        if (e.ERR <= 1) {
            if (!correct(call, model, c)) return AdamsStep::modelFailed;
            // ERR was measured at the prediction, so the derivatives after the correction can
            // still overflow; the attempt is then rejected like the others.
            if (std::all_of(s.D.begin(), s.D.end(), [](double slope) { return std::isfinite(slope); })) {
                acceptStep(call, c, e);
                return AdamsStep::accepted;
            }
        }
        call.intControl.rejected++;
        if (!reduceStep(s, e, failures)) return AdamsStep::tooSmall;
    }
}

// KOLD is used because KORD already belongs to the next step. After a step of order 1 g[2] is
// distance / (2 * PSI[1]); at t = X the result is YY itself.
void interpolateAdams(const CoreCall& call, double t, double* y) {
    const DeabmState& s = call.state.deabm;
    const double distance = t - s.X;
    const int terms = s.KOLD + 1;
    double w[maxOrder + 2], g[maxOrder + 2];
    for (int q = 1; q <= terms; q++) w[q] = 1. / q;
    g[1] = 1;
    for (int i = 2; i <= terms; i++) {
        const double G = (distance + (i > 2 ? s.PSI[i - 2] : 0)) / s.PSI[i - 1];
        const double E = distance / s.PSI[i - 1];
        for (int q = 1; q <= terms + 1 - i; q++) w[q] = G * w[q] - E * w[q + 1];
        g[i] = w[1];
    }
    std::copy(s.YY.begin(), s.YY.end(), y);
    for (int k = terms; k >= 1; k--) {
        const double* phi = s.PHI.data() + size_t(k - 1) * call.NEQ;
        for (int i = 0; i < call.NEQ; i++) y[i] += distance * g[k] * phi[i];
    }
}
