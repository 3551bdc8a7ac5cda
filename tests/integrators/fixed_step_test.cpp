/*
 * Runs methods 11 to 14 through the shared suite and then checks how they keep to their grid.
 * Integration gives them steps of 0.01, and the grid points lie whole steps from call.gridStart.
 * The tests cover the results of each rule, the end of a call at outputs, time events, crossings
 * and step events, and the state that is left when the model fails.
 */
#include "method_suites.h"

INSTANTIATE_TEST_SUITE_P(EULER, AnyMethod, testing::Values(TestedMethod{11}));
INSTANTIATE_TEST_SUITE_P(RKFIX2, AnyMethod, testing::Values(TestedMethod{12}));
INSTANTIATE_TEST_SUITE_P(RKFIX3, AnyMethod, testing::Values(TestedMethod{13}));
INSTANTIATE_TEST_SUITE_P(RKFIX4, AnyMethod, testing::Values(TestedMethod{14}));

static const Problem decay = {
    "decay", 0, 1, {1}, {0.5}, [](double t, const double* y, double* yp) {
                                  yp[0] = -2 * t * y[0] * y[0]; }};

TEST(FixedStep, FollowsItsRule) {
    // The exact solution 1 / (1 + t * t) gives 0.5 at t = 1, and the values below differ from it
    // by the error of each rule. Euler's first step leaves 1, its second gives 1 - 0.1 * 2 * 0.1 *
    // 1 = 0.98.
    const struct {
        int method;
        double y;
    } rules[] = {{11, 0.5036419760390}, {12, 0.4996377478774}, {13, 0.5000157004084}, {14, 0.5000006022105}};
    for (const auto& rule : rules) {
        Integration run(rule.method, decay, 0, 0);
        run.call.realControl.HMAX = 0.1;
        ASSERT_TRUE(run.advance(1));
        EXPECT_EQ(run.call.T, 1);
        EXPECT_NEAR(run.call.Y[0], rule.y, 1e-12);
        EXPECT_EQ(run.call.intControl.steps, 10);
        // Method 11 needs one evaluation per step, method 14 four.
        EXPECT_EQ(run.call.intControl.evaluations, 10 * (rule.method - 10));
    }
}

TEST(FixedStep, StretchesTheEulerStep) {
    Integration run(11, unitSlope, 0, 0);
    run.call.eulerFactor = 3;
    ASSERT_TRUE(run.advance(1));
    EXPECT_NEAR(run.call.Y[0], 3, 1e-12);
}

TEST(FixedStep, EndsOnTheGrid) {
    Integration run(14, oscillator, 0, 0);
    run.call.T = run.call.gridStart = 0.3;
    int k = 0;
    for (double TOUT : {0.31, 0.5, 10.3}) {
        ASSERT_TRUE(run.advance(TOUT));
        EXPECT_EQ(run.call.T, TOUT);
    }
    // A time between two points is passed; the grid stays where it is, also for a new start.
    for (double TOUT : {10.305, 10.318, 10.3201}) {
        run.call.INFO.state = CallState::start;
        ASSERT_TRUE(run.advance(TOUT));
        // The calls end at 10.31, 10.32 and 10.33, the first grid points behind the three outputs.
        EXPECT_EQ(run.call.T, 0.3 + (1001 + k++) * 0.01);
    }
}

TEST(FixedStep, WithoutAStepGoesStraightToTheOutput) {
    Integration run(11, unitSlope, 0, 0);
    run.call.realControl.HMAX = 0;
    for (double TOUT : {0.7, 3.0}) {
        ASSERT_TRUE(run.advance(TOUT));
        EXPECT_EQ(run.call.T, TOUT);
        EXPECT_EQ(run.call.realControl.hLast, TOUT == 3 ? 3 - 0.7 : 0.7);
    }
    EXPECT_EQ(run.call.intControl.steps, 2);
}

TEST(FixedStep, MeetsATimeEventJustBehindAGridPoint) {
    // An event 1e-11 behind a grid point is met at its own time. One that lies 1e-7 behind has to
    // wait for the next point, 0.51.
    for (const auto& [event, reached] : {std::pair{0.5 + 1e-11, 0.5 + 1e-11}, {0.5 + 1e-7, 0.51}}) {
        Integration run(12, oscillator, 0, 0);
        run.call.nextTimeEvent = event;
        ASSERT_TRUE(run.advance(1));
        EXPECT_EQ(run.call.T, reached);
        EXPECT_EQ(run.call.IDID, CallStatus::reached);
    }
}

namespace {
// Crossing functions 0.505 - t and 1, asked for events after each step.
struct WatchedRun : Integration {
    bool wantsEvent = false;
    WatchedRun() : Integration(14, oscillator, 0, 0) {
        call.INFO.askStepEvent = true;
        model.stepEvent = [this] { return wantsEvent; };
        watch({0, 0}, [](double t, const double*, double* G) {
            // Changes its sign in the step from 0.50 to 0.51; the second function never does.
            G[0] = 0.505 - t;
            G[1] = 1;
        });
    }
};
}    // namespace

TEST(FixedStep, ReturnsAfterAStepWithACrossing) {
    WatchedRun run;
    ASSERT_TRUE(run.advance(2));
    EXPECT_EQ(run.call.IDID, CallStatus::root);
    EXPECT_EQ(run.call.T, 0.51);
    EXPECT_EQ(run.call.JROOT, (std::vector<int>{1, 0}));
    for (int k = 52; k <= 200; k++) {
        ASSERT_TRUE(run.advance(k * 0.01));
        EXPECT_EQ(run.call.IDID, CallStatus::reached);
        EXPECT_EQ(run.call.T, k * 0.01);
    }
    // That is 200 steps and one evaluation more, so going on after a return does not evaluate the
    // crossings again.
    EXPECT_EQ(run.call.intControl.crossings, 201);
}

TEST(FixedStep, PrefersCrossingsToStepEvents) {
    WatchedRun run;
    run.wantsEvent = true;
    for (int k = 1; k <= 60; k++) {
        ASSERT_TRUE(run.advance(2));
        EXPECT_EQ(run.call.T, k * 0.01);
        // At step 51 both are due. The crossing takes the return, and the next call already ends
        // one step later.
        EXPECT_EQ(run.call.IDID, k == 51 ? CallStatus::root : CallStatus::stepEvent);
    }
}

// At a time event nobody searches for crossings, but a log of the steps still gets them.
TEST(FixedStep, IsNotChangedByBeingWatched) {
    for (bool watched : {false, true}) {
        WatchedRun run;
        int searches = 0;
        if (watched)
            run.model.searched = [&](double, const double*, double, const double*, const int*, bool) {
                searches++;
            };
        run.call.nextTimeEvent = 0.51;
        ASSERT_TRUE(run.advance(2));
        EXPECT_EQ(run.call.IDID, CallStatus::reached);
        EXPECT_EQ(searches, watched ? 51 : 0);
        // The step to 0.51 ended at the time event without reporting its crossing. With the event
        // moved away, the crossing comes with the next step, at 0.52, whether or not the steps are
        // logged.
        run.call.nextTimeEvent = 3;
        ASSERT_TRUE(run.advance(2));
        EXPECT_EQ(run.call.IDID, CallStatus::root);
        EXPECT_EQ(run.call.T, 0.52);
    }
}

TEST(FixedStep, KeepsTheTimeOfTheLastEvaluation) {
    // The time kept is that of the last evaluation before the final step, which starts at 0.09. In
    // the step before, method 11 evaluates last at the start, 0.08, method 12 in the middle,
    // 0.085, and the other two at the end, 0.09.
    const struct {
        int method;
        double distance;
    } cases[] = {{11, 0.01}, {12, 0.005}, {13, 0}, {14, 0}};
    for (const auto& c : cases) {
        Integration run(c.method, oscillator, 0, 0);
        std::vector<double> times;
        run.model.keepStepValues = [&](double t) { times.push_back(t); };
        ASSERT_TRUE(run.advance(0.01));
        ASSERT_TRUE(run.advance(0.1));
        // The values are kept once per call, not once per step.
        ASSERT_EQ(times.size(), 2u);
        EXPECT_EQ(times[0], 0);
        EXPECT_NEAR(times[1], 0.09 - c.distance, 1e-12);
    }
}

TEST(FixedStep, StopsWhereTheModelCouldBeEvaluatedLast) {
    // Method 13 takes three evaluations a step, and the one that reaches the limit stops the run.
    // With 10 this is the first at t = 0.03, so the run falls back to 0.02. With 11 or 12 that
    // first one has succeeded, and 0.03 stands.
    for (const auto& [evaluations, steps] : {std::pair{10, 2}, {11, 3}, {12, 3}}) {
        Integration run(13, growth, 0, 0);
        run.maxEvaluations = evaluations;
        EXPECT_FALSE(run.advance(1));
        EXPECT_EQ(run.call.INFO.state, CallState::failed);
        EXPECT_EQ(run.call.T, steps * 0.01);
        EXPECT_NEAR(run.call.Y[0], std::exp(steps * 0.01), 1e-8);
    }

    WatchedRun crossing;
    crossing.model.G = [](double t, const double*, double* G) {
        G[0] = G[1] = 1;
        return t < 0.1 ? Evaluation::done : Evaluation::failed;
    };
    // The crossing functions fail at the end of the step to 0.1, so the state before that step is
    // the one returned.
    EXPECT_FALSE(crossing.advance(1));
    EXPECT_EQ(crossing.call.T, 0.09);
    EXPECT_NEAR(crossing.call.Y[0], std::cos(0.09), 1e-8);
}
