/*
 * Decides which sections of a pass run, and finds out what an initialization has used. A section
 * that opens also records its level as computed, before its body has run, so levels must be asked
 * for in rising order. endOfInitialization says whether the homotopy has arrived, and the last two
 * functions do the comparison for showOnly.
 */
#include "dsmodel/sections.h"
#include "dsmodel/model_error.h"
#include <algorithm>

static bool open(ModelCallArguments& call, bool wanted, int level) {
    if (wanted) call.computedLevel = level;
    return wanted;
}

// The first pass of an initialization is always followed by another one.
static bool initialPass(ModelInstance& m) {
    // Exactly 1 is needed here, while whenFires and usedByStart take any value but 0 as an
    // initialization.
    if (m.initCallWord != 1) return false;
    m.iterateAgainWord = 1;
    return true;
}
bool initial(ModelCallArguments& call) { return !call.IUSER->knownValues && initialPass(call.instance); }
static bool atStart(const ModelInstance& m) { return !m.homotopyActive || m.homotopyLambda == 0; }

bool openInitialPass(ModelCallArguments& call) { return open(call, initialPass(call.instance), 0); }
bool openNewParameters(ModelCallArguments& call) {
    // Handing in the present level leaves it unchanged.
    return open(call, call.instance.newInitWord && atStart(call.instance), call.computedLevel);
}
bool openInitialEquations(ModelCallArguments& call) { return open(call, initial(call), 0); }
bool openStartValues(ModelCallArguments& call) {
    return open(call, initial(call) && atStart(call.instance), 0);
}

bool openLevel(ModelCallArguments& call, int level) {
    // With demand 3 and level 1 computed, levels 2 and 3 open, 1 and 4 do not. At events and for
    // crossing functions each level opens, even one already computed.
    const bool wanted = (call.demandLevel >= level && call.computedLevel < level) ||
                        call.instance.eventModeWord || call.demandLevel == Demand::crossings;
    return open(call, wanted, level);
}

bool endOfInitialization(ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    if (!m.homotopyActive) return true;
    if (m.homotopyLambda < 1) {
        // An error that is already there is kept, so the request for a homotopy step cannot hide
        // it.
        if (!m.errorCode) m.errorCode = Status::homotopyStep;
        return false;
    }
    m.homotopyActive = 0;
    m.homotopyLambda = 1;
    return true;
}

// ---- What is only shown ----

Used usedByStart(const ModelInstance& m) {
    Used used;
    if (!m.initCallWord) return used;
    for (size_t i = 0; i < m.relations.size(); i++)
        if (m.relations[i].evaluated) used.push_back({Numbered::relation, int(i) + 1});
    for (size_t i = 0; i < m.nonlinearMemory.size(); i++)
        if (m.nonlinearMemory[i].initCount == m.initCount)
            used.push_back({Numbered::nonlinearSystem, int(i) + 1});
    for (size_t i = 0; i < m.delays.size(); i++)
        if (m.delays[i].started) used.push_back({Numbered::delay, int(i)});
    return used;
}

void refuseOthers(const Used& ofSteps, const Used& all) {
    // Both lists have the same fixed order, so the first difference is something new: relations 1,
    // 3 against 1, 2, 3 give relation 2. A mere addition at the end is found as well.
    const auto [last, first] = std::ranges::mismatch(ofSteps, all);
    if (first == all.end()) return;
    throw std::logic_error(numberedName(first->first, first->second) +
                           " stands where only results are shown, which steps leave out");
}
