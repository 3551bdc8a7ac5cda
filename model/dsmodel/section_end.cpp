/*
 * Keeps what the model remembers from one pass to the next: values of discrete variables, the two
 * latest solutions, the arming of when-clauses, sample counters and homotopy values.
 * modelPreUpdate ends a section; at events it marks changes for the iteration, and after the
 * simulation section it moves the remembered state on. modelPreUpdateEntry does the smaller job
 * after a step between events. The lists in the instance run parallel to those of call.model, so
 * entry i here belongs to variable i there.
 */
#include "dsmodel/section_end.h"
#include "dsmodel/model_messages.h"
#include "dsmodel/time_events.h"
#include <stdexcept>

// Discrete variables

static void markChange(ModelInstance& m, Change change) {
    // A state asks for another pass and reports a change, a start flag only asks, a signal only
    // reports, and a crossing has a mark of its own. Other kinds leave none.
    if (change == Change::state || change == Change::startFlag) m.iterateAgainWord = 1;
    if (change == Change::state || change == Change::signal) m.discreteChanged = 1;
    if (change == Change::crossing) m.crossingSeen = 1;
}

static void comparePreValues(ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    for (size_t i = 0; i < m.preValues.size(); i++) {
        const ModelInUse::Discrete& variable = call.model->discreteVariables[i];
        const double value = valueAt(call, variable.place);
        // The comparison is exact, so the smallest difference counts. As the new value is stored
        // below, a pass that reproduces it asks for nothing more on its account.
        if (value == m.preValues[i].value) continue;
        markChange(m, variable.change);
        if (logsEvents(call) && variable.change != Change::unread)
            modelTraceVariable(variable.name, value, m.modelTime);
        m.preValues[i].value = value;
    }
}

// A condition that is no relation changes them too late, at the next event or without one.
static void refuseChanges(const ModelCallArguments& call) {
    for (size_t i = 0; i < call.instance.preValues.size(); i++) {
        const ModelInUse::Discrete& variable = call.model->discreteVariables[i];
        if (valueAt(call, variable.place) != call.instance.preValues[i].value)
            throw std::logic_error(variable.name + " changes between events: its condition is no relation");
    }
}

void startPreValues(ModelCallArguments& call) {
    const bool goesOn = call.IUSER->knownValues;
    for (size_t i = 0; i < call.instance.preValues.size(); i++) {
        const ModelInUse::Discrete& variable = call.model->discreteVariables[i];
        const double start = goesOn ? valueAt(call, variable.place) : variable.start;
        // The second copy stays as it is when value changes, so that modelPreUpdate can put it
        // back during an initialization.
        call.instance.preValues[i] = {start, start};
    }
}

// Solutions

// The present value becomes the newer one. Where the time has moved on, the former becomes the older one.
static void acceptSolutions(ModelCallArguments& call, SolutionTimes& times, double time, bool auxiliaries) {
    // With older 1.5 and newer 2, a point at 2.5 gives 2 and 2.5. Another pass at 2.5 only
    // replaces the newer solution, so iterations of an event do not push out the older point.
    const bool movedOn = time > times.newer;
    if (movedOn) times.older = times.newer;
    times.newer = time;

    std::vector<Solution>& solutions = call.instance.history.solutions;
    for (size_t i = 0; i < solutions.size(); i++) {
        const ModelInUse::History& variable = call.model->solutionHistory[i];
        // Auxiliary variables have times of their own, so a call takes one group and skips the
        // other.
        if ((variable.level >= Demand::auxiliaries) != auxiliaries) continue;
        if (movedOn) solutions[i].older = solutions[i].newer;
        solutions[i].newer = valueAt(call, variable.place);
    }
}

void guessSolutions(ModelCallArguments& call) {
    SolutionHistory& history = call.instance.history;
    history.times = history.auxiliaryTimes = {};
    for (size_t i = 0; i < history.solutions.size(); i++) {
        const double guess = valueAt(call, call.model->solutionHistory[i].place);
        // Older and newer are equal, so the pair shows no trend until a later point is accepted.
        history.solutions[i] = {guess, guess};
    }
}

// In an initialization the ends of the parameter and simulation sections put the start values
// back, so that what these sections computed does not count as a value from before.
void modelPreUpdate(ModelCallArguments& call, SectionEnd end) {
    ModelInstance& m = call.instance;
    if (!m.eventModeWord) {
        if (end == SectionEnd::simulation && !call.IUSER->valuesSet) refuseChanges(call);
        return;
    }

    // The end of the initialization is the first one that has values to compare.
    if (m.initCallWord && end != SectionEnd::initialization)
        for (PreValue& pre : m.preValues) pre.value = pre.start;
    else
        comparePreValues(call);

    // Done at the end, so that the pass itself works with one unchanged state. From here on a
    // when-clause that fired is no longer armed, and the counters stand beyond the samples
    // reached.
    if (end == SectionEnd::simulation) {
        acceptSolutions(call, m.history.times, m.modelTime, false);
        acceptSolutions(call, m.history.auxiliaryTimes, m.modelTime, true);
        for (WhenClause& clause : m.whenClauses) clause.armed = clause.armedNext;
        acceptSamples(m);
    } else if (m.initCallWord) {
        guessSolutions(call);
    }
}

void modelPreUpdateEntry(const ModelInUse& model, ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    call.model = &model;
    m.initCallWord = m.eventModeWord = 0;
    // These are stored under the time of the call, the auxiliary ones under the time of their own
    // computation. Without a newer such time their values are the old ones and must not become a
    // second point.
    acceptSolutions(call, m.history.times, call.time, false);
    // Auxiliary variables are not computed at every step.
    if (m.auxiliariesTime > m.history.auxiliaryTimes.newer)
        acceptSolutions(call, m.history.auxiliaryTimes, m.auxiliariesTime, true);
}

// Homotopy

void acceptHomotopyValues(ModelCallArguments& call) {
    std::vector<double>& values = call.instance.homotopyValues;
    for (size_t i = 0; i < values.size(); i++) values[i] = elementAt(call, call.model->homotopyVariables[i]);
}
// Brings back what acceptHomotopyValues kept last, so that has to come first.
void restoreHomotopyValues(ModelCallArguments& call) {
    const std::vector<double>& values = call.instance.homotopyValues;
    for (size_t i = 0; i < values.size(); i++) elementAt(call, call.model->homotopyVariables[i]) = values[i];
}
