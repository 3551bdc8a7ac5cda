/*
 * Passes the requests of the runtime to the model of the current instance. A call finds the
 * BlockState, bundles the point and the block's vectors into ModelCallArguments, lets
 * modelEvaluate work up to a demand level and copies the wanted vector out. CallInfo travels from
 * call to call and holds the level already reached at a point, which lets blockG and blockF skip
 * an evaluation. Callbacks of hosts and of the run are worked in around these evaluations, and
 * some of them can change the status that is returned.
 */
#include "dsblock/block_calls.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/instance.h"
#include "dsmodel/model_error.h"
#include "dsmodel/section_end.h"
#include "instance/sim_instance.h"
#include <algorithm>
#include <utility>

static const int notSetUp = 999;
// Put into nextTimeEvent before a start or an event, so that a model that schedules nothing
// reports this value and not a time left from earlier.
static const double noTimeEvent = 1e37;

BlockVectors& blockVectors() { return simInstance().block.vectors; }
RunSettings& runSettings() { return simInstance().block.settings; }
BlockCallbacks& blockCallbacks() { return simInstance().block.callbacks; }

void blosst(double increment) {
    simInstance().block.gridIncrement = increment;
    simInstance().block.gridIncrementSet = 1;
}
bool BLO3GETST(double& increment) {
    // The argument is overwritten even when the result is false, so a caller must keep its own
    // default elsewhere.
    increment = simInstance().block.gridIncrement;
    return simInstance().block.gridIncrementSet;
}

// One call of the model

static BlockState* find() {
    // The null result has been reported already; callers only turn it into 999, failure, false or
    // a plain return.
    BlockState& block = simInstance().block;
    if (block.isSetUp) return &block;
    simMessage(2, "Desired DSblock number doesn't exist.");
    return nullptr;
}

// Holds pointers, not copies: the model writes straight into the vectors of the block, while X, XD
// and U stay the caller's. The demand level is filled in by evaluate, and unseen and jacobian by
// the callers that need them.
static ModelCallArguments callOf(BlockState& block, const BlockPoint& p) {
    BlockVectors& v = block.vectors;
    return {.time = p.T,
            .X = p.X,
            .XD = p.XD,
            .U = p.U,
            .DP = v.DP.data(),
            .F = v.F.data(),
            .Y = v.Y.data(),
            .W = v.W.data(),
            .Z = v.Z.data(),
            .DUSER = &v.DUSER,
            .IUSER = &v.IUSER,
            .settings = &block.settings,
            .instance = modelInstance()};
}

// computedLevel goes both ways: the model learns what is done already and reports how far it got.
// The status also stays in call, where blockS, blockP and blockV go on working with it.
static int evaluate(BlockState& block, ModelCallArguments& call, int demandLevel, int& computedLevel) {
    call.demandLevel = demandLevel;
    call.computedLevel = computedLevel;
    modelEvaluate(block.model, call);
    computedLevel = call.computedLevel;
    return call.statusWord;
}

// What an unseen point left out needs all that stands before it.
static void wantMore(CallInfo& info) {
    if (info.unseen) info.computedLevel = 0;
    info.unseen = false;
}

static void passGate(const BlockState& block) {
    if (block.callbacks.interruptGate) block.callbacks.interruptGate();
}

// Values at a point. What was computed there already is not computed again.

int blockG(CallInfo& info, const BlockPoint& p, double* Y) {
    BlockState* const block = find();
    if (!block) return notSetUp;
    int IERR = 0;
    if (!block->vectors.Y.empty()) {
        ModelCallArguments call = callOf(*block, p);
        // Must come before the comparison, or the level reached at an unseen point could pass for
        // complete outputs and Y would be copied without what was left out.
        wantMore(info);
        if (info.computedLevel < Demand::outputs)
            IERR = evaluate(*block, call, Demand::outputs, info.computedLevel);
        std::ranges::copy(block->vectors.Y, Y);
    }
    passGate(*block);
    return IERR;
}

int blockF(CallInfo& info, const BlockPoint& p, double* F) {
    BlockState* const block = find();
    if (!block) return notSetUp;
    int IERR = 0;
    const std::vector<double>& values = block->vectors.F;
    if (values.empty()) {
        F[0] = 0;    // the state of a model without states
    } else {
        ModelCallArguments call = callOf(*block, p);
        call.unseen = info.unseen;
        if (info.computedLevel < Demand::derivatives)
            IERR = evaluate(*block, call, Demand::derivatives, info.computedLevel);
        const bool wantsResiduals = block->model.description.modelType != 0;
        // For a model type other than 0 the result is a residual: with a computed 3 and an XD of
        // 2.5 it is 0.5, where type 0 would give 3.
        for (size_t i = 0; i < values.size(); i++) F[i] = wantsResiduals ? values[i] - p.XD[i] : values[i];
    }
    passGate(*block);
    return IERR;
}

int blockH(CallInfo& info, const BlockPoint& p, double* Z) {
    BlockState* const block = find();
    if (!block) return notSetUp;
    int IERR = 0;
    // With a fixed step the model is evaluated even if it has no crossing functions; the copy then
    // moves nothing.
    if (!block->vectors.Z.empty() || block->vectors.IUSER.fixedStep) {
        ModelCallArguments call = callOf(*block, p);
        call.unseen = info.unseen;
        // Evaluated without comparing levels, unlike in blockG and blockF. wantMore follows only
        // afterwards: the model still sees the point as unseen, and the cleared level makes later
        // calls compute what was left out.
        IERR = evaluate(*block, call, Demand::crossings, info.computedLevel);
        wantMore(info);
        std::ranges::copy(block->vectors.Z, Z);
    }
    passGate(*block);
    return IERR;
}

int blockP(CallInfo& info, const BlockPoint& p, double* W) {
    BlockState* const block = find();
    if (!block) return notSetUp;
    ModelCallArguments call = callOf(*block, p);
    wantMore(info);
    evaluate(*block, call, Demand::auxiliaries, info.computedLevel);
    std::ranges::copy(block->vectors.W, W);

    const BlockCallbacks& callbacks = block->callbacks;
    // The run control is asked only if the model reported nothing, so it cannot hide a status of
    // the model. outputPoint is called in either case and gets call itself, which is why the
    // status is read again at the return.
    if (call.statusWord == 0 && callbacks.runControl) call.statusWord = callbacks.runControl(p.T);
    if (callbacks.outputPoint) callbacks.outputPoint(call);
    passGate(*block);
    return call.statusWord;
}

// Start, events, end

static int startStatus(int status, bool knownValues) {
    // Statuses that end an event are no failure at a start. A terminate is passed over only if the
    // start values are known; otherwise it is reported and returned, as is any other status but 0.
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

int blockS(const BlockPoint& p, double& TEVENT, int* HCROSS) {
    BlockState* const block = find();
    if (!block) return notSetUp;
    passGate(*block);
    BlockVectors& v = block->vectors;
    block->restartMode = 0;
    v.DUSER.nextTimeEvent = noTimeEvent;
    // The model starts from the derivatives the caller supplies, so XD must hold at least as many
    // values as F.
    std::copy_n(p.XD, v.F.size(), v.F.begin());

    ModelCallArguments call = callOf(*block, p);
    // The start goes with -1, not with the 0 used elsewhere for a point without results; blockV
    // does the same for its second pass.
    int computedLevel = -1;
    evaluate(*block, call, Demand::initialization, computedLevel);
    call.statusWord = startStatus(call.statusWord, v.IUSER.knownValues);
    TEVENT = v.DUSER.nextTimeEvent;
    // Each relation has two crossing functions, one for each direction.
    for (size_t i = 0; i < v.Z.size(); i++) HCROSS[i] = i % 2 ? -1 : 1;

    passGate(*block);
    // Impulses are handled only after a successful start. They get call itself, so they can still
    // change the status returned below.
    if (call.statusWord == 0 && block->callbacks.impulses) block->callbacks.impulses(call, true);
    return call.statusWord;
}

EventOutcome blockV(CallInfo& info, const BlockPoint& p, double& TEVENT) {
    BlockState* const block = find();
    if (!block) return EventOutcome::failure;
    BlockVectors& v = block->vectors;
    const BlockCallbacks& callbacks = block->callbacks;
    ModelCallArguments call = callOf(*block, p);
    block->restartMode = 0;
    // What was computed before the event no longer counts, since the event may change states and
    // parameters.
    info = {};
    const int startsBefore = v.IUSER.restartCounter;

    // The second pass runs only if the first ends with terminatePending. Each pass clears the next
    // time event, so TEVENT comes from the last one. If the second pass asks for a new start
    // again, the loop simply ends with status 0.
    for (int demand : {Demand::event, Demand::initialization}) {
        v.DUSER.nextTimeEvent = noTimeEvent;
        if (callbacks.beforeEvent && callbacks.beforeEvent(call)) v.IUSER.restartCounter++;
        evaluate(*block, call, demand, info.computedLevel);
        TEVENT = v.DUSER.nextTimeEvent;
        if (call.statusWord != Status::terminatePending) break;
        // The model wants the event to end as a new start. That happens once.
        call.statusWord = 0;
        info.computedLevel = -1;
    }
    if (call.statusWord == 0 && callbacks.impulses) callbacks.impulses(call, false);
    // The event has been handled; a wish left standing would make blockStopQuery ask for another
    // one after it.
    v.IUSER.stepEvent = 0;

    // The counter rises when beforeEvent returns true, and the model can reach it through IUSER. A
    // changed counter rules out noRestart even if the status says that nothing changed.
    const bool valuesChanged = v.IUSER.restartCounter != startsBefore;
    if (call.statusWord == Status::nothingChanged && !valuesChanged) {
        if (simInstance().method.grid == 1) block->restartMode = 2;
        return EventOutcome::noRestart;
    }
    if (call.statusWord == 0 || endedAnEvent(call.statusWord)) return EventOutcome::restart;
    return call.statusWord == Status::terminate ? EventOutcome::terminate : EventOutcome::failure;
}

int blockT(bool succeeded, const BlockPoint& p, double* Y) {
    BlockState* const block = find();
    if (!block) return notSetUp;
    int IERR = 0;
    // After a failed run the model is not asked: Y stays as it is and the result is 0.
    if (succeeded) {
        ModelCallArguments call = callOf(*block, p);
        int computedLevel = 0;
        IERR = evaluate(*block, call, Demand::terminal, computedLevel);
        std::ranges::copy(block->vectors.Y, Y);
    }
    passGate(*block);
    return IERR;
}

void blockAfterStep(const BlockPoint& p) {
    BlockState* const block = find();
    if (!block || block->vectors.F.empty()) return;
    // Set before the call, because the model sees IUSER through a pointer.
    block->vectors.IUSER.hasStepped = 1;
    ModelCallArguments call = callOf(*block, p);
    modelPreUpdateEntry(block->model, call);
}

bool blockStopQuery() {
    BlockState* const block = find();
    if (!block) return false;
    const std::function<bool()>& ask = block->callbacks.stepEventWanted;
    // exchange reads the model's wish and clears it in one step. The host is asked only if the
    // model has none.
    return std::exchange(block->vectors.IUSER.stepEvent, 0) || (ask && ask());
}

int blockC() {
    BlockState* const block = find();
    if (!block) return notSetUp;
    // The reset of a host replaces modelReset; it is not called in addition.
    if (block->callbacks.reset)
        block->callbacks.reset();
    else
        modelReset(block->model);
    return 0;
}

// Jacobians

int blockJ(const BlockPoint& p, JacobianRequest& request) {
    BlockState* const block = find();
    if (!block) return notSetUp;
    // Stays the result if the model has no analytic Jacobian, so callers see a failure and the
    // request remains unfilled.
    int IERR = Status::modelError;
    if (block->model.description.analyticJacobian) {
        ModelCallArguments call = callOf(*block, p);
        call.jacobian = &request;
        int computedLevel = 0;
        IERR = evaluate(*block, call, Demand::derivatives, computedLevel);
    }
    passGate(*block);
    return IERR;
}

int blockK(const BlockPoint& p, double* values, const int* rows, const int* columns, int count) {
    BlockState& block = simInstance().block;
    const size_t NX = block.description.information.DIM[Dim::X];
    // Zeroed each time, so elements that the model does not write read as 0.
    block.jacobian.assign(NX * NX, 0);
    JacobianRequest request{.A = block.jacobian.data()};
    const int IERR = blockJ(p, request);
    // The matrix is stored by columns and indices count from 0: with NX = 3, row 1 and column 2
    // are found at 1 + 3 * 2 = 7. After a failure values is left untouched.
    for (int i = 0; i < count && IERR == 0; i++) values[i] = block.jacobian[rows[i] + NX * columns[i]];
    return IERR;
}
