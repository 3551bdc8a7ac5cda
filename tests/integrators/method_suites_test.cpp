/*
 * Holds the tests that several integration methods share; each runs for the methods that a test
 * file has entered in its suite. Most go through Integration, with expectSolved(), expectFailure()
 * and expectSameCourseOfACopy() as common courses for a given problem. They check accuracy and
 * effort, exact output times, step control, the end at TSTOP, failures, and whether a stored call
 * goes on like the original.
 */
#include "method_suites.h"
#include "stored_fields.h"

namespace {
struct ProblemCase {
    const Problem& problem;
    double RTOL, ATOL;
    // Passed to Integration::error(), so a state may deviate by relativeLimit * |y| +
    // absoluteLimit.
    double relativeLimit, absoluteLimit;
    int steps = 1'000'000, evaluations = 1'000'000;    // at most; GRK4T may take more
};
}    // namespace

static void expectSolved(const TestedMethod& method, const ProblemCase& c) {
    // Problems that run back in time are left out for a method that cannot do so.
    if (!method.backwards && c.problem.TOUT < c.problem.T) return;
    SCOPED_TRACE(c.problem.name + " with " + std::to_string(c.RTOL));
    Integration run(method.number, c.problem, c.RTOL, c.ATOL);
    ASSERT_TRUE(run.advance(c.problem.TOUT));
    EXPECT_EQ(run.call.T, c.problem.TOUT);
    EXPECT_LT(run.error(c.problem.end, c.relativeLimit, c.absoluteLimit), 1);
    if (method.number == 7) return;
    EXPECT_LT(run.call.intControl.steps, c.steps);
    EXPECT_LT(run.evaluations, c.evaluations);
}

TEST_P(VariableSteps, SolveSmoothProblems) {
    // The last number in the entry for unitSlope limits its steps to fewer than 40; with a
    // constant slope the steps have to grow fast.
    const ProblemCase cases[] = {{oscillator, 1e-6, 1e-6, 0, 1e-3},
                                 {oscillator, 1e-8, 1e-8, 0, 1e-5},
                                 {oscillatorBackwards, 1e-6, 1e-6, 0, 1e-3},
                                 {oscillatorBackwards, 1e-8, 1e-8, 0, 1e-5},
                                 {kepler, 1e-8, 1e-8, 0, 2e-4},
                                 {unitSlope, 1e-6, 1e-6, 0, 1e-6, 40}};
    for (const ProblemCase& c : cases) expectSolved(GetParam(), c);
}

TEST_P(StiffProblems, AreSolvedWithLongSteps) {
    // The entry for vanDerPol repeats the default for the steps in order to set the limit for the
    // evaluations, which comes after it.
    const ProblemCase cases[] = {{robertson, 1e-6, 1e-10, 1e-4, 0},
                                 {vanDerPol, 1e-8, 1e-8, 2e-4, 0, 1'000'000, 15'000},
                                 {stiffCosine, 1e-6, 1e-6, 0, 1e-5, 500}};
    for (const ProblemCase& c : cases) expectSolved(GetParam(), c);
}

TEST_P(VariableSteps, KeepTheEnergyOfAnOrbit) {
    Integration run(method, kepler, 1e-8, 1e-8);
    ASSERT_TRUE(run.advance(kepler.TOUT));
    const std::vector<double>& y = run.call.Y;
    // Kinetic energy minus 1 / r stays at -0.5 on the exact orbit. A mere lag along the orbit does
    // not change it, but a drift to another orbit does.
    EXPECT_NEAR((y[2] * y[2] + y[3] * y[3]) / 2 - 1 / std::hypot(y[0], y[1]), -0.5, 1e-5);
}

TEST_P(VariableSteps, AreExactAtEachOutput) {
    Integration run(method, oscillator, 1e-8, 1e-8);
    for (int i = 1; i <= 200; i++) {
        ASSERT_TRUE(run.advance(i * 0.1));
        ASSERT_EQ(run.call.T, i * 0.1);
        ASSERT_NEAR(run.call.Y[0], std::cos(i * 0.1), 1e-5);
        ASSERT_NEAR(run.call.Y[1], -std::sin(i * 0.1), 1e-5);
    }
}

template <int frequency> void wave(double t, const double*, double* yp) {
    // The integral sin(2 pi f t) / (2 pi f) is zero at each whole t, where the slope is 1. A
    // method that looked at these times only would take the slope for constant and arrive at 1 for
    // t = 1.
    yp[0] = std::cos(2 * std::numbers::pi * frequency * t);
}
TEST_P(VariableSteps, SeeAWaveThatIsZeroAtEachOutput) {
    for (const auto& slopes : {wave<1>, wave<4>, wave<12>}) {
        const Problem problem = {"wave", 0, 3, {0}, {0}, slopes};
        Integration run(method, problem, 1e-6, 1e-6);
        for (int t = 1; t <= 3; t++) {
            ASSERT_TRUE(run.advance(t));
            EXPECT_NEAR(run.call.Y[0], 0, 1e-4);
        }
    }
}

TEST_P(VariableSteps, GrowWithoutASetback) {
    Integration run(method, unitSlope, 1e-6, 1e-6);
    // Makes advance() return after each step, so that hLast can be collected.
    run.call.INFO.everyStep = true;
    std::vector<double> steps;
    while (run.call.T < 1000) {
        ASSERT_TRUE(run.advance(1000));
        steps.push_back(run.call.realControl.hLast);
        ASSERT_LT(steps.size(), 50u);
    }
    // The last step is left out because the end at 1000 may cut it short.
    for (size_t i = 1; i + 1 < steps.size(); i++) EXPECT_GE(steps[i], steps[0]) << "step " << i;
}

// The model cannot be evaluated behind TSTOP.
TEST_P(VariableSteps, NeverPassTSTOP) {
    Integration run(method, growth, 1e-8, 1e-8);
    run.call.INFO.keepTSTOP = true;
    run.call.realControl.TSTOP = 1;
    run.model.F = [](Purpose, double t, const double* y, double* yp) {
        yp[0] = y[0];
        // The margin of 1e-12 allows for rounding in the time of the last step.
        return t > 1 + 1e-12 ? Evaluation::failed : Evaluation::done;
    };
    ASSERT_TRUE(run.advance(1));
    EXPECT_EQ(run.call.T, 1);
    EXPECT_NEAR(run.call.Y[0], growth.end[0], 1e-6);
}

TEST_P(VariableSteps, ReturnAfterEachStepIfTheModelWants) {
    for (const auto& [tolerance, limit] : {std::pair{1e-6, 1e-3}, {1e-8, 1e-5}}) {
        Integration run(method, oscillator, tolerance, tolerance);
        // With TSTOP at 20 the last step ends there and not beyond, so the loop ends at the time
        // for which the end values hold.
        run.call.INFO.askStepEvent = run.call.INFO.keepTSTOP = true;
        run.call.realControl.TSTOP = 20;
        run.model.stepEvent = [] { return true; };
        for (double last = 0; run.call.T < 20; last = run.call.T) {
            ASSERT_TRUE(run.advance(20));
            ASSERT_EQ(run.call.IDID, CallStatus::stepEvent);
            // An event that came back without a new step would leave T where it was.
            ASSERT_GT(run.call.T, last);
        }
        EXPECT_LT(run.error(oscillator.end, 0, limit), 1);
    }
}

// Whether a call ends after each step, or after many of them.
TEST_P(VariableSteps, KnowTheirSmallestAndTheirLargestStep) {
    const double end = 200;
    Integration steps(method, oscillator, 1e-8, 1e-8), run(method, oscillator, 1e-8, 1e-8);
    steps.call.INFO.everyStep = true;
    double smallest = end, largest = 0;
    for (double last = 0, reached; last < end; last = reached) {
        ASSERT_TRUE(steps.advance(end));
        // The last step may go past the end. T then stays at the output, while tReached has the
        // end of the step, and the step is measured in full.
        reached = std::max(steps.call.T, steps.call.realControl.tReached);
        smallest = std::min(smallest, reached - last);
        largest = std::max(largest, reached - last);
    }
    ASSERT_TRUE(run.advance(end));
    // The run has made a single advance(), so its extremes must come from the steps inside the
    // call. Differences of times near 200 carry rounding errors, hence the 1e-9.
    EXPECT_NEAR(run.call.realControl.hSmallest, smallest, 1e-9);
    EXPECT_NEAR(run.call.realControl.hLargest, largest, 1e-9);
}

static void expectFailure(int method, const Problem& problem) {
    Integration run(method, problem, 1e-6, 1e-6);
    run.maxEvaluations = 100'000;
    EXPECT_FALSE(run.advance(problem.TOUT)) << "state " << run.call.Y.back() << " at " << run.call.T;
    // advance() also returns false when the evaluations run out. The method has to notice the
    // trouble by itself, before that limit.
    EXPECT_LT(run.evaluations, run.maxEvaluations);
}

TEST_P(AnyMethod, FailsWhereADerivativeIsNoNumber) {
    // Only the second state turns bad, and only from t = 0.5 on, so looking at the first state or
    // at the start is not enough.
    expectFailure(method, {"no number", 0, 1, {1, 1}, {}, [](double t, const double*, double* yp) {
                               yp[0] = 1;
                               yp[1] = t < 0.5 ? 1 : NAN;
                           }});
}

// The solution -ln(1 - t) grows without bound towards t = 1, and the output lies behind that at 2.
TEST_P(VariableSteps, FailAtAPole) {
    expectFailure(method,
                  {"pole", 0, 2, {0}, {}, [](double t, const double*, double* yp) { yp[0] = 1 / (1 - t); }});
}

static void expectSameCourseOfACopy(int method, const Problem& problem) {
    Integration original(method, problem, 1e-6, 1e-6), copy(method, problem, 1e-6, 1e-6);
    ASSERT_TRUE(original.advance(problem.TOUT * 0.4));
    StoredFields fields;
    fields.store(original.call);
    // Clears what the constructor has set, so that the copy goes on from the restored fields
    // alone. Its callbacks are in model and stay.
    copy.call = {};
    fields.restore(copy.call);
    // The first output lies just behind the point where the original was stored, and the later
    // ones need many new steps. All comparisons are exact: a stored value that came back slightly
    // changed could show in the state, the next step or the count.
    for (double part : {0.401, 0.7, 1.0}) {
        ASSERT_TRUE(original.advance(problem.TOUT * part));
        ASSERT_TRUE(copy.advance(problem.TOUT * part));
        EXPECT_EQ(copy.call.T, original.call.T);
        EXPECT_EQ(copy.call.Y, original.call.Y);
        EXPECT_EQ(copy.call.realControl.hNext, original.call.realControl.hNext);
        EXPECT_EQ(copy.call.intControl.evaluations, original.call.intControl.evaluations);
    }
}
TEST_P(AnyMethod, GoesOnFromACopyAsFromTheOriginal) { expectSameCourseOfACopy(method, kepler); }
TEST_P(StiffProblems, GoOnFromACopyAsFromTheOriginal) { expectSameCourseOfACopy(method, vanDerPol); }

TEST_P(AnyMethod, RefusesToGoOnAfterAFailure) {
    Integration run(method, oscillator, 1e-6, 1e-6);
    run.call.INFO.state = CallState::failed;
    // callOnce() would throw at this result, so the core is called directly.
    EXPECT_EQ(callCore(run.call, run.model), 1);
    EXPECT_EQ(run.call.INFO.state, CallState::failed);
    EXPECT_EQ(run.evaluations, 0);
}
