#include "dsmodel/sections.h"
#include "dsmodel/model_error.h"
#include "variables/own_number.h"

static bool open(ModelCallArguments& call, bool wanted, int level) {
    if (wanted) call.computedLevel = level;
    return wanted;
}

// The first pass of an initialization is always followed by another one.
static bool initialPass(ModelInstance& m) {
    if (m.initCallWord != 1) return false;
    m.iterateAgainWord = 1;
    return true;
}
bool initial(ModelCallArguments& call) { return !call.IUSER->knownValues && initialPass(call.instance); }
static bool atStart(const ModelInstance& m) { return !m.homotopyActive || m.homotopyLambda == 0; }

bool openInitialPass(ModelCallArguments& call) { return open(call, initialPass(call.instance), 0); }
bool openNewParameters(ModelCallArguments& call) {
    return open(call, call.instance.newInitWord && atStart(call.instance), call.computedLevel);
}
bool openInitialEquations(ModelCallArguments& call) { return open(call, initial(call), 0); }
bool openStartValues(ModelCallArguments& call) {
    return open(call, initial(call) && atStart(call.instance), 0);
}

bool openLevel(ModelCallArguments& call, int level) {
    const bool wanted = (call.demandLevel >= level && call.computedLevel < level) ||
                        call.instance.eventModeWord || call.demandLevel == Demand::crossings;
    return open(call, wanted, level);
}

bool endOfInitialization(ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    if (!m.homotopyActive) return true;
    if (m.homotopyLambda < 1) {
        if (!m.errorCode) m.errorCode = Status::homotopyStep;
        return false;
    }
    m.homotopyActive = 0;
    m.homotopyLambda = 1;
    return true;
}

// ---- What is only shown ----

// Hands over each relation, nonlinear system and delay, with its number and whether the start has used it.
static void visitUsed(const ModelInstance& m, auto&& visitor) {
    for (size_t i = 0; i < m.relations.size(); i++)
        visitor(Numbered::relation, int(i) + 1, m.relations[i].evaluated != 0);
    for (size_t i = 0; i < m.nonlinearMemory.size(); i++)
        visitor(Numbered::nonlinearSystem, int(i) + 1, m.nonlinearMemory[i].initCount == m.initCount);
    for (size_t i = 0; i < m.delays.size(); i++) visitor(Numbered::delay, int(i), m.delays[i].started);
}

ShownOnly::ShownOnly(const ModelCallArguments& call) : m(call.instance) {
    if (starts) visitUsed(m, [&](Numbered, int, bool used) { before.push_back(used); });
}
void ShownOnly::refuseOthers() const {
    if (!starts) return;
    size_t i = 0;
    visitUsed(m, [&](Numbered what, int number, bool used) {
        if (!before[i++] && used)
            modelError(numberedName(what, number) +
                       " stands where only results are shown, which steps leave out");
    });
}
