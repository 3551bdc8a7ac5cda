/*
 * Tests what an instance offers its host besides steps: directional derivatives and the Jacobian
 * behind them, inputs as polynomials of time, slopes of outputs, and texts. Served starts a model
 * and collects its messages; changes() asks for a directional derivative and keeps the returned
 * status for the test. The chain model reads its permitted range and counts its evaluations in
 * globals, so order matters: a wide range while the model starts, then the range of the case and a
 * zero counter just before the Jacobian.
 */
#include "dsmodel/model_error.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "instance/instance_services.h"
#include "models/models.h"
#include "models/record_flags.h"
#include "simulation/model_callbacks.h"
#include "simulation/run_input.h"
#include "simulation/run_of_model.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {

using References = std::vector<ValueReference>;

const ValueReference x = valueReference(Category::state, 0), derX = valueReference(Category::derivative, 0),
                     u1 = valueReference(Category::input, 0), u2 = valueReference(Category::input, 1),
                     y = valueReference(Category::output, 0);

// A model that has started, and its host
struct Served : RunOfModel {
    // Texts of the start are shown if it fails and dropped afterwards, so a test reads nothing but
    // what its own calls have caused.
    explicit Served(const ModelDescription& model) : RunOfModel(model) {
        EXPECT_TRUE(prepare()) << messages;
        messages.clear();
        instKeepOutputs();
        instance.host.initialized = true;
    }
    // The sum of changes that the knowns cause, -77 where nothing was written.
    std::vector<double> changes(const References& unknowns, const References& knowns,
                                const std::vector<double>& seed) {
        std::vector<double> result(unknowns.size(), -77);
        status = instDirectionalDerivative(&instance, unknowns, knowns, seed.data(), result.data());
        return result;
    }
    // Answer of the last changes(): 0 after success, 1 if a reference was refused, 2 if the
    // Jacobian could not be computed.
    int status = 0;
};

void expectNear(const std::vector<double>& values, const std::vector<double>& expected) {
    // A fatal failure leaves this function but not the calling test; it keeps the loop from
    // reading past the shorter vector.
    ASSERT_EQ(values.size(), expected.size());
    for (size_t i = 0; i < values.size(); i++) EXPECT_NEAR(values[i], expected[i], 1e-6) << i;
}

// x1' = x2, x2' = x1 x2 + u, x3' = -x3^2, without outputs. It can be evaluated for x2 in a range only.
double lowest, highest;
// Goes up before the range is checked, so refused points count too.
int evaluations;
const ModelVariableRecord chain[] = {
    {Flags::state, "x1", "", 3, 0, 0, 0, 0},
    {Flags::state, "x2", "", -2, 0, 0, 0, 1},
    {Flags::state, "x3", "", 5, 0, 0, 0, 2},
    {Flags::derivative, "der(x1)", "", 0, 0, 0, 0, 0},
    {Flags::derivative, "der(x2)", "", 0, 0, 0, 0, 1},
    {Flags::derivative, "der(x3)", "", 0, 0, 0, 0, 2},
    {Flags::input, "u", "", 0, 0, 0, 0, 0},
};
// The derivatives that each state affects. x1 and x3 have none in common, so one difference can
// move both at once; x2 shares der(x2) with x1 and needs a difference of its own.
const std::vector<int> effects[] = {{1}, {0, 1}, {2}};
ModelDescription chainModel(bool grouped) {
    return {.variables = [] { return std::span<const ModelVariableRecord>(chain); },
            .equations =
                [](ModelCallArguments& call) {
                    sections(call, [&] {
                        const double* X = call.X;
                        evaluations++;
                        if (X[1] < lowest || X[1] > highest) modelError("x2 is out of range");
                        if (openLevel(call, 2)) {
                            call.F[0] = X[1];
                            call.F[1] = X[0] * X[1] + call.U[0];
                            call.F[2] = -X[2] * X[2];
                        }
                        modelPreUpdate(call, SectionEnd::simulation);
                    });
                },
            .stateEffects = grouped ? std::span(effects) : std::span<const std::vector<int>>()};
}

}    // namespace

// Derivatives of the model

TEST(Services, DirectionalDerivatives) {
    // 0 takes the Jacobian from differences, 1 the analytical one of the model, and both must
    // agree. The second call sums over the knowns: -2 * 2 + 3 * 3 = 5 for derX, to which u2 adds
    // nothing.
    for (const int jac : {0, 1}) {
        Served model(inputsModel);
        model.method.jac = jac;
        expectNear(model.changes({derX, y}, {x}, {1}), {-2, 1});
        expectNear(model.changes({derX, y}, {x, u1, u2}, {2, 3, -1}), {5, -2});
        EXPECT_EQ(model.status, 0);
        EXPECT_EQ(model.messages, "");
    }
}

TEST(Services, WrongReferences) {
    const ValueReference noState = valueReference(Category::state, 1),
                         noOutput = valueReference(Category::output, 0xffffff);
    // The first refused reference ends the call. In the first case derX gets its 3, the unknown u1
    // is refused with 0, and y is not reached and keeps -77. In the third case the 3 that u1 has
    // caused stands, although noState after it is refused.
    const struct {
        References unknowns, knowns;
        std::vector<double> result;
        ValueReference refused;
    } cases[] = {
        {{derX, u1, y}, {u1}, {3, 0, -77}, u1},
        {{noOutput}, {u1}, {0}, noOutput},
        {{derX}, {u1, noState}, {3}, noState},
        {{derX}, {y}, {0}, y},
    };
    Served model(inputsModel);
    for (const auto& c : cases) {
        model.messages.clear();
        expectNear(model.changes(c.unknowns, c.knowns, {1, 1}), c.result);
        EXPECT_EQ(model.status, 1);
        EXPECT_TRUE(model.says("Warning message")) << model.messages;
        EXPECT_TRUE(model.says("valueReference: #i" + std::to_string(c.refused) +
                               "# does not refere to derivative or output\n"));
    }
}

TEST(Services, JacobianByDifferences) {
    // If one side of x2 = -2 is out of range, the other side suffices. If both are, the group of
    // x1 and x3 still succeeds before x2 fails: 1 + 2 * 2 evaluations. In an empty range the point
    // itself fails, yet the first group is still tried: 1 + 2 * 1.
    const struct {
        const char* what;
        bool grouped;
        double lowest, highest;
        // One evaluation at the point and two for each difference: 9 for three states and u moved
        // singly, 7 when x1 and x3 move together.
        int status, evaluations;
    } cases[] = {
        {"one by one", false, -9, 9, 0, 1 + 2 * 4},
        {"states in two groups", true, -9, 9, 0, 1 + 2 * 3},
        {"nothing above the point", false, -9, -2, 0, 1 + 2 * 4},
        {"nothing below the point", true, -2, 9, 0, 1 + 2 * 3},
        {"nothing around the point", true, -2, -2, 2, 1 + 2 * 2},
        {"nothing at all", true, 9, -9, 2, 1 + 2 * 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // The model must be able to start, so the range of the case comes after the construction.
        lowest = -9;
        highest = 9;
        Served model(chainModel(c.grouped));
        model.method.jac = 0;
        lowest = c.lowest;
        highest = c.highest;
        evaluations = 0;
        model.changes({derX}, {x}, {1});
        EXPECT_EQ(model.status, c.status);
        EXPECT_EQ(evaluations, c.evaluations);
        EXPECT_EQ(model.says(" Failed to compute values at vicinity of states and inputs\n"), c.status == 2);
        EXPECT_EQ(simIUSER().perturbed, 0);
        if (c.status) continue;
        // Stored column by column. The column of x1 holds x2 = -2, that of x2 holds 1 and x1 = 3,
        // and that of x3 holds -2 * 5 = -10.
        expectNear(model.instance.services.jacobian.A, {0, -2, 0, 1, 3, 0, 0, 0, -10});
        expectNear(model.instance.services.jacobian.B, {0, 1, 0});
    }
}

TEST(Services, JacobianIsComputedWhenOutdated) {
    lowest = -9;
    highest = 9;
    Served model(chainModel(true));
    SignalRow& row = model.run.row;
    ASSERT_EQ(evaluateDerivatives(model.run), 0);
    EXPECT_EQ(instJacobianUpdate(&model.instance), 0);

    // The run goes on with the values of its own point.
    EXPECT_EQ(evaluateDerivatives(model.run), 0);
    EXPECT_EQ(row.XD()[0], -2);
    EXPECT_EQ(row.XD()[2], -25);

    evaluations = 0;
    // A changed state alone does not make the Jacobian outdated, so the next update evaluates
    // nothing. Once it is declared outdated, the last entry becomes -2 * 6 = -12.
    row.X()[2] = 6;
    EXPECT_EQ(instJacobianUpdate(&model.instance), 0);
    EXPECT_EQ(evaluations, 0);
    instJacobianOutdated();
    EXPECT_EQ(instJacobianUpdate(&model.instance), 0);
    EXPECT_NEAR(model.instance.services.jacobian.A[8], -12, 1e-6);
}

TEST(Services, NoJacobian) {
    Served pendulum(pendulumModel());
    pendulum.method.jac = 1;    // which the model does not have
    double result;
    EXPECT_EQ(instDirectionalDerivative(&pendulum.instance, {}, {}, nullptr, &result), 2);
    EXPECT_TRUE(pendulum.says(" Failed to compute analytical Jacobian\n"));
    // Without an instance the answer is 2 as well, and the text still arrives among the messages
    // of the pendulum.
    EXPECT_EQ(instDirectionalDerivative(nullptr, {}, {}, nullptr, &result), 2);
    EXPECT_TRUE(pendulum.says(" Failed to compute values at current point\n"));
    SimInstance withoutModel;
    EXPECT_EQ(instJacobianUpdate(&withoutModel), -3);
    const int tooMany = std::numeric_limits<int>::max();
    EXPECT_EQ(instJacobianAlloc(tooMany, 0, 0), -1);
}

// Inputs and outputs

TEST(Services, InputsAsPolynomials) {
    Served model(inputsModel);
    model.run.row.U()[0] = 1;
    // Both entries belong to u1 and give 1 + 2 t + 4 t^2 / 2 from the anchor at 0, which is 1 +
    // 0.8 + 0.32 = 2.12 at 0.4.
    const int orders[] = {1, 2};
    const double values[] = {2, 4};
    ASSERT_EQ(SetRealInputDerivatives(&model.instance, References{u1, u1}, orders, values), 1);
    instInputDerivativesAnchor(&model.instance, 0);

    double U[2];
    dsuEvaluate(0.4, U);
    EXPECT_NEAR(U[0], 2.12, 1e-12);
    dsuEvaluate(0, U);
    EXPECT_EQ(U[0], 1);

    ASSERT_EQ(model.goOn(), RunStatus::ended);
    ASSERT_EQ(model.rows[5].time(), 0.5);
    // x' = -2 x + 3 u1 from x = 0 has the solution 1.5 + 3 t^2 - 1.5 exp(-2 t), here 2.25 -
    // 0.5518192.
    EXPECT_NEAR(model.rows[5].X()[0], 1.6981808, 1e-6);

    // From the next anchor on the inputs that were reached count.
    const double reached = model.run.row.U()[0];
    instInputDerivativesAnchor(&model.instance, 1);
    // Both derivatives stay in force, now counted from 1: 2 * 0.5 + 4 * 0.25 / 2 = 1.5.
    dsuEvaluate(1.5, U);
    EXPECT_NEAR(U[0], reached + 1.5, 1e-12);
    instInputDerivativesFree(&model.instance);
    // Once freed, the polynomial no longer writes to U; at 2 it would have added 4 instead of 1.5.
    dsuEvaluate(2, U);
    EXPECT_NEAR(U[0], reached + 1.5, 1e-12);
}

TEST(Services, InputDerivativesThatAreRefused) {
    const std::string start = "SetRealInputDerivatives: ",
                      end = ", no input derivaive will be set for this variable";
    const std::string name = "#r" + std::to_string(u2) + "#";
    const struct {
        ValueReference input;
        // A refusal with a warning still returns 1, while an input that the model does not have
        // returns 0 without a text. Where nothing was set, highestOrder stays 0.
        int order, result, highestOrder;
        std::string message;
    } cases[] = {
        {u2, 0, 1, 0, "order of " + name + " is 0 which is less than 1" + end},
        {u2, 13, 1, 0, "max order is 12 order of " + name + " is 13 which is more than 12" + end},
        {y, 1, 1, 0, "variable #r" + std::to_string(y) + "# is not an input" + end},
        {valueReference(Category::input, 2), 1, 0, 0, ""},
        {u2, 12, 1, 12, ""},
    };
    for (const auto& c : cases) {
        Served model(inputsModel);
        const double value = 7;
        EXPECT_EQ(SetRealInputDerivatives(&model.instance, {&c.input, 1}, &c.order, &value), c.result);
        EXPECT_EQ(model.instance.inputs.derivatives.highestOrder, c.highestOrder);
        if (c.message.empty())
            EXPECT_EQ(model.messages, "");
        else
            EXPECT_TRUE(model.says("Warning") && model.says(start + c.message)) << model.messages;
    }
}

TEST(Services, OutputDerivatives) {
    Served model(inputsModel);
    model.run.row.U()[0] = 1;
    const References outputs{y, y, x, valueReference(Category::output, 1)};
    const int orders[] = {1, 2, 1, 1};
    const auto derivatives = [&] {
        std::vector<double> values(4, -77);
        EXPECT_EQ(GetRealOtuputDerivatives(&model.instance, outputs, orders, values.data()), 1);
        return values;
    };
    // Skipped entries keep their -77 and do not change the answer 1. The slopes of y and x are 0,
    // since no time has passed since the outputs were kept.
    EXPECT_EQ(derivatives(), (std::vector<double>{0, -77, 0, -77}));
    EXPECT_TRUE(model.says("GetRealOtuputDerivatives: order of #r" + std::to_string(y) +
                           "# is 2. Only Order 1 is suported for output derivatives, no otuput derivaive "
                           "will be set for this variable"));
    EXPECT_TRUE(model.says("GetRealOtuputDerivatives: valuereference #r" + std::to_string(outputs[3]) +
                           "# is not valid. Ignoring"));

    // y = 1.5 (1 - exp(-2 t))
    for (int point = 0; point < 3; point++) {
        // Keeping the outputs before each move makes the slope span the last one, from 0.1 to 0.2:
        // (y(0.2) - y(0.1)) / 0.1.
        instKeepOutputs();
        ASSERT_EQ(aadsbs(callCore), RunStatus::outputPoint);
    }
    EXPECT_NEAR(derivatives()[0], 15 * (std::exp(-0.2) - std::exp(-0.4)), 1e-5);
    // Now no time lies between the kept and the current outputs, which must give 0 and not a
    // division by zero.
    instKeepOutputs();
    EXPECT_EQ(derivatives()[0], 0);
}

// Texts

TEST(Services, TextsOfAHost) {
    Served model(pendulumModel());
    SimInstance* const instance = &model.instance;
    const int text = Category::stringParameter;
    std::string& material = instance->block.vectors.strings[0];
    EXPECT_EQ(instGetString(instance, text, 0), nullptr);
    EXPECT_EQ(instSetString(instance, text, 0, "iron"), 0);

    material = std::string(600, 'a');
    // Texts are cut to 500 characters, here and when they are set. A second allocation is refused.
    EXPECT_EQ(instStringVarsAlloc(), 0);
    EXPECT_EQ(instGetString(instance, text, 0), std::string(500, 'a'));
    EXPECT_EQ(instStringVarsAlloc(), -1);

    int changes = 0;
    instance->signals.values.changed = [&](int, int, double) { changes++; };
    const int restarts = simIUSER().restartCounter;
    EXPECT_EQ(instSetString(instance, text, 0, std::string(501, 'b')), 1);
    EXPECT_EQ(instGetString(instance, text, 0), std::string(500, 'b'));
    EXPECT_EQ(simIUSER().restartCounter, restarts);
    EXPECT_EQ(simInputFromInstance().descriptions.back(), std::string(500, 'b'));

    // The model takes it over at its next evaluation.
    instance->signals.values.started = true;
    // Cleared so that the check below shows that setting a text in a started run makes the
    // Jacobian outdated, besides asking for a restart.
    instance->services.jacobian.outdated = false;
    EXPECT_EQ(instSetString(instance, text, 0, "copper"), 1);
    EXPECT_EQ(simIUSER().restartCounter, restarts + 1);
    EXPECT_TRUE(instance->services.jacobian.outdated);
    EXPECT_EQ(changes, 2);

    // The + 0 makes the first pair one of ints, and the other elements take their type from it.
    // Refused calls must leave the text as it was.
    for (const auto& [category, index] : {std::pair(Category::state + 0, 0), {text, 1}, {text, -1}}) {
        EXPECT_EQ(instSetString(instance, category, index, "tin"), 0);
        EXPECT_EQ(instGetString(instance, category, index), nullptr);
    }
    EXPECT_STREQ(instGetString(instance, text, 0), "copper");
    instStringVarsFree();
    EXPECT_EQ(instGetString(instance, text, 0), nullptr);
    EXPECT_EQ(instGetString(nullptr, text, 0), nullptr);
    EXPECT_EQ(material, "copper");
}
