/*
 * Tests the loop around the integrator: its messages, when it goes on or gives up, and which rows
 * are left behind. Often a function takes the place of the integrator and answers with a chosen
 * status, so that failures come at will. Such a function must set T and IDID in the call, as the
 * driver decides by them; the value it returns is 0 unless it has failed itself.
 */
#include "models/models.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>

using testing::Message;

// Answers the first calls from a script, then comes to where it shall go.
struct ScriptedCore {
    std::vector<CallStatus> answers;
    size_t calls = 0;

    int operator()(CoreCall& call, const CoreCallbacks&) {
        // The count selects the answer, so one object has to serve the whole run. A scripted
        // answer moves the time by just 0.01; once the script is used up, each call jumps to TOUT.
        // The states stay as they are.
        const bool scripted = calls < answers.size();
        call.IDID = scripted ? answers[calls] : CallStatus::reached;
        call.T = scripted ? call.T + 0.01 : call.TOUT;
        calls++;
        return 0;
    }
};

TEST(RunDriver, reportsWhatTheIntegratorCannotDo) {
    // A status the run can survive costs only a message, and the script then reaches all 11 output
    // points. Otherwise just the row of the start is there. The texts for -2 and -7 contain the
    // 2e-8 and 0.125 which the function below puts into the call.
    const struct {
        int IDID;
        const char* text;
        bool goesOn;
    } cases[] = {{-1, "T_interval = 0.000000e+00 ... 1.000000e-01\na large amount of work", true},
                 {-2, "(e.g. TolRel (2) = 2.000000e-08)", true},
                 {-3, "the local error test cannot be satisfied", false},
                 {-4, "use a stiff solver instead", true},
                 {-5, "causes subroutine LSODAR to work inefficiently.", true},
                 {-6, "repeated error test failures", false},
                 {-7, "H = 1.250000e-01 the corrector could not converge.", false},
                 {-8, "(= Jacobian) is singular", false},
                 {-9, "multiple\nconvergence test failures", false},
                 {-10, "IRES was equal to minus one", false},
                 {-11, "IRES was equal to minus two", false},
                 {-12, "compute the initial derivative", false},
                 {-13, "a large amount of work", true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(Message() << "IDID " << c.IDID);
        RunOfModel run(pendulumModel());
        ScriptedCore script{{CallStatus(c.IDID)}};
        const RunStatus status = run.simulate([&](CoreCall& call, const CoreCallbacks& model) {
            call.RTOL[1] = 2e-8;
            call.realControl.hNext = 0.125;
            return script(call, model);
        });
        EXPECT_EQ(status, c.goesOn ? RunStatus::ended : RunStatus::failed);
        EXPECT_TRUE(run.says(c.text)) << run.messages;
        EXPECT_EQ(run.rows.size(), c.goesOn ? 11 : 1);
    }
}

TEST(RunDriver, repeatsWarningsIfItShall) {
    // Indexed by error: 0 reports the repeated warning once, 1 both times, and 2 both times with
    // the higher level.
    const std::vector<int> levels[] = {{1}, {1, 1}, {2, 2}};
    for (int error : {0, 1, 2}) {
        RunOfModel run(pendulumModel());
        run.method.error = error;
        std::vector<int> said;
        run.instance.log.messageCallback = [&](int level, const std::string& text) {
            if (text.find("500 steps") != std::string::npos) said.push_back(level);
            return 0;
        };
        EXPECT_EQ(run.simulate(ScriptedCore{{CallStatus::muchWork, CallStatus::muchWork}}), RunStatus::ended);
        EXPECT_EQ(said, levels[error]);
    }
}

TEST(RunDriver, waitsForTimeEvents) {
    RunOfModel run(inputsModel);
    run.method.grid = 3;
    // The scripted step ends at 0.01 and the event is 5e-15 later. It must be neither lost nor
    // counted twice.
    blockVectors().DP[0] = 0.01 * (1 + 5e-13);    // hardly behind the first step
    EXPECT_EQ(run.simulate(ScriptedCore{{CallStatus::stepTaken}}), RunStatus::ended);
    EXPECT_EQ(run.run.counters.nTimeEvents, 1);
}

// x' = 3 u1 - 2 x
TEST(RunDriver, raisesTolerancesThatAreTooSmall) {
    RunOfModel run(inputsModel);
    run.experiment.Tolerance = 5e-13;
    run.run.row.U()[0] = 2;
    EXPECT_EQ(run.simulate(), RunStatus::ended);
    // With u1 = 2 the solution is 3 (1 - exp(-2)) = 2.59399415. The tolerance is raised once, with
    // one message, and that suffices up to the end.
    EXPECT_NEAR(run.run.row.X()[0], 2.59399415, 1e-8);
    const size_t first = run.messages.find("tolerances are too stringent");
    EXPECT_NE(first, std::string::npos) << run.messages;
    EXPECT_EQ(run.messages.find("tolerances are too stringent", first + 1), std::string::npos);
}

TEST(RunDriver, endsWhenTheSolutionIsInfinite) {
    for (const int method : {1, 4, 8}) {
        RunOfModel run(pendulumModel());
        run.experiment.Algorithm = method;
        ASSERT_TRUE(run.prepare());
        // Set after prepare, which fills Y from the start values. For the same reason goOn follows
        // and not simulate, which would prepare the run again.
        run.run.core.Y[0] = std::numeric_limits<double>::infinity();
        EXPECT_EQ(run.goOn(), RunStatus::failed) << method;
    }
}

TEST(RunDriver, endsWhenTheIntegratorOrTheModelFails) {
    RunOfModel run(pendulumModel());
    EXPECT_EQ(run.simulate([](CoreCall&, const CoreCallbacks&) { return 1; }), RunStatus::failed);
    EXPECT_EQ(run.rows.size(), 1);
}

// x is the time; the model fails beyond p.
TEST(RunDriver, endsWhereTheModelCanBeEvaluated) {
    for (int method = 1; method <= 14; method++)
        for (const double p : {0.12, 0.55, 0.5401474131460605})
            for (const int nInterval : {1, 5, 10}) {
                SCOPED_TRACE(Message() << "method " << method << ", p " << p << ", " << nInterval);
                RunOfModel run(edgeModel);
                run.experiment = {
                    .StopTime = 1, .nInterval = nInterval, .Tolerance = 4.2351767e-5, .Algorithm = method};
                blockVectors().DP[0] = p;
                EXPECT_EQ(run.simulate(), RunStatus::failed);
                run.rows.push_back(run.run.row);    // what the final values are taken from
                EXPECT_EQ(run.run.row.time(), run.run.core.T);
                // As x is the time, a row that mixed the time of one point with the state of
                // another would show here. Wherever a step fails, the run must come back to a
                // point that fits together and is not beyond p.
                for (SignalRow& row : run.rows) EXPECT_NEAR(row.X()[0], row.time(), 1e-9);
                EXPECT_TRUE(std::ranges::is_sorted(run.times()));
                EXPECT_LE(run.run.core.T, p);
            }
}

TEST(RunDriver, passesOutputsThatLieARoundingErrorApart) {
    for (int method = 1; method <= 14; method++) {
        RunOfModel run(pendulumModel());
        run.experiment.Algorithm = method;
        run.method.grid = 2;
        // Doubles just above 0.5 are 1.1e-16 apart, so the second of these points is only two of
        // them away from the first. Such a distance is too short for a step, yet each point must
        // get its own row with exactly its time.
        run.run.tgrid = {0, 0.5, 0.5 + 2e-16, 0.5 + 1e-14, 0.5 + 2.5e-14, 0.5 + 4e-14, 1};
        EXPECT_EQ(run.simulate(), RunStatus::ended) << method << run.messages;
        EXPECT_EQ(run.times(), run.run.tgrid) << method;
    }
}

TEST(RunDriver, limitsTheEvaluations) {
    RunOfModel run(pendulumModel());
    run.method.fmax = 100;
    EXPECT_EQ(run.simulate(), RunStatus::failed);
    EXPECT_TRUE(run.says("more than\nfMax = 100 evaluations of the right hand side")) << run.messages;
    // Who goes on gets as many again.
    EXPECT_EQ(run.goOn(), RunStatus::ended);
}

TEST(RunDriver, knowsNoOtherAction) {
    RunOfModel run(pendulumModel());
    ASSERT_TRUE(run.prepare());
    run.run.ACTION = RunAction(7);
    EXPECT_EQ(aadsbs(), RunStatus::wrongAction);
    EXPECT_TRUE(run.says("Variable ACTION (= 7) is wrong.")) << run.messages;
}

// The model fails at 0.5, where the script has an output point or an event.
TEST(RunDriver, doesWithoutAPointOnlyOnTheWay) {
    // Once the integrator has announced an accepted step, the driver can leave out the output
    // point at 0.5 and go on, which makes 10 rows of 11. Without that, or if the point is an event
    // that has to be handled, the run fails with the five rows from 0 to 0.4.
    const struct {
        const char* name;
        bool announced, event;
        RunStatus status;
        size_t rows;
    } cases[] = {{"after an accepted step", true, false, RunStatus::ended, 10},
                 {"without one", false, false, RunStatus::failed, 5},
                 {"at an event", true, true, RunStatus::failed, 5}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        RunOfModel run(edgeModel);
        const RunStatus status = run.simulate([&](CoreCall& call, const CoreCallbacks& model) {
            const bool fails = call.TOUT == 0.5;
            call.T = call.TOUT;
            // The state 1 lies beyond the limit of the model, and 0 does not, so only the point at
            // 0.5 fails.
            call.Y[0] = fails ? 1 : 0;
            call.IDID = fails && c.event ? CallStatus::stepEvent : CallStatus::reached;
            if (c.announced) model.stepAccepted(call.T, 0);
            return 0;
        });
        EXPECT_EQ(status, c.status);
        EXPECT_EQ(run.rows.size(), c.rows);
        EXPECT_EQ(run.says("Skipping output point due to failure to evaluate model."), c.rows == 10);
    }
}

TEST(RunDriver, failsWhereTheStartCannotBeEvaluated) {
    RunOfModel run(edgeModel);
    ASSERT_TRUE(run.prepare());
    // The limit is moved below the start value only after prepare has succeeded, so that the
    // failure comes in the first evaluation of the run. Not even the start is stored then.
    blockVectors().DP[0] = -1;
    EXPECT_EQ(run.goOn(), RunStatus::failed);
    EXPECT_TRUE(run.rows.empty());
}
