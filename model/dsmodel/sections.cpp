#include "dsmodel/sections.h"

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
