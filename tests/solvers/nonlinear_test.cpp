/*
 * Tests QarNL, its short entries and its linear algebra. Most tests build a NonlinearCaller,
 * perhaps change its args, solve, and then look at info, at the point with its residuals, at the
 * number of evaluations or at the text collected by CapturedMessages. An info of 1 stands for
 * success and 4 for a solve that failed or was stopped. The solver hooks and radiusSquared are
 * shared by the tests, so hooks are cleared after use and the radius is set before it.
 */
#include "captured_messages.h"
#include "nonlinear_systems.h"
#include "solvers/nonlinear/linear_algebra.h"
#include "solvers/nonlinear/short_entries.h"
#include "solvers/solver_hooks.h"
#include <algorithm>
#include <cfloat>
#include <gtest/gtest.h>

// The name must be in the table, for the result of the search is dereferenced unchecked. The
// reference stays valid as long as the table is not changed.
static const KnownSystem& named(const std::string& name) {
    return *std::find_if(nonlinearSystems.begin(), nonlinearSystems.end(),
                         [&](const KnownSystem& system) { return system.name == name; });
}

// The residual is never below 1, its value at x = 0, where the derivative vanishes too.
static const KnownSystem withoutSolution = {
    "no solution",
    {1},
    {},
    [](const double* x, double* f) { f[0] = x[0] * x[0] + 1; },
    [](const double* x, double* J) { J[0] = 2 * x[0]; },
};
static const KnownSystem neverDefined = {
    "never defined",
    {1, 2},
    {},
    [](const double*, double* f) { f[0] = f[1] = NAN; },
    [](const double*, double* J) { std::fill(J, J + 4, 1.0); },
};

static const KnownSystem contradiction = {
    "contradiction",
    {1, 2},
    {},
    [](const double* x, double* f) {
        // The two residuals differ by 1 at every point, so they cannot both be zero.
        f[0] = x[0] + x[1];
        f[1] = x[0] + x[1] - 1;
    },
    [](const double*, double* J) { std::fill(J, J + 4, 1.0); },
};

// A variable outside the system, because residuals is a plain function pointer and cannot carry a
// parameter. With 5 the solution is (2, 1): 4 + 1 = 5 and 2 * 1 = 2.
static double radiusSquared = 5;
static const KnownSystem circleAndHyperbola = {
    "circle and hyperbola",
    {3, 0.5},
    {2, 1},
    [](const double* x, double* f) {
        f[0] = x[0] * x[0] + x[1] * x[1] - radiusSquared;
        f[1] = x[0] * x[1] - 2;
    },
    [](const double* x, double* J) {
        J[0] = 2 * x[0];
        J[1] = x[1];
        J[2] = 2 * x[1];
        J[3] = x[0];
    },
};

static void expectSolved(const NonlinearCaller& caller, const Vector& solution) {
    EXPECT_EQ(caller.info, 1);
    EXPECT_EQ(caller.failed, 0);
    for (int j = 0; j < caller.n; j++) {
        if (!std::isnan(solution[j])) {
            EXPECT_NEAR(caller.x[j], solution[j], 1e-7);
        }
    }
}

// The f that comes back must belong to the x that comes back, not to a rejected trial point, so
// the residuals are computed afresh and compared.
static void expectResidualsOfPoint(const NonlinearCaller& caller) {
    Vector f(caller.n);
    caller.system.residuals(caller.x.data(), f.data());
    // The tolerance is absolute for small residuals and relative for large ones.
    for (int i = 0; i < caller.n; i++) EXPECT_NEAR(caller.f[i], f[i], 1e-12 * (1 + std::abs(f[i])));
}

TEST(Nonlinear, KnownSolutions) {
    for (const KnownSystem& system : nonlinearSystems)
        for (int method : {1, 2, 3}) {
            SCOPED_TRACE(testing::Message() << system.name << ", method " << method);
            CapturedMessages messages;
            NonlinearCaller caller(system, method);
            caller.solve();
            expectSolved(caller, system.solution);
            expectResidualsOfPoint(caller);
        }
}

// The numbers are upper limits, which guard against a solver that still converges but needs more
// work.
TEST(Nonlinear, FewEvaluations) {
    const struct {
        const char* name;
        int returns, jacobians;
    } cases[] = {{"valley", 8, 1}, {"nine in a chain", 20, 1}, {"badly scaled", 45, 4}, {"cubic", 40, 4}};
    for (const auto& [name, returns, jacobians] : cases) {
        NonlinearCaller caller(named(name));
        caller.solve();
        EXPECT_LE(caller.returns, returns) << name;
        EXPECT_LE(caller.jacobians, jacobians) << name;
        // Here returns includes the requests for a Jacobian, and residualCount must agree with
        // that total.
        EXPECT_EQ(caller.residualCount, caller.returns);
        EXPECT_EQ(caller.jacobianCount, caller.jacobians);
    }
}

// A system without a solution must end with info 4. Mode 0 shows that QarNL itself gave up and not
// the limit in solve(). Where no residual is ever defined, two requests must be enough to find
// out.
TEST(Nonlinear, FailureIsReported) {
    const struct {
        const KnownSystem& system;
        int returns;
    } cases[] = {{withoutSolution, 500}, {neverDefined, 2}};
    for (const auto& [system, returns] : cases)
        for (int method : {1, 2, 3}) {
            SCOPED_TRACE(testing::Message() << system.name << ", method " << method);
            CapturedMessages messages;
            NonlinearCaller caller(system, method);
            caller.solve();
            EXPECT_EQ(caller.info, 4);
            EXPECT_EQ(caller.failed, 1);
            EXPECT_EQ(caller.mode, 0);
            EXPECT_LE(caller.returns, returns);
        }
}

TEST(Nonlinear, WrongInputEndsTheSolve) {
    static const double nominals[] = {1, 0};
    const struct {
        void (*spoil)(QarNLargs&);
        // A work array that is too short gives -1, other wrong arguments 0. The array has exactly
        // the 37 elements needed for n = 2, so taking one away is already refused.
        int info;
    } cases[] = {
        {[](QarNLargs& args) { args.method = 4; }, 0},
        {[](QarNLargs& args) { args.n = 0; }, 0},
        {[](QarNLargs& args) { args.lwork--; }, -1},
        {[](QarNLargs& args) { args.nominals = nominals; }, 0},
    };
    for (const auto& [spoil, info] : cases) {
        CapturedMessages messages;
        NonlinearCaller caller(named("valley"));
        spoil(caller.args);
        caller.args.trace = 0x140;
        caller.solve();
        EXPECT_EQ(caller.info, info);
        EXPECT_EQ(caller.mode, 0);
        // The arguments are refused before any evaluation is requested.
        EXPECT_EQ(caller.returns, 0);
        EXPECT_EQ(caller.failed, 1);
        EXPECT_EQ(messages.contain("Improper input parameters"), info == 0);
    }
}

// Also for modes that forbid a new Jacobian or limit the steps.
TEST(Nonlinear, RestartNeedsNoJacobian) {
    // The solution for a squared radius of 5.01, close enough to (2, 1) for the old derivatives to
    // serve.
    const Vector moved = {2.0033268826, 0.9983393209};
    for (int startMode : {-20, -30, -40}) {
        NonlinearCaller caller(circleAndHyperbola);
        radiusSquared = 5;
        caller.solve();
        expectSolved(caller, {2, 1});
        radiusSquared = 5.01;
        // The old f belongs to the old radius, so it is brought up to date before the restart.
        caller.system.residuals(caller.x.data(), caller.f.data());
        caller.solve(startMode);
        expectSolved(caller, moved);
        // Since solve() resets this count, it covers the restart alone.
        EXPECT_EQ(caller.jacobians, 0);
    }
    NonlinearCaller unsolved(circleAndHyperbola);
    // Now work holds nothing from an earlier solve, and the restart must succeed all the same. The
    // radius is still the 5.01 of the loop, hence the solution moved.
    unsolved.work.assign(unsolved.work.size(), 0);
    unsolved.system.residuals(unsolved.x.data(), unsolved.f.data());
    unsolved.solve(-20);
    expectSolved(unsolved, moved);
}

TEST(Nonlinear, LimitedSteps) {
    radiusSquared = 5;
    // The returns follow from the mode: -12 - startMode, or -21 - startMode below -20. So -14
    // gives 2 and -22 gives 1.
    const struct { int startMode, returns; } cases[] = {{-12, 0}, {-13, 1}, {-14, 2}, {-21, 0}, {-22, 1}};
    for (const auto& [startMode, returns] : cases) {
        SCOPED_TRACE(startMode);
        NonlinearCaller caller(circleAndHyperbola);
        // Modes below -20 continue from an earlier solve, so one is run first to fill work.
        if (startMode < -20) caller.solve();
        // The same size as before, so the vector keeps its storage, to which args points.
        caller.x = {2.2, 0.9};
        caller.system.residuals(caller.x.data(), caller.f.data());
        caller.system.jacobian(caller.x.data(), caller.jac.data());
        if (startMode < -20) {
            NonlinearCaller solved(circleAndHyperbola);
            solved.solve();
            // The evaluation above has overwritten jac. An equal solve supplies again what the
            // first one left there.
            caller.jac = solved.jac;
        }
        const double before = std::hypot(caller.f[0], caller.f[1]);
        caller.solve(startMode);
        EXPECT_EQ(caller.info, 1);
        EXPECT_EQ(caller.returns, returns);
        if (returns == 0) {
            // With no return there was no evaluation at the new point, so f must still hold the
            // residuals of the start.
            EXPECT_NEAR(std::hypot(caller.f[0], caller.f[1]), before, 1e-12);    // not those of the last step
        }
        caller.system.residuals(caller.x.data(), caller.f.data());
        // Computed afresh at the new x, this shows that the step was taken and helped, even where
        // QarNL never saw the new residuals.
        EXPECT_LT(std::hypot(caller.f[0], caller.f[1]), 0.3 * before);
    }
}

// The first step from 10 leads to a negative argument. It is rejected, and the next one counts as the second.
TEST(Nonlinear, LimitHoldsAfterAFailedTrial) {
    CapturedMessages messages;
    NonlinearCaller caller(named("not everywhere"));
    caller.system.residuals(caller.x.data(), caller.f.data());
    caller.system.jacobian(caller.x.data(), caller.jac.data());
    // The Newton step from 10 is -log(10) / 0.1, about -23, and leads to -13, where the logarithm
    // is NaN.
    caller.solve(-14);
    EXPECT_EQ(caller.returns, 2);
    EXPECT_EQ(caller.info, 1);
    EXPECT_GT(caller.x[0], 0);
}

// Two ways for a Jacobian to fail: an infinite element at the start, as 0.5 / sqrt(0) is, and a
// caller that reports failure each time. Both solves must still reach the solution.
TEST(Nonlinear, GoesOnWithoutTheCallersJacobian) {
    static const KnownSystem infiniteSlope = {
        "infinite slope",
        {0},
        {4},
        [](const double* x, double* f) { f[0] = std::sqrt(x[0]) - 2; },
        [](const double* x, double* J) { J[0] = 0.5 / std::sqrt(x[0]); },
    };
    CapturedMessages messages;
    NonlinearCaller infinite(infiniteSlope);
    infinite.solve();
    expectSolved(infinite, {4});

    NonlinearCaller failing(circleAndHyperbola);
    radiusSquared = 5;
    // A loop of its own, because solve() would supply the Jacobian.
    for (QarNL(failing.args); failing.mode > 0; QarNL(failing.args)) {
        if (failing.mode == 2) {
            failing.f[0] = NAN;
            // Adding 100 to mode tells QarNL that the evaluation failed. The NAN in f checks that
            // residuals spoiled during this request do no harm.
            failing.mode += 100;
        } else {
            failing.system.residuals(failing.x.data(), failing.f.data());
        }
    }
    expectSolved(failing, {2, 1});
}

// Residuals in steps never come near zero. What is left must be small enough for the tolerance in force.
TEST(Nonlinear, GivesUpWithinItsTolerance) {
    // The residual nearest to zero is 0.5e-6 in size: at x = 1 it is (0 + 0.5) / 1e6, just below 1
    // it is (-1 + 0.5) / 1e6. That lies between the tolerance of 1e-4 and the strict one of 1e-12,
    // so only the first lets the solve succeed.
    static const KnownSystem stepped = {
        "stepped",
        {3},
        {},
        [](const double* x, double* f) { f[0] = (std::floor((x[0] - 1) * 1e6) + 0.5) / 1e6; },
        [](const double*, double* J) { J[0] = 1; },
    };
    for (bool strict : {false, true}) {
        CapturedMessages messages;
        NonlinearCaller caller(stepped);
        caller.args.tolerance = 1e-4;
        caller.args.strictFallback = strict;
        caller.solve();
        EXPECT_EQ(caller.info == 1, !strict);
        EXPECT_NEAR(caller.x[0], 1, 1e-5);
    }
}

TEST(Nonlinear, SearchAroundASingularJacobianIsBounded) {
    static const KnownSystem alwaysSingular = {
        "always singular",
        {1, 2},
        {},
        [](const double* x, double* f) { f[0] = f[1] = x[0] + x[1] - 1; },
        [](const double*, double* J) { std::fill(J, J + 4, 1.0); },
    };
    CapturedMessages messages;
    NonlinearCaller caller(alwaysSingular);
    caller.args.trace = 0x40;
    caller.solve();
    EXPECT_TRUE(messages.contain("Trying up to 2 different points"));
    EXPECT_LE(caller.jacobians, 41);
    EXPECT_EQ(caller.info, 1);
    // Both equations are the same, so each point of the line x[0] + x[1] = 1 is a solution and
    // only the sum can be checked.
    EXPECT_NEAR(caller.x[0] + caller.x[1], 1, 1e-7);
}

// Whenever the user stops a solve, the last accepted point and its residuals come back.
TEST(Nonlinear, StopFromTheConsole) {
    static int callsLeft;
    // True in one call only, the one after callsLeft calls have passed. The count then goes below
    // zero, which records that the stop took place.
    solverHooks().interrupt = [](int, int, const double*, const char* const*) { return callsLeft-- == 0; };
    radiusSquared = 5;
    for (int method : {1, 2})
        for (const KnownSystem* system : {&circleAndHyperbola, &named("cubic"), &named("singular start")})
            for (int calls = 0; calls < 12; calls++) {
                SCOPED_TRACE(testing::Message()
                             << system->name << ", method " << method << ", call " << calls);
                CapturedMessages messages;
                NonlinearCaller caller(*system, method);
                // For the start mode -10 the caller supplies the residuals beforehand.
                caller.system.residuals(caller.x.data(), caller.f.data());
                callsLeft = calls;
                caller.solve(-10);
                // The solve ended before the stop was due, so there is nothing to check.
                if (callsLeft >= 0) continue;
                EXPECT_EQ(caller.info, 4);
                EXPECT_TRUE(messages.contain("}};"));
                EXPECT_LT(caller.returns, 3000);
                expectResidualsOfPoint(caller);
            }
    // The hook is global and would go on acting in the tests that follow.
    solverHooks().interrupt = nullptr;
}

TEST(Nonlinear, DebugModePrintsTheLineToPlot) {
    CapturedMessages messages;
    NonlinearCaller caller(withoutSolution);
    caller.args.trace = 0x100;
    caller.solve();
    EXPECT_EQ(caller.mode, 0);
    // The pattern demands that the first row is at distance 0, so the residual in it must be that
    // of the point returned, as compared below.
    const size_t rows = messages.text.find("\nAmat={\n{ 0, ");
    ASSERT_NE(rows, std::string::npos);
    EXPECT_LT(rows, messages.text.find("}};\nplotArray(Amat[:,1],Amat[:,2],-1);\n"));

    // Each row holds the distance, the scaled norm and the residual itself.
    double distance, norm, residual;
    ASSERT_EQ(
        sscanf(messages.text.c_str() + rows, "\nAmat={\n{ %lf, %lf, %lf},", &distance, &norm, &residual), 3);
    EXPECT_NEAR(residual, caller.x[0] * caller.x[0] + 1, 1e-12);
}

TEST(Nonlinear, DebugModeNamesWhatIsWrong) {
    static const KnownSystem wrongJacobian = {
        "wrong Jacobian",
        {1, 1},
        {},
        [](const double* x, double* f) {
            f[0] = x[0] + x[1] - 3;
            f[1] = x[0] - x[1] - 1;
        },
        [](const double*, double* J) {
            // J[1] and J[3] are the second row. The true values are 1 and -1, so these zeros claim
            // that the second residual depends on nothing.
            J[0] = J[2] = 1;
            J[1] = J[3] = 0;
        },
    };
    const char* names[] = {"first", "second"};
    CapturedMessages messages;
    NonlinearCaller caller(wrongJacobian);
    caller.args.trace = 0x100;
    caller.args.names = names;
    caller.solve();
    // The wrong derivatives do not prevent the solution; the messages must name them nevertheless.
    EXPECT_EQ(caller.info, 1);
    EXPECT_TRUE(messages.contain("Variable 2(second)=1 has small pivot 0 and is hard to solve."));
    EXPECT_TRUE(messages.contain("Jacobian element(1 first,2)= is 0 [analytic] or 1 [sum=1]"));
}

TEST(NonlinearReport, FailureExplainsItselfOnce) {
    const std::string longName(150, 'n');
    const char* names[] = {longName.c_str()};
    // Shared by both solves: the first one explains the failure at length, and the second one only
    // refers back to it.
    int shown = 0;
    for (int trace : {0, 0x20000}) {
        CapturedMessages messages;
        NonlinearCaller caller(withoutSolution);
        caller.args.firstFailureShown = &shown;
        caller.args.names = names;
        caller.args.tag = "Tag: simulation.nonlinear[1]";
        caller.args.time = 0.1;
        caller.args.trace = trace;
        caller.solve();
        const bool first = trace == 0;
        EXPECT_TRUE(messages.contain("  Time: 0.1\n  Tag: simulation.nonlinear[1]\n"));
        EXPECT_EQ(messages.contain("  Common causes:"), first);
        EXPECT_EQ(messages.contain("refer to the first error message of this type."), !first);
        EXPECT_EQ(messages.contain("Iteration is not making good progress."), !first);
        // Of the 150 characters of the name 136 are printed, followed by dots.
        EXPECT_TRUE(messages.contain("\n    " + longName.substr(0, 136) + "... = "));
        // The solve must end near x = 0, where the residual x * x + 1 has its smallest value.
        EXPECT_TRUE(messages.contain("  1-norm of the residual = 1\n"));
    }
}

TEST(NonlinearReport, Wording) {
    const struct {
        const KnownSystem& system;
        int trace, demandLevel;
        // An empty expected text is found in any output, so those rows test only what must be
        // absent. In the last row that is a single space, which rules out any sentence.
        const char *expected, *unexpected;
    } cases[] = {
        {withoutSolution, 0, 0, "  During initialization at time: 0\n", "  Time: "},
        {neverDefined, 0, 2, "  Failed to evaluate any residual.", "Last value of the residual"},
        {neverDefined, 0, 2, "Residual was NaN or Inf.\n", "Jacobian"},
        {contradiction, 0, 2, "suggesting that there is no solution.", "Failed to evaluate"},
        {withoutSolution, 0x400, 2, "", "ERROR"},
        {withoutSolution, 0x440, 2, "ERROR", "???"},
        {named("valley"), 0x40, 2, "  Solution: Infinity-norm of residue = 0\n", "ERROR"},
        {named("valley"), 0, 2, "", " "},
    };
    for (const auto& [system, trace, demandLevel, expected, unexpected] : cases) {
        CapturedMessages messages;
        NonlinearCaller caller(system);
        caller.args.trace = trace;
        caller.args.demandLevel = demandLevel;
        caller.solve();
        EXPECT_TRUE(messages.contain(expected)) << messages.text;
        EXPECT_FALSE(messages.contain(unexpected)) << messages.text;
    }
}

TEST(NonlinearReport, SummaryOfTheRun) {
    std::string tags;
    // Each call adds capacity, system number and tag, here 1, 1 and "Tag: a". Two solves run but
    // one entry is expected, so one of the two trace values must suppress the call.
    solverHooks().solved = [&](int capacity, int system, const char* tag) {
        tags += std::to_string(capacity) + std::to_string(system) + tag;
    };
    for (int trace : {0, 0x20000}) {
        NonlinearCaller caller(named("valley"));
        caller.args.trace = trace;
        caller.args.tag = "Tag: a";
        caller.solve();
    }
    // The hook refers to the local tags and must not outlive it.
    solverHooks().solved = nullptr;
    EXPECT_EQ(tags, "11Tag: a");
}

// Two solves in turns, in which only the arrays of the callers tell them apart.
TEST(NonlinearShortEntries, SolveInTurns) {
    NonlinearCaller callers[] = {NonlinearCaller(named("valley")), NonlinearCaller(named("badly scaled"))};
    // Does one call and the evaluation it asks for, then returns whether the solve goes on. The
    // solves thus alternate after each request, with different system numbers.
    const auto traced = [&](int number) {
        NonlinearCaller& c = callers[number];
        QarNLtraced(c.mode, 1, c.n, c.x.data(), c.f.data(), c.jac.data(), 1e-10, c.info, c.work.data(),
                    c.work.size(), 0, number + 1, 0, nullptr, nullptr, 0, c.failed);
        if (c.mode == 2)
            c.system.jacobian(c.x.data(), c.jac.data());
        else if (c.mode > 0)
            c.system.residuals(c.x.data(), c.f.data());
        return c.mode > 0;
    };
    bool running[] = {true, true};
    while (running[0] || running[1])
        for (int i : {0, 1})
            if (running[i]) running[i] = traced(i);
    for (const NonlinearCaller& caller : callers) expectSolved(caller, caller.system.solution);
}

TEST(NonlinearShortEntries, PlainOnesAreSilent) {
    CapturedMessages messages;
    NonlinearCaller c(neverDefined);
    do {
        QarNLref(c.mode, 2, c.n, c.x.data(), c.f.data(), c.jac.data(), 1e-10, 1e-12, c.info, c.work.data(),
                 c.work.size(), c.iwork.data());
        c.system.residuals(c.x.data(), c.f.data());
        // Reports each evaluation as failed. Even then this entry must print nothing and tell of
        // the failure through info alone.
        if (c.mode > 0) c.mode += 100;
    } while (c.mode > 0);
    EXPECT_EQ(c.info, 4);
    EXPECT_EQ(messages.text, "");
}

// The squares of 3e200 and 3e-200 overflow and underflow, so the norm has to scale its input. NaN
// becomes DBL_MAX, which, unlike NaN, compares as larger than ordinary bounds.
TEST(NonlinearAlgebra, Norm) {
    const struct {
        Vector x;
        double norm;
    } cases[] = {
        {{3e200, 4e200}, 5e200}, {{3e-200, 4e-200}, 5e-200}, {{1, NAN}, DBL_MAX}, {{-7}, 7}, {{0, 0}, 0}};
    for (const auto& [x, norm] : cases) EXPECT_DOUBLE_EQ(QarNLnorm(x.size(), x.data()), norm);
}

TEST(NonlinearAlgebra, StepStaysWithinItsBoundUnlessAskedForTheFullOne) {
    // R is the packed triangle with rows 2 1 and 0 4. From below, 4 / 4 = 1 and (5 - 1) / 2 = 2.
    const double R[] = {2, 1, 4}, diag[] = {1, 10}, qtb[] = {5, 4};
    const int pivots[] = {2, 1};    // so the solution (2, 1) of the triangle becomes (1, 2)
    Vector x(2), work1(2), work2(2);
    for (double delta : {0.1, 5., 100.})
        for (bool full : {false, true}) {
            dogleg(2, R, diag, qtb, delta, x.data(), work1.data(), work2.data(), pivots, full);
            const double length = std::hypot(diag[0] * x[0], diag[1] * x[1]);
            // The full step has the scaled length hypot(1 * 1, 10 * 2), about 20.02. Bounds of 0.1
            // and 5 shorten it to just that length, while 100 leaves it whole.
            EXPECT_NEAR(length, full ? std::hypot(1, 20) : std::min(delta, std::hypot(1, 20)), 1e-12);
            if (full || delta == 100) {
                EXPECT_NEAR(x[0], 1, 1e-12);
                EXPECT_NEAR(x[1], 2, 1e-12);
            }
        }
}
