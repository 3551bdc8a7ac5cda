/*
 * Checks that several SimInstances in one process keep their model state apart although the model
 * works on one shared block. Each turn of an instance puts its own state in place, and what it
 * left there must be back at its next turn. Parameters, start values and external objects of a
 * model are tried in this way.
 */
#include "instance/model_state.h"
#include "instance/stopping_run.h"
#include "models/models.h"

static double lastX(StoppingRun& run) {
    EXPECT_TRUE(run.reach(0.9)) << run.messages;
    return run.run.row.X()[0];
}

// Two instances advance in turn, each as if it were alone. The model's parameters stay at one place.
TEST(ModelStates, goWithTheirInstance) {
    const struct {
        const ModelDescription& model;
        int parameter;    // -1: none, the start differs
    } cases[] = {{ballModel, 1}, {inputsModel, 0}, {echoModel, -1}, {pendulumModel(), 0}};
    for (const auto& c : cases) {
        SimInstance instances[2];
        std::unique_ptr<StoppingRun> runs[2];
        double alone[2];
        const double* parameters = nullptr;
        const auto start = [&](int i) {
            auto run = std::make_unique<StoppingRun>(c.model, 4);
            if (c.parameter >= 0)
                blockVectors().DP[c.parameter] = i ? 0.7 : 0.3;
            else
                run->run.x0[0] = i ? 2 : 1;
            EXPECT_TRUE(run->prepare());
            return run;
        };
        // The expected end values come from runs that follow each other, each gone before the next
        // one starts.
        for (int i : {0, 1}) alone[i] = lastX(*start(i));
        for (int i : {0, 1}) {
            const InstanceInUse inUse(instances[i]);
            runs[i] = start(i);
        }
        for (int step = 1; step <= 9; step++) {
            for (int i : {0, 1}) {
                const InstanceInUse inUse(instances[i]);
                EXPECT_TRUE(runs[i]->reach(0.1 * step));
                // The address seen in the first turn must hold in all later ones, so a change of
                // instance moves contents and not the block.
                if (!parameters) parameters = blockVectors().DP.data();
                EXPECT_EQ(blockVectors().DP.data(), parameters);
            }
        }
        // If both ended alike, mixed-up states would go unnoticed in the next check.
        EXPECT_NE(alone[0], alone[1]);
        for (int i : {0, 1}) EXPECT_EQ(runs[i]->run.row.X()[0], alone[i]);
        for (SimInstance& instance : instances) simFreeModelState(instance);
    }
}

static int destroyed = 0;

TEST(ModelStates, keepExternalObjectsApart) {
    destroyed = 0;
    const auto create = [](int& object) {
        // The deleter adds the number of its object, so the sum tells which one was destroyed: 1
        // after first is freed while second is in place, 3 after both.
        modelExternalObjects().assign(1, {&object, [](void* o) { destroyed += *static_cast<int*>(o); }});
    };
    int one = 1, two = 2;
    SimInstance first, second;
    simPlaceModelState(first);
    create(one);
    simPlaceModelState(second);
    EXPECT_TRUE(modelExternalObjects().empty());
    create(two);
    simFreeModelState(first);
    EXPECT_EQ(destroyed, 1);
    simPlaceModelState(second);
    EXPECT_EQ(modelExternalObjects()[0].object, &two);
    simFreeModelState(second);
    EXPECT_EQ(destroyed, 3);
}
