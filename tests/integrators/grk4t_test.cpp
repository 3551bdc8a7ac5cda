/*
 * Runs method 7 through the shared suites and then checks how it treats outputs, warnings, weights
 * and a singular matrix. The first test replaces model.F to see how far back the method evaluates,
 * and the others read the status and the counters after single calls or whole runs.
 */
#include "method_suites.h"

INSTANTIATE_TEST_SUITE_P(GRK4T, AnyMethod, testing::Values(TestedMethod{7}));
INSTANTIATE_TEST_SUITE_P(GRK4T, VariableSteps, testing::Values(TestedMethod{7}));
INSTANTIATE_TEST_SUITE_P(GRK4T, StiffProblems, testing::Values(TestedMethod{7}));

// A step that an output cuts short is taken for the output only.
TEST(GRK4T, GoesBackBehindAnOutput) {
    Integration run(7, stiffCosine, 1e-6, 1e-6);
    ASSERT_TRUE(run.advance(5));
    double earliest = 10;
    run.model.F = [&](Purpose, double t, const double* y, double* yp) {
        earliest = std::min(earliest, t);
        stiffCosine.derivatives(t, y, yp);
        return Evaluation::done;
    };
    for (double TOUT : {5 + 1e-12, 5 + 1e-6, 5 + 2e-6}) {
        EXPECT_EQ(run.callOnce(TOUT), CallStatus::interpolated);
        EXPECT_EQ(run.call.T, TOUT);
        EXPECT_NEAR(run.call.Y[0], std::cos(TOUT), 1e-5);
    }
    // No evaluation reaches back before 5, where the last long call ended.
    EXPECT_EQ(earliest, 5);

    // However short the steps are now, none is returned from before the last output.
    run.call.INFO.everyStep = true;
    // From 5 it takes twenty steps of 1e-7 to get as far as the last output, so the first ones
    // must not be returned.
    run.call.realControl.HMAX = 1e-7;
    EXPECT_EQ(run.callOnce(10), CallStatus::stepTaken);
    EXPECT_GT(run.call.T, 5 + 2e-6);
    run.call.INFO.everyStep = false;
    run.call.realControl.HMAX = 0;
    ASSERT_TRUE(run.advance(10));
    EXPECT_NEAR(run.call.Y[0], stiffCosine.end[0], 1e-5);
}

TEST(GRK4T, WarnsOnceOfOutputsThatLieTooClose) {
    Integration run(7, growth, 1e-6, 1e-6);
    run.call.realControl.HMAX = -0.01;    // its sign does not matter
    for (int start = 0; start < 2; start++) {
        int warnings = 0;
        // Each output gets one call, whatever its status. The warning comes once per start, so it
        // comes again after restart().
        for (int i = 1; i <= 200; i++) warnings += run.callOnce(start + i * 0.005) == CallStatus::denseOutput;
        EXPECT_EQ(warnings, 1);
        run.call.T = 1;
        run.restart();
    }
}

TEST(GRK4T, NeedsPositiveWeights) {
    Integration zero(7, oscillator, 1e-6, 0);
    EXPECT_FALSE(zero.advance(1));
    EXPECT_EQ(zero.call.IDID, CallStatus::zeroWeight);
    // States count from zero: the second one, -sin t, starts at zero and has no weight without
    // ATOL.
    EXPECT_EQ(zero.call.intControl.worstState, 1);

    Integration tiny(7, growth, 1e-14, 1e-14);
    EXPECT_EQ(tiny.callOnce(1), CallStatus::tolerancesTooSmall);
    EXPECT_EQ(tiny.call.T, 0);
    // The raised tolerance stays in the call, so advance() can go on with it.
    EXPECT_DOUBLE_EQ(tiny.call.RTOL[0], 1e-14 * tiny.call.realControl.toleranceFactor);
    ASSERT_TRUE(tiny.advance(1));
    EXPECT_LT(tiny.error(growth.end, 1e-8, 0), 1);
}

// With this first step and slope the matrix of the stages is zero.
TEST(GRK4T, ShortensAStepWithASingularMatrix) {
    // The matrix vanishes where 1 - 0.231 * H * slope is zero. With the slope 1 from JAC this is H
    // = 1 / 0.231, about 4.33.
    const double H0 = 1 / 0.231;
    Integration run(7, growth, 1e-6, 1e-6);
    run.call.realControl.H0 = H0;
    run.call.INFO.useJAC = true;
    run.model.JAC = [](double, const double*, const double*, double, double* PD, int) {
        PD[0] = 1;
        return Evaluation::done;
    };
    ASSERT_TRUE(run.advance(10));
    EXPECT_LT(run.error({std::exp(10.)}, 1e-4, 0), 1);
    const integIntControl& counts = run.call.intControl;
    EXPECT_EQ(counts.evaluations, run.evaluations);
    // One matrix per counted step, although the first step had to be shortened.
    EXPECT_EQ(counts.jacobians, counts.steps);
}
