#include "instance/hosted_model.h"
#include "simulation/method_registry.h"
#include <cmath>

using testing::Message;

TEST(InstanceSteps, leadABallToItsLastPoint) {
    for (int method : {4, 8}) {
        for (int suppress : {0, 1}) {
            SCOPED_TRACE(Message() << "method " << method << " suppress " << suppress);
            HostedModel ball(ballModel, method, suppress);
            ball.setExperiment({.StopTime = 2, .Tolerance = 1e-8, .Algorithm = method});
            ball.stepTo(2);
            EXPECT_NEAR(ball.get("h"), 0.2607417, 1e-6);
            EXPECT_NEAR(ball.get("v"), -0.1658691, 1e-6);
            for (int i = 0; i < 3; i++) EXPECT_EQ(simApiDoStep(ball.instance, 0.1), StepAnswer::ended);
            EXPECT_EQ(ball.errors, "");
        }
    }
}

TEST(InstanceSteps, passATimeEventOnce) {
    const struct {
        double tOn, x;
    } cases[] = {{0.25, 0.7768698}, {0.3, 0.7534030}};
    for (const auto& c : cases) {
        for (int suppress : {0, 1}) {
            SCOPED_TRACE(Message() << "tOn " << c.tOn << " suppress " << suppress);
            HostedModel model(inputsModel, 4, suppress);
            model.set("tOn", c.tOn);
            model.stepTo(1);
            EXPECT_NEAR(model.get("x"), c.x, 1e-6);
            EXPECT_EQ(model.instance->run.counters.nTimeEvents, 1);
        }
    }
}

TEST(InstanceSteps, takeValuesOfTheHost) {
    const struct {
        const ModelDescription& model;
        const char* name;
        double at, value, x;
    } cases[] = {{inputsModel, "u1", 0.5, 2, 1.8963617},
                 {inputsModel, "x", 0.5, 1, 0.3678794},
                 {inputsModel, "tOn", 0.5, 0.75, 1 - std::exp(-0.5)},
                 {gateModel, "u", 0.5, 1, 0.5},
                 {gateModel, "u", 0, 1, 1},
                 {inputsModel, "x", 0, 1, std::exp(-2)}};
    for (const auto& c : cases) {
        for (int method : {4, 5, 8}) {
            if (method == 5 && &c.model == &gateModel) continue;    // finds no state events
            SCOPED_TRACE(Message() << c.name << " at " << c.at << " method " << method);
            HostedModel model(c.model, method);
            ASSERT_TRUE(simApiInitialize(model.instance)) << model.errors;
            model.stepTo(c.at);
            model.set(c.name, c.value);
            model.stepTo(1);
            EXPECT_NEAR(model.get("x"), c.x, 1e-6);
        }
    }
}
