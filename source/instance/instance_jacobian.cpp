/*
 * Keeps the derivatives of state derivatives and outputs by states and inputs in four matrices of
 * the instance, and multiplies them by a direction on request. instDirectionalDerivative first
 * calls instJacobianUpdate, which computes the matrices only if they are marked outdated, either
 * by asking the model or by difference quotients. Whoever changes values the model depends on must
 * set that mark, or old derivatives are used again.
 */
#include "instance/instance_services.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include <cmath>
#include <new>
#include <stdexcept>

static InstanceJacobian& jacobianOfInstance() { return simInstance().services.jacobian; }

void instJacobianOutdated() { jacobianOfInstance().outdated = true; }
// The sizes are reset along with the matrices, so a later instJacobianAlloc does not mistake the
// empty object for a fitting one.
void instJacobianFree() { jacobianOfInstance() = {}; }

// With unchanged sizes the contents are kept, which lets instJacobianUpdate call this each time.
// New matrices are complete before they are assigned, so a failed allocation leaves the old ones
// in place.
int instJacobianAlloc(int nx, int nu, int ny) {
    InstanceJacobian& j = jacobianOfInstance();
    if (j.nx == nx && j.nu == nu && j.ny == ny) return 0;
    // The conversion comes before the product: 50000 rows by 50000 columns would overflow a 32-bit
    // int.
    const auto matrix = [](int rows, int columns) { return std::vector<double>(size_t(rows) * columns); };
    try {
        j = {nx, nu, ny, matrix(nx, nx), matrix(nx, nu), matrix(ny, nx), matrix(ny, nu)};
    } catch (const std::bad_alloc&) {
        return -1;
    } catch (const std::length_error&) {
        return -1;
    }
    return 0;
}

// The derivative of an element of [xd; y] by one of [x; u]
static double& element(InstanceJacobian& j, int row, int column) {
    // The matrices are stored column by column. With nx = 2, nu = 1 and ny = 1, row 1 and column 1
    // is A[3], row 1 and column 2 is B[1], and row 2 and column 2 is D[0].
    const bool ofOutput = row >= j.nx, byInput = column >= j.nx;
    if (byInput) column -= j.nx;
    if (ofOutput) return (byInput ? j.D : j.C)[row - j.nx + size_t(column) * j.ny];
    return (byInput ? j.B : j.A)[row + size_t(column) * j.nx];
}

// Difference quotients

namespace {

// A place [x; u], and what the model answers there: [xd; y].
struct Point {
    std::vector<double> xu, values = {};
    bool succeeded = false;
};

}    // namespace

static void evaluate(RunState& run, Point& point) {
    // Both calls for a point share one CallInfo, and the next point gets a new one. The inputs lie
    // directly behind the states in xu. If blockF fails, blockG is not called and the values must
    // not be used.
    CallInfo info;
    double* const X = point.xu.data();
    const BlockPoint place{run.row.time(), X, run.zeroXD.data(), X + run.row.NX};
    point.values.resize(run.row.NX + run.row.NY);
    point.succeeded = blockF(info, place, point.values.data()) == 0 &&
                      blockG(info, place, point.values.data() + run.row.NX) == 0;
}

// The first point has all variables of a group farther from zero, the second one nearer to it.
static Point evaluateBeside(RunState& run, const Point& present, const std::vector<int>& group,
                            bool farther) {
    static const double relativeStep = std::sqrt(std::numeric_limits<double>::epsilon());
    Point point{present.xu};
    for (const int column : group) {
        double& v = point.xu[column];
        const double step = relativeStep * std::max(1.0, std::abs(v));
        // The step is about 1.5e-8, times the size of v if that exceeds 1. For v = -4 farther
        // means minus 6e-8 and nearer plus 6e-8; for v = 0 farther is the positive side and nearer
        // the negative one.
        v += (v < 0) == farther ? -step : step;
    }
    evaluate(run, point);
    return point;
}

// Only the derivatives of states have groups. Where a model has outputs, any state may change each of them.
static ColumnGroups columnGroups(const RunState& run) {
    const int nx = run.row.NX, nu = run.row.NU, ny = run.row.NY;
    ColumnGroups groups;
    if (ny == 0) groups = run.columnGroups;
    // If the run has groups for the states, only the inputs are added, each as a group of its own;
    // otherwise every column stands alone. A single column is entered for all nx + ny rows.
    for (int column = groups.columns.empty() ? 0 : nx; column < nx + nu; column++) {
        groups.columns.push_back({column});
        groups.rowColumn.emplace_back(nx + ny, column);
    }
    return groups;
}

static int differentiate(RunState& run, InstanceJacobian& jacobian) {
    // The present point comes first: there the model takes over what its host has changed.
    Point present{{run.row.X(), run.row.X() + run.row.NX + run.row.NU}};
    evaluate(run, present);

    // Set only now, so that the evaluation of the present point above still counts as a regular
    // one.
    simIUSER().perturbed = 1;
    const ColumnGroups groups = columnGroups(run);
    for (size_t group = 0; group < groups.columns.size(); group++) {
        const Point farther = evaluateBeside(run, present, groups.columns[group], true),
                    nearer = evaluateBeside(run, present, groups.columns[group], false);
        // If one side fails, the present point takes its place and the quotient becomes one-sided.
        // If both fail, the two references name the same point and the result is -4. A failed
        // present point does no harm while both sides succeed.
        const Point &to = farther.succeeded ? farther : present, &from = nearer.succeeded ? nearer : present;
        if (&to == &from || !to.succeeded || !from.succeeded) return -4;

        const std::vector<int>& columnOfRow = groups.rowColumn[group];
        for (size_t row = 0; row < columnOfRow.size(); row++) {
            const int column = columnOfRow[row];
            // A negative entry means that no variable of this group changes the row. Such elements
            // are not written.
            if (column < 0) continue;
            element(jacobian, int(row), column) =
                (to.values[row] - from.values[row]) / (to.xu[column] - from.xu[column]);
        }
    }
    return 0;
}

// The whole of it

static int askModel(RunState& run, InstanceJacobian& j) {
    JacobianRequest request{j.A.data(), j.B.data(), j.C.data(), j.D.data()};
    return blockJ(run.row.point(), request) ? -2 : 0;
}

int instJacobianUpdate(SimInstance* instance) {
    if (!instance || !instance->host.initialized) return -3;
    // Needed before instJacobianAlloc, which works on the current instance and not on an argument.
    const InstanceInUse inUse(*instance);
    RunState& run = instance->run;
    InstanceJacobian& jacobian = instance->services.jacobian;
    if (instJacobianAlloc(run.row.NX, run.row.NU, run.row.NY)) return -1;
    if (!jacobian.outdated) return 0;

    int result;
    try {
        result = simAskModel([&] {
            return instance->method.jac == 1 ? askModel(run, jacobian) : differentiate(run, jacobian);
        });
    } catch (const std::bad_alloc&) {
        result = -1;
    }
    // After a failure the matrices may be partly filled, so they stay outdated and the next call
    // computes them again.
    jacobian.outdated = result != 0;
    return result;
}

// Directions

static const char* reasonOf(int failure) {
    switch (failure) {
    case -4: return " Failed to compute values at vicinity of states and inputs\n";
    case -3: return " Failed to compute values at current point\n";
    case -2: return " Failed to compute analytical Jacobian\n";
    case -1: return " Failed to allocate memory for Jacobian calculation \n";
    default: return " Unexpected error\n";
    }
}

// The place of a variable in a vector made of two categories, the first one with n variables; -1: it has
// none.
static int placeOf(ValueReference reference, int first, int nFirst, int second, int nSecond) {
    const int category = categoryOf(reference), index = indexOf(reference);
    // The second category follows the first: with two states, derivative 1 has place 1 and output
    // 0 has place 2.
    if (category == first && index < nFirst) return index;
    if (category == second && index < nSecond) return nFirst + index;
    simMessage(1, clocSprintf("valueReference: #i%d# does not refere to derivative or output\n", reference));
    return -1;
}

int instDirectionalDerivative(SimInstance* instance, std::span<const ValueReference> unknowns,
                              std::span<const ValueReference> knowns, const double* seed, double* result) {
    // Without an instance the current one is used, just so that the message about the failure has
    // a log to go to.
    const InstanceInUse inUse(instance ? *instance : simInstance());
    if (const int failure = instJacobianUpdate(instance)) {
        simMessage(2, reasonOf(failure));
        return 2;
    }
    InstanceJacobian& jacobian = instance->services.jacobian;
    const auto [nx, nu, ny] = std::array{jacobian.nx, jacobian.nu, jacobian.ny};
    for (size_t i = 0; i < unknowns.size(); i++) {
        result[i] = 0;
        const int row = placeOf(unknowns[i], Category::derivative, nx, Category::output, ny);
        if (row < 0) return 1;
        for (size_t j = 0; j < knowns.size(); j++) {
            const int column = placeOf(knowns[j], Category::state, nx, Category::input, nu);
            if (column < 0) return 1;
            // Adds up one row of the matrix times the seed: derivatives 2 and 3 with seeds 1 and
            // 0.5 give 3.5. A known that is listed twice counts twice. When a reference is
            // refused, the results before it are already written.
            result[i] += seed[j] * element(jacobian, row, column);
        }
    }
    return 0;
}
