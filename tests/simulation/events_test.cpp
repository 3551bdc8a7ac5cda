/*
 * Sends small models through events raised by the state, the time, the integrator's steps and an
 * input file, and checks counters, stored rows and final states. A test builds a RunOfModel,
 * changes parameters and method values, and then calls simulate, which prepares the run and
 * collects its rows. The changes have to come in between, as the constructor resets the instance
 * that holds them. Special equations go into a copy of a ready model.
 */
#include "dsmodel/model_error.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "dsmodel/time_events.h"
#include "matrixfile/fixtures.h"
#include "models/models.h"
#include "models/record_flags.h"
#include "simulation/run_input.h"
#include "simulation/run_of_model.h"
#include <cmath>
#include <gtest/gtest.h>

using testing::Message;

static const double bounces[] = {0.45152364, 1.17396147, 1.75191173};

TEST(Events, theBallBouncesInTime) {
    for (int method : {4, 8}) {
        SCOPED_TRACE(Message() << "method " << method);
        RunOfModel run(ballModel);
        run.experiment.StopTime = 2;
        run.experiment.nInterval = 20;
        run.experiment.Algorithm = method;
        EXPECT_EQ(run.simulate(), RunStatus::ended);
        EXPECT_EQ(run.run.counters.nStateEvents, 6);
        EXPECT_NEAR(run.run.row.X()[0], 0.2607417, 1e-6);
        EXPECT_NEAR(run.run.row.X()[1], -0.1658691, 1e-6);

        // Each bounce turns the speed, and a moment later the ball has left the floor.
        ASSERT_EQ(run.rows.size(), 30);
        // 21 output points and three rows per bounce make 30. Five points, 0 to 0.4, lie before
        // the first bounce, so its rows start at 5. Three rows and seven points later comes 15,
        // then three rows and six points later 24.
        const size_t first[] = {5, 15, 24};
        for (int i = 0; i < 3; i++) {
            SignalRow* const row = &run.rows[first[i]];
            for (int j = 0; j < 3; j++) EXPECT_NEAR(row[j].time(), bounces[i], 1e-6);
            EXPECT_NEAR(row[1].X()[1], -0.8 * row[0].X()[1], 1e-12);
        }
    }
}

// The last iteration is logged in any case, with the time of its event.
TEST(Events, anEndlessOneIsLogged) {
    static const ModelVariableRecord records[] = {
        {Flags::auxiliary, "a", "", 0, 0, 0, 0, 0, {Change::state}}};
    const ModelDescription endless{.variables = [] { return std::span<const ModelVariableRecord>(records); },
                                   .equations =
                                       [](ModelCallArguments& call) {
                                           sections(call, [&] {
                                               static int reached;
                                               // From 0.5 on W[0] grows with each evaluation in
                                               // event mode, so the iteration never comes to rest
                                               // and the run fails.
                                               if (modelTimeEvent(call, 0.5, reached) &&
                                                   call.instance.eventModeWord)
                                                   call.W[0]++;
                                               modelPreUpdate(call, SectionEnd::simulation);
                                           });
                                       }};
    RunOfModel run(endless);
    EXPECT_EQ(run.simulate(), RunStatus::failed);
    eventLogClose();
    const std::string log = content("eventlog.txt");
    EXPECT_TRUE(log.ends_with("\n;;;;0.5;1;1\n;;;;;;;Time event;\n\n")) << log;
}

TEST(Events, storesTheirPoints) {
    // There are 11 output points. With evgrid an event stores a row before and one after it: 13
    // rows for 0.25, but 12 for 0.3, where the output point is one of the two. With levent alone
    // one row is added, and only between output points. An event at the stop time or later adds
    // nothing.
    const struct {
        double tOn;
        int evgrid, levent;
        size_t rows;
    } cases[] = {{0.3, 1, 0, 12}, {0.25, 1, 0, 13}, {0.3, 0, 0, 11}, {0.25, 0, 0, 11},
                 {0.3, 0, 1, 11}, {0.25, 0, 1, 12}, {1.0, 1, 0, 11}, {2.0, 1, 0, 11}};
    for (const auto& c : cases) {
        SCOPED_TRACE(Message() << "tOn " << c.tOn << " evgrid " << c.evgrid << " levent " << c.levent);
        RunOfModel run(inputsModel);
        blockVectors().DP[0] = c.tOn;
        run.method.evgrid = c.evgrid;
        run.instance.output.levent = c.levent;
        EXPECT_EQ(run.simulate(), RunStatus::ended);
        EXPECT_EQ(run.rows.size(), c.rows);
        EXPECT_EQ(run.run.counters.nResultPoints, c.rows);
        EXPECT_EQ(run.run.counters.nTimeEvents, c.tOn < 1);
        // Once switched on, x' = 2 - 2 x, so 0.3 leads to 1 - exp(-1.4) = 0.7534030. The min gives
        // 0 for a switch after the end.
        EXPECT_NEAR(run.run.row.X()[0], 1 - std::exp(-2 * (1 - std::min(c.tOn, 1.0))), 1e-6);
        // Of one event the last row shows what it has changed.
        for (size_t i = 0; i < run.rows.size(); i++) {
            const double t = run.rows[i].time();
            // Two rows may share the time of the event. The first still has the old W[0], so only
            // the last must show 1.
            const bool lastOfItsTime = i + 1 == run.rows.size() || run.rows[i + 1].time() > t;
            EXPECT_EQ(run.rows[i].W()[0], t >= c.tOn && c.tOn < 1 && lastOfItsTime) << t;
        }
    }
}

TEST(Events, meetOutputPointsWithinTheTolerance) {
    for (int dense : {1, 2, 3}) {
        RunOfModel run(inputsModel);
        // The event lies 4.5e-13 behind the output point 0.3, which is less than teps. It is taken
        // as lying on that point, hence 12 rows and not 13.
        blockVectors().DP[0] = 0.3 * (1 + 1.5e-12);
        run.method.dense = dense;
        run.method.teps = 1e-12;
        EXPECT_EQ(run.simulate(), RunStatus::ended);
        EXPECT_EQ(run.rows.size(), 12);
        EXPECT_NEAR(run.run.row.X()[0], 0.7534030, 1e-6);
    }
}

// After the given number of bounces the ball's run ends, or its model fails.
static void failingBall(ModelCallArguments& call) {
    ballModel.equations(call);
    if (call.W[2] == 2 && call.instance.eventModeWord) modelError("The ball is broken");
}

TEST(Events, leaveTheLastGoodPointWhenTheModelFails) {
    for (int evgrid : {0, 1}) {
        ModelDescription model = ballModel;
        model.equations = failingBall;
        RunOfModel run(model);
        run.experiment.StopTime = 2;
        run.method.evgrid = evgrid;
        EXPECT_EQ(run.simulate(), RunStatus::failed);
        EXPECT_NEAR(run.run.core.T, bounces[1], 1e-6);
        EXPECT_NEAR(run.run.row.X()[0], 0, 1e-6);
        EXPECT_NEAR(run.run.row.X()[1], -3.5435575, 1e-6);
        // Output points are 0.2 apart, so without event rows the last one stored is at 1. With
        // evgrid the row from before the event stays, although the event itself fails.
        EXPECT_NEAR(run.rows.back().time(), evgrid ? bounces[1] : 1, 1e-6);
    }
}

TEST(Events, canEndTheRun) {
    for (int evgrid : {0, 1}) {
        RunOfModel run(ballModel);
        blockVectors().DP[2] = 2;
        run.experiment.StopTime = 2;
        run.method.evgrid = evgrid;
        EXPECT_EQ(run.simulate(), RunStatus::terminated);
        EXPECT_NEAR(run.run.row.X()[1], 0.8 * 3.5435575, 1e-6);
        if (!evgrid) continue;
        SignalRow* const last = &run.rows.back();
        EXPECT_NEAR(last[-1].X()[1], -3.5435575, 1e-6);
        EXPECT_EQ(last[-1].W()[2], 1);
        EXPECT_EQ(last[0].W()[2], 2);
    }
}

// Looks around at 0.15, 0.25, ..., and doubles the speed of x at 0.55.
static void wakefulModel(ModelCallArguments& call) {
    static int fast = 0;
    sections(call, [&] {
        if (openLevel(call, 2)) {
            const double t = call.time;
            // At 0.05 this gives floor(0.5 + 0.5 + 1e-9) / 10 + 0.05 = 0.15. Without the 1e-9 a
            // time that is too small by rounding would make floor return 0, and the next event
            // would be 0.05 again.
            if (call.instance.eventModeWord)
                modelNextTimeEvent(call, std::floor(t * 10 + 0.5 + 1e-9) / 10 + 0.05);
            call.F[0] = modelTimeEvent(call, 0.55, fast) ? 2 : 1;
        }
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

TEST(Events, thatChangeNothingDoNotStopTheIntegrator) {
    const struct {
        int method, evgrid;
        size_t rows;
    } cases[] = {{4, 0, 11}, {8, 0, 11}, {14, 0, 11}, {4, 1, 22},
                 {8, 1, 22}, {14, 1, 21}};    // after fixed steps the end of the program adds the last point
    for (const auto& c : cases) {
        SCOPED_TRACE(Message() << "method " << c.method << " evgrid " << c.evgrid);
        ModelDescription model = edgeModel;
        model.equations = wakefulModel;
        RunOfModel run(model);
        run.experiment.Algorithm = c.method;
        run.experiment.MaxFixedStep = c.method == 14 ? 0.05 : 0;
        run.method.evgrid = c.evgrid;
        EXPECT_EQ(run.simulate(), RunStatus::ended);
        EXPECT_NEAR(run.run.row.X()[0], 1.45, 1e-7);
        EXPECT_EQ(run.run.counters.nTimeEvents, 10);
        EXPECT_EQ(run.rows.size(), c.rows);
    }
}

// x' doubles at 0.357.
static void suddenModel(ModelCallArguments& call) {
    static int fast = 0;
    sections(call, [&] {
        if (openLevel(call, 2)) call.F[0] = modelTimeEvent(call, 0.357, fast) ? 2 : 1;
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

// The steps before and after an event share their time as the event wants it. Where there are steps only
// from one output point to the next, one ends at the event.
TEST(Events, betweenTheStepsOfEuler) {
    const struct {
        int grid;
        double MaxFixedStep;
    } cases[] = {{1, 0.01}, {2, 0.01}, {1, 0}, {2, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(Message() << "grid " << c.grid << " MaxFixedStep " << c.MaxFixedStep);
        ModelDescription model = edgeModel;
        model.equations = suddenModel;
        RunOfModel run(model);
        run.experiment.Algorithm = 11;
        run.experiment.MaxFixedStep = c.MaxFixedStep;
        run.method.evgrid = 0;
        run.method.grid = c.grid;
        run.run.tgrid = {0, 0.05, 0.3, 0.31, 0.75, 1};
        EXPECT_EQ(run.simulate(), RunStatus::ended);
        // 0.357 + 2 * 0.643 = 1.643. Euler is exact while the derivative is constant, so one step
        // from 0.35 to 0.36 across the event would already be wrong by 0.003.
        EXPECT_NEAR(run.run.row.X()[0], 1.643, 1e-12);
    }
}

// x' = 10, and x loses its whole part as soon as a step has brought it to 1 or more.
static void steppingModel(ModelCallArguments& call) {
    sections(call, [&] {
        // A reference, so that the event changes the state itself. This has to happen before
        // stepEvent is computed below, or the flag would ask for a further event.
        double& x = call.X[0];
        if (call.demandLevel == Demand::event && x >= 1) {
            x -= std::floor(x);
            call.instance.whenFired = 1;
        }
        if (openLevel(call, 2)) {
            call.F[0] = 10;
            call.IUSER->stepEvent = x >= 1;
        }
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

TEST(Events, afterStepsThatTheModelChooses) {
    for (int method = 1; method <= 14; method++) {
        SCOPED_TRACE(Message() << "method " << method);
        ModelDescription model = edgeModel;
        model.equations = steppingModel;
        model.stepEvents = true;
        RunOfModel run(model);
        run.experiment.Algorithm = method;
        run.experiment.MaxFixedStep = method >= 11 ? 0.02 : 0;
        run.method.dense = 2;
        EXPECT_EQ(run.simulate(), RunStatus::ended);
        EXPECT_GE(run.run.counters.nStepEvents, 3);
        // The methods take different steps, but x only loses whole numbers while it gains 10, so a
        // whole number must remain.
        const double x = run.run.row.X()[0];
        EXPECT_NEAR(x, std::round(x), 1e-6);
        EXPECT_LT(x, 3);
    }
}

// x' = 3 u1 - 2 x + 2 on. What happens at one time is one event, also where the times differ by rounding.
TEST(Events, ofTwoKindsAtOneTime) {
    for (const char* jump : {"0.35", "0.3500000000001"}) {
        store("dsu.txt", std::string("#1\nchar Aclass(3,11)\nAtrajectory\n1.0\n\nchar names(2,4)\nTime\nu1\n"
                                     "double data(4,2)\n0 0\n") +
                             jump + " 0\n" + jump + " 1\n1 1\n");
        RunOfModel run(inputsModel);
        blockVectors().DP[0] = 0.35;
        run.method.teps = 1e-12;
        bool indexAbscissa;
        ASSERT_EQ(simInputSignals(simInputFromInstance(), "", true, indexAbscissa), 0);
        EXPECT_EQ(run.simulate(), RunStatus::ended);
        EXPECT_EQ(run.run.counters.nTimeEvents, 1);
        EXPECT_EQ(run.run.counters.nInputEvents, 1);
        // Eleven output points and one pair of rows for both events together.
        EXPECT_EQ(run.rows.size(), 13);
        // From 0.35 on x' = 5 - 2 x, which tends to 2.5.
        EXPECT_NEAR(run.run.row.X()[0], 2.5 * (1 - std::exp(-2 * 0.65)), 1e-6);
    }
}
