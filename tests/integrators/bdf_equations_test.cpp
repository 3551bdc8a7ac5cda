/*
 * Runs the integrators on equations in residual form, where delta must become zero for given t, y
 * and y'. The tests build a model from such residuals, set the start values and derivatives in the
 * call, advance and compare with known solutions. They cover algebraic equations, models that
 * solve their own step, missing start derivatives, evaluations that fail, an invariant as an
 * additional equation, and singular matrices.
 */
#include "integration.h"
#include <gtest/gtest.h>

using Residuals = void (*)(double t, const double* y, const double* yp, double* delta);

// Residuals is a plain function pointer, so only lambdas without captures fit. Tests that need
// captures set RES themselves.
static CoreCallbacks withResiduals(Residuals residuals) {
    CoreCallbacks model;
    model.RES = [residuals](Purpose, double t, const double* y, const double* yp, double* delta) {
        residuals(t, y, yp, delta);
        return Evaluation::done;
    };
    return model;
}

// With z = x / 2 the first equation becomes x' = -x / 2, so x(2) = exp(-1) = 0.367879441. The
// derivatives given here don't belong to this system; the residuals describe it.
static const Problem relaxation = {"relaxation", 0, 2, {1, 0.5}, {0.367879441, 0.367879441 / 2}, oscillate};

// x' = z - x, 0 = z - x / 2.
struct Relaxation : Integration {
    Relaxation(int method, int modelType) : Integration(method, relaxation, 1e-6, 1e-6) {
        call.modelType = modelType;
        call.NF1 = call.inlineStates = 1;
        // At the start x' = z - x = 0.5 - 1 = -0.5. The derivative of z occurs in no equation, so
        // 0 will do.
        call.YP = {-0.5, 0};
        model = withResiduals([](double, const double* y, const double* yp, double* delta) {
            delta[0] = y[1] - y[0] - yp[0];
            delta[1] = y[1] - y[0] / 2;
        });
    }
};

TEST(Bdf, SolvesAlgebraicEquationsToo) {
    for (int method : {8, 9, 15})
        for (int modelType : {1, 2}) {
            Relaxation run(method, modelType);
            ASSERT_TRUE(run.advance(2));
            EXPECT_LT(run.error(relaxation.end, 0, 1e-5), 1) << method << " " << modelType;
        }
}

TEST(Bdf, LeavesTheStepToAModelThatSolvesItself) {
    Relaxation plain(15, 3), run(15, 3), newton(15, 3);
    run.call.INFO.inlineModel = newton.call.INFO.inlineModel = true;
    // x' = -x / 2 with x = A + CJ x'.
    run.model.RESI = [](InlineCorrector& c, double, double* y, double* yp) {
        // Putting x into x' = -x / 2 gives x' (2 + CJ) = -A. With A = 1 and CJ = 0.1 that is x' =
        // -0.476 and x = 0.952, which is again -2 x'.
        yp[0] = -c.A[0] / (2 + c.CJ);
        y[0] = c.A[0] + c.CJ * yp[0];
        y[1] = y[0] / 2;
        return Evaluation::done;
    };
    // The same for x' and z as unknowns.
    int matrices = 0;
    newton.model.RESI = [&](InlineCorrector& c, double, double* y, double* yp) {
        double X[] = {yp[0], y[1]};
        // The pairs say what X stands for: the derivative of unknown 0, and unknown 1 itself. x is
        // not among them, so it has to be worked out from A and CJ, in the residuals and once more
        // after the solution.
        const InlineSolution solution =
            inlineNewtonSolve(c, {{0, true}, {1, false}}, X, [&](const double* X, double* F) {
                const double x = c.A[0] + c.CJ * X[0];
                F[0] = X[1] - x - X[0];
                F[1] = X[1] - x / 2;
                return Evaluation::done;
            });
        matrices += solution.matrices;
        yp[0] = X[0];
        y[0] = c.A[0] + c.CJ * X[0];
        y[1] = X[1];
        return Evaluation::done;
    };
    for (Relaxation* r : {&plain, &run, &newton}) {
        ASSERT_TRUE(r->advance(2));
        EXPECT_LT(r->error(relaxation.end, 0, 1e-5), 1);
        EXPECT_NEAR(r->call.intControl.steps, plain.call.intControl.steps, 3);
    }
    EXPECT_GT(matrices, 1);
    // Fewer matrices than half the steps means that a matrix is kept over several steps.
    EXPECT_LT(matrices, newton.call.intControl.steps / 2);
}

TEST(Bdf, FindsTheStartDerivatives) {
    for (int method : {8, 15}) {
        Relaxation run(method, 1);
        run.call.INFO.findYP = run.call.INFO.everyStep = true;
        run.call.YP = {100, -100};
        ASSERT_TRUE(run.advance(2));
        EXPECT_NEAR(run.call.YP[0], -0.5, 10);    // such a slope needs a very short step
        run.call.INFO.everyStep = false;
        ASSERT_TRUE(run.advance(2));
        EXPECT_LT(run.error(relaxation.end, 0, 1e-4), 1);
    }
}

// The start derivatives take a long step, over a crossing and an output.
TEST(Bdf, LooksForEventsInTheStepOfTheStartDerivatives) {
    Relaxation run(8, 1);
    run.call.ATOL = {10, 10};
    run.call.INFO.findYP = true;
    // The step for the start derivatives reaches from 0 to 0.5, past the crossing at 0.2 and the
    // output at 0.3. It is not counted, so steps is still 0 at the end.
    run.call.realControl.H0 = 0.5;
    run.watch({0}, [](double t, const double*, double* G) { G[0] = t - 0.2; });
    ASSERT_TRUE(run.advance(2));
    EXPECT_EQ(run.call.IDID, CallStatus::root);
    EXPECT_NEAR(run.call.T, 0.2, 1e-10);
    ASSERT_TRUE(run.advance(0.3));
    EXPECT_EQ(run.call.T, 0.3);
    EXPECT_EQ(run.call.intControl.steps, 0);
}

TEST(Bdf, GivesUpWhereTheModelCannotBeEvaluated) {
    // Methods 8 and 15 try again after a failed evaluation, up to 10 evaluations in all, while
    // method 9 ends at the first. The answer stop ends the run at once, also while the start
    // derivatives are sought.
    const struct {
        int method;
        Evaluation answer;
        bool findYP;
        CallStatus status;
        int evaluations;
    } cases[] = {{8, Evaluation::failed, false, CallStatus::residualFailed, 10},
                 {15, Evaluation::failed, false, CallStatus::residualFailed, 10},
                 {9, Evaluation::failed, false, CallStatus::residualStopped, 1},
                 {8, Evaluation::stop, false, CallStatus::residualStopped, 1},
                 {8, Evaluation::failed, true, CallStatus::startDerivatives, 10},
                 {8, Evaluation::stop, true, CallStatus::startDerivatives, 1}};
    for (const auto& c : cases) {
        Relaxation run(c.method, 1);
        run.call.INFO.findYP = c.findYP;
        run.model.RES = [&](auto...) { return c.answer; };
        int reports = 0;
        // Only reports from the start time with both unknowns count. Exactly one is expected, from
        // method 8 when its residuals keep failing.
        run.model.correctorReport = [&](double T, int n, auto...) { reports += T == 0 && n == 2; };
        EXPECT_FALSE(run.advance(2));
        EXPECT_EQ(run.call.IDID, c.status);
        EXPECT_EQ(run.call.intControl.evaluations, c.evaluations);
        EXPECT_EQ(run.call.T, 0);
        EXPECT_EQ(run.call.Y, relaxation.start);
        EXPECT_EQ(reports, c.method == 8 && c.status == CallStatus::residualFailed);
    }
}

// 0 = y^3 - t^3, with the slope at the start of a long step: the iterations converge slowly, or go round.
TEST(Bdf, IteratesLongerForModelsInDaeForm) {
    const Problem cube = {"cube", 1, 2, {1}, {2}, unitSlope.derivatives};
    // The solution is y = t. The slope 3 y^2 is 3 at the start, so close to the solution an
    // iteration multiplies the error by about 1 - t^2: -0.74 at 1.32, which converges slowly, and
    // -1.25 at 1.5, which does not. Type 1 gets through the first and ends at 1.32; type 2 gives
    // up and takes a quarter of the step, to 1 + 0.08. From 1.5 type 1 also falls back to a
    // quarter, 1 + 0.125.
    const struct {
        int modelType;
        double H0, ATOL, T;
    } cases[] = {{1, 0.32, 0.2, 1.32}, {2, 0.32, 0.2, 1.08}, {1, 0.5, 1, 1.125}};
    for (const auto& c : cases) {
        Integration run(8, cube, 0, c.ATOL);
        run.call.modelType = c.modelType;
        run.call.NF1 = 0;
        run.call.YP = {0};
        run.call.realControl.H0 = c.H0;
        run.call.INFO.everyStep = true;
        run.model = withResiduals([](double t, const double* y, const double*, double* delta) {
            delta[0] = y[0] * y[0] * y[0] - t * t * t;
        });
        ASSERT_TRUE(run.advance(2));
        EXPECT_EQ(run.call.T, c.T);
        EXPECT_NEAR(run.call.Y[0], c.T, 0.1);
    }
}

// The unknowns of the circle turn, and must stay on it.
static Integration& onCircle(Integration& run, Residuals residuals, int NRES) {
    run.call.modelType = 2;
    run.call.NF1 = 2;
    run.call.NRES = NRES;
    run.model = withResiduals(residuals);
    return run;
}
static const Problem circle = {
    "circle", 0, 2 * std::numbers::pi, {1, 0}, {1, 0}, [](double, const double* y, double* yp) {
        yp[0] = -y[1];
        yp[1] = y[0];
    }};
// Three residuals for two unknowns: the third holds the circle, and size makes it larger without
// changing where it is zero.
template <int size> static void turn(double, const double* y, const double* yp, double* delta) {
    delta[0] = -y[1] - yp[0];
    delta[1] = y[0] - yp[1];
    delta[2] = size * (y[0] * y[0] + y[1] * y[1] - 1);
}

TEST(Odassl, KeepsAnInvariant) {
    Integration plain(9, circle, 1e-6, 1e-6), kept(9, circle, 1e-6, 1e-6), scaled(9, circle, 1e-6, 1e-6);
    onCircle(kept, turn<1>, 3);
    onCircle(scaled, turn<1'000'000>, 3);
    scaled.call.INFO.equilibrate = true;
    scaled.call.intControl.ML = 1;
    scaled.call.intControl.MU = 3;
    double worst = 0;
    for (int i = 1; i <= 64; i++) {
        for (Integration* run : {&plain, &kept, &scaled}) ASSERT_TRUE(run->advance(i * circle.TOUT / 64));
        const auto distance = [](const Integration& run) {
            return std::abs(run.call.Y[0] * run.call.Y[0] + run.call.Y[1] * run.call.Y[1] - 1);
        };
        worst = std::max(worst, distance(plain));
        EXPECT_LT(distance(kept), 1e-5);
        EXPECT_LT(distance(scaled), 1e-5);
    }
    // The plain run must leave the circle by more than the others are allowed, or their bound
    // would prove nothing.
    EXPECT_GT(worst, 1e-5);
    EXPECT_LT(kept.error(circle.end, 0, 1e-4), 1);
    EXPECT_LT(scaled.error(circle.end, 0, 1e-4), 1);
}

TEST(Bdf, EndsWithTheThirdSingularMatrixInARow) {
    for (int method : {8, 9, 15}) {
        Relaxation run(method, 2);
        if (method == 9) run.call.NRES = 3;
        run.model.RES = [&](Purpose, double, const double* y, const double* yp, double* delta) {
            delta[0] = y[1] - y[0] - yp[0];
            delta[1] = y[1];
            // A constant residual gives a row of zeros in the matrix. It has to be set last: with
            // two residuals it replaces the one for y[1], with the three of method 9 it is the
            // additional one.
            delta[run.call.NRES - 1] = 1;
            return Evaluation::done;
        };
        EXPECT_FALSE(run.advance(1));
        EXPECT_EQ(run.call.IDID, CallStatus::singularMatrix);
        EXPECT_EQ(run.call.intControl.factorizations, 3);
    }
}
