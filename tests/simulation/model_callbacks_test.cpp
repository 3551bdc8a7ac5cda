/*
 * Calls the functions that the integrator gets from the driver directly, without an integrator.
 * After prepare they stand in run.callbacks, and they translate between the scaled states of the
 * integrator and those of the model. The tests check this scaling, the reuse of an evaluation and
 * the grouping of Jacobian columns.
 */
#include "models/models.h"
#include "models/record_flags.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>

// x1' = -500.5 x1 + 499.5 x2, and the same the other way round.
TEST(ModelCallbacks, scaleTheModel) {
    RunOfModel run(stiffModel);
    run.run.xScale = {2, 10};
    ASSERT_TRUE(run.prepare());
    const CoreCallbacks& model = run.run.callbacks;
    const double Y[] = {3, 0.5}, YP[] = {7, 8};    // x = {6, 5}
    double F[2], DELTA[2], PD[4];
    EXPECT_EQ(model.F(Purpose::step, 0.25, Y, F), Evaluation::done);
    // States are multiplied by their scales on the way in, derivatives divided by them on the way
    // out: -505.5 / 2 = -252.75.
    EXPECT_DOUBLE_EQ(F[0], (-500.5 * 6 + 499.5 * 5) / 2);
    EXPECT_DOUBLE_EQ(F[1], (499.5 * 6 - 500.5 * 5) / 10);
    EXPECT_EQ(model.RES(Purpose::jacobian, 0.25, Y, YP, DELTA), Evaluation::done);
    EXPECT_DOUBLE_EQ(DELTA[0], F[0] - 7);
    EXPECT_DOUBLE_EQ(DELTA[1], F[1] - 8);
    EXPECT_EQ(model.JAC(0.25, Y, YP, 3, PD, 2), Evaluation::done);
    // Stored column by column. An element is multiplied by the scale of its column and divided by
    // that of its row, 499.5 * 2 / 10 = 99.9, and the factor 3 of YP is taken off the diagonal.
    const double expected[] = {-500.5 - 3, 499.5 * 2 / 10, 499.5 * 10 / 2, -500.5 - 3};
    for (int i = 0; i < 4; i++) EXPECT_DOUBLE_EQ(PD[i], expected[i]);
    EXPECT_EQ(run.run.counters.nFEvals, 1);
    EXPECT_EQ(run.run.counters.nAllFEvals, 2);
}

// At one point the model is evaluated once, whatever is asked of it.
TEST(ModelCallbacks, evaluateOnlyNewPoints) {
    static int evaluations;
    ModelDescription model = ballModel;
    model.equations = [](ModelCallArguments& call) {
        evaluations++;
        ballModel.equations(call);
    };
    RunOfModel run(model);
    ASSERT_TRUE(run.prepare());
    const CoreCallbacks& callbacks = run.run.callbacks;
    double values[2];
    const struct {
        double T, h;
        int evaluations;
    } points[] = {{0.1, 1, 1}, {0.1, 1, 0}, {0.1, 2, 1}, {0.2, 2, 1}};
    for (const auto& p : points) {
        const double Y[] = {p.h, 0};
        evaluations = 0;
        callbacks.F(Purpose::step, p.T, Y, values);
        EXPECT_EQ(evaluations, p.evaluations) << p.T << ' ' << p.h;
    }
}

static std::span<const ModelVariableRecord> threeStates() {
    static const ModelVariableRecord records[] = {
        {Flags::state, "a", "", 1, 0, 0, 0, 0}, {Flags::derivative, "der(a)", "", 0, 0, 0, 0, 0},
        {Flags::state, "b", "", 1, 0, 0, 0, 1}, {Flags::derivative, "der(b)", "", 0, 0, 0, 0, 1},
        {Flags::state, "c", "", 1, 0, 0, 0, 2}, {Flags::derivative, "der(c)", "", 0, 0, 0, 0, 2},
    };
    return records;
}

TEST(ModelCallbacks, groupStatesWithoutACommonDerivative) {
    static const std::vector<int> effects[] = {{0, 1}, {1}, {2}};
    RunOfModel run(
        {.variables = threeStates, .equations = [](ModelCallArguments&) {}, .stateEffects = effects});
    ASSERT_TRUE(run.prepare());
    const ColumnGroups* groups = run.run.callbacks.columnGroups;
    ASSERT_TRUE(groups);
    // States 0 and 1 both act on derivative 1 and must be varied separately, while 2 can join 0.
    // rowColumn names for each group the state behind a derivative's change, or -1 if there is
    // none.
    EXPECT_EQ(groups->columns, (std::vector<std::vector<int>>{{0, 2}, {1}}));
    EXPECT_EQ(groups->rowColumn, (std::vector<std::vector<int>>{{0, 0, 2}, {-1, 1, -1}}));
}
