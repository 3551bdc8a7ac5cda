#include "dsmodel/model_error.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "initial/linearize.h"
#include "matrixfile/fixtures.h"
#include "models/models.h"
#include "models/record_flags.h"
#include "simulation/run_input.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>

namespace {

// y1 = 5 u, y2 = 7 u, and no states
const ModelVariableRecord gains[] = {
    {Flags::input, "u", "", 0, 0, 0, 0, 0},
    {Flags::output, "y1", "", 0, 0, 0, 0, 0},
    {Flags::output, "y2", "", 0, 0, 0, 0, 1},
};
const ModelDescription gainModel{.variables = [] { return std::span<const ModelVariableRecord>(gains); },
                                 .equations =
                                     [](ModelCallArguments& call) {
                                         sections(call, [&] {
                                             if (openLevel(call, 1)) {
                                                 call.Y[0] = 5 * call.U[0];
                                                 call.Y[1] = 7 * call.U[0];
                                             }
                                             modelPreUpdate(call, SectionEnd::simulation);
                                         });
                                     }};

// x' = x^2, but only where the model can be evaluated
double lowest, highest;
const ModelVariableRecord square[] = {
    {Flags::state, "x", "", 1, 0, 0, 0, 0},
    {Flags::derivative, "der(x)", "", 0, 0, 0, 0, 0},
};
const ModelDescription squareModel{.variables = [] { return std::span<const ModelVariableRecord>(square); },
                                   .equations =
                                       [](ModelCallArguments& call) {
                                           sections(call, [&] {
                                               const double x = call.X[0];
                                               if (x < lowest || x > highest) modelError("x is out of range");
                                               if (openLevel(call, 2)) call.F[0] = x * x;
                                               modelPreUpdate(call, SectionEnd::simulation);
                                           });
                                       }};

// The system at the start of a model
struct Linearized : RunOfModel {
    explicit Linearized(const ModelDescription& model) : RunOfModel(model) {
        EXPECT_TRUE(prepare()) << messages;
        input = simInputFromInstance();
    }
    int linearize() { return linLinearize(input, system); }

    SimInput input;
    AlinearSystem system;
};

void expectNear(const Doubles& values, const Doubles& expected, double tolerance) {
    ASSERT_EQ(values.size(), expected.size());
    for (size_t i = 0; i < values.size(); i++) EXPECT_NEAR(values[i], expected[i], tolerance) << i;
}

}    // namespace

TEST(Linearize, PerturbsWithinTheRange) {
    const struct {
        const char* what;
        InitialVariable variable;
        bool central;
        double step;
    } cases[] = {
        {"no range", {.value = -2, .nominal = -3}, true, 2.003e-6},
        {"at the minimum", {.value = 0, .min = 0, .max = 10}, false, 1e-10},
        {"at the maximum", {.value = 10, .min = 0, .max = 10}, false, -10.001e-7},
        {"in the middle", {.value = 5, .min = 0, .max = 10}, true, 5.001e-6},
        {"out of range", {.value = 11, .min = 0, .max = 10}, true, 11.001e-6},
        {"a narrow range", {.value = 1, .min = 1, .max = 1 + 1e-7}, true, 1.001e-6},
    };
    for (const auto& c : cases) {
        const Perturbation p = linPerturbStep(c.variable, 1e-6);
        EXPECT_EQ(p.central, c.central) << c.what;
        EXPECT_NEAR(p.step / c.step, 1, 1e-12) << c.what;
    }
}

TEST(Linearize, SmallModels) {
    for (const int jac : {0, 1}) {
        Linearized inputs(inputsModel);
        inputs.input.method.jac = jac;
        ASSERT_EQ(inputs.linearize(), 0) << inputs.messages;
        expectNear(inputs.system.ABCD, {-2, 1, 3, 0, 0, 4}, 1e-6);
        EXPECT_EQ(inputs.system.xuyName, (std::vector<std::string>{"x", "u1", "u2", "y"}));
        EXPECT_EQ(inputs.says("... used analytic Jacobian\n"), jac == 1);
        EXPECT_TRUE(
            inputs.says("... linearize\n    (relative precision = 1.00e-08, relative stepsize=1.00e-06)\n"));
    }
    Linearized pendulum(pendulumModel());
    pendulum.input.method.jac = 1;    // which the model does not have
    ASSERT_EQ(pendulum.linearize(), 0) << pendulum.messages;
    expectNear(pendulum.system.ABCD, {0, -0.6939319, 1, 0}, 1e-5);
}

TEST(Linearize, WithoutStates) {
    for (const int jac : {0, 1}) {
        Linearized gain(gainModel);
        gain.input.method.jac = jac;
        ASSERT_EQ(gain.linearize(), 0) << gain.messages;
        EXPECT_EQ(gain.system.nx, 0);
        EXPECT_EQ(gain.system.xuyName, (std::vector<std::string>{"u", "y1", "y2"}));
        expectNear(gain.system.ABCD, {5, 7}, 1e-6);
    }
}

TEST(Linearize, WhereTheModelFails) {
    const struct {
        const char* what;
        double lowest, highest;
        int result;
    } cases[] = {
        {"above", 0, 1, 0},
        {"below", 1, 2, 0},
        {"around, but for the smaller step", 1 - 1e-7, 1 + 1e-7, 0},
        {"around", 1 - 1e-8, 1 + 1e-8, 1},
        {"everywhere", 2, 1, 1},
    };
    for (const auto& c : cases) {
        lowest = 0;
        highest = 2;
        Linearized model(squareModel);
        lowest = c.lowest;
        highest = c.highest;
        model.system.nx = 7;
        EXPECT_EQ(model.linearize(), c.result) << c.what;
        EXPECT_TRUE(model.says("error when evaluating model.\n")) << c.what;
        expectNear(model.system.ABCD, c.result ? Doubles{} : Doubles{2}, 1e-5);
        EXPECT_EQ(model.system.nx, c.result ? 0 : 1);
        EXPECT_EQ(simIUSER().perturbed, 0);
    }
}

TEST(Linearize, RefusesOtherDimensions) {
    Linearized model(inputsModel);
    model.input.entries.clear();
    EXPECT_EQ(model.linearize(), 1);
    EXPECT_TRUE(
        model.says("internal error due to incompatible dimensions\n(number of states = 0 and 1\n number "
                   "of inputs = 0 and 2\n"));
}

TEST(Linearize, Files) {
    const AlinearSystem system{1, 2, 1, {"x", "u1", "u2", "y"}, {-2, 1, 3, 0, 0, 4}};
    ASSERT_EQ(linWriteFile("dslin.txt", false, system, "Generated by Qarvion"), 0);
    EXPECT_EQ(content("dslin.txt"), R"(#1
char Aclass(3,20)
AlinearSystem
1.0
Generated by Qarvion


#  Number of states
int nx(1,1)
 1


#  Names of states, inputs and outputs
char xuyName(4,2)
x
u1
u2
y


#  Linear system matrix [A B;C D]
double ABCD(2,3)
 -2  3  0
  1  0  4

)");
    ASSERT_EQ(linWriteFile("dslin.mat", true, system, ""), 0);
    EXPECT_EQ(python("r = scipy.io.loadmat('dslin.mat')\n"
                     "print(r['nx'][0, 0], *r['xuyName'], r['ABCD'].tolist())"),
              "1 x u1 u2 y [[-2.0, 3.0, 0.0], [1.0, 0.0, 4.0]]\n");
    EXPECT_EQ(linWriteFile("no/such/folder", true, system, ""), 1);
}
