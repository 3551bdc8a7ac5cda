/*
 * Runs the optimiser RPMMOS and its quadratic subproblem solver RPLLSQ on problems with known
 * answers. RPMMOS does not call the functions itself: it leaves a point in X and returns, the
 * caller fills F, and calls repeat until MODE is 4. The tests cover the solutions found, the error
 * reports and the exact order of the requested points. The subproblem has no list of solutions, so
 * its results are checked against the conditions that an optimum must fulfil.
 */
#include "matrixfile/matrix.h"
#include "solvers/sqp/rpmmos.h"
#include <cmath>
#include <functional>
#include <gtest/gtest.h>
#include <numbers>
#include <numeric>
#include <random>

using Numbers = std::vector<double>;
using Functions = std::function<Numbers(const Numbers&)>;

// Stands for a missing bound; the bound arrays are filled with it where a problem gives none.
static const double none = 1e20;
enum { objective, inequality, equality };

// types names the role of each element of F, in the order in which the functions return them.
// Empty bounds become -1e20 and 1e20 for each variable.
static RPMMOSargs problemOf(const std::vector<int>& types, const Numbers& start, const Numbers& lower = {},
                            const Numbers& upper = {}, double accuracy = 1e-6) {
    RPMMOSargs problem;
    problem.ACC = accuracy;
    problem.types = types;
    problem.X = start;
    problem.XL = lower.empty() ? Numbers(start.size(), -none) : lower;
    problem.XU = upper.empty() ? Numbers(start.size(), none) : upper;
    return problem;
}

// Returns the number of evaluations.
static int optimise(RPMMOSargs& problem, const Functions& functions) {
    // The count includes the evaluations for difference quotients, not just the trial points.
    int evaluations = 0;
    // MODE 0 begins a new problem, and F must already hold the values at the start point for that
    // first call.
    problem.MODE = 0;
    do {
        problem.F = functions(problem.X);
        const int result = RPMMOS(problem);
        // The return value is 1 exactly when an error number is set, which must hold at each
        // intermediate return as well as at the end.
        EXPECT_EQ(result, problem.errorNumber != 0);
    } while (++evaluations < 20000 && problem.MODE != 4);
    EXPECT_EQ(problem.MODE, 4);
    return evaluations;
}

struct Problem {
    const char* name;
    RPMMOSargs arguments;
    Functions functions;
    Numbers solution;
};

// An equality is fulfilled where its function is 1, not 0, and an inequality where its function is
// at most 1. The functions below are shifted to suit: x y = 2 is written as x y - 1. Several cases
// are chosen for their first step, which is the negative gradient where nothing restricts it. From
// -0.5, where the slope is -1, it leads to 0.5, beyond the minimum at 0.3.
static const Problem problems[] = {
    {"curved valley as a constraint",
     problemOf({objective, equality}, {-1.2, 1}),
     [](const Numbers& x) {
         return Numbers{std::pow(1 - x[0], 2), 1 + 10 * (x[1] - x[0] * x[0])};
     },
     {1, 1}},
    {"curved valley",
     problemOf({objective}, {-1.2, 1}),
     [](const Numbers& x) { return Numbers{std::pow(1 - x[0], 2) + 100 * std::pow(x[1] - x[0] * x[0], 2)}; },
     {1, 1}},
    {"steps beyond the minimum",
     problemOf({objective}, {-0.5}, {}, {}, 1e-4),
     [](const Numbers& x) { return Numbers{0.625 * std::pow(x[0] - 0.3, 2)}; },
     {0.3}},
    {"unit circle",
     problemOf({equality, objective}, {-2, 0.5}),
     [](const Numbers& x) {
         // The constraint comes before the objective here, so the roles must be taken from types
         // and not from the position.
         return Numbers{x[0] * x[0] + x[1] * x[1], x[0] + x[1]};
     },
     {-std::numbers::sqrt2 / 2, -std::numbers::sqrt2 / 2}},
    {"nothing to minimise",
     problemOf({equality, equality, objective}, {3, 0.5}),
     [](const Numbers& x) {
         // Two equalities fix both variables. The constant objective is still needed, since a
         // problem without one is refused with error 2.
         return Numbers{x[0] * x[0] + x[1] * x[1] - 4, x[0] * x[1] - 1, 0};
     },
     {2, 1}},
    {"first step to the other side of the minimum",
     problemOf({objective, equality}, {0.5, 0}),
     [](const Numbers& x) {
         // The slope at 0.5 is 1, so a full step leads to -0.5, where the objective is as large as
         // before.
         return Numbers{x[0] * x[0], x[1]};
     },
     {0, 1}},
    {"quadratic with an inequality",
     problemOf({objective, inequality}, {0.5, 0.5, 0.5}, {0, 0, 0}),
     [](const Numbers& x) {
         // At the solution x + y + 2 z is 3, so the function is 1 and the inequality is active.
         return Numbers{9 - 8 * x[0] - 6 * x[1] - 4 * x[2] + 2 * x[0] * x[0] + 2 * x[1] * x[1] + x[2] * x[2] +
                            2 * x[0] * x[1] + 2 * x[0] * x[2],
                        x[0] + x[1] + 2 * x[2] - 2};
     },
     {4. / 3, 7. / 9, 4. / 9}},
    {"corner of the bounds, from outside",
     problemOf({objective}, {7, -7}, {-1, 0}, {2, 3}),
     [](const Numbers& x) { return Numbers{std::pow(x[0] + 4, 2) - x[1]}; },
     {-1, 3}},
    {"equalities with one gradient at the start",
     problemOf({objective, equality, equality}, {0, 0}),
     [](const Numbers& x) {
         // At (0, 0) the cubic term has no slope, so both equalities have the gradient (0, 1), but
         // the first asks for a step of 1 in y and the second for none. The linearised equalities
         // contradict each other although the problem has a solution.
         return Numbers{x[0], x[1], 1 + x[1] + std::pow(x[0], 3)};
     },
     {-1, 1}},
    {"tangent that leads out of the bounds",
     problemOf({objective, equality}, {0.5}, {0}, {1.2}),
     [](const Numbers& x) {
         // The value at 0.5 is 0.125 and the slope 0.75, so the tangent reaches 1 at about 1.67,
         // above the upper bound of 1.2.
         return Numbers{x[0], std::pow(x[0], 3)};
     },
     {1}},
    {"equality on a bound",
     problemOf({objective, equality}, {0.3, 0.7}, {0.1, 0}, {1, 1}),
     [](const Numbers& x) {
         // The equality demands x = 0.1, which is also the lower bound, so two active constraints
         // have the same normal.
         return Numbers{1e6 * std::pow(x[1] - 0.3, 2), 0.9 + x[0]};
     },
     {0.1, 0.3}},
    // 2 exp(40 x) = exp(-20 x)
    {"smooth maximum",
     problemOf({objective, objective}, {1}),
     [](const Numbers& x) {
         // Several objectives are merged into a smooth maximum, here ln(exp(40 x) + exp(-20 x)).
         // Its minimum is at about -0.0116, while the true maximum of both would have its minimum
         // at 0, which the tolerance of 1e-3 tells apart.
         return Numbers{2 * x[0], -x[0]};
     },
     {-std::log(2) / 60}},
    {"not defined everywhere",
     problemOf({objective}, {20}),
     [](const Numbers& x) { return Numbers{x[0] < 0.5 ? NAN : 50 * (x[0] - std::log(x[0]))}; },
     {1}},
    {"failed evaluations as the caller marks them",
     problemOf({objective}, {20}),
     [](const Numbers& x) { return Numbers{x[0] < 0.5 ? 1e100 : 50 * (x[0] - std::log(x[0]))}; },
     {1}},
};

TEST(Optimiser, FindsKnownSolutions) {
    for (const Problem& problem : problems)
        for (int gradientMethod : {1, 2}) {
            SCOPED_TRACE(problem.name);
            // The table is shared by both gradient methods, so each run works on its own copy.
            RPMMOSargs p = problem.arguments;
            p.gradientMethod = gradientMethod;
            EXPECT_LT(optimise(p, problem.functions), 200);
            EXPECT_EQ(p.errorNumber, 0) << amatMessageBuffer();
            for (size_t i = 0; i < p.X.size(); i++) EXPECT_NEAR(p.X[i], problem.solution[i], 1e-3);
        }
}

TEST(Optimiser, ReportsWhyItFailed) {
    const struct {
        const char* name;
        RPMMOSargs arguments;
        Functions functions;
        int error;
        const char* text;
    } cases[] = {
        {"no objective", problemOf({equality}, {0}), [](const Numbers&) { return Numbers{1}; }, 2,
         "At least one function has to be minimized"},
        {"endless descent", problemOf({objective}, {0}), [](const Numbers& x) { return Numbers{-x[0]}; }, 8,
         "Iteration count exceeded"},
        {"contradicting bounds", problemOf({objective}, {0}, {2}, {1}),
         [](const Numbers& x) { return Numbers{x[0]}; }, 9, "Matrix AE in RPLDPC is singular"},
        {"contradicting equalities", problemOf({objective, equality, equality}, {0.3, 0.1}),
         [](const Numbers& x) {
             // The second function demands x[1] = 1 and the third x[1] = 0.
             return Numbers{x[0] * x[0], x[1], 1 + x[1]};
         },
         9, "Matrix AE in RPLDPC is singular"},
        {"NaN everywhere", problemOf({objective}, {0}), [](const Numbers&) { return Numbers{NAN}; }, 10,
         "Positive directional derivative."},
        {"evaluations fail everywhere", problemOf({objective}, {0}),
         [](const Numbers&) { return Numbers{1e100}; }, 10, "Positive directional derivative."},
        {"best point at the edge of the domain", problemOf({objective}, {1}),
         [](const Numbers& x) { return Numbers{x[0] < 1 ? NAN : x[0]}; }, 10,
         "Positive directional derivative."},
        {"the same equality twice", problemOf({objective, equality, equality}, {0, 0}),
         [](const Numbers& x) {
             // Both equalities agree, but their equal normals leave the multipliers undetermined,
             // which has an error number of its own.
             return Numbers{x[0], x[1], x[1]};
         },
         14, "The matrix AE is singular"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        RPMMOSargs p = c.arguments;
        // A low limit ends the endless descent soon; the other cases fail for their own reasons
        // before it.
        p.ITER = 20;
        EXPECT_LT(optimise(p, c.functions), 100);
        EXPECT_EQ(p.errorNumber, c.error);
        // The whole buffer is compared, so text left over from an earlier case would be noticed
        // too.
        EXPECT_EQ(amatMessageBuffer(), "\nRPERRT ERROR " + std::to_string(c.error) + ": " + c.text + "\n");
    }
    // A call may not begin with these values, 4 being the mark of a finished problem.
    for (int mode : {-1, 4, 5}) {
        RPMMOSargs p = problemOf({objective}, {0});
        p.MODE = mode;
        EXPECT_EQ(RPMMOS(p), 1);
        EXPECT_EQ(p.MODE, 4);
        EXPECT_EQ(p.errorNumber, 1);
    }
}

// The first step from (3, 1) leads to 0.
TEST(Optimiser, AsksForTheFunctionsInAFixedOrder) {
    // What one call must leave behind: MODE 3 asks for values for the gradient, MODE 1 for a trial
    // point of the search.
    struct Request {
        int MODE;
        Numbers X;
    };
    // Method 1 uses forward differences and method 2 central ones. The difference is
    // differenceStep times the larger of |x| and 1 / XSCALE: 0.01 * 3 and 0.01 * 4 at (3, 1), then
    // 0.01 * 1 and 0.01 * 4 at 0. Forward differences need the value at the point itself, so
    // method 1 asks for (0, 0) a second time.
    const struct {
        int gradientMethod;
        std::vector<Request> requests;
    } cases[] = {
        {1, {{3, {3.03, 1}}, {3, {3, 1.04}}, {1, {0, 0}}, {3, {0, 0}}, {3, {0.01, 0}}, {3, {0, 0.04}}}},
        {2,
         {{3, {3.03, 1}},
          {3, {2.97, 1}},
          {3, {3, 1.04}},
          {3, {3, 0.96}},
          {1, {0, 0}},
          {3, {0.01, 0}},
          {3, {-0.01, 0}},
          {3, {0, 0.04}},
          {3, {0, -0.04}}}},
    };
    for (const auto& [gradientMethod, requests] : cases) {
        RPMMOSargs p = problemOf({objective}, {3, 1});
        p.gradientMethod = gradientMethod;
        p.differenceStep = 0.01;
        p.XSCALE = {1, 0.25};
        // The gradient is (3, 1) everywhere, so the step from (3, 1) leads exactly to 0.
        const auto evaluate = [&] { p.F = {3 * p.X[0] + p.X[1]}; };
        for (const Request& request : requests) {
            evaluate();
            EXPECT_EQ(RPMMOS(p), 0);
            EXPECT_EQ(p.MODE, request.MODE);
            for (int i = 0; i < 2; i++) EXPECT_NEAR(p.X[i], request.X[i], 1e-9);
        }
    }
}

// Random problems that some point s0 fulfils. A convex problem is solved where the gradient is the sum of the
// active constraints' normals.
TEST(Optimiser, QuadraticSubproblemFulfilsTheConditionsForAnOptimum) {
    std::mt19937 random(1);
    // Scales the 32 random bits by hand, because the results of the standard distributions differ
    // between libraries and the problems should not.
    const auto uniform = [&](double low, double high) {
        return low + (high - low) * std::ldexp(random(), -32);
    };
    int activeBounds = 0, activeInequalities = 0;
    for (int round = 0; round < 300; round++) {
        const int n = 1 + round % 7, m = round % 5 + 2;
        QuadraticProblem p;
        // Fewer equalities than variables leave some freedom for the minimum, and m is at least 2,
        // so there are enough normals.
        p.equalities = std::min(round % 3, n - 1);
        Numbers s0(n);
        for (int i = 0; i < n; i++) {
            s0[i] = uniform(-1, 1);
            p.gradient.push_back(uniform(-30, 30));
            p.lower.push_back(i % 3 ? s0[i] - uniform(0, 1) : -none);
            p.upper.push_back(i % 2 ? s0[i] + uniform(0, 1) : none);
            p.B.D.push_back(uniform(0.1, 10));
            // B is the product L D L' with ones on the diagonal of L. As D is positive, B is
            // positive definite and the problem convex.
            p.B.L.emplace_back(n)[i] = 1;
            for (int k = 0; k < i; k++) p.B.L[i][k] = uniform(-1, 1);
        }
        for (int j = 0; j < m; j++) {
            p.normals.emplace_back();
            for (int i = 0; i < n; i++) p.normals[j].push_back(uniform(-1, 1));
            // Inequalities read a s >= limit. Taking a random slack from the value at s0 keeps s0
            // feasible, and equalities get no slack.
            p.limits.push_back(std::inner_product(s0.begin(), s0.end(), p.normals[j].begin(), 0.0) -
                               (j < p.equalities ? 0 : uniform(0, 1)));
        }

        QuadraticSolution q;
        ASSERT_EQ(RPLLSQ(p, q), SqpError::none) << round;
        // Becomes the gradient of the objective at the solution, g + B s. The inner sum is element
        // k of L' s, which is then multiplied by D and L, so B is not formed.
        Numbers slope = p.gradient;
        for (int k = 0; k < n; k++) {
            double column = 0;
            for (int i = k; i < n; i++) column += p.B.L[i][k] * q.s[i];
            for (int i = k; i < n; i++) slope[i] += p.B.L[i][k] * p.B.D[k] * column;
        }
        // A multiplier may be positive only where the distance to the limit is 0. For a missing
        // bound the distance is about 1e20, so its multiplier must be 0.
        const auto checkInequality = [](double multiplier, double distance) {
            EXPECT_GE(distance, -1e-9);
            EXPECT_GE(multiplier, 0);
            EXPECT_NEAR(multiplier > 0 ? distance : 0, 0, 1e-9);
            return multiplier > 0;
        };
        for (int j = 0; j < m; j++) {
            const Numbers& a = p.normals[j];
            const double distance = std::inner_product(a.begin(), a.end(), q.s.begin(), -p.limits[j]);
            if (j < p.equalities)
                EXPECT_NEAR(distance, 0, 1e-9);
            else
                activeInequalities += checkInequality(q.multipliers[j], distance);
            for (int i = 0; i < n; i++) slope[i] -= q.multipliers[j] * a[i];
        }
        for (int i = 0; i < n; i++) {
            activeBounds += checkInequality(q.lowerMultipliers[i], q.s[i] - p.lower[i]);
            activeBounds += checkInequality(q.upperMultipliers[i], p.upper[i] - q.s[i]);
            // What the general constraints leave of the gradient must be held by the bounds, the
            // upper ones with the opposite sign.
            EXPECT_NEAR(slope[i], q.lowerMultipliers[i] - q.upperMultipliers[i], 1e-8) << round;
        }
    }
    // Guards the test itself: without enough active constraints the conditions above would be
    // fulfilled trivially.
    EXPECT_GT(activeBounds, 100);
    EXPECT_GT(activeInequalities, 100);
}
