/*
 * Runs a small model whose toggle is asked to switch on every pass that opens level 3, and checks
 * when its state flips. The callbacks of the description stand at namespace scope and cannot
 * capture the model, so they reach it through a pointer that the test sets before the run is
 * built.
 */
#include "controllers/toggle.h"
#include "dsmodel/component_vectors.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>

namespace {

// A toggle that may switch at any time.
struct ToggleModel {
    Declarations declarations;
    Toggle toggle{"toggle", parameter(0.05), {1, 2}};
    ComponentVectors vectors{declarations};
    // Members are initialized in this order, so the toggle exists before the vectors and records
    // are made.
    std::vector<ModelVariableRecord> records = vectors.records();

    void pass(ModelCallArguments& call) {
        if (openNewParameters(call)) toggle.dependentParameters();
        if (openLevel(call, 2)) {
            toggle.read();
            toggle.changeStates();
        }
        if (openLevel(call, 3)) toggle.change(true, true);
        modelPreUpdate(call, SectionEnd::simulation);
    }
};
ToggleModel* model = nullptr;

const ModelDescription description{
    .variables = [] { return std::span<const ModelVariableRecord>(model->records); },
    .equations =
        [](ModelCallArguments& call) {
            model->vectors.run(call, [&] { sections(call, [&] { model->pass(call); }); });
        },
    .relations = 2,
    .whenClauses = 2};

}    // namespace

TEST(Toggle, DwellsAndWaitsBeforeItChanges) {
    ToggleModel toggles;
    model = &toggles;
    RunOfModel run(description);
    run.experiment.StopTime = 0.21;
    ASSERT_TRUE(run.prepare()) << run.messages;
    std::vector<double> changes;
    bool wasOn = false;
    RunStatus status;
    while ((status = aadsbs()) == RunStatus::outputPoint) {
        if (toggles.toggle.isOn != wasOn) changes.push_back(run.run.core.T);
        wasOn = toggles.toggle.isOn;
    }
    EXPECT_EQ(status, RunStatus::ended) << run.messages;
    // Starting off, the toggle goes on 0.051 after the start or the last change and off 0.050
    // after that: 0.051, 0.101, 0.152, 0.202.
    const double expected[] = {0.051, 0.101, 0.152, 0.202};
    ASSERT_EQ(changes.size(), std::size(expected));
    for (int i = 0; i < 4; i++) EXPECT_NEAR(changes[i], expected[i], 1e-6);
    run.instance.log.messageCallback = {};
}
