/*
 * Minimises by return and call: RPMMOS evaluates no function itself but leaves the wanted point in
 * X and the reason in MODE, and goes on from RPMMOSstate once the caller has put the values there
 * into F. A call turns F into one objective and a list of constraints. These values either serve
 * the gradients, which are built by differences one variable at a time, or go to sqpCore, which
 * answers with a trial point, a wish for gradients or the end. The caller must leave X and the
 * state alone between calls.
 */
#include "solvers/sqp/rpmmos.h"
#include "matrixfile/matrix.h"
#include "messages/text_format.h"
#include <algorithm>
#include <cmath>
#include <cstddef>

namespace {
enum FunctionType { objective, inequality, equality };
enum Mode { start, newIteration, furtherTrial, difference, finished };
}    // namespace

int RPERRT(int number, const std::string& text, int& rpderrNumber) {
    rpderrNumber = number;
    return amatFailed(1, clocSprintf("\nRPERRT ERROR %d: %s\n", number, text.c_str()));
}

static const char* textOf(SqpError error) {
    switch (error) {
    case SqpError::none: break;
    case SqpError::wrongMode: return "Invalide value for MODE";
    case SqpError::noObjective: return "At least one function has to be minimized";
    case SqpError::iterationLimit: return "Iteration count exceeded";
    case SqpError::incompatibleConstraints: return "Matrix AE in RPLDPC is singular";
    case SqpError::noDescent: return "Positive directional derivative.";
    case SqpError::zeroStep: return "Division by zero in LDL update.";
    case SqpError::emptySystem: return "Dimension error: M.le.0 or N.le.0";
    case SqpError::activeSetLimit: return "Iteration count exceeded; more than 3*N iterations";
    case SqpError::singularEqualities: return "The matrix AE is singular";
    case SqpError::tooManyEqualities: return "Dimension error: N is less or equal 0";
    case SqpError::incompatibleInequalities: return "The inequality constraints are incompatible";
    }
    return "";
}

static int finish(RPMMOSargs& p, SqpError error) {
    // Set after an error too, so that a caller who loops until MODE is 4 stops in either case.
    p.MODE = finished;
    return error == SqpError::none ? 0 : RPERRT(int(error), textOf(error), p.errorNumber);
}

static std::vector<int> findFunctions(const RPMMOSargs& p, FunctionType type) {
    std::vector<int> places;
    for (std::size_t i = 0; i < p.types.size(); i++)
        if (p.types[i] == type) places.push_back(int(i));
    return places;
}

static void begin(RPMMOSargs& p) {
    RPMMOSstate& state = p.state = {};
    state.objectives = findFunctions(p, objective);
    // The core tells equalities from inequalities only by their place, the first `equalities` of
    // the list, so this order has to stay.
    state.constraints = findFunctions(p, equality);
    state.iteration.equalities = int(state.constraints.size());
    const std::vector<int> inequalities = findFunctions(p, inequality);
    state.constraints.insert(state.constraints.end(), inequalities.begin(), inequalities.end());

    state.iteration.ACC = p.ACC;
    state.iteration.limit = p.ITER;
    state.iteration.lower = p.XL;
    state.iteration.upper = p.XU;
    state.gradients.f.resize(p.X.size());
    state.gradients.c.assign(state.constraints.size(), std::vector<double>(p.X.size()));
    // ITER comes in as the limit, which was copied above, and counts iterations from here on.
    p.ITER = p.errorNumber = 0;
}

static bool moveIntoBounds(RPMMOSargs& p) {
    const std::vector<double> given = p.X;
    for (std::size_t i = 0; i < p.X.size(); i++) p.X[i] = std::min(std::max(p.X[i], p.XL[i]), p.XU[i]);
    return p.X != given;
}

// A smooth maximum takes the place of several objectives.
static SqpValues collectValues(const RPMMOSargs& p) {
    const double sharpness = 20;
    double largest = p.F[p.state.objectives[0]], sum = 0;
    for (int i : p.state.objectives) largest = std::max(largest, p.F[i]);
    // Taking off the largest first keeps the exponents at 0 or below, so exp can't overflow. A
    // single objective gives log(1) = 0 and stays exact; two equal ones come out log(2) / 20,
    // about 0.035, too large.
    for (int i : p.state.objectives) sum += std::exp(sharpness * (p.F[i] - largest));
    SqpValues values{largest + std::log(sum) / sharpness, {}};
    // F <= 1 becomes c >= 0 and F = 1 becomes c = 0, the form that the core expects.
    for (int i : p.state.constraints) values.c.push_back(1 - p.F[i]);
    return values;
}

static void moveVariable(RPMMOSargs& p, int variable, double defaultStep) {
    const double relative = p.differenceStep > 0 ? p.differenceStep : defaultStep;
    const double scale = p.XSCALE.empty() || p.XSCALE[0] <= 0 ? 1 : p.XSCALE[variable];
    RPMMOSstate& state = p.state;
    state.variable = variable;
    state.centre = p.X[variable];
    // Relative to the variable, but never less than for one of size 1 / scale, so a variable at 0
    // still moves. With the step 1e-6 and scale 1, x = 50 moves by 5e-5 and x = 0.001 by 1e-6.
    state.difference = relative * std::max(std::abs(state.centre), 1 / scale);
    p.X[variable] = state.centre + state.difference;
}

static void storeColumn(RPMMOSstate& state, const SqpValues& from, const SqpValues& to, double distance) {
    state.gradients.f[state.variable] = (to.f - from.f) / distance;
    for (std::size_t j = 0; j < to.c.size(); j++)
        state.gradients.c[j][state.variable] = (to.c[j] - from.c[j]) / distance;
}

// Restores the variable that was moved and moves the next one. Returns whether there is one.
static bool moveNext(RPMMOSargs& p, double defaultStep) {
    RPMMOSstate& state = p.state;
    // Put back from the stored value, as subtracting the difference again could leave a rounding
    // error in X.
    if (state.variable != state.none) p.X[state.variable] = state.centre;
    const int next = state.variable + 1;
    if (next < int(p.X.size())) {
        moveVariable(p, next, defaultStep);
        return true;
    }
    state.variable = state.none;
    return false;
}

// Both take the values at X, which begin a gradient, or those at the point that they asked for. They return
// whether they need another one.
static bool sqpGradientForward(RPMMOSargs& p, const SqpValues& values) {
    if (p.state.variable != p.state.none) storeColumn(p.state, p.state.here, values, p.state.difference);
    return moveNext(p, 1e-6);
}

static bool sqpGradientCentral(RPMMOSargs& p, const SqpValues& values) {
    RPMMOSstate& state = p.state;
    if (state.variable != state.none) {
        double& x = p.X[state.variable];
        // X itself tells which side was evaluated: above the centre, the values are kept and the
        // point below is asked for; after that the column can be formed over twice the difference.
        if (x > state.centre) {
            state.above = values;
            x = state.centre - state.difference;
            return true;
        }
        storeColumn(state, values, state.above, 2 * state.difference);
    }
    return moveNext(p, std::cbrt(1e-14));
}

static bool continueGradient(RPMMOSargs& p, const SqpValues& values) {
    p.MODE = difference;
    return p.gradientMethod == 1 ? sqpGradientForward(p, values) : sqpGradientCentral(p, values);
}

int RPMMOS(RPMMOSargs& p) {
    // 4 is refused as well, so a finished problem has to be started again with MODE 0.
    if (p.MODE < start || p.MODE > difference) return finish(p, SqpError::wrongMode);
    RPMMOSstate& state = p.state;
    SqpIteration& iteration = state.iteration;
    if (p.MODE == start) {
        begin(p);
        if (state.objectives.empty()) return finish(p, SqpError::noObjective);
        if (moveIntoBounds(p)) {
            p.MODE = difference;    // F belongs to another point
            return 0;
        }
    }

    const SqpValues values = collectValues(p);
    // While a variable is moved, `here` must keep the values at the centre, since forward
    // differences are taken from them.
    if (state.variable == state.none) state.here = values;
    // A trial point gets no gradient until the core has accepted it and changed the phase.
    if (iteration.phase != SqpPhase::trial && continueGradient(p, values)) return 0;

    const int iterations = p.ITER;
    sqpCore(iteration, p.X, state.here, state.gradients, p.ITER);
    if (iteration.phase == SqpPhase::ended) return finish(p, iteration.error);
    if (iteration.phase == SqpPhase::trial) {
        p.MODE = p.ITER > iterations ? newIteration : furtherTrial;
        return 0;
    }
    // Forward differences begin with F at X once more.
    p.MODE = difference;
    // Central differences don't need F at X, so the first moved point can be asked for at once,
    // which saves the caller an evaluation.
    if (p.gradientMethod != 1) continueGradient(p, state.here);
    return 0;
}
