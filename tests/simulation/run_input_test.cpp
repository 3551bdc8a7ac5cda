/*
 * Checks the way of the run's input between a SimInput and the shared instance.
 * simInputFromInstance makes a copy, so changes to it reach the run only through a call such as
 * simInputApply or simInputSignals, and after a run simInputFinalValues turns it into the input of
 * the next one. Entries are looked up by name with find, whose reference lets a test change them
 * in place.
 */
#include "matrixfile/fixtures.h"
#include "models/models.h"
#include "simulation/run_input.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>

TEST(RunInput, GoesIntoTheRunAndBack) {
    RunOfModel run(pendulumModel());
    SimInput input = simInputFromInstance();
    EXPECT_EQ(find(input, "rod.phi").value, 1.5);
    EXPECT_EQ(find(input, "g").value, 9.81);
    EXPECT_EQ(input.descriptions.back(), "steel");

    find(input, "rod.phi").value = 0.25;
    find(input, "rod.length").value = 2;
    find(input, "rod.der(w)").value = 7;
    find(input, "g").kind = InitialKind::free;
    input.descriptions.back() = "wood";
    input.experiment.StopTime = 3;
    input.method.nt = 5;
    input.output.lu = 0;
    input.tgrid = {1, 2};
    simInputApply(input);
    EXPECT_EQ(run.run.x0, (std::vector{0.25, 0.0}));
    EXPECT_EQ(run.run.xd0, (std::vector{0.0, 7.0}));
    EXPECT_EQ(blockVectors().DP, (std::vector{9.81, 2.0}));
    EXPECT_EQ(blockVectors().strings, std::vector<std::string>{"wood"});
    EXPECT_EQ(run.run.tgrid, (std::vector{1.0, 2.0}));

    SimInput back = simInputFromInstance();
    EXPECT_EQ(back.experiment, input.experiment);
    EXPECT_EQ(back.method, input.method);
    EXPECT_EQ(back.output, input.output);
    EXPECT_EQ(back.tgrid, input.tgrid);
    EXPECT_EQ(back.descriptions, input.descriptions);
    EXPECT_EQ(find(back, "g").kind, InitialKind::free);
    EXPECT_EQ(find(back, "rod.phi").value, 0.25);
}

TEST(RunInput, InputsComeFromStartValuesOrAFile) {
    store("u.txt", "#1\nchar Aclass(3,11)\nAtrajectory\n1.0\n\nchar names(2,4)\nTime\nu1\n"
                   "double data(6,2)\n0 0\n1 1\n1 5\n2 6\n2 7\n3 8\n");
    RunOfModel run(inputsModel);
    SimInput input = simInputFromInstance();
    find(input, "u1").value = 20;
    find(input, "u2").value = 30;
    bool indexAbscissa = true;
    const std::vector<double>& row = run.run.row.values;
    // The two inputs are at places 2 and 3 of the row. The lambda copies them anew at each call,
    // so it shows what the last simInputSignals has written.
    const auto inputs = [&] { return std::vector(&row[2], &row[4]); };
    EXPECT_EQ(simInputSignals(input, "none.txt", false, indexAbscissa), 0);
    EXPECT_EQ(inputs(), (std::vector{20.0, 30.0}));
    EXPECT_FALSE(run.run.inputEventPending);
    EXPECT_FALSE(indexAbscissa);

    EXPECT_EQ(simInputSignals(input, "u.txt", false, indexAbscissa), 0);
    // The file has only u1, whose value at 0 replaces the 20, while u2 keeps its start value. The
    // next event is the first time that occurs twice in the file, 1, where u1 jumps to 5.
    EXPECT_EQ(inputs(), (std::vector{0.0, 30.0}));
    EXPECT_TRUE(run.run.inputEventPending);
    EXPECT_EQ(run.run.nextInputEvent, 1);

    // A run over given times starts with the first of them.
    run.method.grid = 2;
    run.run.tgrid = {1.5, 3};
    EXPECT_EQ(simInputSignals(input, "u.txt", false, indexAbscissa), 0);
    // Halfway from 5 at 1 to 6 at 2. The jump at 1 is over, so the one at 2 is next.
    EXPECT_EQ(inputs(), (std::vector{5.5, 30.0}));
    EXPECT_EQ(run.run.nextInputEvent, 2);
}

TEST(RunInput, AnotherRunGoesOn) {
    RunOfModel run(ballModel);
    SimInput input = simInputFromInstance();
    run.experiment.StartTime = input.experiment.StartTime = 0.5;
    input.experiment.StopTime = 1;
    ASSERT_EQ(run.simulate(), RunStatus::ended);
    simInputFinalValues(input);
    EXPECT_EQ(input.experiment.StartTime, 1);
    // The next run starts where this one ended and is as long, 0.5.
    EXPECT_EQ(input.experiment.StopTime, 1.5);
    const double h = run.run.row.X()[0];
    EXPECT_NE(h, 1);
    for (const char* name : {"h", "height"}) {
        EXPECT_EQ(find(input, name).value, h);
        EXPECT_EQ(find(input, name).kind, InitialKind::continuing);
    }
    EXPECT_EQ(find(input, "der(v)").value, -9.81);
    EXPECT_EQ(find(input, "mass").value, 0.25);
    EXPECT_EQ(find(input, "g").kind, InitialKind::fixed);

    // Given times move along.
    input.method.grid = 2;
    input.tgrid = {-1, 0, 2};
    simInputFinalValues(input);
    // The times move by 2, so that the first of them, -1, comes to the end of the run at 1 and
    // their distances remain.
    EXPECT_EQ(input.tgrid, (std::vector{1.0, 2.0, 4.0}));
}

TEST(RunInput, NegativeNominalValuesMeanAbsoluteErrors) {
    RunOfModel run(ballModel);
    SimInput input = simInputFromInstance();
    find(input, "v").nominal = -3;
    dsinStateScales(input, run.run.xScale.data());
    // Done twice, because a second call must not turn the sign back. The negative scale then leads
    // to a relative tolerance of 0 for v.
    for (int twice = 0; twice < 2; twice++) simFixStateScaleSigns(input);
    EXPECT_EQ(run.run.xScale, (std::vector{1.0, -3.0}));
    ASSERT_TRUE(run.prepare());
    EXPECT_EQ(run.run.core.RTOL, (std::vector{1e-8, 0.0}));
}
