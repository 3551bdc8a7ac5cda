/*
 * Drives the integrators 8, 9 and 15 through their call interface: wrong arguments, stop times,
 * step limits, tolerances and callbacks. An Integration holds the call, which carries settings in
 * and results out, and the model with the callbacks; tests change these between calls. callCore
 * returns 1 for a refused call and 0 otherwise, with the reason for coming back in IDID. After an
 * interruption the state must be set to resume before callCore goes on.
 */
#include "integration.h"
#include "solvers/captured_messages.h"
#include <gtest/gtest.h>

// Each call that cannot be carried out is refused with its message.
TEST(BdfCalls, RefuseWrongArguments) {
    // A case applies to all three methods unless it names its own. With underWay the run first
    // goes to 1, so that the wrong value meets a call that continues. The message need only be a
    // part of what is reported.
    const struct {
        const char* message;
        void (*spoil)(CoreCall&);
        std::vector<int> methods = {8, 9, 15};
        bool underWay = false;
    } cases[] = {
        {"Number of equations NEQ (=0) <= 0.", [](CoreCall& c) { c.NEQ = 0; }, {8, 15}},
        {"Wrong error text (number 37)", [](CoreCall& c) { c.NRES = 1; }, {9}},
        {"Maximum order MAXORD (=6) out of range.", [](CoreCall& c) { c.intControl.MAXORD = 6; }},
        {"Lower band width ML (=2)",
         [](CoreCall& c) {
             c.INFO.banded = true;
             c.intControl.ML = 2;
         },
         {8, 15}},
        {"Lower band width ML (=0)", [](CoreCall& c) { c.INFO.equilibrate = true; }, {9}},
        {"Upper band width MU (=1)",
         [](CoreCall& c) {
             // Method 9 checks ML and MU together with equilibrate, though no band is asked for:
             // the case before is refused for ML = 0, this one for MU = 1 below ML = 2.
             c.INFO.equilibrate = true;
             c.intControl.ML = 2;
             c.intControl.MU = 1;
         },
         {9}},
        {"is equal to starting time T (=0.000000e+00)", [](CoreCall& c) { c.TOUT = 0; }},
        {"Maximum step size HMAX (=-1.000000e+00) < 0.0.", [](CoreCall& c) { c.realControl.HMAX = -1; }},
        {"Number of root equations NG (=-1) < 0.", [](CoreCall& c) { c.NG = -1; }, {8, 9}},
        {"(JCROSS(1) = 2.000000e+00)",
         [](CoreCall& c) {
             c.NG = 1;
             c.JCROSS = {2};
         },
         {8, 9}},
        {"A root too near to initial point",
         [](CoreCall& c) {
             c.NG = 1;
             c.JCROSS = {0};
         },
         {8, 9}},
        {"RTOL is < 0", [](CoreCall& c) { c.RTOL[1] = -1; }},
        {"ATOL is < 0", [](CoreCall& c) { c.ATOL[1] = -1; }},
        {"RTOL and ATOL are zero",
         [](CoreCall& c) {
             // This is told apart from a single weight of zero, as in the next case: there ATOL[1]
             // is 0 and the second unknown starts at 0, so RTOL * 0 + 0 leaves no weight.
             c.RTOL = c.ATOL = {0, 0};
         }},
        {"error weight vector WT is <= 0.0", [](CoreCall& c) { c.ATOL[1] = 0; }},
        {"too close to", [](CoreCall& c) { c.T = c.TOUT * (1 - 1e-14); }},
        {"(=1.000000e+00) before last", [](CoreCall& c) { c.realControl.H0 = -1; }},
        {"TSTOP (=-1.000000e+00) before actual",
         [](CoreCall& c) {
             c.INFO.keepTSTOP = true;
             c.realControl.TSTOP = -1;
         }},
        {"TSTOP (=5.000000e-01) before TOUT",
         [](CoreCall& c) {
             c.INFO.keepTSTOP = true;
             c.realControl.TSTOP = 0.5;
         }},
        {"is equal to starting time T (=1.000000e+00)", [](CoreCall& c) { c.TOUT = 1; }, {8, 9, 15}, true},
        {"before last", [](CoreCall& c) { c.TOUT = 0.5; }, {8, 9, 15}, true},
        {"TSTOP (=5.000000e-01) before actual",
         [](CoreCall& c) {
             // The run stands at 1 already. TOUT has to move on to 2, or the call would be refused
             // for an output time equal to T before TSTOP = 0.5 mattered.
             c.TOUT = 2;
             c.INFO.keepTSTOP = true;
             c.realControl.TSTOP = 0.5;
         },
         {8, 9, 15},
         true},
        {"INFO(1) = -1.", [](CoreCall& c) { c.INFO.state = CallState::failed; }}};
    for (const auto& c : cases)
        for (int method : c.methods) {
            Integration run(method, oscillator, 1e-6, 1e-6);
            run.call.TOUT = 1;
            ASSERT_TRUE(!c.underWay || run.advance(1));
            c.spoil(run.call);
            // G is zero from the start, which the case of the root too near to the initial point
            // needs.
            run.model.G = [](double, const double*, double* G) {
                G[0] = 0;
                return Evaluation::done;
            };
            const CapturedMessages messages;
            EXPECT_EQ(callCore(run.call, run.model), 1);
            EXPECT_TRUE(messages.contain(c.message)) << c.message << ", not " << messages.text;
            // A refused call leaves the state failed, so calling again without a reset leads to
            // the last case above.
            EXPECT_EQ(run.call.INFO.state, CallState::failed);
        }
}

// The last step may end a rounding error behind TSTOP.
TEST(BdfCalls, GoOnWhereTheStepsHaveComeToTSTOP) {
    const Problem slope = {"slope", -1, 1, {0}, {}, unitSlope.derivatives};
    for (int i = 1; i <= 10; i++) {
        // The wide tolerance leaves the step size to H0 and TSTOP. The first output lies just
        // short of TSTOP, so the steps may already have come to the end when the second one asks
        // for TSTOP itself. Ten stop times give different roundings.
        Integration run(8, slope, 0, 10);
        run.call.INFO.keepTSTOP = true;
        const double TSTOP = run.call.realControl.TSTOP = i * 0.0137;
        run.call.realControl.H0 = 0.9;
        for (double TOUT : {TSTOP * (1 - 1e-6), TSTOP}) ASSERT_TRUE(run.advance(TOUT)) << TSTOP;
        EXPECT_EQ(run.call.T, TSTOP);
    }
}

// TSTOP counts as reached before the steps are quite there.
TEST(BdfCalls, DontGoBackForAnEvent) {
    for (int method : {8, 9, 15}) {
        const double TSTOP = 8 + 7e-12;
        const Problem slope = {"slope", 8, TSTOP, {0}, {}, unitSlope.derivatives};
        Integration run(method, slope, 1e-6, 1e-6);
        run.call.INFO.keepTSTOP = true;
        run.call.realControl.TSTOP = TSTOP;
        ASSERT_TRUE(run.advance(TSTOP));
        // Without this gap between the internal time and the time handed out, the event below
        // could not show whether T goes back.
        ASSERT_LT(run.call.realControl.tReached, TSTOP);

        run.call.INFO.askStepEvent = true;
        run.model.stepEvent = [] { return true; };
        run.call.realControl.TSTOP = 9;
        ASSERT_TRUE(run.advance(9));
        EXPECT_EQ(run.call.IDID, CallStatus::stepEvent);
        EXPECT_GE(run.call.T, TSTOP);
    }
}

TEST(BdfCalls, EndAfterManySteps) {
    // Method 9 works through 5000 steps in a call without root functions, but 500 with one. HMAX
    // holds the steps at 1e-3, so two calls of 500 steps come to about 0.5 and 1. The first steps
    // are shorter, hence the margin of 0.02. The step count runs on over both calls.
    for (const auto& [method, crossings, steps] :
         {std::tuple{8, 0, 500}, {9, 1, 500}, {9, 0, 5000}, {15, 0, 500}}) {
        Integration run(method, oscillator, 1e-6, 1e-6);
        if (crossings) run.watch({0}, [](double, const double*, double* G) { G[0] = 1; });
        run.call.realControl.HMAX = 1e-3;
        for (int call = 1; call <= 2; call++) {
            ASSERT_EQ(callCore(run.call, run.model), 0);
            EXPECT_EQ(run.call.IDID, CallStatus::muchWork);
            EXPECT_EQ(run.call.intControl.steps, call * steps);
            EXPECT_NEAR(run.call.T, call * steps * 1e-3, 0.02);
            EXPECT_EQ(run.call.realControl.hLargest, 1e-3);
            run.call.INFO.state = CallState::resume;
        }
    }
}

// Too small tolerances come back larger, before the first step and on the way; then the run goes on.
TEST(BdfCalls, RaiseTolerancesBelowTheRoundingErrors) {
    for (int method : {8, 9, 15}) {
        Integration run(method, oscillator, 1e-15, 1e-15);
        ASSERT_EQ(callCore(run.call, run.model), 0);
        EXPECT_EQ(run.call.IDID, CallStatus::tolerancesTooSmall);
        EXPECT_EQ(run.call.T, 0);
        const double factor = run.call.realControl.toleranceFactor;
        EXPECT_GT(factor, 100);
        // The tolerances in the call have been multiplied by the reported factor: above 100, it
        // turns 1e-15 into more than 1e-13. The caller could resume with these; the test sets its
        // own instead.
        EXPECT_DOUBLE_EQ(run.call.ATOL[1], factor * 1e-15);
        run.call.INFO.state = CallState::resume;
        run.call.RTOL = run.call.ATOL = {1e-6, 1e-6};
        ASSERT_TRUE(run.advance(1));
        EXPECT_NEAR(run.call.Y[0], std::cos(1), 1e-4);

        run.call.RTOL = run.call.ATOL = {1e-15, 1e-15};
        run.call.TOUT = 2;
        ASSERT_EQ(callCore(run.call, run.model), 0);
        EXPECT_EQ(run.call.IDID, CallStatus::tolerancesTooSmall);
        EXPECT_NEAR(run.call.Y[0], std::cos(run.call.T), 1e-4);
    }
}

TEST(BdfCalls, EndWhereAWeightVanishes) {
    Integration run(8, oscillator, 1e-6, 1e-6);
    ASSERT_TRUE(run.advance(1));
    // Just the first unknown loses its weight, as zeros throughout would be refused as wrong
    // arguments. On the way this ends the run with a status.
    run.call.RTOL[0] = run.call.ATOL[0] = 0;
    EXPECT_FALSE(run.advance(2));
    EXPECT_EQ(run.call.IDID, CallStatus::zeroWeight);
}

// The exact solution never reaches 0, the computed one does.
TEST(BdfCalls, KeepUnknownsFromBecomingNegative) {
    for (bool nonNegative : {false, true}) {
        const Problem fade = {"fade", 0,   1,
                              {1},    {0}, [](double, const double* y, double* yp) { yp[0] = -100 * y[0]; }};
        Integration run(8, fade, 1e-3, 1e-3);
        // Coming back after each step lets the loop see every computed value, not just the one at
        // the end.
        run.call.INFO.everyStep = true;
        run.call.INFO.nonNegative = nonNegative;
        double least = 1;
        while (run.call.T < 1) {
            ASSERT_TRUE(run.advance(1));
            least = std::min(least, run.call.Y[0]);
        }
        if (nonNegative)
            EXPECT_GE(least, 0);
        else
            EXPECT_LT(least, 0);
    }
}

// DASSL tells the model of each step, and what the steps began with; the log gets every attempt.
TEST(BdfCalls, AnnounceTheSteps) {
    for (int method : {8, 9, 15}) {
        Integration run(method, kepler, 1e-6, 1e-6);
        std::vector<double> accepted, begun = {}, logged[3];
        run.model.stepAccepted = [&](double T, int) { accepted.push_back(T); };
        run.model.keepStepValues = [&](double T) { begun.push_back(T); };
        // The last argument sorts the attempts by their number in rejected: 0 for accepted steps,
        // 1 for those counted as rejected.
        run.model.logStep = [&](double T, double, int, int rejected, auto...) {
            logged[rejected].push_back(T);
        };
        ASSERT_TRUE(run.advance(kepler.TOUT));
        const integIntControl& counts = run.call.intControl;
        EXPECT_EQ(logged[0].size(), size_t(counts.steps));
        EXPECT_GT(counts.rejected, 0);
        EXPECT_EQ(logged[1].size(), size_t(counts.rejected));
        if (method == 8) {
            EXPECT_EQ(begun, logged[0]);
            // Steps from 0 to a and from a to b give begun {0, a} and accepted {a, b}. Without the
            // last end, the ends must equal the beginnings from the second on, so each step starts
            // where the one before ended.
            accepted.pop_back();
            EXPECT_EQ(accepted, std::vector(begun.begin() + 1, begun.end()));
        } else {
            EXPECT_TRUE(begun.empty() && accepted.empty());
        }
    }
}

// The derivative jumps at 0, where the solution stays. DASSL learns to go there with steps that don't fail.
TEST(BdfCalls, SlideAlongAJump) {
    const Problem slide = {
        "slide", 0, 0.6, {0.5}, {0}, [](double, const double* y, double* yp) {
                               yp[0] = y[0] > 0 ? -1 : 1; }};
    for (int method : {8, 15}) {
        // From 0.5 with slope -1 the solution comes to 0 at T = 0.5 and slides for the last 0.1.
        // With an absolute tolerance of 1 the error hardly limits the steps, so what counts is how
        // often the corrector fails.
        Integration run(method, slide, 0, 1);
        ASSERT_TRUE(run.advance(slide.TOUT));
        EXPECT_NEAR(run.call.Y[0], 0, 0.01);
        const double failuresInStep =
            double(run.call.intControl.correctorFailures) / run.call.intControl.steps;
        if (method == 8)
            EXPECT_LT(failuresInStep, 0.01);
        else
            EXPECT_GT(failuresInStep, 0.3);
    }
}
