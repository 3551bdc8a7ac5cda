/*
 * Checks the multistep solvers LSODE1, LSODE2 and LSODAR, from single coefficients and
 * interpolation up to whole runs. After the first two tests, each one builds an Integration for a
 * problem, changes fields of its call or wraps its model functions, lets advance or callCore run,
 * and then looks at the values, counters and status left in the call. Printed text is collected by
 * a CapturedMessages built before the run. A test that uses callCore directly has to set the state
 * to resume itself before it goes on.
 */
#include "integrators/nordsieck/history.h"
#include "method_suites.h"
#include "solvers/captured_messages.h"

INSTANTIATE_TEST_SUITE_P(LSODAR, AnyMethod, testing::Values(TestedMethod{4}));
INSTANTIATE_TEST_SUITE_P(LSODAR, VariableSteps, testing::Values(TestedMethod{4}));
INSTANTIATE_TEST_SUITE_P(LSODAR, StiffProblems, testing::Values(TestedMethod{4}));
INSTANTIATE_TEST_SUITE_P(LSODAR, StateEvents, testing::Values(TestedMethod{4, true, 1e-8}));
INSTANTIATE_TEST_SUITE_P(LSODE1, AnyMethod, testing::Values(TestedMethod{2}));
INSTANTIATE_TEST_SUITE_P(LSODE1, VariableSteps, testing::Values(TestedMethod{2}));
INSTANTIATE_TEST_SUITE_P(LSODE2, AnyMethod, testing::Values(TestedMethod{3}));
INSTANTIATE_TEST_SUITE_P(LSODE2, VariableSteps, testing::Values(TestedMethod{3}));
INSTANTIATE_TEST_SUITE_P(LSODE2, StiffProblems, testing::Values(TestedMethod{3}));

enum { LSODE1 = 2, LSODE2, LSODAR };

TEST(Nordsieck, HasTheCoefficientsOfAdamsAndBDF) {
    const std::vector<double> adams = {1, 1. / 2, 5. / 12, 3. / 8, 251. / 720, 95. / 288, 19087. / 60480},
                              bdf = {1, 2. / 3, 6. / 11, 12. / 25, 60. / 137};
    // The first argument picks the family, 1 for Adams and 2 for BDF, and the second is the order,
    // so entry i belongs to order i + 1. For order 2 this gives 1/2, the weight of the new slope
    // in the trapezoidal rule, and 2/3 for BDF.
    for (size_t i = 0; i < adams.size(); i++) EXPECT_NEAR(RPDOZ_coeffs(1, i + 1).EL[0], adams[i], 1e-15);
    for (size_t i = 0; i < bdf.size(); i++) EXPECT_NEAR(RPDOZ_coeffs(2, i + 1).EL[0], bdf[i], 1e-15);
}

// The history of y = t^3 at 2 after a step of 0.5, and of one back in time.
TEST(Nordsieck, InterpolatesInTheLastStepOnly) {
    CapturedMessages messages;
    for (double H : {0.5, -0.5}) {
        integNordsieckState s;
        s.Y = {0};
        // Entry j is H^j / j! times the j-th derivative at TN. At 2 the second derivative of t^3
        // is 12, so entry 2 is 12 / 2 * H^2 = 6 * H^2. A change of TN or of the function has to
        // change all four entries.
        s.YH = {8, 12 * H, 6 * H * H, H * H * H};
        s.TN = 2;
        s.H = s.HU = H;
        s.NQ = 3;
        // This lies inside the last step in both directions: at 1.65 for H = 0.5 and at 2.35 for H
        // = -0.5. The history holds a polynomial of degree 3, so all derivatives come out exact
        // but for rounding.
        const double t = 2 - 0.7 * H, expected[] = {t * t * t, 3 * t * t, 6 * t, 6};
        for (int K = 0; K <= 3; K++) {
            double y;
            EXPECT_TRUE(RPDOZ3(s, t, K, &y));
            EXPECT_NEAR(y, expected[K], 1e-13);
        }
        double y;
        // Takes the sign of H, so that adding it means beyond the newest point in both directions.
        // A time 1.25e-12 beyond TN still counts as in the step, but one 5e-12 before the start of
        // the step is refused.
        const double rounding = std::copysign(2.5e-14, H);
        EXPECT_TRUE(RPDOZ3(s, 2, 0, &y));
        EXPECT_EQ(y, 8);
        EXPECT_TRUE(RPDOZ3(s, 2 + 50 * rounding, 0, &y));
        EXPECT_EQ(messages.text, "");
        EXPECT_FALSE(RPDOZ3(s, 2 - H - 200 * rounding, 0, &y));
        EXPECT_TRUE(messages.contain("which\nis not in the current interval of integration"));
        // The history has order 3, so there is no fourth derivative to give.
        EXPECT_FALSE(RPDOZ3(s, 2, 4, &y));
        EXPECT_TRUE(messages.contain("derivative of order K (=4) is not allowed"));
        // Without this the messages of the forward step would satisfy the checks for the backward
        // one.
        messages.text.clear();
    }
}

TEST(Lsodar, ChoosesTheFormulasItself) {
    Integration smooth(LSODAR, oscillator, 1e-6, 1e-6), stiff(LSODAR, vanDerPol, 1e-6, 1e-6);
    ASSERT_TRUE(smooth.advance(20));
    // An oscillator is not stiff, so LSODAR has to stay with Adams (family 1), which needs no
    // matrix here, and tSwitch keeps its 0 for no change.
    EXPECT_EQ(smooth.call.intControl.jacobians, 0);
    EXPECT_EQ(smooth.call.intControl.familyLast, 1);
    EXPECT_EQ(smooth.call.realControl.tSwitch, 0);
    ASSERT_TRUE(stiff.advance(2000));
    EXPECT_EQ(stiff.call.intControl.familyLast, 2);
    EXPECT_GT(stiff.call.realControl.tSwitch, 0);
}

// To end steps on outputs must not disturb the change to BDF.
TEST(Lsodar, StopsOnTheWayWithoutManyMoreSteps) {
    Integration run(LSODAR, vanDerPol, 1e-6, 1e-6);
    run.call.INFO.keepTSTOP = true;
    // Each of the twenty stretches ends on its own TSTOP, which is why T can be compared exactly.
    // If a short last step before a stop threw the solver back, the steps would add up beyond the
    // limit below.
    for (int TOUT = 100; TOUT <= 2000; TOUT += 100) {
        run.call.realControl.TSTOP = TOUT;
        ASSERT_TRUE(run.advance(TOUT));
        EXPECT_EQ(run.call.T, TOUT);
    }
    EXPECT_LT(run.call.intControl.steps, 1100);
}

// Stiff only while it cools down.
TEST(Lsodar, ReturnsToAdamsWhenStiffnessEnds) {
    const Problem cooling = {"cooling", 0, 60, {2, 0}, {}, [](double t, const double* y, double* yp) {
                                 // The first state follows cos(t) at rate 1e4 until 20 and at rate
                                 // 0.1 after that. The second is sin(t) throughout and shows that
                                 // the changes of family cost no accuracy; the problem's own end
                                 // values stay empty.
                                 yp[0] = (t < 20 ? -1e4 : -0.1) * (y[0] - std::cos(t));
                                 yp[1] = std::cos(t);
                             }};
    Integration run(LSODAR, cooling, 1e-6, 1e-6);
    ASSERT_TRUE(run.advance(19));
    EXPECT_EQ(run.call.intControl.familyLast, 2);
    ASSERT_TRUE(run.advance(60));
    EXPECT_EQ(run.call.intControl.familyLast, 1);
    EXPECT_GT(run.call.realControl.tSwitch, 20);
    EXPECT_NEAR(run.call.Y[1], std::sin(60), 1e-3);
}

// Where the first state stops, its derivative jumps without an event.
TEST(Lsodar, GoesOnBehindAJump) {
    // The first state fills at slope 1 and stops at t = 1 - 0.01 * start, for example at 0.7 for
    // start = 30. A hundred starts move the jump to different places within a step.
    for (int start = 0; start < 100; start++) {
        const Problem filling = {
            "filling", 0, 3, {0.01 * start, 1, 0}, {}, [](double, const double* y, double* yp) {
                yp[0] = y[0] < 1 ? 1 : 0;
                yp[1] = y[2];
                yp[2] = -y[1];
            }};
        Integration run(LSODAR, filling, 1e-6, 1e-6);
        // Ends a run that keeps shrinking its step at the jump, which would otherwise go on for
        // very long.
        run.maxEvaluations = 1000;
        ASSERT_TRUE(run.advance(3)) << "from " << filling.start[0] << ", stands still at " << run.call.T;
        EXPECT_NEAR(run.call.Y[1], std::cos(3), 1e-4);
    }
}

// Writes the matrix of the rod by columns, -2 * 99^2 on the diagonal and 99^2 beside it. In banded
// form the diagonal is row 1 of each column, so the element in row 4 of column 5 goes to row 0.
// Elements outside the band are not touched and keep what PD held.
static Evaluation rodJacobian(double* PD, int NROWPD, bool banded) {
    for (int j = 0; j < 98; j++)
        for (int i = std::max(j - 1, 0); i <= std::min(j + 1, 97); i++)
            PD[(banded ? i - j + 1 : i) + j * NROWPD] = 99 * 99 * (i == j ? -2 : 1);
    return Evaluation::done;
}

// Each row depends on its neighbours, so three groups of columns are enough.
static ColumnGroups rodGroups() {
    ColumnGroups groups;
    groups.columns.resize(3);
    // For each group and row this names the one column of the group that the row depends on, or -1
    // for none. Row 2 gets column 3 in group 0, while row 0 has no column in group 2.
    groups.rowColumn.assign(3, std::vector(98, -1));
    for (int j = 0; j < 98; j++) {
        groups.columns[j % 3].push_back(j);
        // Column j reaches rows j - 1 to j + 1 and the next of its group rows j + 2 to j + 4. They
        // never share a row, so no entry is written twice and one evaluation can serve the whole
        // group.
        for (int i = std::max(j - 1, 0); i <= std::min(j + 1, 97); i++) groups.rowColumn[j % 3][i] = j;
    }
    return groups;
}

TEST(Nordsieck, FormsTheSameMatrixInManyWays) {
    const ColumnGroups groups = rodGroups();
    const struct {
        bool useJAC, banded, grouped;
        // Differences for a full matrix take one evaluation per column, thus 98. A band takes ML +
        // MU + 1 = 3, just as the three groups do, and a matrix from JAC takes none.
        int evaluations;    // for a matrix
    } cases[] = {{true, false, false, 0},
                 {true, true, false, 0},
                 {false, false, false, 98},
                 {false, true, false, 3},
                 {false, false, true, 3}};
    for (int method : {LSODE2, LSODAR})
        for (const auto& c : cases) {
            if (c.grouped && method != LSODAR) continue;
            Integration run(method, rod, 1e-6, 1e-6);
            run.call.INFO.useJAC = c.useJAC;
            run.call.INFO.banded = c.banded;
            run.call.intControl.ML = run.call.intControl.MU = 1;
            if (c.grouped) run.model.columnGroups = &groups;
            run.model.JAC = [&](double, const double*, const double*, double, double* PD, int NROWPD) {
                return rodJacobian(PD, NROWPD, c.banded);
            };
            int forMatrix = 0;
            // The old function is copied into the new one before the assignment; a reference to
            // run.model.F would make it call itself without end. Only calls for the matrix are
            // counted.
            run.model.F = [&, F = run.model.F](Purpose purpose, double t, const double* y, double* yp) {
                forMatrix += purpose == Purpose::jacobian;
                return F(purpose, t, y, yp);
            };
            ASSERT_TRUE(run.advance(0.1));
            EXPECT_LT(run.error(rod.end, 1e-6, 1e-6), 2);
            EXPECT_GT(run.call.intControl.jacobians, 0);
            EXPECT_LT(run.call.intControl.jacobians, 20);
            EXPECT_EQ(forMatrix, run.call.intControl.jacobians * c.evaluations);
        }
}

TEST(Lsode, HasBothIterationsForBothFormulas) {
    for (int method : {LSODE1, LSODE2}) {
        Integration run(method, oscillator, 1e-6, 1e-6);
        // Swaps the usual iterations: LSODE1 now forms matrices and LSODE2 does without. The
        // oscillator is mild enough for either to converge.
        run.call.INFO.otherIteration = true;
        ASSERT_TRUE(run.advance(20));
        EXPECT_LT(run.error(oscillator.end, 0, 1e-3), 1);
        EXPECT_EQ(run.call.intControl.jacobians > 0, method == LSODE1);
    }
}

TEST(Lsode, GetsRoundPointsWhereAColumnFails) {
    const struct {
        int method;
        double reach;    // how far above the solution the model works
        bool succeeds;
    } cases[] = {{LSODE2, 0, true}, {LSODE2, -1, false}, {LSODAR, 0, false}};
    for (const auto& c : cases) {
        CapturedMessages messages;
        Integration run(c.method, stiffCosine, 1e-6, 1e-6);
        double solution = 0;
        run.model.F = [&, F = run.model.F](Purpose purpose, double t, const double* y, double* yp) {
            if (purpose == Purpose::step) solution = y[0];
            // Calls for a step always work and set the reference. Calls for the matrix work with
            // reach 0 only at or below it, so the state must be changed downwards, and with reach
            // -1 not at all. LSODE2 finds the way down; LSODAR is expected to give up in both
            // directions.
            const bool works = purpose == Purpose::step || (c.reach == 0 && y[0] <= solution);
            return works ? F(purpose, t, y, yp) : Evaluation::failed;
        };
        EXPECT_EQ(run.advance(10), c.succeeds);
        EXPECT_EQ(messages.text.starts_with("Failed to evaluate model for ODE-Jacobian"), c.method == LSODE2);
        if (c.succeeds) {
            EXPECT_LT(run.error(stiffCosine.end, 0, 1e-5), 1);
        }
    }
}

TEST(Nordsieck, TakesAFailedIterationForALongStep) {
    for (int method : {LSODE1, LSODE2, LSODAR}) {
        CapturedMessages messages;
        Integration run(method, oscillator, 1e-6, 1e-6);
        double last = 0, predicted = 0;
        int failures = 0;
        run.model.F = [&, F = run.model.F](Purpose purpose, double t, const double* y, double* yp) {
            // The first call at a new time brings the predicted state. A later call at the same
            // time with another state comes from the iteration, and only such calls fail here.
            // After three failures the model works again, so that the run can end.
            if (t != last) predicted = y[0];
            last = t;
            const bool fails = purpose == Purpose::step && t > 1 && y[0] != predicted && failures < 3;
            if (fails) failures++;
            return fails ? Evaluation::failed : F(purpose, t, y, yp);
        };
        ASSERT_TRUE(run.advance(20)) << method;
        EXPECT_GT(failures, 0);
        EXPECT_TRUE(messages.contain("Solver will attempt to handle this problem."));
        EXPECT_LT(run.error(oscillator.end, 0, 1e-3), 1);
    }
}

TEST(Nordsieck, SaysWhatIsWrongWithACall) {
    // Each case spoils one call and names the text it must bring. Messages count from 1 and the
    // arrays from 0, so RTOL[1] is reported as EWT (2). The second state starts at 0, so with both
    // tolerances 0 its weight is 0 as well.
    const struct {
        void (*change)(CoreCall& call);
        const char* text;
        bool onlyLSODAR = false;
    } cases[] = {
        {[](CoreCall& c) { c.NEQ = 0; }, "Number of equations NEQ (=0) <= 0."},
        {[](CoreCall& c) { c.intControl.MAXORD = -2; }, "Maximum order MAXORD (=-2) out of range."},
        {[](CoreCall& c) { c.intControl.MAXORDS = -3; }, "Maximum order MAXORD (=-3) out of range.", true},
        {[](CoreCall& c) { c.RTOL[1] = -1; }, "Some element of relative tolerance vector RTOL is < 0."},
        {[](CoreCall& c) { c.ATOL[1] = -1; }, "Some element of absolute tolerance vector ATOL is < 0."},
        {[](CoreCall& c) { c.RTOL[1] = c.ATOL[1] = 0; }, "Weighted error tolerance EWT (2) (=0.000000e+00)"},
        {[](CoreCall& c) {
             c.INFO.keepTSTOP = true;
             c.realControl.TSTOP = 2;
         },
         "TSTOP (=2.000000e+00) before TOUT (=2.000000e+01)."},
        {[](CoreCall& c) { c.realControl.HMAX = -4; }, "Maximum step size HMAX (=-4.000000e+00) < 0.0."},
        {[](CoreCall& c) { c.realControl.HMIN = -5; }, "Required minimum stepsize HMIN (=-5.000000e+00) < 0"},
        {[](CoreCall& c) { c.realControl.H0 = -6; }, "Next output time TOUT (=2.000000e+01) before last"},
        {[](CoreCall& c) { c.T = 20 * (1 - 1e-14); }, "too close to\ninitial/event time T (=2.000000e+01)"},
        {[](CoreCall& c) {
             // The oscillator has two equations and a half bandwidth must be less than that, so 2
             // is already too large.
             c.INFO.banded = true;
             c.intControl.ML = 2;
         },
         "Lower band width ML (=2)"},
        {[](CoreCall& c) {
             c.INFO.banded = true;
             c.intControl.MU = -1;
         },
         "Upper band width MU (=-1)"},
        {[](CoreCall& c) { c.NG = -1; }, "Number of root equations NG (=-1) < 0.", true},
        {[](CoreCall& c) { c.JCROSS[1] = 2; }, "(JCROSS(2) = 2.000000e+00)", true},
        {[](CoreCall& c) { c.Y[0] = 0; }, "A root too near to initial point detected.", true},
    };
    for (int method : {LSODE1, LSODAR})
        for (const auto& c : cases) {
            if (c.onlyLSODAR && method != LSODAR) continue;
            CapturedMessages messages;
            Integration run(method, oscillator, 1e-6, 1e-6);
            run.watch({0, 0}, [](double, const double* y, double* G) {
                // Exactly zero only next to y[0] = 0, so the start at 1 is no root, and the case
                // that sets Y[0] to 0 puts a root on the first point. The second function never
                // gets there.
                G[0] = std::abs(y[0]) < 1e-9 ? 0 : 1;
                G[1] = 1;
            });
            c.change(run.call);
            EXPECT_FALSE(run.advance(20));
            EXPECT_TRUE(messages.contain(c.text)) << c.text << " is not in " << messages.text;
            EXPECT_EQ(run.call.INFO.state, CallState::failed);
        }
}

TEST(Nordsieck, LosesPatienceAfterFiveCalls) {
    CapturedMessages messages;
    Integration run(LSODAR, oscillator, 1e-6, 1e-6);
    // Makes count calls in the state failed, which are refused, and tells whether the message
    // about the fifth in a row came. The text is cleared first, so that the answer concerns these
    // calls only.
    const auto refusals = [&](int count) {
        messages.text.clear();
        for (int i = 0; i < count; i++) {
            run.call.INFO.state = CallState::failed;
            EXPECT_FALSE(run.advance(20));
        }
        return messages.contain("Consecutive occurences of illegal input (5 times).");
    };
    EXPECT_FALSE(refusals(4));
    run.restart();
    ASSERT_TRUE(run.advance(1));
    // The good call in between has set the count back to zero; otherwise the first of these four
    // would already be the fifth.
    EXPECT_FALSE(refusals(4));
    EXPECT_TRUE(refusals(1));

    run.restart();
    ASSERT_TRUE(run.advance(2));
    run.restart();
    // The restart leaves T at 2, so an output at 2 asks for no step and the state remains start.
    // Four such calls are let through and the fifth is refused.
    for (int i = 0; i < 4; i++) {
        ASSERT_TRUE(run.advance(2));
        EXPECT_EQ(run.call.IDID, CallStatus::interpolated);
        EXPECT_EQ(run.call.INFO.state, CallState::start);
    }
    EXPECT_FALSE(run.advance(2));
    EXPECT_TRUE(messages.contain("repeated calls (5 times) at time T = 2.000000e+00"));
}

TEST(Nordsieck, WarnsOfStepsThatDontMoveTimeAndGivesUp) {
    for (const auto& [method, warnings] : {std::pair{LSODE1, 10}, {LSODAR, 5}}) {
        CapturedMessages messages;
        Integration run(method, unitSlope, 1e-6, 1e-6);
        run.call.T = run.call.gridStart = 1e6;
        // Neighbouring doubles near 1e6 are about 1.2e-10 apart, so adding a step of 1e-12 leaves
        // T unchanged. The run ends after 500 such steps, but the warning is printed only 10 or 5
        // times.
        run.call.realControl.HMAX = 1e-12;
        EXPECT_FALSE(run.advance(1e6 + 1));
        EXPECT_EQ(run.call.IDID, CallStatus::errorTests);
        EXPECT_EQ(run.call.intControl.steps, 500);
        int count = 0;
        for (size_t at = 0; (at = messages.text.find("too small\n(T + H = T", at)) != std::string::npos; at++)
            count++;
        EXPECT_EQ(count, warnings);
        EXPECT_TRUE(messages.contain("printed (" + std::to_string(warnings) + ") times."));
    }
}

// The driver goes on after the warning, also when no step was taken yet.
TEST(Nordsieck, RaisesTolerancesBelowTheRoundingErrors) {
    for (int method : {LSODE1, LSODAR}) {
        Integration run(method, growth, 1e-16, 1e-16);
        run.call.TOUT = 1;
        ASSERT_EQ(callCore(run.call, run.model), 0);
        EXPECT_EQ(run.call.IDID, CallStatus::tolerancesTooSmall);
        EXPECT_EQ(run.call.INFO.state, CallState::failed);
        EXPECT_GT(run.call.realControl.toleranceFactor, 1);
        // Both tolerances are multiplied by the factor that the solver reports. They began equal
        // and therefore have to stay equal.
        EXPECT_DOUBLE_EQ(run.call.RTOL[0], 1e-16 * run.call.realControl.toleranceFactor);
        EXPECT_EQ(run.call.ATOL, run.call.RTOL);
        // The call came back as failed, and a further call in that state would be refused.
        run.call.INFO.state = CallState::resume;
        ASSERT_TRUE(run.advance(1));
        EXPECT_NEAR(run.call.Y[0], growth.end[0], 1e-10);
    }
}

TEST(Nordsieck, ReturnsAfterFiveHundredSteps) {
    for (int method : {LSODE1, LSODAR}) {
        Integration run(method, unitSlope, 1e-6, 1e-6);
        // Steps of at most 0.01 need at least 1200 to reach 12, so the first two calls must stop
        // at 500 and 1000 and the third finishes. With slope 1 the value equals the time at each
        // return.
        run.call.realControl.HMAX = 0.01;
        run.call.TOUT = 12;
        for (int steps : {500, 1000}) {
            ASSERT_EQ(callCore(run.call, run.model), 0);
            EXPECT_EQ(run.call.IDID, CallStatus::muchWork);
            EXPECT_EQ(run.call.intControl.steps, steps);
            EXPECT_DOUBLE_EQ(run.call.Y[0], run.call.T);
            run.call.INFO.state = CallState::resume;
        }
        ASSERT_TRUE(run.advance(12));
        EXPECT_NEAR(run.call.Y[0], 12, 1e-9);
    }
}

// At the smallest step the error doesn't matter.
TEST(Nordsieck, KeepsStepsBetweenTheirLimits) {
    for (int method : {LSODE1, LSODE2, LSODAR}) {
        Integration run(method, oscillator, 1e-9, 1e-9);
        run.call.realControl.HMIN = 0.02;
        run.call.realControl.HMAX = 0.03;
        run.call.INFO.everyStep = true;
        while (run.call.T < 20) {
            ASSERT_TRUE(run.advance(20));
            // The first steps may be shorter than HMIN while the solver starts, so the lower limit
            // is checked only after 0.1. The factors 1e-12 allow for rounding.
            if (run.call.T > 0.1) {
                ASSERT_GE(run.call.realControl.hLast, 0.02 * (1 - 1e-12));
            }
            ASSERT_LE(run.call.realControl.hLast, 0.03 * (1 + 1e-12));
            ASSERT_EQ(run.call.IDID, run.call.T < 20 ? CallStatus::stepTaken : CallStatus::interpolated);
        }
        EXPECT_LT(run.error(oscillator.end, 0, 0.1), 1);
    }
}

TEST(Nordsieck, KeepsToTheLargestOrder) {
    for (int method : {LSODE1, LSODAR}) {
        Integration run(method, oscillator, 1e-9, 1e-9);
        run.call.intControl.MAXORD = 3;
        run.call.INFO.everyStep = true;
        int highest = 0;
        while (run.call.T < 20) {
            ASSERT_TRUE(run.advance(20));
            highest = std::max(highest, run.call.intControl.orderLast);
        }
        // Equality shows both that the limit holds and that the tight tolerance drives the order
        // up to it.
        EXPECT_EQ(highest, 3);
    }
}

// The event that a step past TOUT brings comes in the next call, without a new step.
TEST(Nordsieck, TellsAnEventWhenTimeGetsThere) {
    for (int method : {LSODE1, LSODAR}) {
        Integration run(method, unitSlope, 1e-6, 1e-6);
        run.call.INFO.askStepEvent = true;
        // Looks at the solver's inner time, which runs ahead of TOUT. The first call still returns
        // the interpolated value at 1; the next one finds the event waiting at TN and returns it
        // with the step count unchanged.
        run.model.stepEvent = [&] { return run.call.state.nordsieck.TN > 1; };
        ASSERT_TRUE(run.advance(1));
        EXPECT_EQ(run.call.IDID, CallStatus::interpolated);
        const double TN = run.call.realControl.tReached;
        const int steps = run.call.intControl.steps;
        ASSERT_GT(TN, 1);
        ASSERT_TRUE(run.advance(1000));
        EXPECT_EQ(run.call.IDID, CallStatus::stepEvent);
        EXPECT_EQ(run.call.T, TN);
        EXPECT_EQ(run.call.intControl.steps, steps);
    }
}

TEST(Nordsieck, NamesTheStateThatFails) {
    const Problem jumps = {"jumps", 0, 2, {1, 1, 1}, {}, [](double t, const double* y, double* yp) {
                               yp[0] = y[2];
                               // Behind 1 the slope jumps from 1 to about 4e200, as the state has
                               // reached 2 there, and no iteration converges. The other two states
                               // go on smoothly, so only index 1 can be blamed.
                               yp[1] = t < 1 ? 1 : 1e200 * y[1] * y[1];
                               yp[2] = -y[0];
                           }};
    for (int method : {LSODE1, LSODAR}) {
        Integration run(method, jumps, 1e-6, 1e-6);
        // Bounds the shrinking of the step, so that the run ends just before the jump with the
        // last good values.
        run.call.realControl.HMIN = 1e-4;
        EXPECT_FALSE(run.advance(2));
        EXPECT_EQ(run.call.IDID, CallStatus::corrector);
        EXPECT_EQ(run.call.intControl.worstState, 1);
        EXPECT_NEAR(run.call.T, 1, 1e-3);
        EXPECT_NEAR(run.call.Y[1], 1 + run.call.T, 1e-6);
    }
}

TEST(Lsodar, ReportsItsSteps) {
    Integration run(LSODAR, kepler, 1e-6, 1e-6);
    int accepted = 0, rejected = 0;
    double T = 0;
    run.model.logStep = [&](double t, double, int, int code, int n, const double* p, const double* q,
                            double error, double scale, int divide) {
        // A logged step carries the time last given to keepStepValues, or 0 before the first.
        EXPECT_EQ(t, T);
        EXPECT_EQ(divide, 0);
        if (code == 2) return;
        // Code 0 is an accepted and 1 a rejected step, so the code equals the test error > 1. The
        // error must be the largest weighted entry of p. Reports with code 2 left above and are in
        // neither count.
        EXPECT_EQ(code, error > 1);
        double largest = 0;
        for (int i = 0; i < n; i++) largest = std::max(largest, std::abs(p[i] * q[i] * scale));
        EXPECT_NEAR(largest, error, 1e-12 + 1e-6 * error);
        (code == 0 ? accepted : rejected)++;
    };
    run.model.keepStepValues = [&](double t) { T = t; };
    ASSERT_TRUE(run.advance(kepler.TOUT));
    EXPECT_EQ(accepted, run.call.intControl.steps);
    EXPECT_EQ(rejected, run.call.intControl.rejected);
    EXPECT_GT(rejected, 0);
}
