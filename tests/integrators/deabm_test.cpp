/*
 * Runs method 1 through the shared suites and then checks its order, its warnings and its handling
 * of outputs. The method may step past an output and interpolate back, so call.T can be earlier
 * than realControl.tReached, and some tests rest on that difference. callOnce() shows single
 * statuses, while advance() goes on through warnings.
 */
#include "method_suites.h"

INSTANTIATE_TEST_SUITE_P(DEABM, AnyMethod, testing::Values(TestedMethod{1}));
INSTANTIATE_TEST_SUITE_P(DEABM, VariableSteps, testing::Values(TestedMethod{1}));

TEST(DEABM, RisesToHighOrdersForTightTolerances) {
    Integration run(1, oscillator, 1e-13, 1e-13);
    int highest = 0;
    for (int i = 1; i <= 2000; i++) {
        ASSERT_TRUE(run.advance(i * 0.1));
        highest = std::max(highest, run.call.intControl.orderLast);
    }
    EXPECT_EQ(highest, 12);
    EXPECT_LT(run.error({std::cos(200.), -std::sin(200.)}, 0, 2e-11), 1);
}

TEST(DEABM, TellsThatAModelIsStiff) {
    Integration run(1, stiffCosine, 1e-4, 1e-4);
    std::vector<CallStatus> warnings;
    while (run.callOnce(0.5) != CallStatus::interpolated) warnings.push_back(run.call.IDID);
    EXPECT_GT(warnings.size(), 1u);
    EXPECT_EQ(warnings[0], CallStatus::stiff);
    EXPECT_NEAR(run.call.Y[0], std::cos(0.5), 1e-3);

    // Every 500 steps, also where each interval needs few.
    Integration often(1, stiffCosine, 1e-4, 1e-4);
    // Each interval gets one call, and a warning ends that call. The quotient below is a whole
    // number: 1700 steps would give 3, and 2 to 4 warnings pass.
    int told = 0;
    for (int i = 1; i <= 500; i++) told += often.callOnce(i * 1e-3) == CallStatus::stiff;
    EXPECT_NEAR(told, often.call.intControl.steps / 500, 1);

    Integration smooth(1, oscillator, 1e-12, 1e-12);
    EXPECT_EQ(smooth.callOnce(1000), CallStatus::muchWork);
    // A warning reports the state where the steps really stand, not an interpolated one.
    EXPECT_EQ(smooth.call.T, smooth.call.realControl.tReached);

    // Many short intervals with little work in each are no reason to warn.
    Integration patient(1, oscillator, 1e-12, 1e-12);
    for (int i = 1; i <= 2000; i++) ASSERT_EQ(patient.callOnce(i * 0.1), CallStatus::interpolated) << i;
}

// The last step before an output may have gone past it. Its event comes with the next call.
TEST(DEABM, KeepsAnEventBehindAnOutput) {
    Integration run(1, oscillator, 1e-6, 1e-6);
    run.call.INFO.askStepEvent = true;
    bool wanted = false;
    run.model.stepEvent = [&] { return wanted; };
    EXPECT_EQ(run.callOnce(5), CallStatus::interpolated);
    EXPECT_GT(run.call.realControl.tReached, 5);
    wanted = true;
    // Kept before the next call, which has to report the event at this time without a further
    // step.
    const double stepEnd = run.call.realControl.tReached;
    EXPECT_EQ(run.callOnce(10), CallStatus::stepEvent);
    EXPECT_EQ(run.call.T, stepEnd);
    EXPECT_NEAR(run.call.Y[0], std::cos(stepEnd), 1e-4);
}

TEST(DEABM, RaisesTooSmallTolerances) {
    Integration none(1, growth, 0, 0);
    EXPECT_EQ(none.callOnce(1), CallStatus::tolerancesTooSmall);
    EXPECT_DOUBLE_EQ(none.call.RTOL[0], 4e-14);
    // The tolerances are checked before the model is asked. The slope that restart() computes is
    // not counted here.
    EXPECT_EQ(none.evaluations, 0);

    Integration tiny(1, growth, 1e-15, 0);
    EXPECT_EQ(tiny.callOnce(1), CallStatus::tolerancesTooSmall);
    EXPECT_GT(tiny.call.RTOL[0], 3e-14);
    ASSERT_TRUE(tiny.advance(1));
    EXPECT_LT(tiny.error(growth.end, 1e-12, 0), 1);

    // The second state, -sin t, starts at zero, and without ATOL its weight is zero too. advance()
    // does not take this status for a warning and gives up.
    Integration weightless(1, oscillator, 1e-6, 0);
    EXPECT_FALSE(weightless.advance(1));
    EXPECT_EQ(weightless.call.IDID, CallStatus::zeroWeight);
}

TEST(DEABM, GivesUpAfterFiveCallsWithoutProgress) {
    Integration run(1, growth, 1e-6, 1e-6);
    for (int i = 0; i < 5; i++) {
        // Each call is a new start and its evaluations count from zero, yet the number of calls
        // without progress outlives restart(), and the sixth call fails.
        run.restart();
        EXPECT_EQ(run.callOnce(0), CallStatus::reached);
        EXPECT_EQ(run.call.intControl.evaluations, 1);
    }
    run.restart();
    EXPECT_FALSE(run.advance(0));
}

// TSTOP comes to lie a rounding error behind the last step.
TEST(DEABM, SlidesToAnOutputNearTSTOP) {
    Integration run(1, growth, 1e-8, 1e-8);
    run.call.INFO.everyStep = true;
    while (run.call.T < 0.5) ASSERT_EQ(run.callOnce(1), CallStatus::stepTaken);
    run.call.INFO.keepTSTOP = true;
    run.call.realControl.TSTOP = run.call.T * (1 + 1e-14);
    const int evaluations = run.evaluations;
    EXPECT_EQ(run.callOnce(run.call.realControl.TSTOP), CallStatus::interpolated);
    EXPECT_EQ(run.call.T, run.call.realControl.TSTOP);
    // The gap, T times 1e-14, is bridged from the values at hand.
    EXPECT_EQ(run.evaluations, evaluations);
    EXPECT_NEAR(run.call.Y[0], std::exp(run.call.T), 1e-6);
}

// The corrected state leaves the range of the model where the predicted one did not.
TEST(DEABM, FailsWhereOnlyTheCorrectionLeavesTheRange) {
    Integration run(1, growth, 1e-6, 1e-6);
    run.model.F = [&](Purpose, double t, const double* y, double* yp) {
        // From t = 0.5 on each even evaluation gives NAN. The count has to be kept here because
        // this function replaces the one that counts.
        yp[0] = ++run.evaluations % 2 == 1 || t < 0.5 ? y[0] : NAN;
        return Evaluation::done;
    };
    EXPECT_FALSE(run.advance(1));
    EXPECT_EQ(run.call.IDID, CallStatus::errorTests);
    EXPECT_NEAR(run.call.Y[0], std::exp(run.call.T), 1e-4);
}
