/*
 * Estimates a first step from the size of the derivatives and from how fast they change with time
 * and with the states. findFirstStep gets both rates from a few extra evaluations, combines them
 * into a bound of the second derivative and shortens the proposed H until the error of a step of
 * first order fits the tolerances. An evaluation that fails ends the search without a value.
 */
#include "integrators/first_step.h"
#include "integrators/error_norms.h"
#include <algorithm>
#include <cmath>
#include <span>

static const double RELPER = std::pow(UROUND, 0.375);    // relative size of a change

static double largestElement(std::span<const double> v) {
    double largest = 0;
    for (double element : v)
        if (!(std::abs(element) <= largest)) largest = boundedNorm(std::abs(element));
    return largest;
}

// D becomes the change of the derivatives at (t, y) since the start. Returns its size.
static bool findChange(const StartPoint& s, const Slopes& slopes, double t, const std::vector<double>& y,
                       std::vector<double>& D, double& change) {
    if (!slopes(t, y, D)) return false;
    for (size_t i = 0; i < D.size(); i++) D[i] -= s.YP[i];
    change = largestElement(D);
    return true;
}

static bool findTimeDerivative(const StartPoint& s, const Slopes& slopes, double& DFDXB) {
    const double A = std::abs(s.T), H = std::abs(s.H);
    double DA = std::max(std::min(RELPER * A, H), 100 * UROUND * A), change;
    // At T = 0 both bounds above vanish, so H sets the scale.
    if (DA == 0) DA = RELPER * H;
    std::vector<double> D(s.YP.size());
    if (!findChange(s, slopes, s.T + std::copysign(DA, s.H), s.Y, D, change)) return false;
    DFDXB = change / DA;
    return true;
}

// The state is moved along its derivatives, and then along what that changed in them.
static bool findLipschitzBound(const StartPoint& s, const Slopes& slopes, double& DFDUB) {
    const size_t n = s.YP.size();
    double size = RELPER * largestElement(std::span(s.Y).first(n)), change = 0;
    if (size == 0) size = RELPER;
    std::vector<double> D = s.YP, y = s.Y;
    DFDUB = 0;
    for (size_t k = 0; k < std::min<size_t>(n + 1, 3) && change < DBL_MAX; k++) {
        const double length = largestElement(D);
        // When D is 0 the states all move by size, as there is no direction to follow.
        for (size_t i = 0; i < n; i++) y[i] = s.Y[i] + size * (length > 0 ? D[i] / length : 1);
        if (!findChange(s, slopes, s.T, y, D, change)) return false;
        DFDUB = std::max(DFDUB, change / size);
    }
    return true;
}

// Between the smallest tolerance and the average one, for an error that grows with the square of the step.
static double typicalTolerance(const std::vector<double>& WT) {
    double sum = 0, smallest = 1e300;
    for (double reciprocal : WT) {
        // WT holds reciprocals of tolerances: 1e6 and 1e4 give -6 and -4, the mean of average and
        // smallest is -5.5, and half of it yields 10^-2.75, the root of a tolerance.
        const double exponent = -std::log10(reciprocal);
        sum += exponent;
        smallest = std::min(smallest, exponent);
    }
    return std::pow(10, 0.5 * (sum / double(WT.size()) + smallest) / 2);
}

std::optional<double> findFirstStep(const StartPoint& s, const Slopes& slopes) {
    double DFDXB, DFDUB;
    if (!findTimeDerivative(s, slopes, DFDXB) || !findLipschitzBound(s, slopes, DFDUB)) return {};

    const double FBND = largestElement(s.YP), YDPB = DFDXB + DFDUB * FBND;
    // TOLP is already a root, so TOLP / curvature solves 0.5 YDPB H^2 = tolerance for H.
    const double TOLP = typicalTolerance(s.WT), curvature = std::sqrt(0.5 * YDPB);
    double H = std::abs(s.H);
    if (YDPB > 0)
        H = std::min(H, TOLP / curvature);
    else if (FBND > 0)
        H = std::min(H, TOLP / FBND);
    else
        H *= std::min(1., TOLP);
    if (H * DFDUB > 1) H = 1 / DFDUB;
    // Not so short that the step would be lost in rounding when added to T.
    H = std::max(H, UROUND * (s.T != 0 ? 100 * std::abs(s.T) : std::abs(s.H)));
    return std::copysign(H, s.H);
}
