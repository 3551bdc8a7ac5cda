#include "dsblock/block_calls.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/instance.h"
#include "dsmodel/model_error.h"
#include "dsmodel/section_end.h"
#include "instance/sim_instance.h"
#include <algorithm>

static const int noSuchBlock = 999;
static const double noTimeEvent = 1e37;

BlockVectors& blockVectors() { return simInstance().block.vectors; }
RunSettings& runSettings() { return simInstance().block.settings; }
BlockCallbacks& blockCallbacks() { return simInstance().block.callbacks; }

void blosst(double increment) {
    simInstance().block.gridIncrement = increment;
    simInstance().block.gridIncrementSet = 1;
}
bool BLO3GETST(double& increment) {
    increment = simInstance().block.gridIncrement;
    return simInstance().block.gridIncrementSet;
}

// One call of the model

static BlockState* find(int NBLOCK) {
    BlockState& block = simInstance().block;
    if (NBLOCK == 1 && block.isSetUp) return &block;
    simMessage(2, "Desired DSblock number doesn't exist.");
    return nullptr;
}

static ModelCallArguments callOf(BlockState& block, double T, double* X, double* XD, double* U) {
    BlockVectors& v = block.vectors;
    return {.time = T,
            .X = X,
            .XD = XD,
            .U = U,
            .DP = v.DP.data(),
            .F = v.F.data(),
            .Y = v.Y.data(),
            .W = v.W.data(),
            .Z = v.Z.data(),
            .DUSER = v.DUSER.data(),
            .IUSER = v.IUSER.data(),
            .settings = &block.settings,
            .instance = modelInstance()};
}

static int evaluate(BlockState& block, ModelCallArguments& call, int demandLevel, int& computedLevel) {
    call.demandLevel = demandLevel;
    call.computedLevel = computedLevel;
    modelEvaluate(block.model, call);
    computedLevel = call.computedLevel;
    return call.statusWord;
}

// Where only derivatives were computed, the rest needs all that stands before them.
static void wantMore(CallInfo& ICALL) {
    if (ICALL.derivativesOnly) ICALL.computedLevel = 0;
    ICALL.derivativesOnly = 0;
}

static void passGate(const BlockState& block) {
    if (block.callbacks.interruptGate) block.callbacks.interruptGate();
}

// Values at a point. What was computed there already is not computed again.

int blockG(int NBLOCK, CallInfo& ICALL, double T, double* X, double* XD, double* U, double* Y) {
    BlockState* const block = find(NBLOCK);
    if (!block) return noSuchBlock;
    int IERR = 0;
    if (!block->vectors.Y.empty()) {
        ModelCallArguments call = callOf(*block, T, X, XD, U);
        wantMore(ICALL);
        if (ICALL.computedLevel < Demand::outputs)
            IERR = evaluate(*block, call, Demand::outputs, ICALL.computedLevel);
        std::ranges::copy(block->vectors.Y, Y);
    }
    passGate(*block);
    return IERR;
}

int blockF(int NBLOCK, CallInfo& ICALL, double T, double* X, double* XD, double* U, double* F) {
    BlockState* const block = find(NBLOCK);
    if (!block) return noSuchBlock;
    if (ICALL.stepEvent) return blockStopQuery(NBLOCK, ICALL);
    int IERR = 0;
    const std::vector<double>& values = block->vectors.F;
    if (values.empty()) {
        F[0] = 0;    // the state of a model without states
    } else {
        ModelCallArguments call = callOf(*block, T, X, XD, U);
        call.derivativesOnly = ICALL.derivativesOnly;
        if (ICALL.computedLevel < Demand::derivatives)
            IERR = evaluate(*block, call, Demand::derivatives, ICALL.computedLevel);
        const bool wantsResiduals = block->model.description.modelType != 0;
        for (size_t i = 0; i < values.size(); i++) F[i] = wantsResiduals ? values[i] - XD[i] : values[i];
    }
    passGate(*block);
    return IERR;
}

int blockH(int NBLOCK, CallInfo& ICALL, double T, double* X, double* XD, double* U, double* Z) {
    BlockState* const block = find(NBLOCK);
    if (!block) return noSuchBlock;
    int IERR = 0;
    if (!block->vectors.Z.empty() || block->vectors.IUSER[Iuser::fixedStep]) {
        ModelCallArguments call = callOf(*block, T, X, XD, U);
        call.derivativesOnly = ICALL.derivativesOnly;
        IERR = evaluate(*block, call, Demand::crossings, ICALL.computedLevel);
        wantMore(ICALL);
        std::ranges::copy(block->vectors.Z, Z);
    }
    passGate(*block);
    return IERR;
}

int blockP(int NBLOCK, CallInfo& ICALL, double T, double* X, double* XD, double* U, double* W) {
    BlockState* const block = find(NBLOCK);
    if (!block) return noSuchBlock;
    ModelCallArguments call = callOf(*block, T, X, XD, U);
    wantMore(ICALL);
    evaluate(*block, call, Demand::auxiliaries, ICALL.computedLevel);
    std::ranges::copy(block->vectors.W, W);

    const BlockCallbacks& callbacks = block->callbacks;
    if (call.statusWord == 0 && callbacks.runControl) call.statusWord = callbacks.runControl(T);
    if (callbacks.outputPoint) callbacks.outputPoint(call);
    passGate(*block);
    return call.statusWord;
}

// Start, events, end

// The codes from -995 to -990 tell how an event ended.
static bool endedAnEvent(int status) { return status >= Status::nothingChanged && status <= -990; }

static int startStatus(int status, bool knownValues) {
    if (status == Status::terminatePending || endedAnEvent(status)) return 0;
    if (status == Status::terminate && knownValues) {
        modelMessage("Ignoring terminate at starting point and continuing simulating.");
        return 0;
    }
    if (status == Status::terminate)
        modelMessage("Error: Terminate command at starting point.");
    else if (status)
        modelMessage("Error: Integrator failed to start model.");
    return status;
}

int blockS(int NBLOCK, double T, double* X, double* XD, double* U, double& TEVENT, int* HCROSS) {
    BlockState* const block = find(NBLOCK);
    if (!block) return noSuchBlock;
    passGate(*block);
    BlockVectors& v = block->vectors;
    block->restartMode = 0;
    v.DUSER[Duser::nextTimeEvent] = noTimeEvent;
    std::copy_n(XD, v.F.size(), v.F.begin());

    ModelCallArguments call = callOf(*block, T, X, XD, U);
    int computedLevel = -1;
    evaluate(*block, call, Demand::initialization, computedLevel);
    call.statusWord = startStatus(call.statusWord, v.IUSER[Iuser::knownValues]);
    TEVENT = v.DUSER[Duser::nextTimeEvent];
    // Each relation has two crossing functions, one for each direction.
    for (size_t i = 0; i < v.Z.size(); i++) HCROSS[i] = i % 2 ? -1 : 1;

    passGate(*block);
    if (call.statusWord == 0 && block->callbacks.impulses) block->callbacks.impulses(call, true);
    return call.statusWord;
}

EventOutcome blockV(int NBLOCK, CallInfo& ICALL, double T, double* X, double* XD, double* U, double& TEVENT) {
    BlockState* const block = find(NBLOCK);
    if (!block) return EventOutcome::failure;
    BlockVectors& v = block->vectors;
    const BlockCallbacks& callbacks = block->callbacks;
    ModelCallArguments call = callOf(*block, T, X, XD, U);
    block->restartMode = 0;
    ICALL.computedLevel = ICALL.derivativesOnly = 0;

    for (int demand : {Demand::event, Demand::initialization}) {
        v.DUSER[Duser::nextTimeEvent] = noTimeEvent;
        if (callbacks.beforeEvent && callbacks.beforeEvent(call)) v.IUSER[Iuser::restartCounter]++;
        evaluate(*block, call, demand, ICALL.computedLevel);
        TEVENT = v.DUSER[Duser::nextTimeEvent];
        if (call.statusWord != Status::terminatePending) break;
        // The model wants the event to end as a new start. That happens once.
        call.statusWord = 0;
        ICALL.computedLevel = -1;
    }
    if (call.statusWord == 0 && callbacks.impulses) callbacks.impulses(call, false);
    v.IUSER[Iuser::stepEvent] = 0;

    if (call.statusWord == Status::nothingChanged) {
        if (simInstance().method.grid == 1) block->restartMode = 2;
        return EventOutcome::noRestart;
    }
    if (call.statusWord == 0 || endedAnEvent(call.statusWord)) return EventOutcome::restart;
    return call.statusWord == Status::terminate ? EventOutcome::terminate : EventOutcome::failure;
}

int blockT(int NBLOCK, int IFLAG, double T, double* X, double* XD, double* U, double* Y) {
    BlockState* const block = find(NBLOCK);
    if (!block) return noSuchBlock;
    int IERR = 0;
    if (IFLAG == 1) {
        ModelCallArguments call = callOf(*block, T, X, XD, U);
        int computedLevel = 0;
        IERR = evaluate(*block, call, Demand::terminal, computedLevel);
        std::ranges::copy(block->vectors.Y, Y);
    }
    passGate(*block);
    return IERR;
}

void blockAfterStep(int NBLOCK, double T, double* X, double* XD, double* U) {
    BlockState* const block = find(NBLOCK);
    if (!block || block->vectors.F.empty()) return;
    block->vectors.IUSER[Iuser::reportSteps] = 1;
    ModelCallArguments call = callOf(*block, T, X, XD, U);
    modelPreUpdateEntry(block->model, call);
}

int blockStopQuery(int NBLOCK, CallInfo& ICALL) {
    BlockState* const block = find(NBLOCK);
    if (!block) return noSuchBlock;
    int& wanted = block->vectors.IUSER[Iuser::stepEvent];
    const std::function<bool()>& ask = block->callbacks.stepEventWanted;
    ICALL.stepEvent = wanted || (ask && ask());
    wanted = 0;
    return 0;
}

int blockC(int NBLOCK) {
    BlockState* const block = find(NBLOCK);
    if (!block) return noSuchBlock;
    if (block->callbacks.reset)
        block->callbacks.reset();
    else
        modelReset(block->model);
    return 0;
}

// Jacobians

int blockJ(int NBLOCK, CallInfo&, double T, double* X, double* XD, double* U, JacobianRequest& request) {
    BlockState* const block = find(NBLOCK);
    if (!block) return noSuchBlock;
    int IERR = Status::modelError;
    if (block->model.description.analyticJacobian) {
        ModelCallArguments call = callOf(*block, T, X, XD, U);
        call.jacobian = &request;
        int computedLevel = 0;
        IERR = evaluate(*block, call, Demand::derivatives, computedLevel);
    }
    passGate(*block);
    return IERR;
}

int blockK(int NBLOCK, CallInfo& ICALL, double T, double* X, double* XD, double* U, double* values,
           const int* rows, const int* columns, int count) {
    BlockState& block = simInstance().block;
    const size_t NX = block.description.information.DIM[Dim::X];
    block.jacobian.assign(NX * NX, 0);
    JacobianRequest request{.A = block.jacobian.data()};
    const int IERR = blockJ(NBLOCK, ICALL, T, X, XD, U, request);
    for (int i = 0; i < count && IERR == 0; i++) values[i] = block.jacobian[rows[i] + NX * columns[i]];
    return IERR;
}
