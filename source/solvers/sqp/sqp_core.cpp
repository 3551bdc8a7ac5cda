/*
 * Sequential quadratic programming: each iteration solves a quadratic model with linear
 * constraints for a step, then shortens the step until a merit function, the objective plus
 * weighted violations, falls enough. sqpCore is entered with new values and goes by the phase: at
 * the start and after gradients it begins an iteration, and in a trial it judges the point in X.
 * It returns with a trial point, a wish for gradients or the end. SqpIteration keeps the last
 * accepted point with its values and gradients, the factored matrix B, the multipliers and the
 * weights between the calls.
 */
#include "solvers/sqp/sqp_core.h"
#include <algorithm>
#include <cmath>
#include <cstddef>
#include <numeric>

using std::size_t;
using Numbers = std::vector<double>;

static double product(const Numbers& a, const Numbers& b) {
    return std::inner_product(a.begin(), a.end(), b.begin(), 0.0);
}

static void end(SqpIteration& it, SqpError error) {
    it.phase = SqpPhase::ended;
    it.error = error;
}

static bool isUsable(double f) { return f < 1e100; }    // NaN is not

static bool areFinite(const SqpGradients& gradients) {
    const auto finite = [](const Numbers& g) {
        return std::all_of(g.begin(), g.end(), [](double x) { return std::isfinite(x); });
    };
    return finite(gradients.f) && std::all_of(gradients.c.begin(), gradients.c.end(), finite);
}

static double violation(const SqpIteration& it, const Numbers& c, size_t j) {
    // An equality is violated on both sides, an inequality only below 0: c = 0.3 counts 0.3 for
    // the first and 0 for the second, c = -0.3 counts 0.3 for both.
    return std::max(-c[j], j < size_t(it.equalities) ? c[j] : 0);
}
static double sumOfViolations(const SqpIteration& it, const Numbers& c) {
    double sum = 0;
    for (size_t j = 0; j < c.size(); j++) sum += violation(it, c, j);
    return sum;
}
static double meritOf(const SqpIteration& it, const SqpValues& values) {
    double merit = values.f;
    for (size_t j = 0; j < values.c.size(); j++) merit += it.weights[j] * violation(it, values.c, j);
    return merit;
}

static void resetMatrix(SqpIteration& it) {
    const size_t n = it.lower.size();
    it.B.L.assign(n, Numbers(n));
    for (size_t i = 0; i < n; i++) it.B.L[i][i] = 1;
    it.B.D.assign(n, 1);
    // The number of weights comes from it.values, which must be set before the first reset.
    it.weights.assign(it.values.c.size(), 0);
}

// Adds sign z z' to L D L'. The t tell how the determinant grows.
static void addRankOne(LdlFactors& B, Numbers z, double sign) {
    const size_t n = z.size();
    Numbers p = z, t(n + 1, 1);
    // Solves L p = z from the top down.
    for (size_t i = 0; i < n; i++)
        for (size_t k = 0; k < i; k++) p[i] -= B.L[i][k] * p[k];
    const auto part = [&](size_t i) { return p[i] * p[i] / B.D[i]; };
    if (sign > 0) {
        for (size_t i = 0; i < n; i++) t[i + 1] = t[i] + part(i);
    } else {
        for (size_t i = 0; i < n; i++) t[n] -= part(i);
        t[n] = std::max(t[n], 2.22e-14);    // B stays positive definite
        // Computed backwards from the limited last value, so that all t stay positive and so does
        // D.
        for (size_t i = n; i-- > 0;) t[i] = t[i + 1] + part(i);
    }

    for (size_t i = 0; i < n; i++) {
        // Needs D from before the update in the next line. With D = 1 and z = 2 added, t goes from
        // 1 to 5 and D becomes 5 = 1 + 2 * 2.
        const double growth = t[i + 1] / t[i], factor = sign * p[i] / (B.D[i] * t[i + 1]);
        B.D[i] *= growth;
        for (size_t j = i + 1; j < n; j++) {
            double& element = B.L[j][i];
            const double rest = z[j] - p[i] * element;
            // Both forms are equal in exact arithmetic; the first avoids the cancellation that a
            // large growth would bring into the second.
            element = growth > 4 ? element / growth + factor * z[j] : element + factor * rest;
            z[j] = rest;
        }
    }
}

static void sqpLdlUpdate(LdlFactors& B, const Numbers& added, const Numbers& removed) {
    // Adding comes first, so the matrix stays positive definite in between and the removal has
    // something to take from.
    addRankOne(B, added, 1);
    addRankOne(B, removed, -1);
}

static Numbers multiply(const LdlFactors& B, const Numbers& s) {
    const size_t n = s.size();
    Numbers scaled(n), result(n);
    for (size_t k = 0; k < n; k++) {
        for (size_t i = k; i < n; i++) scaled[k] += B.L[i][k] * s[i];
        scaled[k] *= B.D[k];
    }
    for (size_t i = 0; i < n; i++)
        for (size_t k = 0; k <= i; k++) result[i] += B.L[i][k] * scaled[k];
    return result;
}

static Numbers lagrangianGradient(const SqpGradients& gradients, const Numbers& multipliers) {
    Numbers result = gradients.f;
    for (size_t j = 0; j < multipliers.size(); j++)
        for (size_t i = 0; i < result.size(); i++) result[i] -= multipliers[j] * gradients.c[j][i];
    return result;
}

// Quasi-Newton update with Powell's damping, which keeps the matrix positive definite.
static bool updateMatrix(SqpIteration& it, const Numbers& X, const SqpGradients& gradients) {
    Numbers s = X;
    for (size_t i = 0; i < s.size(); i++) s[i] -= it.x[i];
    // Both gradients are taken with the same multipliers, so that their difference shows only the
    // curvature along the step.
    Numbers change = lagrangianGradient(gradients, it.multipliers), expected = multiply(it.B, s);
    const Numbers before = lagrangianGradient(it.gradients, it.multipliers);
    for (size_t i = 0; i < s.size(); i++) change[i] -= before[i];

    double curvature = product(s, change);
    const double expectedCurvature = product(s, expected);
    if (expectedCurvature == 0) return false;
    if (curvature < 0.2 * expectedCurvature) {
        // The share is chosen so that the curvature becomes exactly 0.2 of the expected one. With
        // 1 expected and -1 found it is 0.4, and 0.4 * -1 + 0.6 * 1 = 0.2.
        const double share = 0.8 * expectedCurvature / (expectedCurvature - curvature);
        for (size_t i = 0; i < s.size(); i++) change[i] = share * change[i] + (1 - share) * expected[i];
        curvature = 0.2 * expectedCurvature;
    }
    for (double& x : change) x /= std::sqrt(curvature);
    for (double& x : expected) x /= std::sqrt(expectedCurvature);
    sqpLdlUpdate(it.B, change, expected);
    return true;
}

static QuadraticProblem linearise(const SqpIteration& it) {
    QuadraticProblem problem{it.B,        it.gradients.f, it.equalities, it.gradients.c,
                             it.values.c, it.lower,       it.upper};
    // c + gradient's >= 0 means that gradient's has to reach -c. The bounds are moved likewise, as
    // the unknown is the step and not the point.
    for (double& limit : problem.limits) limit = -limit;
    for (size_t i = 0; i < it.x.size(); i++) {
        problem.lower[i] -= it.x[i];
        problem.upper[i] -= it.x[i];
    }
    return problem;
}

// Adds a variable between 0 and 1 for the part of the violations that may stay. It is expensive.
static void relax(QuadraticProblem& problem) {
    const size_t n = problem.gradient.size();
    for (Numbers& row : problem.B.L) row.push_back(0);
    problem.B.L.emplace_back(n + 1)[n] = 1;
    problem.B.D.push_back(1e6);
    problem.gradient.push_back(0);
    for (size_t j = 0; j < problem.normals.size(); j++) {
        const double missing = problem.limits[j];
        // With the new variable at 1 a zero step fulfils every constraint, with 0 the problem is
        // the old one. If 0.3 is missing, 0.5 leaves 0.15 of it. Inequalities that already hold
        // get no slack.
        problem.normals[j].push_back(j < size_t(problem.equalities) ? missing : std::max(missing, 0.0));
    }
    problem.lower.push_back(0);
    problem.upper.push_back(1);
}

// `part` is how much of the violations the step removes.
static SqpError findStep(const SqpIteration& it, QuadraticSolution& solution, double& part) {
    part = 1;
    QuadraticProblem problem = linearise(it);
    if (RPLLSQ(problem, solution) == SqpError::none) return SqpError::none;

    relax(problem);
    for (;;) {
        const SqpError error = RPLLSQ(problem, solution);
        if (error == SqpError::none) break;
        if (error != SqpError::incompatibleInequalities) return error;
        const double possible = 1 - problem.lower.back();
        if (possible < 1e-6) return SqpError::incompatibleConstraints;
        // Forces more of the violations to stay before the next attempt: the lower bound goes 0,
        // 0.1, 0.19 and so on towards 1.
        problem.lower.back() = 1 - 0.9 * possible;
    }
    part = 1 - solution.s.back();
    // The step must have the length of X again.
    solution.s.pop_back();
    return SqpError::none;
}

static void tryStep(SqpIteration& it, Numbers& X, double factor) {
    it.trials++;
    // The slope shrinks with the step, so it remains the change of the merit that is expected for
    // the whole current step.
    it.slope *= factor;
    for (size_t i = 0; i < X.size(); i++) {
        it.step[i] *= factor;
        X[i] = std::min(std::max(it.x[i] + it.step[i], it.lower[i]), it.upper[i]);
    }
    it.phase = SqpPhase::trial;
}

// How far the point is from fulfilling the conditions for an optimum.
static double optimalityGap(const SqpIteration& it, const QuadraticSolution& solution) {
    double gap = std::abs(product(it.gradients.f, it.step));
    const auto add = [&](double multiplier, double distance) {
        // A multiplier of 0 is left out because its product with an infinite distance would be
        // NaN.
        if (multiplier != 0) gap += std::abs(multiplier * distance);
    };
    for (size_t i = 0; i < it.x.size(); i++) {
        add(solution.lowerMultipliers[i], it.lower[i] - it.x[i]);
        add(solution.upperMultipliers[i], it.upper[i] - it.x[i]);
    }
    for (size_t j = 0; j < it.multipliers.size(); j++) add(it.multipliers[j], it.values.c[j]);
    return gap;
}

static void useSolution(SqpIteration& it, const QuadraticSolution& solution) {
    it.step = solution.s;
    for (size_t i = 0; i < it.step.size(); i++)
        it.step[i] = std::min(std::max(it.step[i], it.lower[i] - it.x[i]), it.upper[i] - it.x[i]);
    it.multipliers = solution.multipliers;
    for (size_t j = 0; j < it.weights.size(); j++) {
        const double size = std::abs(it.multipliers[j]);
        // A weight is never below its multiplier's size. It grows at once but falls slowly: from
        // 4, a multiplier of 6 gives 6, and one of 1 gives 2.5.
        it.weights[j] = std::max(size, (it.weights[j] + size) / 2);
    }
}

static void beginIteration(SqpIteration& it, Numbers& X, int& ITER) {
    if (++ITER > it.limit) return end(it, SqpError::iterationLimit);
    if (!areFinite(it.gradients)) return end(it, SqpError::noDescent);
    for (;;) {
        QuadraticSolution solution;
        double part;
        const SqpError error = findStep(it, solution, part);
        if (error != SqpError::none) return end(it, error);
        useSolution(it, solution);
        const bool optimal =
            optimalityGap(it, solution) < it.ACC && sumOfViolations(it, it.values.c) < it.ACC;
        if (optimal && isUsable(it.values.f)) return end(it, SqpError::none);

        it.merit = meritOf(it, it.values);
        // The merit exceeds the objective by the weighted violations, of which the step removes
        // `part`. If the objective rises by 1 and violations of 3 vanish entirely, the slope is
        // -2.
        it.slope = product(it.gradients.f, it.step) - part * (it.merit - it.values.f);
        // Neither the violations nor the objective can get smaller.
        if (part < 1e-6 && it.slope > -it.ACC) return end(it, SqpError::incompatibleConstraints);
        if (it.slope < 1e-6) break;
        // No descent with a matrix that was built up may be the matrix's fault, so it is replaced
        // by the identity and the step is solved again. wasReset makes a second failure end the
        // solve.
        if (it.wasReset) return end(it, SqpError::noDescent);
        it.wasReset = true;
        resetMatrix(it);
    }
    it.trials = 0;
    tryStep(it, X, 1);
}

// The merit tells of progress where the objective happens to be the same at both points.
static bool hasConverged(const SqpIteration& it, const Numbers& X, const SqpValues& values) {
    double moved = 0;
    for (size_t i = 0; i < X.size(); i++) moved = std::hypot(moved, X[i] - it.x[i]);
    return sumOfViolations(it, values.c) < it.ACC &&
           (std::abs(meritOf(it, values) - it.merit) < it.ACC * std::abs(values.f) ||
            moved < it.ACC * std::sqrt(product(X, X)));
}

static void judgeTrial(SqpIteration& it, Numbers& X, const SqpValues& values, int& ITER) {
    const double merit = meritOf(it, values), change = merit - it.merit;
    const bool usable = isUsable(merit);
    if (!usable || change > 0.1 * it.slope) {
        // The lowest point of the parabola through both merits with this slope at the beginning. A
        // slope of -1 and a change of 1 give 0.25. A point that can't be evaluated has no parabola
        // and gets the strongest cut, 0.1.
        const double factor = usable ? it.slope / (2 * (it.slope - change)) : 0;
        // This allows six trials in an iteration; after the last, a usable point is taken even if
        // it gains too little.
        if (it.trials <= 5) return tryStep(it, X, std::clamp(factor, 0.1, 1.0));
    }
    if (!usable) {
        // The stored values and gradients still belong to the old point, so a new iteration can
        // begin there without evaluating anything.
        X = it.x;
        if (it.wasReset) return end(it, SqpError::noDescent);
        it.wasReset = true;
        resetMatrix(it);
        return beginIteration(it, X, ITER);
    }
    if (!hasConverged(it, X, values)) {
        it.phase = SqpPhase::gradients;
        return;
    }
    // Counts the final check as an iteration, as beginIteration does when it finds the optimum
    // itself.
    ITER++;
    end(it, SqpError::none);
}

void sqpCore(SqpIteration& it, Numbers& X, const SqpValues& values, const SqpGradients& gradients,
             int& ITER) {
    if (it.phase == SqpPhase::trial) return judgeTrial(it, X, values, ITER);

    const bool first = it.phase == SqpPhase::start;
    // Must come before the lines below, since it compares the new point and gradients with the
    // stored ones.
    if (!first && !updateMatrix(it, X, gradients)) return end(it, SqpError::zeroStep);
    it.x = X;
    it.values = values;
    it.gradients = gradients;
    if (first) resetMatrix(it);
    beginIteration(it, X, ITER);
}
