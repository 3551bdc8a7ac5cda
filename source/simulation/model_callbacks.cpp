/*
 * Stands between the integrators and the model: scaled states come in, the shared row is moved to
 * them, the block functions are called, and the results go back in the integrator's scale. F, RES,
 * JAC and G all reach the row through evaluateStates, so after a call of the integrator it may
 * stand at a trial point and has to be brought back to the solution. computedLevel says how much
 * of the model's last evaluation still holds, and falls to 0 when time, states or inputs move.
 */
#include "simulation/model_callbacks.h"
#include "instance/sim_instance.h"
#include "results/input_signals.h"
#include <algorithm>

// What the model has computed stays good as long as the row does not move.

void evaluateInputs(RunState& run, double T) {
    // The comparison is exact. Inputs that jump at an unchanged T must be evaluated by whoever
    // lets them jump, as passInputJumps does.
    if (T == run.row.time()) return;
    run.row.time() = T;
    dsuEvaluate(T, run.row.U());
    run.integCallInfo.computedLevel = 0;
}

void evaluateStates(RunState& run, double T, const double* Y) {
    evaluateInputs(run, T);
    double* X = run.row.X();
    for (int i = 0; i < run.row.NX; i++) {
        const double value = run.xScale[i] * Y[i];
        // Asking again for the same point keeps what the model has computed.
        if (value != X[i]) run.integCallInfo.computedLevel = 0;
        X[i] = value;
    }
}

static int derivatives(RunState& run, double* F, bool unseen) {
    SignalRow& row = run.row;
    // If the derivatives are already there, the mark of the evaluation that made them stays.
    if (run.integCallInfo.computedLevel < Demand::derivatives) run.integCallInfo.unseen = unseen;
    return blockF(run.integCallInfo, {row.time(), row.X(), run.zeroXD.data(), row.U()}, F);
}

int evaluateDerivatives(RunState& run) { return derivatives(run, run.row.XD(), false); }

void integStepAccepted(RunState& run, double T) {
    blockAfterStep({T, run.row.X(), run.row.XD(), run.row.U()});
}

// What the integrators call

// Near an event the model scales the steps of EULER, two at a time, which must have the same length.
static double eulerFactor(const CoreCall& core) {
    const double factor = simDUSER().stepFactor;
    // A factor of 0 counts as none.
    const bool scaled = simIUSER().prediction == 2 && core.realControl.HMAX > 0 && factor != 0;
    return scaled ? factor : 1;
}

static Evaluation aadsff(Purpose purpose, double T, const double* Y, double* YP) {
    RunState& run = simInstance().run;
    // This counter, which includes the evaluations for Jacobians, is the one that the run driver
    // holds against fLimit.
    run.counters.nAllFEvals++;
    if (purpose == Purpose::step) run.counters.nFEvals++;
    evaluateStates(run, T, Y);

    int& perturbed = simIUSER().perturbed;
    // The model may look at this mark during the call, so it is set just before and taken back
    // right after.
    perturbed = purpose == Purpose::jacobian;
    const int IERR = derivatives(run, YP, true);
    perturbed = 0;
    run.core.eulerFactor = eulerFactor(run.core);
    // XD = 50 with xScale = 100 gives YP = 0.5. After a failure the values are scaled as well, but
    // the return value tells that they don't count.
    for (int i = 0; i < run.row.NX; i++) YP[i] /= run.xScale[i];
    return IERR ? Evaluation::failed : Evaluation::done;
}

// No model has constraints or invariants.
static Evaluation aadsffHdae(Purpose purpose, double T, const double* Y, double* f, double*, double*) {
    return f ? aadsff(purpose, T, Y, f) : Evaluation::done;
}

static Evaluation AADSFD(Purpose purpose, double T, const double* Y, const double* YP, double* DELTA) {
    const Evaluation result = aadsff(purpose, T, Y, DELTA);
    if (result != Evaluation::done) modelMessage("Solver will attempt to handle this problem.");
    // The residual is the model's derivative less the given one: 3 against YP = 2.5 leaves 0.5,
    // and at the solution it is 0.
    for (int i = 0; i < simInstance().run.row.NX; i++) DELTA[i] -= YP[i];
    return result;
}

// The functions keep their values where the model fails.
static Evaluation AADSFH(double T, const double* Y, double* GOUT) {
    RunState& run = simInstance().run;
    SignalRow& row = run.row;
    evaluateStates(run, T, Y);
    // Elsewhere the integrator may be searching for a root or trying a step, and the evaluation is
    // marked as unseen.
    const bool isShown = T == run.core.TOUT || run.core.INFO.everyStep || run.fixedSteps > 0;
    run.integCallInfo.unseen = !isShown;
    if (blockH(run.integCallInfo, row.point(), row.Z())) return Evaluation::failed;
    std::copy_n(row.Z(), row.NZ, GOUT);
    return Evaluation::done;
}

// The Jacobian of YP, less CJ on the diagonal for those who look for the zero of YP(Y) - YP.
static Evaluation aadsjAll(double T, const double* Y, const double*, double CJ, double* PD, int) {
    RunState& run = simInstance().run;
    SignalRow& row = run.row;
    evaluateStates(run, T, Y);
    JacobianRequest request{.A = PD};
    if (blockJ(row.point(), request)) return Evaluation::failed;
    for (int j = 0; j < row.NX; j++) {
        double* column = PD + size_t(j) * row.NX;
        // The matrix is stored by columns. An entry of 2 with xScale[j] = 100 and xScale[i] = 10
        // becomes 20. CJ belongs to the scaled system and is subtracted afterwards.
        for (int i = 0; i < row.NX; i++) column[i] *= run.xScale[j] / run.xScale[i];
        column[j] -= CJ;
    }
    return Evaluation::done;
}

static void stepAccepted(double T, int kind) {
    RunState& run = simInstance().run;
    integStepAccepted(run, T);
    // Noted so that announcePoint does not tell the model of the same point twice.
    if (kind == 1 || kind == -2) run.announcedStep = T;
}

// Columns without a common row. A state that the model says nothing of may change every derivative.
static ColumnGroups groupColumns(const std::vector<std::vector<int>>& stateEffects) {
    const int N = int(stateEffects.size());
    ColumnGroups groups;
    for (int column = 0; column < N; column++) {
        std::vector<int> rows = stateEffects[column];
        if (rows.empty())
            for (int row = 0; row < N; row++) rows.push_back(row);
        size_t group = 0;
        // Each column goes to the first group in which all its rows are free. If columns 0, 1 and
        // 2 affect the rows {0}, {1} and {0, 1}, the first two share group 0, and column 2 opens
        // group 1. rowColumn names the column that owns a row, -1 if none does.
        const auto isFree = [&](int row) { return groups.rowColumn[group][row] < 0; };
        while (group < groups.columns.size() && !std::ranges::all_of(rows, isFree)) group++;
        if (group == groups.columns.size()) {
            groups.columns.emplace_back();
            groups.rowColumn.emplace_back(N, -1);
        }
        groups.columns[group].push_back(column);
        for (const int row : rows) groups.rowColumn[group][row] = column;
    }
    return groups;
}

void integCallbacks(RunState& run) {
    const ModelInUse& model = simInstance().block.model;
    const bool grouped = !model.description.stateEffects.empty();
    if (grouped) run.columnGroups = groupColumns(model.stateEffects);

    CoreCallbacks& c = run.callbacks;
    c.F = aadsff;
    c.RES = AADSFD;
    c.FPROB = aadsffHdae;
    c.JAC = aadsjAll;
    c.G = AADSFH;
    c.stepEvent = blockStopQuery;
    c.stepAccepted = stepAccepted;
    // The pointer leads into run itself, which must stay in place as long as the callbacks are
    // used.
    c.columnGroups = grouped ? &run.columnGroups : nullptr;
}
