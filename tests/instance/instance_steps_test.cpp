/*
 * Leads models through communication steps as a host does and compares the results with solutions
 * known in closed form or with a second run. HostedModel holds the instance; a test sets values,
 * steps to a time and reads variables, or calls the simApi functions directly to see their
 * answers. A value set between two steps counts from the time already reached, so the order of set
 * and stepTo decides the expected number. Later tests check that questions, snapshots and restored
 * states do not alter the course of a run.
 */
#include "dsmodel/component_vectors.h"
#include "dsmodel/relations.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "instance/hosted_model.h"
#include "instance/instance_services.h"
#include "instance/stopping_run.h"
#include "models/record_flags.h"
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
            // The run has ended at its StopTime of 2, so further steps repeat that answer without
            // an error.
            for (int i = 0; i < 3; i++) EXPECT_EQ(simApiDoStep(ball.instance, 0.1), StepAnswer::ended);
            EXPECT_EQ(ball.errors, "");
        }
    }
}

TEST(InstanceSteps, passATimeEventOnce) {
    // One event lies between two output points, the other on one. From tOn on x' = 2 - 2 x, so
    // x(1) = 1 - exp(-2 (1 - tOn)): for 0.25 that is 1 - exp(-1.5) = 0.7768698.
    const struct { double tOn, x; } cases[] = {{0.25, 0.7768698}, {0.3, 0.7534030}};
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
        // A reference, so that its address tells below which model a case uses.
        const ModelDescription& model;
        const char* name;
        // The last column is x at time 1. With u1 = 2 from 0.5 on, x' = 6 - 2 x gives 3 (1 -
        // exp(-1)) = 1.8963617. The gate lets x grow by 1 per unit of time while u is 1, thus by
        // 0.5 from 0.5 on.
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
            // Initialized explicitly, so that the cases at 0 also set their value in a run that
            // has begun, and not before its initialization.
            ASSERT_TRUE(simApiInitialize(model.instance)) << model.errors;
            model.stepTo(c.at);
            model.set(c.name, c.value);
            model.stepTo(1);
            EXPECT_NEAR(model.get("x"), c.x, 1e-6);
        }
    }
}

TEST(InstanceSteps, goOnFromAStateThatAnEventSets) {
    for (int method : {4, 8}) {
        HostedModel model(gateModel, method);
        // Each u is set after the check and holds until the next time. x grows to 0.3 between 0.2
        // and 0.5 and rests until 0.7. There u rises again and x is set back to 0, so it ends at
        // 0.3 and not at 0.6.
        const struct {
            double time, u, x;
        } steps[] = {{0.2, 1, 0}, {0.5, 0, 0.3}, {0.7, 1, 0.3}, {1, 1, 0.3}};
        for (const auto& step : steps) {
            model.stepTo(step.time);
            EXPECT_NEAR(model.get("x"), step.x, 1e-6) << "method " << method << " at " << step.time;
            model.set("u", step.u);
        }
    }
}

TEST(InstanceSteps, stopAtOutputPointsIfTheHostWants) {
    HostedModel model(inputsModel);
    for (const double point : {0.0, 0.1, 0.2}) {
        // Goes in as the target and comes back as the time reached, so each call needs it anew.
        // The start itself is the first output point.
        double time = 0.25;
        EXPECT_EQ(simApiAdvance(model.instance, time, 1), StepAnswer::outputPoint);
        EXPECT_NEAR(time, point, 1e-15);
        EXPECT_EQ(time, simApiTime(model.instance));
    }
    double time = 0.25;
    EXPECT_EQ(simApiAdvance(model.instance, time, 1), StepAnswer::reached);
    EXPECT_EQ(simApiTime(model.instance), 0.25);
    EXPECT_EQ(simApiAdvanceTo(model.instance, 0.25), StepAnswer::reached);
    // The next step begins where this one has ended.
    EXPECT_EQ(simApiDoStep(model.instance, 0.1), StepAnswer::reached);
    EXPECT_DOUBLE_EQ(simApiTime(model.instance), 0.35);
}

// Also where the run is ahead, as at the event that lies a rounding error behind the first end.
TEST(InstanceSteps, moveTheTimeHoweverShortTheyAre) {
    for (int method : {2, 3, 4, 8, 13}) {
        for (double begin : {0.7 - 5e-15, 5.0}) {
            // Near 5.0 neighbouring doubles lie about 8.9e-16 apart, so adding 1e-16 to the time
            // would leave it unchanged. Each step must move it all the same.
            for (double stepSize : {1e-12, 1e-13, 1e-16}) {
                SCOPED_TRACE(Message() << "method " << method << " from " << begin << " by " << stepSize);
                HostedModel model(inputsModel, method);
                model.setExperiment({.StopTime = 10, .MaxFixedStep = 0.01, .Algorithm = method});
                model.set("tOn", 0.7);
                ASSERT_EQ(simApiAdvanceTo(model.instance, begin), StepAnswer::reached);
                const double start = simApiTime(model.instance);
                for (int i = 0; i < 20; i++) {
                    const double before = simApiTime(model.instance);
                    ASSERT_EQ(simApiDoStep(model.instance, stepSize), StepAnswer::reached) << model.errors;
                    ASSERT_GT(simApiTime(model.instance), before);
                }
                // Twenty moves to the next double near 5.0 add up to about 1.8e-14, which this
                // tolerance just admits.
                EXPECT_NEAR(simApiTime(model.instance), start + 20 * stepSize, 2e-14);
            }
        }
    }
}

TEST(InstanceSteps, neverLeadBack) {
    HostedModel model(inputsModel);
    model.stepTo(0.5);
    EXPECT_EQ(simApiAdvanceTo(model.instance, 0.4), StepAnswer::failed);
    // Not a number compares false with everything, so a mere test for a target before the current
    // time would let it pass.
    EXPECT_EQ(simApiDoStep(model.instance, std::nan("")), StepAnswer::failed);
    EXPECT_NE(model.errors.find("The target time 0.4 of a step must not lie before the current time 0.5."),
              std::string::npos)
        << model.errors;
    // A refused target does not end the run, unlike the failure of a model in the next test.
    EXPECT_EQ(simApiDoStep(model.instance, 0.1), StepAnswer::reached);
}

TEST(InstanceSteps, repeatTheAnswerOfAnEndedRun) {
    const struct {
        const ModelDescription& model;
        const char* name;
        double value;
        int answer;
    } cases[] = {{ballModel, "bounces", 1, StepAnswer::terminated},
                 {edgeModel, "p", 0.55, StepAnswer::failed}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        HostedModel model(c.model);
        model.set(c.name, c.value);
        int answer;
        while ((answer = simApiDoStep(model.instance, 0.1)) == StepAnswer::reached) {
        }
        EXPECT_EQ(answer, c.answer);
        // Once a run has ended, further steps must return the same answer without evaluating the
        // model or reporting the error again.
        const int evaluations = model.instance->run.counters.nAllFEvals;
        const std::string errors = model.errors;
        for (int i = 0; i < 3; i++) EXPECT_EQ(simApiDoStep(model.instance, 0.1), c.answer);
        EXPECT_EQ(model.instance->run.counters.nAllFEvals, evaluations);
        EXPECT_EQ(model.errors, errors);
    }
}

TEST(InstanceSteps, passTheStopTimeOnlyWithAnOpenEnd) {
    for (const bool openEnd : {false, true}) {
        HostedModel model(inputsModel);
        MethodValues method;
        simApiGetMethod(method, model.instance);
        EXPECT_EQ(method.grid, 1);
        // The bit 8 opens the end and is added to the others, so that the grid of 1 stays in
        // force: 1 | 8 = 9.
        if (openEnd) method.grid |= 8;
        simApiSetMethod(model.instance, method);
        simApiGetMethod(method, model.instance);
        EXPECT_EQ(method.grid, openEnd ? 9 : 1);
        // With a closed end the step is cut at the stop time 1 and still answers that it was
        // reached; the step after it tells that the run has ended.
        EXPECT_EQ(simApiAdvanceTo(model.instance, 1.25), StepAnswer::reached);
        EXPECT_EQ(simApiTime(model.instance), openEnd ? 1.25 : 1);
        EXPECT_EQ(simApiDoStep(model.instance, 0.1), openEnd ? StepAnswer::reached : StepAnswer::ended);
    }
}

// With x' = x EULER makes each step a factor 1 + h.
TEST(InstanceSteps, areMadeOfFixedOnes) {
    const struct {
        // length is the fixed step that results: the smaller of the two sizes, or stepSize if
        // MaxFixedStep is 0. If they do not divide, the number is rounded up: 0.1 / 0.04 = 2.5
        // becomes 3 steps of 0.1 / 3.
        double MaxFixedStep, stepSize, length;
        const char* message;
    } cases[] = {{0.01, 0.1, 0.01, ""},
                 {0.1, 0.01, 0.01, ""},
                 {0, 0.001, 0.001, ""},
                 {0.04, 0.1, 0.1 / 3,
                  "Error: Communication step-size 0.1 is not an exact multiple of fixed step-size 0.04"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(Message() << c.MaxFixedStep << " " << c.stepSize);
        HostedModel model(inputsModel, Method::EULER);
        model.setExperiment({.StopTime = 1,
                             .nInterval = 10,
                             .Tolerance = 1e-8,
                             .MaxFixedStep = c.MaxFixedStep,
                             .Algorithm = Method::EULER});
        model.set("x", 1);
        model.stepTo(1, c.stepSize);
        EXPECT_NEAR(simApiTime(model.instance), 1, 1e-13);
        // Here x' = -2 x, so each fixed step multiplies x by 1 - 2 length; for 0.01 that makes
        // 0.98 to the power 100. Rounding keeps the exponent whole.
        EXPECT_NEAR(model.get("x"), std::pow(1 - 2 * c.length, std::round(1 / c.length)), 1e-12);
        const std::string text = "not an exact multiple";
        const size_t first = model.messages.find(text);
        EXPECT_EQ(first != std::string::npos, *c.message != 0);
        EXPECT_NE(model.messages.find(c.message), std::string::npos) << model.messages;
        // First and last occurrence coincide, so the warning comes once and not with each step.
        // Without a warning both are npos.
        EXPECT_EQ(model.messages.rfind(text), first);
    }
}

// The integrators know the outputs at the start of their last step, which says more than the last output
// point.
TEST(InstanceSteps, leaveTheSlopeOfOutputs) {
    const struct {
        int method;
        // Permitted relative error against the slope -2 exp(-1) at 0.5. A difference back over 0.1
        // is off by the factor (exp(0.2) - 1) / 0.2 = 1.107, which 0.11 just admits; 0.04 asks for
        // a start of the last step that is closer.
        double error;
    } cases[] = {{Method::LSODAR, 0.04}, {Method::DASSL, 0.04}, {Method::RKFIX4, 0.11}};
    for (const auto& c : cases) {
        SCOPED_TRACE(Message() << "method " << c.method);
        HostedModel model(inputsModel, c.method);
        model.set("x", 1);
        model.stepTo(0.5);
        const auto slope = [&] {
            const ValueReference y = valueReference(Category::output, 0);
            const int order = 1;
            double value = 0;
            EXPECT_EQ(GetRealOtuputDerivatives(model.instance, {&y, 1}, &order, &value), 1);
            return value;
        };
        const double first = slope();
        EXPECT_NEAR(first / (-2 * std::exp(-1)), 1, c.error);

        FmuStateSlot saved;
        ASSERT_EQ(getFMUState(model.instance, saved), 0);
        model.stepTo(0.8);
        // y = exp(-2 t) flattens, so its negative slope rises. Restoring must bring back the
        // earlier slope exactly, hence the snapshot has to include what it is computed from.
        EXPECT_GT(slope(), first);
        ASSERT_EQ(setFMUState(model.instance, saved.get()), 0);
        EXPECT_EQ(slope(), first);
    }
}

// x' = -2 x, y = gain x
static const ModelVariableRecord gainVariables[] = {{Flags::parameter, "gain", "", 1, 0, 0, 0, 0},
                                                    {Flags::state, "x", "", 1, 0, 0, 0, 0},
                                                    {Flags::derivative, "der(x)", "", 0, 0, 0, 0, 0},
                                                    {Flags::output, "y", "", 0, 0, 0, 0, 0}};
static const ModelDescription gainModel{
    .variables = []() -> std::span<const ModelVariableRecord> { return gainVariables; },
    .equations =
        [](ModelCallArguments& call) {
            sections(call, [&] {
                if (openLevel(call, 2)) {
                    call.Y[0] = call.DP[0] * call.X[0];
                    call.F[0] = -2 * call.X[0];
                }
                modelPreUpdate(call, SectionEnd::simulation);
            });
        }};

TEST(InstanceSteps, leaveTheSlopeThatTheyHadBeforeANewParameter) {
    HostedModel model(gainModel);
    model.stepTo(0.5);
    // The new gain must not mix y = 9 x with an output kept under gain 1, which would turn the
    // falling slope into a steep rise. It shows in y after the next step.
    model.set("gain", 9);
    const ValueReference y = valueReference(Category::output, 0);
    const int order = 1;
    double slope = 0;
    EXPECT_EQ(GetRealOtuputDerivatives(model.instance, {&y, 1}, &order, &slope), 1);
    EXPECT_NEAR(slope / (-2 * std::exp(-1)), 1, 0.04);
    model.stepTo(0.6);
    EXPECT_NEAR(model.get("y"), 9 * std::exp(-1.2), 1e-6);
}

// Questions of the host leave no trace in the run, nor in the model's delays, events and last solutions.
TEST(InstanceSteps, areTheSameWhoeverAsks) {
    for (const ModelDescription* description : {&ballModel, &echoModel, &inputsModel, &homotopyModel}) {
        for (int method : {Method::LSODAR, Method::DASSL, Method::RKFIX4}) {
            SCOPED_TRACE(Message() << description->variables()[0].name << " method " << method);
            std::vector<double> ends[2];
            // The first run is left alone and the second is asked after each step. Both must make
            // the same steps, or the ends could not be compared exactly.
            for (const bool asks : {false, true}) {
                HostedModel model(*description, method);
                while (simApiDoStep(model.instance, 0.05) == StepAnswer::reached) {
                    if (!asks) continue;
                    const ValueReference y = valueReference(Category::output, 0);
                    const int order = 1;
                    double slope;
                    GetRealOtuputDerivatives(model.instance, {&y, 1}, &order, &slope);
                    EXPECT_EQ(instJacobianUpdate(model.instance), 0);
                    AlinearSystem system;
                    simApiLinearize(model.instance, system);
                }
                // All values of the last row; the comparison below is exact, so even a changed
                // rounding would show.
                ends[asks] = model.instance->run.row.values;
            }
            EXPECT_EQ(ends[0], ends[1]);
        }
    }
}

// A lamp that follows its switch, an input, without a relation.
struct Lamp {
    RealWithDer x{"x", "How long the lamp has shone [s]", state(0)};
    Boolean on{"on", "=true while it is switched on", Given(Kind::input)};
    Boolean shines{"shines", "=true while it shines", discrete()};
    Boolean isOld{"isOld", "=true when it has shone for long", discrete()};
    Integer uses{"uses", "How often it was switched on", discrete()};
    const OwnClause switchedOn;
    // Would grow if an evaluation at a moved x were remembered, which makes the differences of a
    // Jacobian visible.
    Kept highest;    // x of all evaluations
    // A plain number outside the variables of the model, so a test can move the limit in the midst
    // of a run.
    double longest = 1;
};
struct LampModel {
    // Members are built in this order, and vectors takes declarations, which must therefore exist
    // before it.
    Declarations declarations;
    Lamp lamp;
    ComponentVectors vectors{declarations};
};
// Built at the first call, so the static lampModel below can use it whatever the order of
// initialization. There is one lamp for all runs, and what a test changes in it stays for the
// next.
static LampModel& theLamp() {
    static LampModel model;
    return model;
}
static const ModelDescription lampModel = describe<theLamp>(
    [](ModelCallArguments& call) {
        theLamp().vectors.run(call, [&] {
            sections(call, [&] {
                Lamp& lamp = theLamp().lamp;
                if (openLevel(call, 2)) {
                    lamp.highest = std::max<double>(lamp.highest, lamp.x);
                    lamp.shines = lamp.on;
                    // Compared without a relation, so no event is raised when x passes longest.
                    lamp.isOld = lamp.x > lamp.longest;
                    // Counts the changes of the switch from off to on, not the evaluations while
                    // it is on.
                    if (whenFires(lamp.switchedOn, lamp.on)) lamp.uses = lamp.uses + 1;
                    lamp.x.der = lamp.shines;
                }
                modelPreUpdate(call, SectionEnd::simulation);
            });
        });
    },
    {.StopTime = 1});

// What a host sets changes discrete variables at the event that follows, whatever he asks before it. Without
// him nothing but a relation may change them.
TEST(InstanceSteps, letDiscreteVariablesFollowTheHost) {
    for (int method : {Method::LSODAR, Method::DASSL, Method::RKFIX4}) {
        for (const bool asks : {false, true}) {
            SCOPED_TRACE(Message() << "method " << method << " asks " << asks);
            // The pass before has left 0.45 here, which would make this run fail too early.
            theLamp().lamp.longest = 1;
            HostedModel model(lampModel, method);
            for (const int on : {0, 1, 0, 1}) {
                model.set("on", on);
                AlinearSystem system;
                if (asks) {
                    EXPECT_EQ(simApiLinearize(model.instance, system), 1);
                    // Read after the linearization, so the comparison concerns the update of the
                    // Jacobian alone.
                    const double highest = theLamp().lamp.highest;
                    EXPECT_EQ(instJacobianUpdate(model.instance), 0);
                    EXPECT_EQ(theLamp().lamp.highest, highest);    // components remember nothing of it
                }
                model.stepTo(simApiTime(model.instance) + 0.2);
                EXPECT_EQ(model.get("shines"), on);
            }
            // The lamp shines in two of the four stretches of 0.2, hence x = 0.4 and two uses.
            EXPECT_NEAR(model.get("x"), 0.4, 1e-6);
            EXPECT_EQ(model.get("uses"), 2);
            // The next step takes x from 0.4 to 0.5 and past this limit without an event or a new
            // value of the host, so the change of isOld must be reported as an error.
            theLamp().lamp.longest = 0.45;
            EXPECT_EQ(simApiDoStep(model.instance, 0.1), StepAnswer::failed);
            EXPECT_NE(model.errors.find("isOld changes between events"), std::string::npos) << model.errors;
        }
    }
}

// Also where an event waits at the end of a step, or a value that the host has set.
TEST(InstanceSteps, goOnFromASnapshotAsBefore) {
    const struct {
        const ModelDescription& model;
        const char* name;
        // Each value is set at the time at, before the run goes to 0.4. For u1 that is no move at
        // all, so the snapshot holds a value not yet taken up; for tOn the event lies right at
        // 0.4.
        double at, value;
    } cases[] = {{ballModel, "e", 0, 0.7}, {inputsModel, "tOn", 0, 0.4}, {inputsModel, "u1", 0.4, 1}};
    for (const auto& c : cases) {
        for (int method : {Method::LSODAR, Method::DASSL, Method::RKFIX4}) {
            SCOPED_TRACE(Message() << c.name << " method " << method);
            HostedModel model(c.model, method);
            model.stepTo(c.at);
            model.set(c.name, c.value);
            model.stepTo(0.4);
            FmuStateSlot saved, ends[2];
            ASSERT_EQ(getFMUState(model.instance, saved), 0);
            // Both passes start from the same snapshot, so restoring must not alter it, and
            // nothing of the first pass may leak into the second.
            for (FmuStateSlot& end : ends) {
                ASSERT_EQ(setFMUState(model.instance, saved.get()), 0);
                EXPECT_DOUBLE_EQ(simApiTime(model.instance), 0.4);
                model.stepTo(1);
                EXPECT_EQ(simApiDoStep(model.instance, 0.1), StepAnswer::ended);
                ASSERT_EQ(getFMUState(model.instance, end), 0);
            }
            EXPECT_TRUE(sameBits(ends[0], ends[1]));
        }
    }
}
