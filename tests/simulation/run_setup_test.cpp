/*
 * Checks what is settled before a run: the method, step sizes, output points and scales, for
 * models of several kinds. Most tests put unusual values into the experiment or method and look at
 * what prepare made of them, or at the rows after a full run. The pendulum's angle at time 1,
 * -1.3662900, serves as the common measure for the methods.
 */
#include "models/models.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>

using testing::Message;

TEST(RunSetup, everyMethodSwingsThePendulum) {
    // The lower the order of a method, the smaller its step must be to come near the same result.
    // Methods 11 to 14 use these; the others choose their steps themselves and get 0.
    const double fixedStep[] = {1e-5, 1e-3, 1e-3, 1e-2};    // from EULER on
    for (int method = 1; method <= 15; method++) {
        SCOPED_TRACE(Message() << "method " << method);
        const bool isFixed = method >= 11 && method <= 14;
        RunOfModel run(pendulumModel());
        run.experiment.Algorithm = method;
        run.experiment.MaxFixedStep = isFixed ? fixedStep[method - 11] : 0;
        EXPECT_EQ(run.simulate(), RunStatus::ended);
        EXPECT_EQ(run.rows.size(), 11);
        EXPECT_NEAR(run.run.row.X()[0], -1.3662900, method == 11 ? 1e-4 : 2e-6);
        EXPECT_GT(run.run.counters.nFEvals, 0);
        EXPECT_GT(run.run.core.realControl.hLargest, 0);
    }
}

TEST(RunSetup, everyMethodRunsFarFromTimeZero) {
    for (int method = 1; method <= 15; method++) {
        RunOfModel run(inputsModel);
        run.experiment.Algorithm = method;
        run.experiment.StartTime = 1e6;
        run.experiment.StopTime = 1e6 + 1;
        // Near 1e6 doubles are about 1.2e-10 apart, so the event and the output point at 0.3 agree
        // only up to rounding. They must still meet, which gives 12 rows and not 13.
        blockVectors().DP[0] = 1e6 + 0.3;
        EXPECT_EQ(run.simulate(), RunStatus::ended) << method << run.messages;
        EXPECT_EQ(run.rows.size(), 12) << method;
        // Euler takes the output interval 0.1 as its step and gets 1 - 0.8^7 = 0.790 instead of
        // 0.753, hence its wide limit.
        EXPECT_NEAR(run.run.row.X()[0], 0.7534030, method == 11 ? 0.1 : 1e-2) << method;
    }
}

TEST(RunSetup, modelsMayWantToBeSolvedAsDAE) {
    const int cases[][2] = {{1, 8}, {2, 8}, {2, 9}, {2, 10}, {3, 15}};    // type of the model, method
    for (const auto& [type, method] : cases) {
        SCOPED_TRACE(Message() << "type " << type << " method " << method);
        ModelDescription model = pendulumModel();
        model.modelType = type;
        RunOfModel run(model);
        run.experiment.Algorithm = method;
        EXPECT_EQ(run.simulate(), RunStatus::ended);
        EXPECT_NEAR(run.run.row.X()[0], -1.3662900, 2e-6);
    }
}

TEST(RunSetup, outputGrids) {
    // Grid 1 divides the run into four equal intervals. Grid 2 takes tgrid, and with it the start
    // and the end, whatever StopTime says. Grid 4 asks the model after each point for the next
    // interval.
    const struct {
        int grid, dense, Algorithm;
        std::vector<double> times;
    } cases[] = {
        {1, 1, 4, {0, 0.25, 0.5, 0.75, 1}},        {1, 2, 8, {0, 0.25, 0.5, 0.75, 1}},
        {1, 3, 11, {0, 0.25, 0.5, 0.75, 1}},       {2, 3, 4, {0.5, 0.6, 1.5, 1.75}},
        {2, 1, 11, {0.5, 0.6, 1.5, 1.75}},         {4, 3, 4, {0, 0.2, 0.4, 0.6, 0.65, 0.7}},
        {4, 3, 11, {0, 0.2, 0.4, 0.6, 0.65, 0.7}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(Message() << "grid " << c.grid << " dense " << c.dense << " method " << c.Algorithm);
        RunOfModel run(pendulumModel());
        run.method.grid = c.grid;
        run.method.dense = c.dense;
        run.experiment.Algorithm = c.Algorithm;
        run.experiment.nInterval = 4;
        run.run.tgrid = {0.5, 0.6, 1.5, 1.75};
        // The model asks for shorter intervals from 0.6 on, and for the end at 0.7.
        blockCallbacks().runControl = [](double T) {
            // The limits lie a little before 0.6 and 0.7, so that rounding in T does not matter:
            // from 0.6 on the interval is 0.05, and the 0 at 0.7 ends the run.
            blosst(T < 0.59 ? 0.2 : T < 0.69 ? 0.05 : 0);
            return 0;
        };
        blosst(0.2);
        EXPECT_EQ(run.simulate(), RunStatus::ended);
        const std::vector<double> times = run.times();
        ASSERT_EQ(times.size(), c.times.size());
        for (size_t i = 0; i < times.size(); i++) EXPECT_NEAR(times[i], c.times[i], 1e-12);
    }
}

TEST(RunSetup, theIntegratorChoosesThePoints) {
    std::vector<double> times[2];
    for (int nt : {1, 3}) {
        RunOfModel run(pendulumModel());
        run.method.grid = 3;
        run.method.nt = nt;
        EXPECT_EQ(run.simulate(), RunStatus::ended);
        times[nt == 3] = run.times();
        EXPECT_EQ(run.run.counters.nGridIntervals, run.run.core.intControl.steps);
    }
    const size_t all = times[0].size();
    EXPECT_EQ(times[0].back(), 1);
    EXPECT_EQ(times[1].back(), 1);
    // With 11 points there are 10 steps, of which 3, 6 and 9 are kept: 9 / 3 + 2 = 5. With 10
    // points the ninth step is the end itself and must not count twice: 8 / 3 + 2 = 4.
    EXPECT_EQ(times[1].size(), (all - 2) / 3 + 2);    // the start, every third step, the end
}

TEST(RunSetup, findsTheOutputInterval) {
    // The shorter of Increment and the run's length divided by nInterval wins, and a 0 leaves the
    // choice to the other; with both 0 prepare fails. Fixed steps must fit into the interval a
    // whole number of times: 0.1 shrinks to three steps of 0.03, but grows to 0.25 where a single
    // step is already longer.
    const struct {
        double Increment;
        int nInterval;
        double MaxFixedStep;    // 0: LSODAR, else EULER
        double DT;
        const char* text;
    } cases[] = {
        {0.3, 10, 0, 0.1, "DT changed to 1.00000e-01"},
        {0.01, 10, 0, 0.01, ""},
        {0, 4, 0, 0.25, ""},
        {0.2, 0, 0, 0.2, ""},
        {0, 0, 0, 0, "dT (communication grid-size) and nCom"},
        {0, 10, 0.03, 0.09, "NOTE: Adjusting communication step-size\n from 0.1 to 0.09 which"},
        {0, 10, 0.25, 0.25, "NOTE: Increasing communication step-size\n from 0.1 to fixed step-size 0.25."},
        {0, 10, 0.05, 0.1, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(Message() << c.Increment << ' ' << c.nInterval << ' ' << c.MaxFixedStep);
        RunOfModel run(pendulumModel());
        run.experiment.Increment = c.Increment;
        run.experiment.nInterval = c.nInterval;
        run.experiment.MaxFixedStep = c.MaxFixedStep;
        if (c.MaxFixedStep > 0) run.experiment.Algorithm = 11;
        EXPECT_EQ(run.prepare(), c.DT > 0);
        EXPECT_DOUBLE_EQ(run.run.DT, c.DT);
        EXPECT_EQ(run.messages.empty(), !*c.text) << run.messages;
        EXPECT_TRUE(run.says(c.text)) << run.messages;
    }
}

TEST(RunSetup, obeysAModelThatSamples) {
    for (int method : {4, 11}) {
        RunOfModel run(pendulumModel());
        run.experiment.Algorithm = method;
        blockVectors().IUSER.fixedStep = 2;
        blockVectors().DUSER.smallestSample = 0.05;
        ASSERT_TRUE(run.prepare());
        // The sampling interval becomes the first step of a method that chooses its steps, and the
        // fixed step of Euler, which would otherwise be the output interval 0.1.
        EXPECT_EQ(method == 4 ? run.method.h0 : run.experiment.MaxFixedStep, 0.05);
        EXPECT_EQ(run.says("NOTE: Decreasing fixed step-size\n from 0.1 to sampling rate 0.05."),
                  method == 11);
    }
}

TEST(RunSetup, fixedStepsEndOnTheirOwnGrid) {
    RunOfModel run(pendulumModel());
    run.experiment.Algorithm = 11;
    run.experiment.MaxFixedStep = 0.03;
    EXPECT_EQ(run.simulate(), RunStatus::ended);
    const std::vector<double> times = run.times();
    ASSERT_EQ(times.size(), 13);
    for (int i = 0; i < 12; i++) EXPECT_NEAR(times[i], i * 0.09, 1e-12);
    // Eleven intervals of 0.09 lead to 0.99. One more step of 0.03 passes the stop time, and the
    // run ends there, as the step is not shortened.
    EXPECT_NEAR(times.back(), 1.02, 1e-12);
}

TEST(RunSetup, anEmptyRunHasOnePoint) {
    RunOfModel run(pendulumModel());
    run.experiment.StartTime = run.experiment.StopTime = 3;
    EXPECT_EQ(run.simulate(), RunStatus::ended);
    EXPECT_EQ(run.times(), std::vector<double>{3});
}

TEST(RunSetup, refusesWhatTheMethodCannotDo) {
    RunOfModel run(ballModel);
    // The ball has two indicator signals for its state events, and this method takes none, so
    // prepare must refuse it.
    run.experiment.Algorithm = 5;
    EXPECT_FALSE(run.prepare());
    EXPECT_TRUE(run.says("indicator signals NZ = 2 is not zero")) << run.messages;
}

// A negative scale asks for an absolute tolerance.
TEST(RunSetup, scalesStates) {
    RunOfModel run(pendulumModel());
    run.run.xScale = {-0.5, 2};
    ASSERT_TRUE(run.prepare());
    EXPECT_EQ(run.run.core.RTOL, (std::vector<double>{0, 1e-8}));
    // The start value 1.5 is divided by the size of the scale without its sign, 1.5 / 0.5 = 3. The
    // rows hold unscaled states again, so the final angle is the usual one.
    EXPECT_EQ(run.run.core.Y, (std::vector<double>{3, 0}));
    EXPECT_EQ(run.goOn(), RunStatus::ended);
    EXPECT_NEAR(run.run.row.X()[0], -1.3662900, 1e-6);
}
