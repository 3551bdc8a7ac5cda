/*
 * Integrates small problems with each method of a parameterised suite and checks that crossing
 * functions stop the integration at their zeros: IDID tells of the event, T is its time and JROOT
 * marks the functions. A test calls advance towards a distant end again and again, and each call
 * goes on from the last event, in some tests after a restart. How exact an event time has to be
 * comes from the suite's parameter, except for the ball and the failed function.
 */
#include "method_suites.h"

// A quarter of the period 2 pi. The oscillator's y[0] is the cosine, which is zero at the odd
// quarters.
static const double quarter = std::numbers::pi / 2;

TEST_P(StateEvents, ComeAtTheZerosOfAnOscillation) {
    // The cosine falls through zero at quarters 1, 5 and 9 and rises at 3, 7 and 11. Quarter 11 is
    // at 17.28 and 13 would be at 20.42, so no event is left before 20.
    const struct {
        int direction;
        std::vector<int> quarters;
    } cases[] = {{0, {1, 3, 5, 7, 9, 11}}, {1, {3, 7, 11}}, {-1, {1, 5, 9}}};
    for (const auto& c : cases)
        for (bool restarts : {false, true}) {
            Integration run(method, oscillator, 1e-10, 1e-10);
            run.watch({c.direction}, [](double, const double* y, double* G) { G[0] = y[0]; });
            for (int quarters : c.quarters) {
                ASSERT_TRUE(run.advance(20));
                ASSERT_EQ(run.call.IDID, CallStatus::root);
                EXPECT_NEAR(run.call.T, quarters * quarter, GetParam().eventTime);
                EXPECT_NEAR(run.call.Y[0], 0, 1e-10);
                EXPECT_EQ(run.call.JROOT[0], 1);
                // A restart on the zero itself must not bring the same event again, or the next
                // expected quarter would not match.
                if (restarts) run.restart();
            }
            ASSERT_TRUE(run.advance(20));
            EXPECT_NE(run.call.IDID, CallStatus::root);
            EXPECT_EQ(run.call.T, 20);
        }
}

TEST_P(StateEvents, ComeOneByOneOutOfALongStep) {
    Integration run(method, unitSlope, 1e-10, 1e-10);
    // The solution is a straight line, so a step can be far longer than the 0.001 between the
    // roots. Each must still come from a call of its own, in order of time.
    run.watch({0, 0}, [](double t, const double*, double* G) {
        G[0] = t - 1;
        G[1] = t - 1.001;
    });
    for (const auto& [time, functions] : {std::pair{1.0, std::vector{1, 0}}, {1.001, {0, 1}}}) {
        ASSERT_TRUE(run.advance(100));
        ASSERT_EQ(run.call.IDID, CallStatus::root);
        EXPECT_NEAR(run.call.T, time, GetParam().eventTime);
        EXPECT_EQ(run.call.JROOT, functions);
    }
    ASSERT_TRUE(run.advance(100));
    EXPECT_EQ(run.call.T, 100);
}

TEST_P(StateEvents, AreTheImpactsOfABall) {
    const Problem ball = {"ball", 0, 3, {1, 0}, {}, [](double, const double* y, double* yp) {
                              yp[0] = y[1];
                              yp[1] = -9.81;
                          }};
    Integration run(method, ball, 1e-10, 1e-10);
    // Just the fall through zero counts. After the bounce y[0] rises from about 0, which must not
    // be taken for another impact.
    run.watch({-1}, [](double, const double* y, double* G) { G[0] = y[0]; });
    // From height 1 the first fall takes sqrt(2 / 9.81) = 0.4515. The ball leaves with 0.8 of its
    // speed, so the next flight lasts 2 * 0.8 * 0.4515 = 0.7224 and ends at 1.1740.
    for (double impact : {0.451523640985731, 1.17396146656290, 1.75191172702464, 2.21427193539402}) {
        ASSERT_TRUE(run.advance(3));
        ASSERT_EQ(run.call.IDID, CallStatus::root);
        EXPECT_NEAR(run.call.T, impact, 1e-6);
        run.call.Y[1] *= -0.8;
        // The velocity jumps, so what a method keeps from the steps before no longer fits the
        // solution.
        run.restart();
    }
}

// Not even when the step that holds them was returned.
TEST_P(StateEvents, WaitForTheOutputBeforeThem) {
    Integration run(method, unitSlope, 1e-10, 1e-10);
    run.watch({0}, [](double t, const double*, double* G) { G[0] = t - 1.7; });
    run.call.INFO.everyStep = true;
    // With everyStep a call may return before 1.5, hence the loop. A step may reach beyond 1.7
    // already, but its root has to wait while TOUT is 1.5.
    while (run.call.T < 1.5) {
        ASSERT_TRUE(run.advance(1.5));
        ASSERT_NE(run.call.IDID, CallStatus::root);
    }
    EXPECT_EQ(run.call.T, 1.5);
    while (run.call.IDID != CallStatus::root) {
        ASSERT_TRUE(run.advance(3));
        // Ends the test if the root at 1.7 is passed without an event.
        ASSERT_LT(run.call.T, 1.8);
    }
    EXPECT_NEAR(run.call.T, 1.7, GetParam().eventTime);
}

TEST_P(StateEvents, NameBothFunctionsOfADoubleRoot) {
    Integration run(method, unitSlope, 1e-10, 1e-10);
    // The first function rises and the last one falls through zero at the same time, while the
    // constant between them must stay unmarked.
    run.watch({0, 0, 0}, [](double t, const double* y, double* G) {
        G[0] = std::expm1(t - 2);
        G[1] = 1;
        G[2] = 2 - y[0];
    });
    ASSERT_TRUE(run.advance(100));
    EXPECT_EQ(run.call.IDID, CallStatus::root);
    EXPECT_NEAR(run.call.T, 2, GetParam().eventTime);
    EXPECT_EQ(run.call.JROOT, (std::vector{1, 0, 1}));
}

// A point from which the functions cannot be told is left behind with an event.
TEST_P(StateEvents, GetRoundAFailedCrossingFunction) {
    Integration run(method, oscillator, 1e-8, 1e-8);
    // The cosine never reaches 2, so the one event to come is that of the failure.
    run.watch({0}, [](double, const double* y, double* G) { G[0] = y[0] - 2; });
    bool failed = false;
    // Fails once, at the first evaluation behind 5. The capture copies the function set by watch
    // before model.G is replaced; otherwise the lambda would call itself.
    run.model.G = [&, G = run.model.G](double t, const double* y, double* values) {
        const bool fails = t > 5 && !failed;
        failed = failed || fails;
        return fails ? Evaluation::failed : G(t, y, values);
    };
    ASSERT_TRUE(run.advance(20));
    EXPECT_EQ(run.call.IDID, CallStatus::rootAfterFailure);
    EXPECT_NEAR(run.call.T, 5, 1);
    EXPECT_NEAR(run.call.Y[0], std::cos(run.call.T), 1e-5);
    run.restart();
    ASSERT_TRUE(run.advance(20));
    EXPECT_EQ(run.call.T, 20);
    EXPECT_LT(run.error(oscillator.end, 0, 1e-5), 1);
}
