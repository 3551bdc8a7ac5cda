/*
 * Linearizes the model around the states and inputs of the experiment's table and writes the
 * matrices [A B; C D] to a file. linLinearize checks the dimensions and lets fill do the work
 * within simAskModel. There the point itself is evaluated first, then the model's own Jacobian is
 * used if it is asked for and available, and difference quotients otherwise. Both ways store ABCD
 * column by column, in each column the rows of the derivatives before those of the outputs.
 */
#include "initial/linearize.h"
#include "instance/sim_instance.h"
#include "matrixfile/put.h"
#include "messages/text_format.h"
#include "signals/signal_queries.h"
#include <algorithm>
#include <cmath>
#include <new>

static const double relativeStep = 1e-6;

Perturbation linPerturbStep(const InitialVariable& v, double relativeStep) {
    // The nominal part keeps the step from vanishing at 0: with a scale of 1 and a relative step
    // of 1e-6, the value 0 gives a step of 1e-9 and the value 2 one of 2.001e-6.
    const double size = 0.001 * dsinNominalScale(v.nominal) + std::abs(v.value), step = size * relativeStep;
    // Bounds are respected only if the value lies within them and they are at least one step
    // apart; otherwise the difference is central as if there were none.
    const bool isBounded = v.min < v.max && v.value >= v.min && v.value <= v.max && v.max - v.min >= step;
    // Where half a step would cross a bound, the difference goes to one side only, away from it.
    // The value 0 with the range 0 to 1 and scale 1 gives {false, 1e-10}; at the maximum the step
    // is negative.
    if (isBounded && v.value - step / 2 < v.min) return {false, size * 1e-7};
    if (isBounded && v.value + step / 2 > v.max) return {false, -size * 1e-7};
    return {true, step};
}

namespace {

// The point [x; u], and the steps of its elements.
struct Point {
    // The states are the first nx elements of xu, the inputs all that follow.
    int nx = 0;
    std::vector<double> xu;
    std::vector<Perturbation> steps;
};

}    // namespace

static Point pointOf(const SimInput& input) {
    Point point;
    // Two rounds over the table put the states before the inputs, whatever their order there.
    // linEvaluate relies on it when it passes x + nx as the inputs.
    for (const int category : {Category::state, Category::input}) {
        for (const InitialVariable& v : input.entries) {
            if (v.category != category) continue;
            point.xu.push_back(v.value);
            point.steps.push_back(linPerturbStep(v, relativeStep));
        }
        if (category == Category::state) point.nx = int(point.xu.size());
    }
    return point;
}

// Difference quotients

// Fills [xd; y].
static bool linEvaluate(Point& point, std::vector<double>& values) {
    RunState& run = simInstance().run;
    CallInfo info;
    // The outputs go right behind the derivatives, so values needs room for the states and the
    // outputs together. The results do not go into the run's own row.
    double *x = point.xu.data(), *xd = values.data();
    const BlockPoint place{run.core.T, x, run.row.XD(), x + point.nx};
    if (blockF(info, place, xd) == 0 && blockG(info, place, xd + point.nx) == 0) return true;
    simMessage(2, "error when evaluating model.\n");
    return false;
}

// The derivatives of [xd; y] for element j of the point.
static bool differentiate(Point& point, int j, const std::vector<double>& nominal,
                          std::vector<double>& derivatives) {
    std::vector<double> up(nominal.size()), down(nominal.size());
    const auto evaluateAt = [&](double distance, std::vector<double>& values) {
        const double value = point.xu[j];
        point.xu[j] += distance;
        const bool succeeded = linEvaluate(point, values);
        // Puts the saved value back rather than subtracting the distance, which could leave a
        // rounding error in the point for all later columns.
        point.xu[j] = value;
        return succeeded;
    };
    const auto setQuotients = [&](const std::vector<double>& to, const std::vector<double>& from,
                                  double distance) {
        for (size_t k = 0; k < nominal.size(); k++) derivatives[k] = (to[k] - from[k]) / distance;
        return true;
    };

    // A copy, so that making the step smaller below leaves point.steps as it is.
    auto [central, step] = point.steps[j];
    if (!central) return evaluateAt(step, up) && setQuotients(up, nominal, step);
    // If the model fails on both sides, a step a tenth as long gets one more chance, such as 2e-7
    // after 2e-6. If it fails on one side only, the nominal values take that side's place and the
    // distance is just half a step.
    for (int attempt = 0; attempt < 2; attempt++, step /= 10) {
        const bool above = evaluateAt(step / 2, up), below = evaluateAt(-step / 2, down);
        if (above && below) return setQuotients(up, down, step);
        if (above) return setQuotients(up, nominal, step / 2);
        if (below) return setQuotients(nominal, down, step / 2);
    }
    return false;
}

// The system has one state less than the point where the model has only a dummy.
static bool linNumericJacobian(Point& point, const std::vector<double>& nominal, AlinearSystem& system) {
    // This is 1 if linLinearize has taken out the dummy state, else 0. The loop leaves out its
    // column and the copy its row: with the dummy, one input and two outputs, one column of two
    // values remains.
    const int dummies = point.nx - system.nx;
    std::vector<double> derivatives(nominal.size());
    double* column = system.ABCD.data();
    for (int j = dummies; j < int(point.xu.size()); j++) {
        if (!differentiate(point, j, nominal, derivatives)) return false;
        column = std::copy(derivatives.begin() + dummies, derivatives.end(), column);
    }
    return true;
}

// The model's Jacobian

static bool linAnalyticJacobian(Point& point, AlinearSystem& system) {
    const int nx = system.nx, nu = system.nu, ny = system.ny;
    // Without real states there is nothing to ask the model for, and false sends fill on to the
    // difference quotients. From here on there is no dummy, so the inputs begin at xu + nx.
    if (nx == 0) return nu == 0 && ny == 0;
    std::vector<double> A(size_t(nx) * nx), B(size_t(nx) * nu), C(size_t(ny) * nx), D(size_t(ny) * nu);
    JacobianRequest request{A.data(), B.data(), C.data(), D.data()};
    RunState& run = simInstance().run;
    if (blockJ({run.core.T, point.xu.data(), run.row.XD(), point.xu.data() + nx}, request)) return false;

    double* column = system.ABCD.data();
    // Puts a column of A or B and the matching one of C or D on top of each other. With nx = 2 and
    // ny = 1 every column gets two values and then one. The column pointer moves on from call to
    // call, so the states must be appended before the inputs.
    const auto append = [&](const std::vector<double>& ofStates, const std::vector<double>& ofOutputs,
                            int columns) {
        for (int c = 0; c < columns; c++) {
            column = std::copy_n(ofStates.begin() + size_t(c) * nx, nx, column);
            column = std::copy_n(ofOutputs.begin() + size_t(c) * ny, ny, column);
        }
    };
    append(A, C, nx);
    append(B, D, nu);
    return true;
}

// The whole system

static bool fill(const SimInput& input, AlinearSystem& system) {
    Point point = pointOf(input);
    std::vector<double> nominal(point.nx + system.ny);
    system.ABCD.resize(size_t(system.nx + system.ny) * (system.nx + system.nu));
    if (!linEvaluate(point, nominal)) return false;
    simIUSER().perturbed = 2;
    // A Jacobian that the model does not deliver is no error; the difference quotients then fill
    // the matrix from its beginning.
    if (input.method.jac != 0 && linAnalyticJacobian(point, system)) {
        simMessage(0, "... used analytic Jacobian\n");
        return true;
    }
    return linNumericJacobian(point, nominal, system);
}

static int refuse(const char* format, int first, int second, int third) {
    simMessage(2, clocSprintf(format, first, second, third));
    return 1;
}

int linLinearize(const SimInput& input, AlinearSystem& system) {
    SimInstance& instance = simInstance();
    const SignalRow& row = instance.run.row;
    const auto count = [&](int category) {
        return int(std::ranges::count(input.entries, category, &InitialVariable::category));
    };
    const int nx = count(Category::state), nu = count(Category::input), ny = count(Category::output);
    const bool hasDummy = nx == 1 && sigStateName(0) == "_dummy";
    // Emptied before the first check and filled only after a success, so a caller never sees the
    // system of an earlier call or a half-filled one.
    system = {};
    simMessage(0, clocSprintf("... linearize\n    (relative precision = %8.2e, relative stepsize=%8.2e)\n",
                              input.experiment.Tolerance, relativeStep));
    if (row.NX != nx || row.NU != nu || row.NY != ny) {
        simMessage(2, clocSprintf("internal error due to incompatible dimensions\n(number of states = %d and "
                                  "%d\n number of inputs = %d and %d\n",
                                  nx, row.NX, nu, row.NU));
        return 1;
    }
    if (nx + ny < 1 || nx + nu < 1)
        return refuse("Not possible to linearize due to dimension error\n(number of inputs  = %d,\n number "
                      "of outputs = %d,\n number of states  = %d)\n",
                      nu, ny, nx);

    // hasDummy counts as 1 here, so a model whose only state is the dummy gives a system with nx =
    // 0.
    AlinearSystem result{nx - hasDummy, nu, ny, sigXuyNames(hasDummy), {}};
    bool succeeded;
    try {
        succeeded = simAskModel([&] { return fill(input, result); });
    } catch (const std::bad_alloc&) {
        succeeded = false;
        refuse("Not enough memory for linearization\n(number of inputs  = %d,\n number of outputs = %d,\n "
               "number of states  = %d)\n",
               nu, ny, nx);
    }
    if (succeeded) system = std::move(result);
    // Turns success into 0 and failure into 1, like the results of refuse.
    return !succeeded;
}

int linWriteFile(const std::string& path, bool binary, const AlinearSystem& system,
                 const std::string& description) {
    // The rows are derivatives and outputs, the columns states and inputs, which must agree with
    // the order in which ABCD was filled.
    const AmatMatrix ABCD{"ABCD", system.nx + system.ny, system.nx + system.nu, system.ABCD};
    return amatPutClassFile(
        path, binary, "AlinearSystem", "1.0", description,
        {{{"nx", 1, 1, std::vector<int>{system.nx}}, 0, {}, "\n#  Number of states"},
         {amatTextMatrix("xuyName", system.xuyName), 0, {}, "\n#  Names of states, inputs and outputs"},
         {ABCD, 4, {}, "\n#  Linear system matrix [A B;C D]"}});
}
