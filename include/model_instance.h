#pragma once
#include "delay_buffer.h"
#include <string>
#include <vector>

// A comparison in the model, whose truth changes at events only.
struct Relation {
    double value = 0, offset = 0, scale = 1;
    int state = 0, evaluated = 0;
};
struct WhenClause {
    int armed = 0, armedNext = 0;
};

// A variable that the homotopy of the initialization leads along: its start value, and that of the last step
// that worked.
struct HomotopyValue {
    double start = 0, accepted = 0;
};

// The last two accepted values of an unknown. Where a search for it starts follows from them.
struct Solution {
    double older = 0, newer = 0;
};
struct SolutionTimes {
    static constexpr double none = -1e33;    // times up to -1e30 count as none
    double older = none, newer = none;
};
struct SolutionHistory {
    std::vector<Solution> solutions;
    SolutionTimes times;             // of what belongs to the levels up to 2
    SolutionTimes auxiliaryTimes;    // of the rest
};

// What a model keeps from call to call. Plain values: a copy of the record is a copy of the state.
struct ModelInstance {
    double modelTime = 0, startTime = 0, eventEpsilon = 1e-10, nonlinearTolerance = 0;
    double homotopyLambda = 1, homotopyAccepted = 0, homotopyStep = 0.1;
    int homotopyUsed = 0, homotopyActive = 0, homotopyTriedAt = 0, initCount = 0, lastRestartCount = 0,
        busyWord = 0;
    int initCallWord = 0, newInitWord = 0, keepNewInit = 0, eventModeWord = 0, eventIteration = 0,
        eventIterationLimit = 25;
    int errorCode = 0, restartRequest = 0, iterateAgainWord = 0, sectionActiveFlag = 0;
    int discreteChanged = 0, whenFired = 0, crossingSeen = 0;
    double auxiliariesTime = SolutionTimes::none;    // when level 3 was computed last
    std::vector<Relation> relations;
    std::vector<WhenClause> whenClauses;
    std::vector<DelayBuffer> delays;
    std::vector<double> preValues;    // of the discrete variables
    std::vector<HomotopyValue> homotopyValues;
    SolutionHistory history;
    std::vector<std::string> strings = std::vector<std::string>(1252);    // of the model's text variables

    // Of each nonlinear system: how often it was solved, its residuals and its Jacobian were evaluated.
    std::vector<int> nonlinearSolves, nonlinearResiduals, nonlinearJacobians;
};

// Every field once, for those who copy or store a state.
template <class Visitor> void visitFields(Relation& r, Visitor&& visit) {
    visit(r.value, r.offset, r.scale, r.state, r.evaluated);
}
template <class Visitor> void visitFields(WhenClause& w, Visitor&& visit) { visit(w.armed, w.armedNext); }
template <class Visitor> void visitFields(HomotopyValue& v, Visitor&& visit) { visit(v.start, v.accepted); }
template <class Visitor> void visitFields(Solution& s, Visitor&& visit) { visit(s.older, s.newer); }
template <class Visitor> void visitFields(SolutionTimes& t, Visitor&& visit) { visit(t.older, t.newer); }
template <class Visitor> void visitFields(SolutionHistory& h, Visitor&& visit) {
    visit(h.solutions, h.times, h.auxiliaryTimes);
}
template <class Visitor> void visitFields(ModelInstance& m, Visitor&& visit) {
    visit(m.modelTime, m.startTime, m.eventEpsilon, m.nonlinearTolerance);
    visit(m.homotopyLambda, m.homotopyAccepted, m.homotopyStep);
    visit(m.homotopyUsed, m.homotopyActive, m.homotopyTriedAt, m.initCount, m.lastRestartCount, m.busyWord);
    visit(m.initCallWord, m.newInitWord, m.keepNewInit, m.eventModeWord, m.eventIteration,
          m.eventIterationLimit);
    visit(m.errorCode, m.restartRequest, m.iterateAgainWord, m.sectionActiveFlag);
    visit(m.discreteChanged, m.whenFired, m.crossingSeen, m.auxiliariesTime);
    visit(m.relations, m.whenClauses, m.delays, m.preValues, m.homotopyValues, m.history, m.strings);
    visit(m.nonlinearSolves, m.nonlinearResiduals, m.nonlinearJacobians);
}
