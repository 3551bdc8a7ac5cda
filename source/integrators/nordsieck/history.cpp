/*
 * Keeps the solution as a polynomial in (T - TN) / H, whose coefficients are the columns of YH,
 * stored one after another. Column j therefore carries the factor H to the power j, and a new step
 * size means rescaling the columns. The coefficients of the formulas are worked out by the
 * compiler from products of linear factors. predict and retract move the polynomial by one step,
 * and the interpolation evaluates it between steps.
 */
#include "integrators/nordsieck/history.h"
#include "integrators/error_norms.h"
#include "messages/numbered_messages.h"
#include <algorithm>
#include <array>
#include <cmath>

double nordsieckNorm(const CoreCall& call, const double* v) {
    const double* EWT = call.state.nordsieck.EWT.data();
    return choosesFormulas(call) ? maxNorm(call.NEQ, v, EWT) : rmsNorm(call.NEQ, v, EWT);
}

// Coefficients of (x + 1) (x + 2) ... (x + factors).
static constexpr std::array<double, 14> risingProduct(int factors) {
    std::array<double, 14> p = {1};
    // The inner loop runs downwards, so p[i - 1] is still the old value when it is read. Two
    // factors give {2, 3, 1}, that is 2 + 3x + x^2.
    for (int k = 1; k <= factors; k++)
        for (int i = k; i >= 0; i--) p[i] = k * p[i] + (i > 0 ? p[i - 1] : 0);
    return p;
}

static constexpr std::array<NordsieckFormula, 13> adamsFormulas() {
    std::array<NordsieckFormula, 13> formulas = {};
    formulas[1] = {{1, 1}, 0, 2, 0};
    formulas[2].errorLower = 1;
    double factorial = 1;    // of q - 1
    for (int q = 2; q <= 12; q++) {
        const std::array<double, 14> p = risingProduct(q - 1);
        double integral = 0, moment = 0;
        // Integrals from -1 to 0 of p and of -x p. For q = 2, p is 1 + x and they are 1/2 and 1/6.
        for (int i = 1, sign = 1; i <= q; i++, sign = -sign) {
            integral += sign * p[i - 1] / i;
            moment += sign * p[i - 1] / (i + 1);
        }
        NordsieckFormula& formula = formulas[q];
        formula.EL[0] = integral / factorial;
        formula.EL[1] = 1;
        for (int i = 2; i <= q; i++) formula.EL[i] = p[i - 1] / (i * factorial);
        factorial *= q;
        // The factorial is that of q by now. For q = 2 the error is 2 / (1/6) = 12, which is also
        // errorHigher of order 1; errorLower of order 3 becomes 12 / (2 * 3) = 2.
        formula.error = formulas[q - 1].errorHigher = factorial / moment;
        if (q < 12) formulas[q + 1].errorLower = formula.error / (factorial * (q + 1));
    }
    return formulas;
}

static constexpr std::array<NordsieckFormula, 6> bdfFormulas() {
    std::array<NordsieckFormula, 6> formulas = {};
    double factorial = 1;    // of q - 1
    for (int q = 1; q <= 5; factorial *= q++) {
        const std::array<double, 14> p = risingProduct(q);
        NordsieckFormula& formula = formulas[q];
        // Division by p[1] makes EL[1] equal to 1. For q = 2, {2, 3, 1} gives {2/3, 1, 1/3}, and
        // the error below is 3 / (2/3) = 4.5.
        for (int i = 0; i <= q; i++) formula.EL[i] = p[i] / p[1];
        formula.errorLower = 1 / factorial;
        formula.error = (q + 1) / formula.EL[0];
        formula.errorHigher = (q + 2) / formula.EL[0];
    }
    return formulas;
}

// The order is not checked: it must lie in 1 to 5 for BDF and 1 to 12 for Adams.
const NordsieckFormula& RPDOZ_coeffs(int METH, int order) {
    static constexpr std::array<NordsieckFormula, 13> adams = adamsFormulas();
    static constexpr std::array<NordsieckFormula, 6> bdf = bdfFormulas();
    return METH == 2 ? bdf[order] : adams[order];
}

double stableStep(int order) {
    static constexpr double SM1[] = {0,   0.5,  0.575, 0.55,  0.45, 0.35, 0.25,
                                     0.2, 0.15, 0.1,   0.075, 0.05, 0.025};
    return SM1[order];
}

// Each column gains what the next ones say about it.
void predict(integNordsieckState& s) {
    // Sums of neighbouring columns shift the polynomial by 1. With order 2, columns a, b, c become
    // a + b + c, b + 2c, c. The columns must lie side by side, as y runs through several of them.
    for (int j = s.NQ; j > 0; j--)
        for (double *y = historyColumn(s, j - 1), *end = historyColumn(s, s.NQ); y != end; y++)
            *y += y[s.Y.size()];
}
void retract(integNordsieckState& s) {
    for (int j = s.NQ; j > 0; j--)
        for (double *y = historyColumn(s, j - 1), *end = historyColumn(s, s.NQ); y != end; y++)
            *y -= y[s.Y.size()];
}

// METH must be set before, since EL0 depends on it.
void setOrder(integNordsieckState& s, int order) {
    s.NQ = order;
    const double EL0 = RPDOZ_coeffs(s.METH, order).EL[0];
    s.RC *= EL0 / s.EL0;
    s.EL0 = EL0;
}

void rescale(integNordsieckState& s, double RH) {
    RH = std::min(RH, s.RMAX);
    // HMXI is the inverse of the largest step. With H = 0.1, HMXI = 5 and RH = 4 the divisor is 2,
    // so the step grows to 0.2.
    RH /= std::max(1.0, std::abs(s.H) * s.HMXI * RH);
    if (s.METH == 1) {
        const double PDH = std::max(std::abs(s.H) * s.PDLAST, 1e-6);
        // IRFLAG records that stability and not accuracy holds the step back; switchToBDF looks at
        // it.
        s.IRFLAG = RH * PDH * 1.00001 >= stableStep(s.NQ);
        if (s.IRFLAG) RH = stableStep(s.NQ) / PDH;
    }
    double factor = 1;
    for (int j = 1; j <= s.NQ; j++) {
        factor *= RH;
        for (double *y = historyColumn(s, j), *end = y + s.Y.size(); y != end; y++) *y *= factor;
    }
    s.H *= RH;
    s.RC *= RH;
    s.IALTH = s.NQ + 1;
}

// The K-th derivative of the polynomial in (T - TN) / H that the columns are.
static void evaluateHistory(const integNordsieckState& s, double T, int K, double* DKY) {
    const size_t N = s.Y.size();
    const double S = (T - s.TN) / s.H;
    std::fill_n(DKY, N, 0);
    for (int j = s.NQ; j >= K; j--) {
        // C is j! / (j - K)!, the factor from differentiating K times; for j = 3 and K = 2 it is
        // 6. The loop is Horner's rule from the highest column down.
        double C = 1;
        for (int i = j; i > j - K; i--) C *= i;
        const double* column = s.YH.data() + j * N;
        for (size_t i = 0; i < N; i++) DKY[i] = C * column[i] + S * DKY[i];
    }
    const double scale = std::pow(s.H, -K);
    if (K > 0)
        for (size_t i = 0; i < N; i++) DKY[i] *= scale;
}

void interpolate(const integNordsieckState& s, double T, double* Y) { evaluateHistory(s, T, 0, Y); }

bool RPDOZ3(const integNordsieckState& s, double T, int K, double* DKY) {
    if (K < 0 || K > s.NQ) {
        rpderr_(48, {}, {K});
        return false;
    }
    const double tolerance = std::copysign(100 * UROUND * (std::abs(s.TN) + std::abs(s.HU)), s.HU);
    const double TP = s.TN - s.HU - tolerance;
    // A positive product means that T lies on the same side of both ends, whichever way the
    // integration runs. HU gives the length of the last step, as H may already be that of the
    // next.
    if ((T - TP) * (T - (s.TN + tolerance)) > 0) {
        rpderr_(49, {T, TP, s.TN}, {});
        return false;
    }
    evaluateHistory(s, T, K, DKY);
    return true;
}
