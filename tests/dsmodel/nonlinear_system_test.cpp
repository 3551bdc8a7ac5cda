/*
 * Solves small nonlinear systems within a whole model and looks at how the search went, not just
 * at its result. Equation records the points it is evaluated at and can refuse those with large
 * residuals, while ThreeEquations counts its evaluations and scales its units. The tests mostly
 * choose the solution they want, compute the input that belongs to it and evaluate the model
 * through ModelWithVectors. Start values, accepted steps and earlier solutions carry over between
 * evaluations, so the order of the calls within a test matters.
 */
#include "dsmodel/component_vectors.h"
#include "dsmodel/model_error.h"
#include "dsmodel/model_with_vectors.h"
#include "dsmodel/nonlinear_system.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "instance/sim_instance.h"
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

namespace {

// x + x^3/10 = a, solved in both sections. The test says how far x may be away from the solution.
struct Equation : Component {
    using Component::Component;
    Real x{"x", "Unknown"};
    Real a{"a", "Input"};
    NonlinearSystem system{{1, 8}, {&x}};

    double present = 0, reach = 1e9;
    bool stuck = false;             // after the first evaluation of the first search
    std::vector<double> visited;    // points, and what x was there

    bool solve(ModelCallArguments& call) {
        a = present;
        // The record covers one call of solve, and its front is the point where the search
        // started.
        visited.clear();
        Real* const inputs[] = {&a};
        return system.solve(
            call,
            [&](double* f, double* jacobian) {
                visited.push_back(x);
                f[0] = x + x * x * x / 10 - a;
                // The failure is tied to the first search, so the searches of a homotopy that
                // follow it can succeed.
                const bool later = visited.size() > 1 && call.instance.nonlinearSolves[0] == 1;
                if (std::abs(f[0]) > reach || (stuck && later)) modelError("out of reach");
                if (jacobian) jacobian[0] = 1 + 0.3 * x * x;
            },
            inputs);
    }
};

// u + u^3/10 = a three times. Unknowns and residuals have units of their own.
struct ThreeEquations : Component {
    using Component::Component;
    Real x{"x", "Unknown"}, y{"y", "Unknown"}, z{"z", "Unknown"};
    NonlinearSystem system{{0, 9}, {&x, &y, &z}};

    double present = 0, unit = 1, unitOfResiduals = 1;
    int evaluations = 0;    // of the last search

    bool solve(ModelCallArguments& call) {
        evaluations = 0;
        return system.solve(call, [&](double* f, double* jacobian) {
            evaluations++;
            // The unknowns are turned into plain numbers first, so the solution for u is the same
            // in every unit.
            const double u[] = {x / unit, y / unit, z / unit};
            for (int i = 0; i < 3; i++) f[i] = unitOfResiduals * (u[i] + u[i] * u[i] * u[i] / 10 - present);
            if (!jacobian) return;
            std::fill_n(jacobian, 9, 0.0);
            // Index 4 * i runs along the diagonal of the 3 by 3 matrix: 0, 4, 8. Dividing by the
            // unit is the chain rule, as u = x / unit.
            for (int i = 0; i < 3; i++) jacobian[4 * i] = unitOfResiduals * (1 + 0.3 * u[i] * u[i]) / unit;
        });
    }
};

struct Model {
    Model() { present = this; }
    // The functions of the description have no captures and reach the components through this
    // pointer. The Model created last is the one they use.
    static inline Model* present = nullptr;
    Declarations declarations;
    Equation equation{"equation"};
    ThreeEquations three{"three"};
    ComponentVectors vectors{declarations};
    std::vector<ModelVariableRecord> records = vectors.records();
};
void equations(ModelCallArguments& call) {
    Model* const model = Model::present;
    model->vectors.run(call, [&] {
        sections(call, [&] {
            if (openInitialEquations(call)) {
                // Each initialization searches from 0, whatever x was before.
                model->equation.x = 0;
                if (!model->equation.solve(call) || !endOfInitialization(call)) return;
            }
            if (openLevel(call, 1) && !(model->equation.solve(call) && model->three.solve(call))) return;
            modelPreUpdate(call, SectionEnd::simulation);
        });
    });
}
const ModelDescription description{
    .variables = [] { return std::span<const ModelVariableRecord>(Model::present->records); },
    .equations = equations,
    .nonlinearSystems = 9};

class NonlinearSystems : public testing::Test {
protected:
    NonlinearSystems() {
        simInstance().log.messageCallback = [this](int, const std::string& text) {
            log += text + "\n";
            return 0;
        };
    }
    ~NonlinearSystems() { simInstance().log.messageCallback = {}; }

    // Must be declared before run, whose constructor already reads the records through
    // Model::present.
    Model components;
    Equation& equation = components.equation;
    ModelWithVectors run{description};
    std::string log;

    // The input that makes x the solution: 2 needs 2 + 0.8 = 2.8.
    static double inputFor(double x) { return x + x * x * x / 10; }
    int evaluate(int demand, double time, double solution) {
        equation.present = inputFor(solution);
        return run.evaluateAnew(demand, time);
    }
    // Tells the model that the point evaluated last belongs to a step. Evaluations without it do
    // not move the line on which later searches start.
    void accept(double time) {
        ModelCallArguments call = run.arguments(Demand::outputs, time);
        modelPreUpdateEntry(run.model, call);
    }
    bool told(const std::string& text) const { return log.find(text) != std::string::npos; }
};

TEST_F(NonlinearSystems, StartWhereTheLastSolutionsLead) {
    run.IUSER.hasStepped = 1;
    EXPECT_EQ(evaluate(Demand::initialization, 0, 1), 0);
    EXPECT_NEAR(equation.x, 1, 1e-9);
    for (const double time : {1.0, 2.0}) {
        EXPECT_EQ(evaluate(Demand::outputs, time, 1 + time), 0);
        accept(time);
    }
    // Time, and where the search starts: on the line through both solutions, at most four steps ahead.
    const std::pair<double, double> starts[] = {{2.5, 3.5}, {3, 4}, {5, 6}, {9, 6}};
    for (const auto& [time, start] : starts) {
        EXPECT_EQ(evaluate(Demand::outputs, time, 3), 0);
        EXPECT_NEAR(equation.visited.front(), start, 1e-4);
    }
    // Without a reported step the line is not used, and the search starts at the last solution, 3.
    run.IUSER.hasStepped = 0;
    EXPECT_EQ(evaluate(Demand::outputs, 5, 3), 0);
    EXPECT_NEAR(equation.visited.front(), 3, 1e-4);
}

// Many a method says nothing of its steps.
TEST_F(NonlinearSystems, StartWhereTheyEndedWithoutReportsOfSteps) {
    EXPECT_EQ(evaluate(Demand::initialization, 0, 1), 0);
    for (const double solution : {2.0, 4.0, 7.0}) {
        EXPECT_EQ(evaluate(Demand::outputs, 1, solution), 0);
        EXPECT_EQ(evaluate(Demand::outputs, 1, solution + 0.5), 0);
        EXPECT_NEAR(equation.visited.front(), solution, 1e-4);
    }
}

TEST_F(NonlinearSystems, DoNotTrustAStartThatFailed) {
    run.IUSER.hasStepped = 1;
    EXPECT_EQ(evaluate(Demand::initialization, 0, 1), 0);
    EXPECT_EQ(evaluate(Demand::outputs, 1, 2), 0);
    accept(1);
    // At 4 the residual is 4 + 6.4 - 2.8 = 7.6, far out of reach. The next search starts from the
    // solution 2 instead, where the residual is practically zero.
    equation.reach = 1;
    evaluate(Demand::outputs, 3, 2);    // the line leads to 4
    EXPECT_TRUE(told("First evaluation failed for non-linear solver."));
    EXPECT_EQ(evaluate(Demand::outputs, 3, 2), 0);
    EXPECT_NEAR(equation.visited.front(), 2, 1e-4);
}

TEST_F(NonlinearSystems, FollowTheirInputsAtEvents) {
    EXPECT_EQ(evaluate(Demand::initialization, 0, 0), 0);
    EXPECT_EQ(evaluate(Demand::outputs, 0, 0), 0);
    // From x = 0 an input of 5.7 gives a residual of -5.7, which is out of reach. Outside an event
    // this ends in an error.
    equation.reach = 2;
    EXPECT_EQ(evaluate(Demand::outputs, 1, 3), Status::modelError);
    EXPECT_FALSE(told("Trying homotopy"));
    EXPECT_NEAR(equation.a, inputFor(3), 1e-14);

    // Puts the solution and its input back to 0, so that the event has a point to start from.
    EXPECT_EQ(evaluate(Demand::outputs, 1, 0), 0);
    evaluate(Demand::event, 1, 3);
    EXPECT_TRUE(told("Trying homotopy"));
    EXPECT_NEAR(equation.x, 3, 1e-6);
    // The input has its full value again after the homotopy.
    EXPECT_NEAR(equation.a, inputFor(3), 1e-14);
}

// Ten steps from residuals that are already there, and the last one.
TEST_F(NonlinearSystems, LeadTheirResidualsToZeroWhenAnInitializationFails) {
    run.settings.trace = Trace::solverSummary;
    equation.stuck = true;
    EXPECT_EQ(evaluate(Demand::initialization, 0, 2), 0);
    EXPECT_TRUE(told("Trying to solve non-linear system using global homotopy-method."));
    // The failed search, ten steps and the last one make 12.
    EXPECT_EQ(modelInstance().nonlinearSolves[0], 12);
    EXPECT_NEAR(equation.x, 2, 1e-6);
}

TEST_F(NonlinearSystems, LeaveThatToAModelWithAHomotopyOfItsOwn) {
    run.settings.trace = Trace::solverSummary;
    modelInstance().homotopyUsed = 1;
    equation.stuck = true;
    EXPECT_EQ(evaluate(Demand::initialization, 0, 2), 0);
    // The count matches that of the system's own homotopy, but here the whole model is evaluated
    // for each step.
    EXPECT_EQ(modelInstance().nonlinearSolves[0], 12);    // the failure, and eleven steps of the model
    EXPECT_EQ(modelInstance().homotopyActive, 0);
    EXPECT_NEAR(equation.x, 2, 1e-6);
}

// Differences of perturbed evaluations hold the state's influence alone, whatever the tolerance left over.
TEST_F(NonlinearSystems, KeepTheirErrorWhileStatesAreVaried) {
    // A coarse tolerance leaves an error in x that would spoil a difference over 1e-3 if it varied
    // from call to call.
    run.settings.Tolerance = 0.01;
    EXPECT_EQ(evaluate(Demand::initialization, 0, 1), 0);
    EXPECT_EQ(evaluate(Demand::outputs, 1, 1.3), 0);
    const double x = equation.x;
    run.IUSER.perturbed = 1;
    EXPECT_EQ(evaluate(Demand::outputs, 1, 1.3), 0);
    // Compared exactly on purpose: the same input must give the same x, error included.
    EXPECT_EQ(equation.x, x);
    const double h = 1e-3;
    equation.present += h;
    // Called directly, because the helper would compute the input from a solution and overwrite
    // the change. The expected slope is 1 / (1 + 0.3 * 1.69), about 0.66.
    EXPECT_EQ(run.evaluateAnew(Demand::outputs, 1), 0);
    EXPECT_NEAR((equation.x - x) / h, 1 / (1 + 0.3 * 1.3 * 1.3), 0.01);

    run.IUSER.perturbed = 0;
    EXPECT_EQ(evaluate(Demand::outputs, 1, 1.3), 0);
    // The varied evaluation has left no trace in the result.
    EXPECT_EQ(equation.x, x);
}

TEST(SystemsOfThree, AreSolvedAsExactlyInAnyUnit) {
    for (const double unit : {1.0, 1e-6}) {
        for (const double unitOfResiduals : {1e-6, 1.0, 1e6}) {
            Model model;
            ModelWithVectors run(description);
            ThreeEquations& three = model.three;
            three.unit = unit;
            three.unitOfResiduals = unitOfResiduals;
            EXPECT_EQ(run.evaluate(Demand::initialization), 0);
            // Steps large, small and down to zero. In the last one the search starts where it
            // should end, and the solution itself gives no size to measure an error by.
            for (const double solution : {0.5, 0.6, 0.61, 0.0, 0.0}) {
                SCOPED_TRACE(testing::Message() << unit << ", " << unitOfResiduals << ": " << solution);
                three.present = solution + solution * solution * solution / 10;
                EXPECT_EQ(run.evaluateAnew(Demand::outputs, 1), 0);
                for (const Real* x : {&three.x, &three.y, &three.z}) EXPECT_NEAR(*x / unit, solution, 1e-12);
                EXPECT_LE(three.evaluations, 5);
            }
        }
    }
}

TEST_F(NonlinearSystems, NeedRoomInTheModel) {
    ModelDescription small = description;
    small.nonlinearSystems = 7;
    // Uses the same components as the fixture; only the room for systems differs, 7 instead of 9.
    ModelWithVectors other(small);
    EXPECT_EQ(other.evaluate(Demand::initialization), Status::modelError);
    EXPECT_TRUE(
        told("Internal error: The capacity for solving nonlinear systems of equations, QNLmax, needs to "
             "be increased"));
}

}    // namespace
