#include "messages/log.h"
#include "messages/text_format.h"
#include "solvers/nonlinear/solve.h"
#include <algorithm>
#include <cfloat>
#include <cmath>

namespace nonlinear {

// ---- Singular Jacobian: other points nearby, one unknown after the other ----

static void nextFactor(Solve& s) {
    double& d = s.perturbFactor;
    if (d > 0)
        d = -d;
    else
        d *= std::abs(d) < 0.00015 ? -10 : -2;
}

Phase perturbUnknown(Solve& s) {
    if (s.perturbIndex <= 0) {
        s.perturbRefNorm = s.fnorm;
        s.perturbFactor = 1e-5;
        s.perturbIndex = 0;
        if (s.traced(Trace::results))
            simConsoleWrite(clocSprintf(
                "Jacobian is singular. Trying up to %d different points for Jacobian computation.", s.n));
    } else {
        s.x[s.perturbIndex - 1] -= s.perturbStep;
    }

    if (++s.perturbIndex > s.n) {
        s.perturbIndex = 1;
        nextFactor(s);
        if (s.traced(Trace::results))
            simConsoleWrite(clocSprintf(
                "Jacobian is still singular. Trying another %d points for Jacobian computation.", s.n));
        if (std::abs(s.perturbFactor) > 0.2) {
            s.perturbIndex = perturbationGivenUp;
            if (s.debug() && s.system.method == 1) simConsoleWrite("Using Numeric Jacobian");
            return ask(s, Ask::residuals);
        }
    }
    double& x = s.x[s.perturbIndex - 1];
    s.perturbStep = std::max(1.0, std::abs(x)) * s.perturbFactor;
    x += s.perturbStep;
    return ask(s, Ask::residuals);
}

// The Jacobian of the new point is regular, but its residuals are larger than before.
Phase halvePerturbation(Solve& s) {
    s.perturbStep *= 0.5;
    s.x[s.perturbIndex - 1] -= s.perturbStep;
    if (s.debug()) simConsoleWrite("Have found non-singular matrix, but larger error");
    return ask(s, Ask::perturbed);
}

Phase judgePerturbedPoint(Solve& s, bool failed) {
    double& x = s.x[s.perturbIndex - 1];
    s.evaluations++;
    scaleResiduals(s);
    if (failed) s.fnorm = DBL_MAX;
    if (s.fnorm < s.perturbRefNorm) return Phase::jacobianAccepted;

    if (std::abs(s.perturbStep) >= 1e-14 * std::max(1.0, x)) {
        s.perturbStep *= 0.5;
        x += s.fnorm > s.perturbRefNorm ? -s.perturbStep : s.perturbStep;
        return ask(s, Ask::perturbed);
    }
    s.perturbIndex = perturbationGivenUp;
    if (failed) return ask(s, Ask::residuals);
    unscaleResiduals(s);
    return Phase::pointEvaluated;
}

// A point without residuals: the next one of the search above, or once a point close by.
Phase recoverPoint(Solve& s) {
    if (s.perturbIndex > 0) return perturbUnknown(s);
    if (s.perturbIndex == perturbationGivenUp) {
        std::fill(s.f, s.f + s.n, DBL_MAX);
        return finish(s, noProgress);
    }
    if (s.debugIterations()) simConsoleWrite("Trying to modify values.");
    for (int i = 0; i < s.n; i++) s.x[i] += (std::abs(s.x[i]) + s.nominal(i)) * 1e-8;
    s.perturbIndex = perturbationGivenUp;
    return ask(s, Ask::residuals);
}

// ---- One unknown: a bracket of points with residuals of both signs ----

enum BracketBits {
    lowKnown = 1,
    highKnown = 2,
    bisected = 4,
    slopeKnown = 8,
    slopePositive = 16,
    tookEnd = 64
};

void updateBracket(Solve& s) {
    if (s.n != 1) return;
    if (s.f[0] < 0) {
        s.bracketLow = s.x[0];
        s.bracketBits |= lowKnown;
    } else if (s.f[0] > 0) {
        s.bracketHigh = s.x[0];
        s.bracketBits |= highKnown;
    }
}

// x, or when it lies outside the bracket, its middle, and of a tiny bracket by turns an end.
double insideBracket(Solve& s, double x) {
    const auto [low, high] = std::minmax(s.bracketLow, s.bracketHigh);
    if (low <= x && x <= high) return x;
    if (s.debugIterations()) simConsoleWrite("Using bisection");
    s.bracketBits |= bisected;
    if (high - low >= 1e-13 || (s.bracketBits & tookEnd)) {
        s.bracketBits &= ~tookEnd;
        return (low + high) / 2;
    }
    s.bracketBits |= tookEnd;
    return x >= low ? high : low;
}

void judgeBisection(Solve& s) {
    if (!(s.bracketBits & bisected)) return;
    s.bracketBits &= ~bisected;
    if (s.fnorm1 < DBL_MAX && s.fnorm1 >= s.fnorm)
        s.pnorm = std::min(s.pnorm, std::abs(s.bracketHigh - s.bracketLow) * s.diag[0]);
}

// Newton steps from a point beyond an extremum lead away from the root.
bool slopeChangedSign(Solve& s) {
    const double slope = s.jac[0];
    if (!(s.bracketBits & slopeKnown) && slope != 0)
        s.bracketBits |= slope > 0 ? slopeKnown | slopePositive : slopeKnown;
    return (s.bracketBits & slopeKnown) && !s.bracketed() && slope != 0 &&
           (slope > 0) != bool(s.bracketBits & slopePositive);
}

// Looks for the other sign on both sides of the point, farther and farther away.
Phase startSearch(Solve& s) {
    if (s.debugIterations()) simConsoleWrite("Line search to find interval with sign change");
    const double smallest = 1e-10 * s.nominal(0);
    double& distance = s.wa1[0];
    if (!(std::abs(distance) >= smallest)) distance = smallest;
    s.wa3[0] = s.x[0];
    s.wa4[0] = s.f[0];
    s.x[0] += distance;
    return ask(s, Ask::search);
}

Phase searchPointEvaluated(Solve& s, bool failed) {
    if (!failed) {
        s.evaluations++;
        if (s.f[0] == 0) return finish(s, 1);
        updateBracket(s);
        if (s.bracketed()) return Phase::pointEvaluated;
    }
    double& distance = s.wa1[0];
    distance *= -1.2;
    if (std::abs(distance) <= 1e30 * s.nominal(0)) {
        s.x[0] = s.wa3[0] + distance;
        return ask(s, Ask::search);
    }
    s.x[0] = s.wa3[0];
    s.f[0] = s.wa4[0];
    distance = 0.001 * (std::abs(s.x[0]) + (s.system.nominals ? s.nominal(0) : 0));
    return finish(s, noProgress);
}

}    // namespace nonlinear
