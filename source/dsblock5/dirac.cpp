/*
 * Makes the states jump at an event where the model contains Dirac impulses. DiracHandleImpulses
 * evaluates the model again and again while handling is set; the model then reports its impulses
 * into the shared ImpulseState, and the small values it gets back show up in the derivatives as
 * the effect of each impulse. Symmetric and positive impulses come first, through a linear system,
 * then the edges, through small steps of the fraction. At the end the new sides are noted and the
 * model is evaluated once more.
 */
#include "dsblock5/dirac.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/model_error.h"
#include "dsmodel/model_messages.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "solvers/lapack.h"
#include <algorithm>
#include <cmath>
#include <utility>

// Strength of a trial impulse and size of a trial move of a state. The differences it causes are
// divided by it again, so its size cancels where the model is linear.
static constexpr double perturbation = 0.001;

static ImpulseState& impulseState() { return simInstance().impulses; }

// What the model calls

static Impulse& impulse(int impulseNr) {
    std::vector<Impulse>& impulses = impulseState().impulses;
    if (impulseNr < 0 || impulseNr >= int(impulses.size())) {
        modelMessage("Assertion failed: impulseNr>=0 && impulseNr<Qarela_totalImpulses");
        modelError("Legal impulseNr");
    }
    return impulses[impulseNr];
}

void DiracAllocate(int count, int trace) {
    ImpulseState& state = impulseState();
    state.trace = trace;
    if (count <= 0) return;
    // The callback is registered along with new memory, so a model that announces no impulses does
    // not register it here.
    if (int(state.impulses.size()) != count) {
        if (trace) modelMessage("Allocating memory for impulse");
        state.impulses.assign(count, {});
        blockCallbacks().impulses = [](ModelCallArguments& call, bool) { DiracHandleImpulses(call); };
    }
    const bool starts = runningCall() && runningCall()->demandLevel == Demand::initialization;
    for (Impulse& i : state.impulses) {
        // An impulse that the model does not report afterwards then counts as none. During the
        // handling the kinds found at its beginning have to stay.
        if (!state.keepKinds) i.kind = Impulse::none;
        if (starts) i.previousKind = Impulse::none;
    }
}

static double reportImpulse(int condition, int kind, double v1, double v2, int impulseNr) {
    const ImpulseState& state = impulseState();
    if (!state.handling) return 0;
    Impulse& i = impulse(impulseNr);
    // Trial moves could turn the condition over; with keepKinds the set of impulses stays that of
    // the first evaluation.
    if (!state.keepKinds) i.kind = condition ? kind : Impulse::none;
    if (i.kind == Impulse::none) return 0;
    i.v1 = v1;
    i.v2 = v2;
    // One impulse at a time acts, so that a change of the derivatives belongs to it alone.
    return impulseNr == state.handled ? perturbation : 0;
}
double DiracSymmetricImpulse(int condition, double v1, double v2, int impulseNr) {
    return reportImpulse(condition, Impulse::symmetric, v1, v2, impulseNr);
}
double DiracPositiveImpulse(int condition, double v, int impulseNr) {
    // With 0 as the second value, the impulse has to bring v to 0.
    return reportImpulse(condition, Impulse::positive, v, 0, impulseNr);
}

// Notes the side of the condition. Returns whether it has changed; at the start of the model it has not.
static bool changesSide(Impulse& i, int entering) {
    const int side = entering ? Impulse::entering : Impulse::leaving;
    // Noted during the handling alone; DiracUpdateState later makes it the previous side.
    if (impulseState().handling) i.kind = side;
    return i.previousKind != Impulse::none && i.previousKind != side;
}
double DiracImpulseEdge(int entering, double a, double b, int impulseNr) {
    const ImpulseState& state = impulseState();
    if (!state.handling) return 0;
    Impulse& i = impulse(impulseNr);
    // v2 holds the size of the edge, 0 without a change; the trace prints it.
    i.v2 = !changesSide(i, entering) ? 0 : entering ? a : b;
    return state.edgesAct ? perturbation * i.v2 : 0;
}
double DiracImpulseFraction(int entering, double a, double b, int impulseNr) {
    if (!changesSide(impulse(impulseNr), entering)) return 0;
    // The part still to come: entering with a = 4 at fraction 0.25 gives 3.
    return (entering ? a : b) * (1 - impulseState().fraction);
}
double DiracIntegral(int entering, double a, double b, int impulseNr) {
    const ImpulseState& state = impulseState();
    const double after = entering ? a : b, before = entering ? b : a;
    if (!changesSide(impulse(impulseNr), entering)) return after;
    if (state.trace)
        modelMessage(
            clocSprintf("Dirac Integral %d PreVal %g fraction %g", impulseNr, before, 1 - state.fraction));
    // Goes from the old value to the new one with the fraction: entering with a = 5, b = 1 and
    // fraction 0.25 gives 1 * 0.75 + 5 * 0.25 = 2.
    return before * (1 - state.fraction) + after * state.fraction;
}

void DiracUpdateState() {
    ImpulseState& state = impulseState();
    if (state.trace) modelMessage("Called DiracUpdateState");
    for (size_t nr = 0; nr < state.impulses.size(); nr++) {
        Impulse& i = state.impulses[nr];
        // Symmetric and positive impulses have no side to remember.
        if (i.kind != Impulse::leaving && i.kind != Impulse::entering) continue;
        if (state.trace) modelMessage(clocSprintf("Updating Dirac %d to %d", int(nr), i.kind));
        i.previousKind = i.kind;
    }
    state.fraction = 0;
}

// After an event

int DiracSolve(double* matrix, int n, double* rightHandSide) {
    // The matrix is overwritten by its factors and the right-hand side by the solution. A result
    // other than 0, as for a singular matrix, means that there is no solution. The last argument
    // of dgetrs_ is the length of the text "N".
    std::vector<int> pivots(n);
    const int one = 1;
    int info = 0;
    dgetrf_(&n, &n, matrix, &n, pivots.data(), &info);
    if (info == 0) dgetrs_("N", &n, &one, matrix, &n, pivots.data(), rightHandSide, &n, &info, 1);
    return info;
}

namespace {

using Values = std::vector<double>;

// Column-major.
struct Matrix {
    int rows, columns;
    Values elements = Values(size_t(rows) * columns);
    // LAPACK expects this order. With 3 rows, element (1, 2) is at 1 + 2 * 3 = 7.
    double& operator()(int i, int j) { return elements[i + size_t(j) * rows]; }
    double operator()(int i, int j) const { return elements[i + size_t(j) * rows]; }
};

// The model at the time of the event, with states that move.
struct Jump {
    // A copy, so the demand level of the caller's call stays untouched, but its X and F point to
    // the same arrays: moving states here moves those of the caller.
    ModelCallArguments call;
    ImpulseState& state;
    int n;                           // states
    std::vector<int> active = {};    // symmetric and positive impulses

    void evaluate() {
        call.demandLevel = Demand::derivatives;
        // The states may have moved, so nothing computed before may count.
        call.computedLevel = 0;
        modelEvaluate(*call.model, call);
        // Ends the whole handling; DiracHandleImpulses catches it and puts the states back.
        if (call.statusWord) throw ModelError{"The model has no values during an impulse."};
    }
    Values derivatives() {
        evaluate();
        return {call.F, call.F + n};
    }
    Values states() const { return {call.X, call.X + n}; }
};

void traceElements(const Jump& jump, const char* name, const Matrix& matrix) {
    if (!jump.state.trace) return;
    for (int i = 0; i < matrix.rows; i++)
        for (int j = 0; j < matrix.columns; j++)
            modelMessage(clocSprintf("%s[%d,%d]=%g", name, i, j, matrix(i, j)));
}

// What each impulse does to the states.
Matrix DiracMatrixM(Jump& jump) {
    Matrix M{jump.n, int(jump.active.size())};
    // The reference needs handled to be -1, so that no impulse acts in it.
    const Values F0 = jump.derivatives();
    for (int j = 0; j < M.columns; j++) {
        jump.state.handled = jump.active[j];
        jump.evaluate();
        // A derivative that goes from 2 to 2.003 gives 3: a unit impulse moves that state by 3.
        for (int i = 0; i < jump.n; i++) M(i, j) = (jump.call.F[i] - F0[i]) / perturbation;
    }
    jump.state.handled = -1;
    traceElements(jump, "M", M);
    return M;
}

// How the two values of each impulse follow the states.
void DiracMatrixN(Jump& jump, Matrix& N1, Matrix& N2) {
    jump.evaluate();
    // A copy, because each evaluation below overwrites v1 and v2.
    const std::vector<Impulse> before = jump.state.impulses;
    for (int j = 0; j < jump.n; j++) {
        // Keeps the old value to put it back exactly; subtracting the perturbation could leave a
        // rounding error.
        const double x = std::exchange(jump.call.X[j], jump.call.X[j] + perturbation);
        jump.evaluate();
        jump.call.X[j] = x;
        for (int i = 0; i < N1.rows; i++) {
            const int nr = jump.active[i];
            N1(i, j) = (jump.state.impulses[nr].v1 - before[nr].v1) / perturbation;
            N2(i, j) = (jump.state.impulses[nr].v2 - before[nr].v2) / perturbation;
        }
    }
    // Brings v1 and v2 back to the unmoved states; solveImpulses reads them next.
    jump.evaluate();
    traceElements(jump, "N1", N1);
    traceElements(jump, "N2", N2);
}

Matrix DiracMatrixN1M(const Jump& jump, const Matrix& N1, const Matrix& M) {
    Matrix product{N1.rows, M.columns};
    for (int i = 0; i < product.rows; i++)
        for (int j = 0; j < product.columns; j++)
            for (int k = 0; k < M.rows; k++) product(i, j) += N1(i, k) * M(k, j);
    traceElements(jump, "N1M", product);
    return product;
}

// The impulses that make both values equal. A positive one that would have to pull does not act.
Values solveImpulses(Jump& jump, Matrix differences) {
    const int n = int(jump.active.size());
    Values before(n);
    std::vector<bool> onlyPushes(n), acts(n), changed(n);
    double negligible = 1e-9;    // rounding between stops that repeat each other
    for (int i = 0; i < n; i++) {
        const Impulse& impulse = jump.state.impulses[jump.active[i]];
        // A row of differences tells how v1 - v2 grows with the impulses, so the system demands
        // that this growth equals v2 - v1. With v1 = -3, v2 = 0 and a coefficient of 2 the impulse
        // is 1.5.
        before[i] = impulse.v2 - impulse.v1;
        negligible = std::max(negligible, 1e-9 * std::fabs(before[i]));
        onlyPushes[i] = impulse.kind == Impulse::positive;
        // Symmetric impulses act throughout; positive ones start without acting and are switched
        // on where needed.
        acts[i] = !onlyPushes[i];
        // With a diagonal that is not negative, a negative remaining difference means for every
        // positive impulse that it has to push.
        if (differences(i, i) >= 0) continue;    // it pushes against a positive difference
        before[i] = -before[i];
        for (int j = 0; j < n; j++) differences(i, j) = -differences(i, j);
    }
    for (;;) {
        // Each unknown is an impulse or, where it does not act, the difference that stays.
        Matrix system = differences;
        // The column of an impulse that does not act becomes -1 on the diagonal. For one positive
        // impulse with difference 2 and right side 3 the first solution is -3, so it is switched
        // on, and the second is 1.5. With right side -3 the first is 3, and it stays off.
        for (int j = 0; j < n; j++)
            for (int i = 0; i < n && !acts[j]; i++) system(i, j) = i == j ? -1 : 0;
        Values solution = before;
        if (const int info = DiracSolve(system.elements.data(), n, solution.data())) {
            modelPrintInteger(" Error solving Impulse-System!", info);
            // Zeros: the states then stay where they are, and the handling goes on.
            return Values(n);
        }
        // Neither may be negative where only pushing counts. The first that is changes sides, and does so
        // again only after a later one has: this ends.
        int i = 0;
        while (i < n && !(onlyPushes[i] && !changed[i] && solution[i] < (acts[i] ? 0 : -negligible))) i++;
        if (i < n) {
            acts[i].flip();
            std::fill_n(changed.begin(), i, false);
            changed[i] = true;
            continue;
        }
        // What remains in these places are differences, not impulses, and must not reach the
        // states.
        for (i = 0; i < n; i++)
            if (!acts[i] && std::exchange(solution[i], 0) > 0) modelMessage("Negative Impulses ignored!");
        return solution;
    }
}

// Absolute, not relative to the size of the states.
double distance(const Values& a, const Values& b) {
    double sum = 0;
    for (size_t i = 0; i < a.size(); i++) sum += std::fabs(a[i] - b[i]);
    return sum;
}

// Moves the states in steps, twice as many each time until the end point rests. Returns their number.
int moveInSteps(Jump& jump, const auto& step) {
    // Every attempt begins at this point; the single step gives the first end to compare with.
    const Values start = jump.states();
    step(0, 1);
    Values end = jump.states();
    for (int steps = 2;; steps *= 2) {
        std::ranges::copy(start, jump.call.X);
        for (int i = 0; i < steps; i++) step(i, steps);
        const Values newEnd = jump.states();
        const double error = distance(newEnd, end);
        if (jump.state.trace) modelMessageTime("Error:", error);
        // Doubling ends at 64 steps, rested or not. Ends of 1.2 and then 1.1 are extrapolated to 2
        // * 1.1 - 1.2 = 1.0.
        if (error >= 0.001 && steps <= 32) {
            end = newEnd;
            continue;
        }
        // The error halves with the steps.
        for (int i = 0; i < jump.n; i++) jump.call.X[i] = 2 * newEnd[i] - end[i];
        return steps;
    }
}

void applyImpulses(Jump& jump) {
    ImpulseState& state = jump.state;
    const int n = int(jump.active.size());
    if (state.trace) modelMessage("<<<<<<<<<<<<<<<Starting Calculation of M>>>>>>>>>>>>>>>>>>>");
    const Matrix M = DiracMatrixM(jump);
    if (state.trace) modelMessage("<<<<<<<<<<<<<<<Starting Calculation of N>>>>>>>>>>>>>>>>>>>");
    Matrix N1{n, jump.n}, N2{n, jump.n};
    DiracMatrixN(jump, N1, N2);
    Matrix differences = DiracMatrixN1M(jump, N1, M);
    const Matrix N2M = DiracMatrixN1M(jump, N2, M);
    // Becomes (N1 - N2) * M, the change of v1 - v2 by each impulse.
    for (size_t i = 0; i < N2M.elements.size(); i++) differences.elements[i] -= N2M.elements[i];
    traceElements(jump, "v2-v1", differences);

    const Values lambda = solveImpulses(jump, differences);
    if (state.trace) {
        modelPrintVector("Lambda", lambda.data(), n);
        modelPrintVector("X___", jump.call.X, jump.n);
    }
    // The impulses are solved once, at the start, but M is taken anew in each step, as their
    // effect may depend on the states they have moved.
    const int steps = moveInSteps(jump, [&](int, int steps) {
        const Matrix M = DiracMatrixM(jump);
        for (int i = 0; i < jump.n; i++)
            for (int j = 0; j < n; j++) jump.call.X[i] += M(i, j) * lambda[j] / steps;
    });
    if (!state.trace) return;
    modelPrintInteger("Integrating symmetric with #steps=", steps);
    modelPrintVector("Xnew", jump.call.X, jump.n);
    // v1 and v2 still belong to an earlier point; the residual needs those of the new states.
    jump.evaluate();
    Values residual;
    for (int nr : jump.active) residual.push_back(state.impulses[nr].v2 - state.impulses[nr].v1);
    modelPrintVector("Residual:", residual.data(), n);
}

void applyEdges(Jump& jump) {
    const int steps = moveInSteps(jump, [&](int i, int steps) {
        // Sets how much of the edge has passed, for DiracIntegral and DiracImpulseFraction. With 4
        // steps it is 0, 0.25, 0.5 and 0.75.
        jump.state.fraction = double(i) / steps;
        const Values F0 = jump.derivatives();
        jump.state.edgesAct = true;
        jump.evaluate();
        jump.state.edgesAct = false;
        // The difference leaves just what the edges add. A change of 0.002 in 4 steps moves the
        // state by 0.002 / (0.001 * 4) = 0.5.
        for (int k = 0; k < jump.n; k++) jump.call.X[k] += (jump.call.F[k] - F0[k]) / (perturbation * steps);
    });
    if (jump.state.trace) modelMessage(clocSprintf("Handled dirac impulses by %d steps", steps));
}

bool isChangedEdge(const Impulse& i) {
    // The comparison needs the two sides to come after the other kinds in the enum, with leaving
    // first.
    return i.kind >= Impulse::leaving && i.previousKind != Impulse::none && i.previousKind != i.kind;
}

void describe(const std::vector<Impulse>& impulses) {
    for (const Impulse& i : impulses)
        if (isChangedEdge(i))
            modelMessage(clocSprintf("DiracImpulse size=%g edge=%s", i.v2,
                                     i.kind == Impulse::entering ? "entering" : "leaving"));
    for (const Impulse& i : impulses)
        if (i.kind == Impulse::symmetric || i.kind == Impulse::positive)
            modelMessage(clocSprintf("%sImpulse v1=%g v2=%g",
                                     i.kind == Impulse::symmetric ? "Symmetric" : "Positive", i.v1, i.v2));
}

void handle(Jump& jump) {
    ImpulseState& state = jump.state;
    // Finds the kinds, so keepKinds may be set only afterwards.
    jump.evaluate();
    state.keepKinds = true;
    if (state.trace) describe(state.impulses);
    for (int nr = 0; nr < int(state.impulses.size()); nr++)
        if (const int kind = state.impulses[nr].kind; kind == Impulse::symmetric || kind == Impulse::positive)
            jump.active.push_back(nr);
    if (!jump.active.empty()) applyImpulses(jump);
    // Starts from the states that the other impulses have left.
    if (std::ranges::any_of(state.impulses, isChangedEdge)) applyEdges(jump);
}

}    // namespace

int DiracHandleImpulses(ModelCallArguments& call) {
    ImpulseState& state = impulseState();
    if (state.trace) modelMessage("Called Handle");
    Jump jump{call, state, int(call.model->stateEffects.size())};
    const Values before = jump.states();
    state.handling = true;
    bool handled = true;
    try {
        handle(jump);
    } catch (const ModelError&) {
        handled = false;
        std::ranges::copy(before, call.X);
    }
    // Reset here for both outcomes, since an exception can leave them set.
    state.handling = state.keepKinds = state.edgesAct = false;
    state.handled = -1;
    if (!handled) return call.statusWord = jump.call.statusWord;

    // All values of the call follow the states.
    DiracUpdateState();
    // The sides have to be updated before this evaluation, so that DiracIntegral gives the values
    // after the edge.
    call.demandLevel = Demand::crossings;
    call.computedLevel = 0;
    modelEvaluate(*call.model, call);
    return call.statusWord;
}
