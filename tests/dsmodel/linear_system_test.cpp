/*
 * Solves a singular linear system inside a small model, with and without a contradiction between
 * its equations. The test sets the contradiction in the component, and ModelWithVectors evaluates
 * the description, whose functions find the component through Model::present. A Model must
 * therefore exist before the ModelWithVectors that reads its records.
 */
#include "dsmodel/component_vectors.h"
#include "dsmodel/linear_system.h"
#include "dsmodel/model_with_vectors.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "instance/sim_instance.h"
#include <gtest/gtest.h>

namespace {

// Three equations, of which two contradict each other when the test wants it.
struct Equations : Component {
    using Component::Component;
    Real x{"x", "Unknown"}, y{"y", "Unknown"}, z{"z", "Unknown"};
    LinearSystem system{{1, 8}, {&x, &y, &z}};
    double contradiction = 0;

    bool solve(ModelCallArguments& call) {
        // The matrix is symmetric, so it reads the same by rows and by columns.
        const double A[] = {1, 1, 0, 1, 1, 0, 0, 0, 1};    // x + y twice, then z
        return system.solve(call, A, {2, 2 + contradiction, 3});
    }
};

struct Model {
    Model() { present = this; }
    static inline Model* present = nullptr;
    // The order of these members matters: the vectors are built from the declarations, and the
    // records are asked of the vectors.
    Declarations declarations;
    Equations equations{"equations"};
    ComponentVectors vectors{declarations};
    std::vector<ModelVariableRecord> records = vectors.records();
};
const ModelDescription description{
    .variables = [] { return std::span<const ModelVariableRecord>(Model::present->records); },
    .equations =
        [](ModelCallArguments& call) {
            Model* const model = Model::present;
            model->vectors.run(call, [&] {
                sections(call, [&] {
                    // A failed solution leaves before modelPreUpdate, so the section does not end
                    // as if it had succeeded.
                    if (openLevel(call, 1) && !model->equations.solve(call)) return;
                    modelPreUpdate(call, SectionEnd::simulation);
                });
            });
        },
    .nonlinearSystems = 8};

TEST(LinearSystems, TheUserMayLetAContradictionPass) {
    Model model;
    ModelWithVectors run(description);
    EXPECT_EQ(run.evaluate(Demand::initialization), 0);
    EXPECT_NEAR(model.equations.x, 1, 1e-12);    // nothing tells x from y
    EXPECT_NEAR(model.equations.z, 3, 1e-12);

    model.equations.contradiction = 0.5;
    EXPECT_EQ(run.evaluateAnew(Demand::derivatives, 1), Status::modelError);
    run.IUSER.allowSingular = 1;
    EXPECT_EQ(run.evaluateAnew(Demand::derivatives, 1), 0);
    // The equations ask for x + y = 2 and x + y = 2.5. The accepted solution lies halfway, at
    // 2.25, as least squares would have it.
    EXPECT_NEAR(model.equations.x + model.equations.y, 2.25, 1e-12);
}

}    // namespace
