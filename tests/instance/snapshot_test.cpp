#include "instance/snapshot.h"
#include "instance/stopping_run.h"
#include "models/models.h"
#include <cmath>

TEST(Snapshots, letARunGoOnAsItDidBefore) {
    const struct {
        const char* name;
        const ModelDescription& model;
        std::vector<int> algorithms;
        double saved, xSaved, x, tolerance;    // the first state at the snapshot and at 0.9
    } cases[] = {                              // One bounce, at sqrt(2 / g).
                 {"ball", ballModel, {4, 8, 9}, 0.4, 1 - 9.81 * 0.08, 0.6026543, 1e-5},
                 {"ball with fixed steps", ballModel, {11, 14}, 0.4, 1 - 9.81 * 0.08, 0.6026543, 0.5},
                 {"echo", echoModel, {4, 8}, 0.6, 0.445, 0.2755, 1e-4},
                 {"inputs", inputsModel, {1, 2, 3, 4, 5, 6, 7, 8, 10, 15}, 0.4, 0, 1 - std::exp(-0.8), 1e-5}};
    for (const auto& c : cases) {
        for (const int algorithm : c.algorithms) {
            SCOPED_TRACE(c.name + std::to_string(algorithm));
            StoppingRun run(c.model, algorithm);
            if (&c.model == &inputsModel) blockVectors().DP[0] = 0.5;    // tOn
            ASSERT_TRUE(run.prepare());
            ASSERT_TRUE(run.reach(c.saved)) << run.messages;
            const FmuStateSlot saved = run.state();
            EXPECT_NEAR(run.run.row.X()[0], c.xSaved, c.tolerance);
            ASSERT_TRUE(run.reach(0.9));
            const FmuStateSlot first = run.state();
            EXPECT_NEAR(run.run.row.X()[0], c.x, c.tolerance);

            EXPECT_EQ(setFMUState(&run.instance, saved.get()), 0);
            EXPECT_TRUE(sameBits(run.state(), saved));
            ASSERT_TRUE(run.reach(0.9));
            EXPECT_TRUE(sameBits(run.state(), first));
        }
    }
}

// Before the first step an integrator has no history, and delays have none before the start.
TEST(Snapshots, leadBackToTheSetUp) {
    StoppingRun run(echoModel, 8);
    const FmuStateSlot setUp = run.state();
    ASSERT_TRUE(run.prepare());
    ASSERT_TRUE(run.reach(0.5));
    const FmuStateSlot first = run.state();
    EXPECT_EQ(setFMUState(&run.instance, setUp.get()), 0);
    EXPECT_TRUE(modelInstance().delays[0].times.empty());
    ASSERT_TRUE(run.prepare());
    ASSERT_TRUE(run.reach(0.5));
    EXPECT_TRUE(sameBits(run.state(), first));
}

TEST(Snapshots, useTheirSlotAgain) {
    StoppingRun run(echoModel, 4);
    ASSERT_TRUE(run.prepare());
    ASSERT_TRUE(run.reach(0.2));
    FmuStateSlot slot = run.state();
    const double* const place = slot->state.reals.data();
    ASSERT_TRUE(run.reach(0.4));
    EXPECT_EQ(getFMUState(&run.instance, slot), 0);
    EXPECT_EQ(slot->state.reals.data(), place);
    EXPECT_TRUE(sameBits(slot, run.state()));

    EXPECT_EQ(freeFMUstate(&run.instance, slot), 0);
    ASSERT_TRUE(slot);
    EXPECT_EQ(slot->state.reals.capacity(), 0);
    EXPECT_EQ(getFMUState(&run.instance, slot), 0);
    EXPECT_TRUE(sameBits(slot, run.state()));
    FmuStateSlot empty;
    EXPECT_EQ(freeFMUstate(&run.instance, empty), 0);
    EXPECT_EQ(setFMUState(&run.instance, nullptr), 0);
}

TEST(Snapshots, belongToOneModel) {
    FmuStateSlot ofBall = StoppingRun(ballModel, 4).state(), ofStiff = StoppingRun(stiffModel, 4).state();
    StoppingRun run(pendulumModel, 4);
    ASSERT_TRUE(run.prepare());
    ASSERT_TRUE(run.reach(0.2));
    const FmuStateSlot before = run.state();
    for (const FmuStateSlot* other : {&ofBall, &ofStiff}) {
        EXPECT_EQ(setFMUState(&run.instance, other->get()), 2);
        EXPECT_TRUE(run.says("setFMUState: Dimension missmatch beween fmuStates")) << run.messages;
        run.takeMessages();
        EXPECT_TRUE(sameBits(run.state(), before));
    }
    FmuStateSlot slot;
    EXPECT_EQ(getFMUState(nullptr, slot), 99);
    EXPECT_TRUE(run.says("getFMUState Fatal error, should not happen")) << run.messages;
}
