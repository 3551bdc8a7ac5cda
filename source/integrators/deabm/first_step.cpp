/*
 * Chooses the size of a first step from a bound on the second derivative, built from how the
 * derivatives change when t moves and when the state moves. X, YY, YP and the reciprocal weights
 * WT must already describe the start. H comes in with the direction and the largest size wanted,
 * and goes out as the step; D and P are overwritten as work space.
 */
#include "integrators/deabm/first_step.h"
#include "integrators/deabm/adams_step.h"
#include "integrators/error_norms.h"
#include <algorithm>
#include <cmath>

static const double RELPER = std::pow(UROUND, 0.375);    // relative size of a change

static double largestElement(const std::vector<double>& v) {
    double largest = 0;
    // The negated comparison is true for NaN too, which so reaches boundedNorm instead of being
    // passed over.
    for (double element : v)
        if (!(std::abs(element) <= largest)) largest = boundedNorm(std::abs(element));
    return largest;
}

// D becomes the change of the derivatives at (t, y) since the start. Returns its size.
static bool findChange(CoreCall& call, const CoreCallbacks& model, double t, const std::vector<double>& y,
                       double& change) {
    DeabmState& s = call.state.deabm;
    if (!evaluateAdams(call, model, t, y, s.D)) return false;
    for (int i = 0; i < call.NEQ; i++) s.D[i] -= s.YP[i];
    change = largestElement(s.D);
    return true;
}

static bool findTimeDerivative(CoreCall& call, const CoreCallbacks& model, double& DFDXB) {
    const DeabmState& s = call.state.deabm;
    const double A = std::abs(s.X), H = std::abs(s.H);
    // At least 100 rounding units of X, or else X + DA could not be told from X. At X = 0 this
    // gives 0 and H sets the scale.
    double DA = std::max(std::min(RELPER * A, H), 100 * UROUND * A), change;
    if (DA == 0) DA = RELPER * H;
    if (!findChange(call, model, s.X + std::copysign(DA, s.H), s.YY, change)) return false;
    DFDXB = change / DA;
    return true;
}

// The state is moved along its derivatives, and then along what that changed in them.
static bool findLipschitzBound(CoreCall& call, const CoreCallbacks& model, double& DFDUB) {
    DeabmState& s = call.state.deabm;
    double size = RELPER * largestElement(s.YY), change = 0;
    if (size == 0) size = RELPER;
    s.D = s.YP;
    DFDUB = 0;
    for (int k = 0; k < std::min(call.NEQ + 1, 3) && change < DBL_MAX; k++) {
        const double length = largestElement(s.D);
        // Divided by its length, the largest element of the move is size, whatever the derivatives
        // are; without a direction all states move alike.
        for (int i = 0; i < call.NEQ; i++) s.P[i] = s.YY[i] + size * (length > 0 ? s.D[i] / length : 1);
        if (!findChange(call, model, s.X, s.P, change)) return false;
        DFDUB = std::max(DFDUB, change / size);
    }
    return true;
}

// Between the smallest tolerance and the average one, for an error that grows with the square of the step.
static double typicalTolerance(const DeabmState& s) {
    double sum = 0, smallest = 1e300;
    for (double reciprocal : s.WT) {
        const double exponent = -std::log10(reciprocal);
        sum += exponent;
        smallest = std::min(smallest, exponent);
    }
    // Tolerances of 1e-4 and 1e-6 have the mean exponent -5 and the smallest -6; half of -5.5
    // gives 10^-2.75, about 0.0018, the square root of the tolerance.
    return std::pow(10, 0.5 * (sum / double(s.WT.size()) + smallest) / 2);
}

bool findFirstAdamsStep(CoreCall& call, const CoreCallbacks& model) {
    DeabmState& s = call.state.deabm;
    double DFDXB, DFDUB;
    if (!findTimeDerivative(call, model, DFDXB) || !findLipschitzBound(call, model, DFDUB)) return false;

    const double FBND = largestElement(s.YP), YDPB = DFDXB + DFDUB * FBND;
    const double TOLP = typicalTolerance(s), curvature = std::sqrt(0.5 * YDPB);
    double H = std::abs(s.H);
    // Solves 0.5 * YDPB * H^2 = TOLP^2: with YDPB = 2 and TOLP = 0.01 the step is 0.01.
    if (YDPB > 0)
        H = std::min(H, TOLP / curvature);
    else if (FBND > 0)
        H = std::min(H, TOLP / FBND);
    else
        H *= std::min(1., TOLP);
    if (H * DFDUB > 1) H = 1 / DFDUB;
    // The lower limit comes last, so that no bound above can make the step vanish in the rounding
    // of X.
    H = std::max(H, UROUND * (s.X != 0 ? 100 * std::abs(s.X) : std::abs(s.H)));
    s.H = std::copysign(H, s.H);
    return true;
}
