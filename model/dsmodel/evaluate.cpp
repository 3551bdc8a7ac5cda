/*
 * Evaluates the model once for a caller, with as many passes over its equations as an event or
 * initialization needs. startCall derives the flags of the call from its demand and the restart
 * counter, iterate repeats runPass until nothing asks for another pass, and finishCall settles the
 * level reached, the status and the crossing functions. The parts talk through the words in
 * ModelInstance, and a nonzero statusWord ends the iteration.
 */
#include "dsmodel/evaluate.h"
#include "diagnostics/event_log.h"
#include "dsblock5/delay.h"
#include "dsmodel/crossing_prediction.h"
#include "dsmodel/homotopy.h"
#include "dsmodel/instance.h"
#include "dsmodel/model_error.h"
#include "dsmodel/model_messages.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "messages/log.h"
#include <algorithm>
#include <utility>

static ModelCallArguments* running = nullptr;

ModelCallArguments* runningCall() { return running; }
ModelInstance& runningInstance() { return running ? running->instance : modelInstance(); }
// Calls can nest, so the outer one is kept and comes back when the inner one ends.
RunningCall::RunningCall(ModelCallArguments& call) : outer(running) { running = &call; }
RunningCall::~RunningCall() { running = outer; }

namespace {

class Busy {
public:
    // The former word is restored, not 0: an initialization may run while the instance is busy,
    // and the outer call still is when it ends.
    explicit Busy(ModelInstance& instance) : instance(instance), before(instance.busyWord) {
        instance.busyWord = 1;
    }
    ~Busy() { instance.busyWord = before; }

private:
    ModelInstance& instance;
    const int before;
};

bool isEvent(const ModelCallArguments& call) {
    return call.demandLevel == Demand::event || call.demandLevel == Demand::terminal;
}

}    // namespace

static void forgetEvaluations(ModelInstance& m) {
    for (Relation& relation : m.relations) relation.evaluated = 0;
}

static void startCall(ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    m.modelTime = call.time;
    m.errorCode = m.discreteChanged = m.crossingSeen = m.whenFired = 0;
    m.eventIteration = 0;
    call.statusWord = 0;
    // The previous call switched the event log on for its last iteration only, so it goes off
    // again here.
    if (std::exchange(m.lastIterationLogged, 0)) call.IUSER->trace &= ~Trace::events;

    // Another restart counter than last time: the model starts anew.
    m.initCallWord = call.demandLevel == Demand::initialization;
    call.IUSER->restartCounter += m.initCallWord;
    // A caller can restart the model without an initialization by changing the counter. If it goes
    // from 3 to 4, this call is a new start; the next one with 4 is not.
    m.newInitWord = m.initCallWord || m.lastRestartCount != call.IUSER->restartCounter;
    m.lastRestartCount = call.IUSER->restartCounter;
    if (m.newInitWord) call.computedLevel = 0;

    m.eventModeWord = isEvent(call) || m.newInitWord;
    if (m.eventModeWord) {
        call.DUSER->nextTimeEvent = 1e100;
        call.IUSER->stepEvent = 0;
    }
    // From here on `evaluated` tells which relations the passes of this call have reached.
    if (m.eventModeWord || call.demandLevel == Demand::crossings) forgetEvaluations(m);
}

// The first start makes room for the histories of delayed signals.
static bool lackRoom(const std::vector<DelayBuffer>& delays) {
    // The first buffer speaks for the rest, because delayAllocate gets the whole list at once. A
    // model without delays lacks nothing.
    return !delays.empty() && delays[0].times.empty();
}
static bool startDelays(std::vector<DelayBuffer>& delays) {    // false: there is none
    constexpr int points = 20'000;
    if (lackRoom(delays)) return delayAllocate(delays, points) == 0;
    for (DelayBuffer& delay : delays) delay.started = false;
    return true;
}

static void startInitialization(ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    m.initCount++;
    m.startTime = call.time;
    // Without settings the trace and the limits keep their former values.
    if (call.settings) {
        call.IUSER->trace = call.settings->trace;
        m.eventIterationLimit = call.settings->eventIterationLimit;
        m.eventEpsilon = call.settings->eventEpsilon;
        m.nonlinearTolerance = call.settings->Tolerance;
    }
    m.homotopyLambda = 1;
    m.homotopyStep = 0.1;
    m.homotopyAccepted = 0;
    m.homotopyActive = 0;
    m.auxiliariesTime = SolutionTimes::none;
    std::fill_n(call.Z, 2 * m.relations.size(), 1.0);
    for (std::vector<int>* counts : {&m.nonlinearSolves, &m.nonlinearResiduals, &m.nonlinearJacobians})
        std::ranges::fill(*counts, 0);
    m.nonlinearCausesShown = 0;
    startPreValues(call);
    guessSolutions(call);
    // Only noted here. takeErrorCode has to pass it on before the first pass, which clears
    // errorCode.
    if (!startDelays(m.delays)) m.errorCode = Status::noDelayMemory;
}

static void runPass(ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    m.restartRequest = m.iterateAgainWord = m.keepNewInit = 0;
    m.errorCode = call.statusWord = 0;
    try {
        openInitialPass(call);
        call.model->description.equations(call);
    } catch (const ModelError&) {
        // A code that was set before the exception says more than the general one, so it stays.
        if (!call.statusWord && !m.errorCode) m.errorCode = Status::modelError;
        ResetMarks();
    }
    takeErrorCode(call);
}

static bool wantsAnotherPass(const ModelInstance& m) {
    // The pass of an initialization is always followed by another, because initCallWord is cleared
    // only in nextIteration.
    return m.restartRequest || m.iterateAgainWord || m.initCallWord;
}

// The last iteration that the limit allows is logged in any case, with the event's own row, which follows
// the call. Then logging ends.
static void announceIteration(ModelCallArguments& call) {
    int& trace = call.IUSER->trace;
    if (trace & Trace::events) {
        modelMessage("Iterating to find consistent restart conditions.");
    } else if (call.instance.eventIteration == call.instance.eventIterationLimit && !(trace & Trace::quiet)) {
        modelMessage("");
        modelMessage("On the final iteration for restart conditions we get:");
        trace |= Trace::events;
        call.instance.lastIterationLogged = 1;
    }
}

static void nextIteration(ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    // After a restart request the next pass runs with the same words, an initialization still as
    // an initialization.
    if (m.restartRequest) return;
    announceIteration(call);
    // The passes of the initialization don't count against the limit. This has to be asked before
    // the word is cleared.
    if (m.initCallWord) m.eventIteration = 0;
    m.initCallWord = 0;
    m.eventModeWord = 1;
    // A new start lasts for another pass only if the last one has set keepNewInit.
    m.newInitWord = m.newInitWord && m.keepNewInit;
    call.computedLevel = 0;
}

static void reportEndlessIteration(ModelCallArguments& call) {
    modelMessage("");
    modelMessageTime("ERROR: Finding consistent restart conditions failed at time: ",
                     call.instance.modelTime);
    modelMessage("");
    eventLogWrite(EventRow::iterationFailed);
    call.statusWord = call.instance.errorCode = Status::modelError;
}

// Passes over the model until nothing changes any more.
static void iterate(ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    for (;;) {
        // Before the 11th, 22nd and every further 11th pass the relations have to show again that
        // they are reached, so an old mark doesn't last through a long iteration.
        if (m.eventIteration % 11 == 10) forgetEvaluations(m);
        m.eventIteration++;
        if (logsEvents(call)) eventLogWrite(m.eventIteration);
        runPass(call);
        while (m.initCallWord && continueHomotopy(call)) runPass(call);

        if (call.statusWord || !wantsAnotherPass(m)) return;
        // With a limit of 20, pass 21 may still settle the event. If it asks for one more, the
        // iteration has failed.
        if (m.eventIteration > m.eventIterationLimit) return reportEndlessIteration(call);
        nextIteration(call);
    }
}

// Relations that the event did not reach say nothing about the next one.
static void restRelations(ModelCallArguments& call) {
    for (size_t i = 0; i < call.instance.relations.size(); i++) {
        Relation& relation = call.instance.relations[i];
        double* const pair = call.Z + 2 * i;
        // Two equal positive values have a positive product, as a pair without a crossing has for
        // the prediction.
        if (!relation.evaluated && (relation.state & 2 || pair[1] == 0)) pair[0] = pair[1] = 0.1;
        // A state of 3 stays 3 if the relation was evaluated, and becomes 1 if it was not.
        relation.state &= relation.evaluated ? 3 : 1;
    }
}

static void logEnd(const ModelCallArguments& call) {
    const ModelInstance& m = call.instance;
    const int trace = call.IUSER->trace;
    if (!(trace & Trace::events)) return;
    const bool starts = call.demandLevel == Demand::initialization;
    if ((starts && !m.relations.empty()) || m.eventIteration > 1)
        modelMessageTime("      during event at Time : ", m.modelTime);
    if (starts) eventLogWrite(EventRow::initialization, m.modelTime, 0, "", trace & Trace::initialization);
    if (call.demandLevel == Demand::terminal) eventLogWrite(EventRow::termination, m.modelTime);
}

// An event that changes nothing leaves everything as it was.
static void undoEvent(ModelCallArguments& call, const SolutionHistory& before) {
    // The equations may have added to the history during the event, so the copy from before it
    // comes back. The status tells the caller whether at least a crossing was seen.
    call.instance.history = before;
    call.statusWord = call.instance.crossingSeen ? Status::onlyCrossings : Status::nothingChanged;
    if (!call.instance.crossingSeen) eventLogWrite(EventRow::nothingChanged);
}

// The derivatives take the step factor only once at a point, when they are computed.
static void predictCrossings(ModelCallArguments& call, int levelBefore) {
    // Scaling derivatives that were already there would apply the factor twice: 0.7 would become
    // 0.49.
    const bool newDerivatives = call.demandLevel >= Demand::derivatives &&
                                (levelBefore < Demand::derivatives || call.instance.eventModeWord ||
                                 call.demandLevel == Demand::crossings);
    // Any other nonzero setting still reports the step factor but leaves the derivatives alone.
    const bool scaled = call.IUSER->prediction == 1 && newDerivatives;
    modelCrossingPredict(call, scaled ? int(call.model->stateEffects.size()) : 0);
}

static void finishCall(ModelCallArguments& call, int levelBefore, const SolutionHistory& before) {
    ModelInstance& m = call.instance;
    // This needs the level that the passes reached, so it comes before the reset below.
    if (call.computedLevel >= Demand::auxiliaries) m.auxiliariesTime = m.modelTime;
    call.computedLevel = 0;    // after a failure nothing counts
    if (call.statusWord == 0) {
        // Crossing functions leave out what is only shown.
        call.computedLevel = call.demandLevel == Demand::crossings ? Demand::derivatives : call.demandLevel;
        logEnd(call);
        if (isEvent(call) && !m.discreteChanged && !m.whenFired) undoEvent(call, before);
        if (call.IUSER->prediction) predictCrossings(call, levelBefore);
        if (m.eventModeWord) restRelations(call);
    }
    // nextIteration has cleared the word, and it is set again so that it still tells after the
    // call that this was an initialization.
    m.initCallWord = call.demandLevel == Demand::initialization;
}

void modelEvaluate(const ModelInUse& model, ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    const bool initializes = call.demandLevel == Demand::initialization;
    // A call from within a running one is refused, except for an initialization. A demand for
    // auxiliaries returns without an error and computes nothing.
    if (m.busyWord && !initializes) {
        if (call.demandLevel != Demand::auxiliaries) call.statusWord = Status::modelError;
        return;
    }
    const Busy busy(m);
    const RunningCall thisCall(call);
    call.model = &model;

    startCall(call);
    if (initializes)
        startInitialization(call);
    else if (lackRoom(m.delays))
        m.errorCode = Status::modelError;    // the model has not started
    // Read after startCall, which drops the level at a new start, and before the passes change it.
    const int levelBefore = call.computedLevel;
    // Only events can be undone, so other calls are spared the copy.
    const SolutionHistory before = isEvent(call) ? m.history : SolutionHistory();

    takeErrorCode(call);
    if (call.statusWord == 0) iterate(call);
    finishCall(call, levelBefore, before);
}
