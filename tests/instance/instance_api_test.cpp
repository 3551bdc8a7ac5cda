#include "driver/run_control.h"
#include "instance/hosted_model.h"
#include "instance/instance_services.h"
#include "instance/snapshot.h"
#include "trajectory/trajectory.h"
#include <cmath>
#include <filesystem>
#include <fstream>

using testing::Message;

static size_t openFiles() {
    using std::filesystem::directory_iterator;
    return std::distance(directory_iterator("/proc/self/fd"), directory_iterator());
}
static bool hasCurrentInstance() { return &simInstance() != &simInstanceOfProgram(); }

TEST(InstanceApi, readsWhatItHasWritten) {
    {
        HostedModel writer(inputsModel);
        writer.set("u1", 2);
        ASSERT_EQ(simApiWriteInput(writer.instance, "start.txt"), 1) << writer.errors;
        writer.stepTo(0.5);
        ASSERT_EQ(simApiWriteInput(writer.instance, "middle.txt"), 1) << writer.errors;
        writer.stepTo(1);
        EXPECT_NEAR(writer.get("x"), 2.5939942, 1e-6);
    }
    for (const char* path : {"start.txt", "middle.txt"}) {
        for (int suppress : {0, 1}) {
            SCOPED_TRACE(Message() << path << " suppress " << suppress);
            HostedModel reader(inputsModel, 8, suppress);
            reader.instance->host.recordHook = [](SimInput& record) { record.experiment.StopTime = 1; };
            ASSERT_EQ(simApiReadInput(reader.instance, path), 1) << reader.errors;
            ExperimentValues experiment;
            simApiGetExperiment(experiment, reader.instance);
            EXPECT_EQ(experiment.Algorithm, 4);
            EXPECT_EQ(simApiAdvanceTo(reader.instance, 1), StepAnswer::reached);
            EXPECT_NEAR(reader.get("x"), 2.5939942, 1e-6);
        }
    }
}

TEST(InstanceApi, appliesCommandsAtTheNextEvent) {
    runctlSetLineCallback(runctlApplyCommands);
    HostedModel ball(ballModel, 4, 0, nullptr, 2);
    ball.setExperiment({.StopTime = 2, .nInterval = 20, .Tolerance = 1e-8, .Algorithm = 4});
    // Each bounce leaves another part of the speed, sqrt(2 g) at first.
    const double speed = std::sqrt(2 * 9.81);
    ball.stepTo(0.3);
    runctlWriteFile("request.", "set 7l e 0.5");
    ball.stepTo(0.5);
    EXPECT_NEAR(ball.get("v"), 0.5 * speed - 9.81 * (0.5 - speed / 9.81), 1e-6);
    runctlWriteFile("request.", "set 8l e 0.25");
    ball.stepTo(1);
    EXPECT_NEAR(ball.get("v"), 0.125 * speed - 9.81 * (1 - 2 * speed / 9.81), 1e-6);
    EXPECT_EQ(ball.messages.find("Ignoring"), std::string::npos) << ball.messages;
    runctlSetLineCallback({});
}

TEST(InstanceApi, startsWithTheTextsOfTheHost) {
    HostedModel model(pendulumModel()), reader(pendulumModel());
    EXPECT_EQ(instSetString(model.instance, Category::stringParameter, 0, "brass"), 1);
    EXPECT_EQ(simApiInitialize(model.instance), 1);
    ASSERT_EQ(simApiWriteInput(model.instance, "brass.txt"), 1);
    ASSERT_EQ(simApiReadInput(reader.instance, "brass.txt"), 1);
    for (SimInstance* instance : {model.instance, reader.instance})
        EXPECT_STREQ(instGetString(instance, Category::stringParameter, 0), "brass");
}

TEST(InstanceApi, leavesNothingOpen) {
    const size_t before = openFiles();
    {
        HostedModel model(inputsModel, 4, 0, "result.mat");
        EXPECT_EQ(simApiReadInput(model.instance, "missing.txt"), 0);
        EXPECT_NE(model.errors, "");
    }
    EXPECT_EQ(openFiles(), before);
    {
        // The method finds no state events, which shows only after the file is open.
        HostedModel model(ballModel, 1, 0, "result.mat");
        const size_t without = openFiles();
        for (int i = 0; i < 2; i++) EXPECT_EQ(simApiInitialize(model.instance), 0);
        EXPECT_EQ(openFiles(), without);
    }
    {
        HostedModel model(ballModel, 4, 0, "result.mat");
        model.stepTo(0.5);
        int flag = 1;
        EXPECT_EQ(simApiTerminate(model.instance, flag), 1);
        EXPECT_EQ(flag, 1);
        EXPECT_EQ(openFiles(), before);
        model.messages.clear();
        simApiFree(std::exchange(model.instance, nullptr), 1);
        EXPECT_EQ(model.messages.find("terminal section"), std::string::npos) << model.messages;
    }
    EXPECT_EQ(openFiles(), before);
    EXPECT_FALSE(hasCurrentInstance());
}

TEST(InstanceApi, leavesAResultToTheRunThatWritesIt) {
    HostedModel first(ballModel, 4, 0, "result.mat"), second(ballModel, 4, 0, "result.mat");
    std::ofstream("success.") << "Finished\n";
    first.stepTo(0.5);
    EXPECT_FALSE(std::filesystem::exists("success."));
    EXPECT_EQ(simApiInitialize(second.instance), 0);
    EXPECT_NE(second.errors.find("File \"result.mat\" is being written by another run.\n"),
              std::string::npos);
    int flag = 1;
    simApiTerminate(first.instance, flag);
    EXPECT_EQ(simApiInitialize(second.instance), 1);
}

TEST(InstanceApi, startsAnewAfterATermination) {
    const auto run = [](HostedModel& model) {
        model.setExperiment({.StopTime = 2, .nInterval = 7, .Tolerance = 1e-6, .Algorithm = 8});
        model.stepTo(2);
        return std::array{model.get("h"), model.get("v"), model.get("count")};
    };
    HostedModel fresh(ballModel), used(ballModel);
    used.stepTo(1);
    int flag = 1;
    simApiTerminate(used.instance, flag);
    EXPECT_EQ(run(used), run(fresh));
}

TEST(InstanceApi, keepsInstancesApart) {
    const auto step = [](HostedModel& model) {
        EXPECT_EQ(simApiDoStep(model.instance, 0.1), StepAnswer::reached);
    };
    for (const auto& [model, parameter, state] :
         {std::tuple{&ballModel, "e", "h"}, std::tuple{&pendulumModel(), "rod.length", "rod.phi"},
          std::tuple{&inputsModel, "tOn", "x"}}) {
        SCOPED_TRACE(parameter);
        const double values[] = {0.35, 0.65};
        double alone[2];
        for (int i = 0; i < 2; i++) {
            HostedModel m(*model);
            m.set(parameter, values[i]);
            m.stepTo(1);
            alone[i] = m.get(state);
        }
        HostedModel first(*model), second(*model);
        first.set(parameter, values[0]);
        second.set(parameter, values[1]);
        for (int i = 0; i < 10; i++) {
            step(first);
            step(second);
        }
        EXPECT_EQ(first.get(state), alone[0]);
        EXPECT_EQ(second.get(state), alone[1]);
        EXPECT_NE(alone[0], alone[1]);
    }
}

TEST(InstanceApi, storesTheGridAndTheStepsOfTheHost) {
    {
        HostedModel model(inputsModel, 4, 0, "result.mat");
        model.setExperiment(
            {.StopTime = 1, .Increment = 0.25, .nInterval = 0, .Tolerance = 1e-8, .Algorithm = 4});
        model.stepTo(0.6, 0.2);
        model.set("u1", 1);
        model.stepTo(1, 0.2);
        EXPECT_EQ(model.errors, "");
    }
    const std::unique_ptr<Atrajectory> result = atrajRead("result.mat", MatrixType::doubleMatrix);
    ASSERT_TRUE(result);
    std::vector<double> row(atrajSignalCount(*result)), times;
    for (int i = 0; i < atrajRowCount(*result); i++) {
        ASSERT_EQ(atrajGetRowD(*result, i, row.data()), 0);
        times.push_back(row[0]);
    }
    const std::vector<double> expected{0, 0.2, 0.25, 0.4, 0.5, 0.6, 0.6, 0.75, 0.8, 1, 1};
    ASSERT_EQ(times.size(), expected.size());
    for (size_t i = 0; i < times.size(); i++) EXPECT_NEAR(times[i], expected[i], 1e-6);
}

TEST(InstanceApi, knowsOutputsThatItDoesNotStore) {
    HostedModel model(ballModel);
    OutputSettings output;
    simApiGetOutput(output, model.instance);
    output.ly = output.lw = 0;
    simApiSetOutput(model.instance, output);
    model.stepTo(0.6);
    EXPECT_EQ(model.get("height"), model.get("h"));
    EXPECT_NEAR(model.get("energy"), 0.64 * 0.25 * 9.81, 1e-6);    // after a bounce
}

TEST(InstanceApi, linearizesWhereTheRunIs) {
    HostedModel model(pendulumModel());
    AlinearSystem system;
    ASSERT_EQ(simApiLinearize(model.instance, system), 1) << model.errors;
    EXPECT_NEAR(system.ABCD[1], -0.69393, 1e-4);
    model.stepTo(0.5);
    ASSERT_EQ(simApiLinearize(model.instance, system), 1) << model.errors;
    EXPECT_NEAR(system.ABCD[1], -9.21725, 1e-4);
}

// Before the start, behind the end and after a way back there is none.
TEST(InstanceApi, hasTheJacobianOfTheRun) {
    const struct {
        const ModelDescription& model;
        double atStart, later;
    } cases[] = {{pendulumModel(), -0.69393, -9.21725}, {echoModel, -1, 0}};    // whose past is its start
    for (const auto& c : cases) {
        HostedModel model(c.model);
        FmuStateSlot setUp;
        ASSERT_EQ(getFMUState(model.instance, setUp), 0);
        const auto slope = [&] {    // of the last derivative by the first state
            const int last = model.instance->run.row.NX - 1;
            const ValueReference x = valueReference(Category::state, 0),
                                 xd = valueReference(Category::derivative, last);
            const double seed = 1;
            double result = 0;
            const int status = instDirectionalDerivative(model.instance, {&xd, 1}, {&x, 1}, &seed, &result);
            return status ? std::nan("") : result;
        };
        for (int run = 0; run < 2; run++) {
            EXPECT_TRUE(std::isnan(slope()));
            ASSERT_EQ(simApiInitialize(model.instance), 1);
            EXPECT_NEAR(slope(), c.atStart, 1e-4);
            model.stepTo(0.5);
            EXPECT_NEAR(slope(), c.later, 1e-4);
            int succeeded = 1;
            EXPECT_EQ(simApiTerminate(model.instance, succeeded), 1);
        }
        model.stepTo(0.5);
        EXPECT_EQ(setFMUState(model.instance, setUp.get()), 0);
        EXPECT_TRUE(std::isnan(slope()));
    }
}

TEST(InstanceApi, endsCallsThatFail) {
    HostedModel model(inputsModel);
    ASSERT_EQ(simApiWriteInput(model.instance, "start.txt"), 1);
    model.instance->host.recordHook = [](SimInput&) { throw std::runtime_error("of the host"); };
    EXPECT_THROW(simApiReadInput(model.instance, "start.txt"), std::runtime_error);
    EXPECT_FALSE(hasCurrentInstance());
}

TEST(InstanceApi, doesNothingWithoutAnInstance) {
    ExperimentValues experiment;
    simApiGetExperiment(experiment, nullptr);
    EXPECT_EQ(experiment, (ExperimentValues{.nInterval = 0, .Tolerance = 0, .Algorithm = 0}));
    EXPECT_EQ(simApiFree(nullptr, 1), 2);
    EXPECT_EQ(simApiSetHostPointerA(nullptr, &experiment), nullptr);
    EXPECT_EQ(simApiGetHostPointerB(nullptr), nullptr);
    EXPECT_EQ(simApiDoStep(nullptr, 0.1), StepAnswer::failed);
}

TEST(InstanceApi, choosesInitialKinds) {
    const struct {
        int useDesired, desiredCount, state, output;
    } cases[] = {{0, 0, InitialKind::fixed, InitialKind::free},
                 {1, 0, InitialKind::fixed, InitialKind::free},
                 {0, 1, InitialKind::continuing, InitialKind::free},
                 {1, 1, InitialKind::continuing, InitialKind::continuing}};
    HostedModel model(inputsModel);
    const auto expectKinds = [&](int state, int output) {
        for (const InitialVariable& v : model.instance->signals.initialValues) {
            const bool given = v.category == Category::parameter || v.category == Category::input;
            EXPECT_EQ(v.kind, given ? InitialKind::fixed : v.category == Category::state ? state : output);
        }
    };
    for (const auto& c : cases) {
        EXPECT_EQ(simApiSetInitialKinds(model.instance, c.useDesired, c.desiredCount), 0);
        expectKinds(c.state, c.output);
    }
    simApiInitializeOnly(model.instance);
    EXPECT_EQ(simApiSetInitialKinds(model.instance, 0, 0), 1);
    expectKinds(InitialKind::continuing, InitialKind::continuing);
}

TEST(InstanceApi, convertsTexts) {
    const struct {
        const char* utf8;
        const char16_t* utf16;
    } cases[] = {{"abc", u"abc"},
                 {"\u00e4\u20ac", u"\u00e4\u20ac"},
                 {"a\U0001F600b", u"a\U0001F600b"},
                 {"a\xe2\x82", u"a"}};
    for (const auto& c : cases) EXPECT_EQ(utf8ToUtf16(c.utf8), c.utf16);
}
