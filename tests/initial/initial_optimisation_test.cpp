#include "dsmodel/model_error.h"
#include "dsmodel/relations.h"
#include "initial/start_of_model.h"
#include <cmath>
#include <gtest/gtest.h>

TEST(InitialOptimisation, MeetsEquationsNearDesiredValues) {
    Start start(inputsModel);
    start.set("x", wanted, 2, 1);
    start.set("u1", wanted, 2, 1);
    start.set("der(x)", fixed, 0);
    ASSERT_EQ(start.compute(), 0) << start.messages;
    EXPECT_NEAR(start.value("x"), 2.307692, 1e-4);
    EXPECT_NEAR(start.value("u1"), 1.538462, 1e-4);
    EXPECT_TRUE(start.run.timeEventPending);
    EXPECT_EQ(start.run.nextTimeEvent, 1.5);
    EXPECT_TRUE(start.says("... solving initial value problem via optimization with\n"
                           "    2 tuners and 1 equality constraints (tolerance=1.000000e-08).\n"));
}

TEST(InitialOptimisation, BringsOutputsNearDesiredValues) {
    written = [](ModelCallArguments& call) {
        call.F[0] = 1;
        call.Y[0] = call.X[0] * call.X[0];
    };
    Start start(writtenModel);
    start.set("x", unknown, 1);
    start.set("y", wanted, 9, 1);
    ASSERT_EQ(start.compute(true), 0) << start.messages;
    EXPECT_NEAR(start.value("x"), 3, 1e-3);
    EXPECT_NEAR(start.value("y"), 9, 1e-3);
    EXPECT_EQ(find(start.input, "y").kind, unknown);
    EXPECT_EQ(find(start.input, "y").weight, 0);
}

// x = p, both near their desired values 1 and 2
TEST(InitialOptimisation, StaysInTheRanges) {
    const double open = 1e31;
    const struct {
        const char* limited;
        double min, max, expected;
    } cases[] = {
        {"x", 0, 0, 1.2},      {"x", -10, 10, 1.2},    {"p", 1.5, 10, 1.5},
        {"p", 1.5, open, 1.5}, {"x", -open, 1.1, 1.1}, {"x", -open, open, 1.2},
    };
    written = [](ModelCallArguments& call) { call.F[0] = call.X[0] - call.DP[0]; };
    for (const auto& c : cases) {
        Start start(writtenModel);
        start.set("x", wanted, 1, 1);
        start.set("p", wanted, 2, 1);
        start.set("der(x)", fixed, 0);
        find(start.input, c.limited).min = c.min;
        find(start.input, c.limited).max = c.max;
        EXPECT_EQ(start.compute(), 0) << c.min << start.messages;
        EXPECT_NEAR(start.value("x"), c.expected, 1e-4) << c.min;
        EXPECT_NEAR(start.value("p"), c.expected, 1e-4) << c.min;
        EXPECT_FALSE(start.says("Calculated value")) << c.min << start.messages;
    }
}

// Without the limit x would be 2.31.
TEST(InitialOptimisation, NeverEndsWhereTheModelFails) {
    static double highest;
    written = [](ModelCallArguments& call) {
        if (call.X[0] > highest) modelError("x is too large");
        call.F[0] = -2 * call.X[0] + 3 * call.DP[0];
    };
    for (highest = 2; highest < 2.4; highest += 0.02) {
        Start start(writtenModel);
        start.set("x", wanted, 2, 1);
        start.set("p", wanted, 2, 1);
        start.set("der(x)", fixed, 0);
        const int result = start.compute();
        EXPECT_EQ(start.says("SOLUTION TO INITIAL VALUE PROBLEM NOT FOUND\n"), result != 0) << highest;
        if (result) continue;
        EXPECT_LE(start.value("x"), highest);
        EXPECT_NEAR(start.value("der(x)"), 0, 1e-6) << highest;
    }
}

// Newton's method goes round in circles.
TEST(InitialOptimisation, TakesOverFromTheEquations) {
    written = [](ModelCallArguments& call) {
        const double x = call.X[0];
        call.F[0] = x * x * x - 2 * x + 2;
        call.Y[0] = call.DP[0];
    };
    Start start(writtenModel);
    start.set("x", unknown, 0);
    start.set("p", unknown, 1);
    start.set("der(x)", fixed, 0);
    start.set("y", fixed, 0);
    EXPECT_EQ(start.compute(), 0);
    EXPECT_TRUE(start.says("NON LINEAR SOLVER FAILED TRYING OPTIMIZATION ROUTINE\n")) << start.messages;
    EXPECT_NEAR(start.value("x"), -1.7692924, 1e-6);
}

TEST(InitialOptimisation, DoesNotInventSolutions) {
    const struct {
        const char* what;
        std::function<void(ModelCallArguments&)> equations;
    } cases[] = {
        {"never zero", [](ModelCallArguments& call) { call.F[0] = call.X[0] * call.X[0] + 1; }},
        {"a jump", [](ModelCallArguments& call) { call.F[0] = call.X[0] - (call.X[0] > 1 ? 0 : 2); }},
        {"no number", [](ModelCallArguments& call) { call.F[0] = std::sqrt(-1 - call.X[0] * call.X[0]); }},
    };
    for (const auto& c : cases) {
        written = c.equations;
        Start start(writtenModel);
        start.set("x", unknown, 0);
        start.set("der(x)", fixed, 0);
        EXPECT_NE(start.compute(), 0) << c.what;
        EXPECT_TRUE(start.says("SOLUTION TO INITIAL VALUE PROBLEM NOT FOUND\n")) << c.what << start.messages;
    }
}

// Each event moves the solution to the other side of the next one.
TEST(InitialOptimisation, EventsWithoutEnd) {
    double solution = 1;
    written = [&](ModelCallArguments& call) {
        const bool above = relation(call, 1, call.X[0], Is::greater, 0, "x > 0", "(x)-(0)");
        if (call.demandLevel == Demand::event) solution = above ? -1 : 1;
        call.F[0] = call.X[0] - solution;
    };
    Start start(writtenModel);
    start.set("x", unknown, -0.5);
    start.set("der(x)", fixed, 0);
    EXPECT_EQ(start.compute(), -1);
    EXPECT_TRUE(start.says("The events at the solution do not come to an end.\n")) << start.messages;
}
