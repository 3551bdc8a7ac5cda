/*
 * Builds the Jacobian column by column from difference quotients, with one shifted evaluation per
 * call. QarNLnumJac starts when differenceOutcome is 0, saves the residuals of the point in wa1
 * and asks for a shifted point; each later call takes the new f, fills the column and moves on.
 * The column, side and shift in s must survive between the calls. At the end f again holds the
 * residuals of the point.
 */
#include "messages/log.h"
#include "messages/text_format.h"
#include "solvers/nonlinear/solve.h"
#include <algorithm>
#include <cfloat>
#include <cmath>
#include <cstddef>

namespace nonlinear {

enum Side {
    forward,
    backward,
    backwardInstead
};    // the second for the mean of both, the third after a failure

static Difference evaluateShifted(Solve& s) {
    double& x = s.x[s.column];
    // The value is kept because adding and subtracting the shift might not give back the same x.
    s.unshifted = x;
    // The nominal keeps the shift from vanishing at x = 0.
    s.shift = s.relativeShift * std::max(std::abs(x), s.nominal(s.column));
    x += s.side == forward ? s.shift : -s.shift;
    s.differenceOutcome = int(Difference::evaluate);
    return Difference::evaluate;
}

static Difference end(Solve& s, Difference outcome) {
    std::copy(s.wa1, s.wa1 + s.n, s.f);
    s.differenceOutcome = int(outcome);
    return outcome;
}

// Lists the elements where a column differs from the quotients of the shifted residuals.
static void compareColumn(const Solve& s, const double* column, double shift, const char* kind) {
    double sum = 0;
    for (int i = 0; i < s.n; i++) sum += std::abs(column[i]);
    for (int i = 0; i < s.n; i++) {
        const double quotient = (s.f[i] - s.wa1[i]) / shift;
        // The tolerance is relative to the whole column, so with a sum of 1000 differences up to 1
        // are passed over.
        if (std::abs(column[i] - quotient) <= 0.001 * sum) continue;
        simConsoleWrite(clocSprintf("Jacobian element(%d %.400s,%d)= is %g%s or %g [sum=%g]", s.column + 1,
                                    s.system.names ? s.system.names[s.column] : "", i + 1, column[i], kind,
                                    quotient, sum));
    }
}

Difference QarNLnumJac(Solve& s) {
    const int n = s.n;
    const bool slow = s.nslow2 >= 6, failed = s.differenceOutcome == int(Difference::failed);
    if (s.differenceOutcome == 0) {
        std::copy(s.f, s.f + n, s.wa1);
        // Slow progress brings the mean of two sides, whose smaller error permits a larger shift
        // than the 1.5e-8 of one side.
        s.relativeShift = slow ? 1e-6 : std::sqrt(DBL_EPSILON);
        s.column = 0;
        s.side = forward;
        return evaluateShifted(s);
    }

    s.x[s.column] = s.unshifted;
    double* column = s.jac + s.column * std::ptrdiff_t(n);
    const double shift = s.side == forward ? s.shift : -s.shift;
    // A column gets a second try on the other side; failing there too ends the whole Jacobian.
    if (failed && s.side == forward) {
        s.side = backwardInstead;
        return evaluateShifted(s);
    }
    if (failed && s.side == backwardInstead) return end(s, Difference::failed);

    // If only this second side fails, the forward quotient already in the column stands.
    if (s.side == backward) {
        if (!failed) {
            if (s.debug()) compareColumn(s, column, shift, "");
            // For x * x at 1 the quotients are 2 + 1e-6 and 2 - 1e-6, and their mean is 2.
            for (int i = 0; i < n; i++) column[i] = 0.5 * (column[i] + (s.f[i] - s.wa1[i]) / shift);
        }
    } else {
        const bool callersJacobian = s.system.method == 1;
        // This has to come before the loop below overwrites the caller's elements.
        if (s.debug() && callersJacobian && s.side == forward && !slow)
            compareColumn(s, column, shift, " [analytic]");
        for (int i = 0; i < n; i++) column[i] = (s.f[i] - s.wa1[i]) / shift;
        if (slow && s.side == forward) {
            s.side = backward;
            return evaluateShifted(s);
        }
    }
    s.side = forward;
    return ++s.column < n ? evaluateShifted(s) : end(s, Difference::finished);
}

}    // namespace nonlinear
