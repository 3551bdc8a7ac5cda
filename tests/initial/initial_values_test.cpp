#include "dsmodel/model_error.h"
#include "dsmodel/relations.h"
#include "dsmodel/termination.h"
#include "initial/start_of_model.h"
#include "matrixfile/fixtures.h"
#include <cmath>
#include <gtest/gtest.h>
#include <numbers>

TEST(InitialValues, NothingToSolve) {
    written = [](ModelCallArguments& call) {
        call.F[0] = call.DP[0] * call.X[0];
        call.Y[0] = 7;
    };
    Start start(writtenModel);
    start.set("p", fixed, 3);
    start.set("x", fixed, 5);
    start.set("y", wanted, 100);    // plays no part without tuners
    start.set("c", unknown, 0.75);
    ASSERT_EQ(start.compute(), 0) << start.messages;
    EXPECT_EQ(start.messages, "");
    EXPECT_EQ(start.value("der(x)"), 15);
    EXPECT_EQ(start.value("y"), 7);
    EXPECT_EQ(start.value("c"), 0.75);
    EXPECT_EQ(start.run.row.W()[0], 0.75);
    EXPECT_EQ(start.run.xScale[0], 4);
    EXPECT_EQ(find(start.input, "y").kind, wanted);
}

TEST(InitialValues, EquilibriumOfThePendulum) {
    Start start(pendulumModel());
    start.set("rod.phi", unknown, 3);
    start.set("rod.der(w)", fixed, 0);
    ASSERT_EQ(start.compute(true), 0) << start.messages;
    EXPECT_NEAR(start.value("rod.phi"), std::numbers::pi, 1e-7);
    EXPECT_NEAR(start.run.x0[0], std::numbers::pi, 1e-7);
    EXPECT_EQ(find(start.input, "rod.phi").kind, fixed);
    EXPECT_EQ(find(start.input, "rod.der(w)").kind, unknown);
    EXPECT_TRUE(start.says("... solving initial value problem with non-linear equation solver\n"
                           "    (1 non-linear equations, tolerance=1.000000e-08).\n"));
    EXPECT_TRUE(start.says("... initial value problem successfully solved with "));
}

// Where x is precise enough, the derivative is still far from 0.
TEST(InitialValues, SteepEquations) {
    written = [](ModelCallArguments& call) { call.F[0] = 1e7 * (std::exp(call.X[0]) - 2); };
    Start start(writtenModel);
    start.input.experiment.Tolerance = 1e-3;
    start.set("x", unknown, 1);
    start.set("der(x)", fixed, 0);
    ASSERT_EQ(start.compute(), 0) << start.messages;
    EXPECT_NEAR(start.value("x"), std::numbers::ln2, 1e-9);
    EXPECT_TRUE(start.says("... initial value problem successfully solved with ")) << start.messages;
}

TEST(InitialValues, AHostKeepsItsTable) {
    Start start(pendulumModel());
    start.set("rod.phi", unknown, 3);
    start.set("rod.der(w)", fixed, 0);
    simInputApply(start.input);
    ASSERT_EQ(ivpSolve(start.input, true, true), 0);
    EXPECT_EQ(start.value("rod.phi"), 3);
    EXPECT_EQ(find(start.input, "rod.phi").kind, unknown);
    EXPECT_NEAR(start.run.x0[0], std::numbers::pi, 1e-7);
}

TEST(InitialValues, EventsOnTheWay) {
    Start start(relayModel);
    start.set("x", unknown, 0);
    start.set("der(x)", fixed, 0);
    ASSERT_EQ(start.compute(), 0) << start.messages;
    EXPECT_NEAR(start.value("x"), 3, 1e-7);
    EXPECT_TRUE(start.says("Handling event during initialization\n"));
}

TEST(InitialValues, Ranges) {
    const struct {
        const char* what;
        int kind;
        double value;
        int result;
        double moved;
        const char* message;
    } cases[] = {
        {"inside", fixed, 10, 0, 10, ""},
        {"a little below", fixed, 10 - 2e-4, 0, 10, "Moving into range.\n"},
        {"below", fixed, 10 - 8e-4, 1, 10 - 8e-4,
         "Initial value x = 9.999200e+00 is not in the\ndefined range"},
        {"a little above", fixed, 20 + 2e-4, 0, 20, "Moving into range.\n"},
        {"above", fixed, 21, 1, 21, "defined range 1.000000e+01 ... 2.000000e+01\n"},
        {"no number", fixed, NAN, 1, NAN, "Initial value x = "},
        {"a run that goes on", continuing, 21, 0, 21, "Ignoring the range for continue simulation.\n"},
    };
    written = [](ModelCallArguments& call) { call.F[0] = 1; };
    for (const auto& c : cases) {
        Start start(writtenModel);
        start.set("x", c.kind, c.value);
        find(start.input, "x").min = 10;
        find(start.input, "x").max = 20;
        EXPECT_EQ(start.compute(), c.result) << c.what;
        EXPECT_TRUE(start.says(c.message)) << c.what << start.messages;
        if (c.result) continue;
        EXPECT_EQ(start.run.x0[0], c.moved) << c.what;
        EXPECT_EQ(start.value("x"), c.moved) << c.what;
    }
}

TEST(InitialValues, ResultsOutOfRange) {
    written = [](ModelCallArguments& call) { call.F[0] = call.X[0] - 7; };
    Start start(writtenModel);
    start.set("x", unknown, 1);
    start.set("der(x)", fixed, 0);
    find(start.input, "x").max = 5;
    ASSERT_EQ(start.compute(), 0);
    EXPECT_TRUE(start.says("Calculated value x = 7.000000e+00 is not in the\nrequired range 0.000000e+00 ... "
                           "5.000000e+00\n"));
}

TEST(InitialValues, MoreEquationsThanTuners) {
    Start start(pendulumModel());
    start.set("rod.phi", unknown, 3);
    start.set("rod.der(phi)", fixed, 0);
    start.set("rod.der(w)", fixed, 0);
    EXPECT_EQ(start.compute(), 1);
    EXPECT_TRUE(start.says("       states, parameters and inputs     = 1 (nTuner)\n"
                           "   Number of fixed state derivatives,\n"
                           "       outputs and auxiliary variables   = 2 (nResidue)\n"));
    EXPECT_TRUE(start.says("Fixed are:\n   rod.der(phi)\n   rod.der(w)\n"));
}

TEST(InitialValues, OnlyODEsCanBeSolved) {
    written = [](ModelCallArguments& call) { call.F[0] = call.X[0] - 4; };
    Start start(writtenModel);
    start.run.modelType = 1;
    start.set("x", unknown, 2);
    EXPECT_EQ(start.compute(), 1);
    EXPECT_TRUE(start.says("calculation is stopped\n"));
}

// x' = 0 with events where the model goes on, ends or fails.
TEST(InitialValues, EventsThatDoNotPass) {
    const struct {
        const char* what;
        void (*atEvent)();
        const char* message;
    } cases[] = {
        {"it fails", [] { modelError("The event fails"); }, "The event fails"},
        {"it ends the run", [] { modelTerminate("The end"); }, "Error: Terminate command at starting point."},
    };
    for (const auto& c : cases) {
        written = [&c](ModelCallArguments& call) {
            const bool above = relation(call, 1, call.X[0], Is::greater, 2, "x > 2", "(x)-(2)");
            call.F[0] = call.X[0] - 3;
            if (call.demandLevel == Demand::event && above) c.atEvent();
        };
        Start start(writtenModel);
        start.set("x", unknown, 1);
        start.set("der(x)", fixed, 0);
        EXPECT_EQ(start.compute(), 1) << c.what;
        EXPECT_TRUE(start.says("Handling event during initialization\n")) << c.what;
        EXPECT_TRUE(start.says(c.message)) << c.what << start.messages;
    }
}

// A run that goes on takes its states from the last one, and is not ended where that one ended.
TEST(InitialValues, RunsThatGoOn) {
    written = [](ModelCallArguments& call) {
        call.F[0] = 2 * call.X[0];
        if (call.time == 0) modelTerminate("The end");
    };
    for (const int kind : {fixed, continuing}) {
        Start start(writtenModel);
        start.set("x", kind, 5);
        EXPECT_EQ(start.compute(), kind == continuing ? 0 : 1) << start.messages;
        EXPECT_EQ(start.says("... starting from known values.\n"), kind == continuing);
        EXPECT_EQ(start.says("Ignoring terminate at starting point and continuing simulating."),
                  kind == continuing);
        EXPECT_EQ(start.value("der(x)"), kind == continuing ? 10 : 0);
    }
}

// What follows from a parameter follows a changed one, too. What the last run has found stays.
TEST(InitialValues, RunsThatGoOnWithAnotherParameter) {
    written = [](ModelCallArguments& call) {
        if (openNewParameters(call)) call.W[0] = 10 * call.DP[0];
        if (openInitialEquations(call)) call.Y[0] = call.DP[0];
        call.F[0] = call.W[0];
    };
    Start start(writtenModel);
    start.set("p", fixed, 3);    // it was 2
    start.set("x", continuing, 5);
    start.set("y", continuing, 2);
    start.set("c", continuing, 20);
    ASSERT_EQ(start.compute(), 0) << start.messages;
    EXPECT_EQ(start.value("c"), 30);
    EXPECT_EQ(start.value("der(x)"), 30);
    EXPECT_EQ(start.value("y"), 2);
}

TEST(InitialValues, Tables) {
    written = [](ModelCallArguments& call) { call.F[0] = call.X[0] - 4; };
    Start start(writtenModel);
    start.set("x", unknown, 2);
    start.set("der(x)", fixed, 0);
    start.input.method.debug = Trace::results | Trace::iterations | Trace::debug;
    start.instance.log.messageCallback = {};
    simOpenLog("test", "log.txt");
    ASSERT_EQ(start.compute(), 0);
    simCloseLog(0);
    const std::string log = content("log.txt");
    for (const char* text : {
             "  number of tuners           : 1\n  number of residue equations: 1\n"
             "  number of desired values   : 0\n\n",
             "\n... Magnitude of Tuners for optimization:\ndouble tunerScale(1,1)\n  4   # x\n",
             "(der(x), y):\ndouble fixedOutputPointer(1,1)\n -2   # der(x)\n",
             "\n... model evaluation 1 of initial value calculation:\n"
             "    tuners    values      |tuner-initial| | residues from  residue values\n"
             "    -----------------------------------------------------------------------\n"
             "    x        2.000000e+00   0.000000e+00  |  der(x)         -2.000000e+00\n",
             "\nINITIAL VALUE PROBLEM SUCCESSFULLY SOLVED\n  Solution:\n",
             "    x        4.000000e+00   2.000000e+00  |  der(x)          0.000000e+00\n"
             "  Number of model evaluations                      = 4\n",
         })
        EXPECT_NE(log.find(text), std::string::npos) << text;
}
