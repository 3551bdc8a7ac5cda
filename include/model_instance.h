#pragma once
#include "delay_buffer.h"
#include "visit_fields.h"
#include <array>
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

// Which sample comes next: as the last event left it, and as it will be after this one.
struct SampleCounter {
    double accepted = 0, current = 0;
    int started = 0, startedNow = 0;
};

// Where the crossing functions were at the last points, and the steps that lead to the next crossing.
struct CrossingPrediction {
    static constexpr double never = -1e30;
    double eventTime = 0, baseStep = 0, nextStep = 0;
    double callTime = never, firstWindowEnd = never, secondWindowEnd = never;
    double origin = 0, previousPoint = 0, stepRatio = 1, previousRatio = 0, fraction = 0, complement = 0;
    std::vector<double> now, last, before, longBefore;
};

// A discrete variable before the event, and at the start of the run.
struct PreValue {
    double value = 0, start = 0;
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

// What a system of up to three nonlinear equations keeps from call to call: its last point with the residuals
// there, the same as it was before the model is evaluated at perturbed points, and its inputs at the last
// event and between events.
struct NonlinearMemory {
    std::array<double, 3> x{}, f{}, unperturbedX{}, unperturbedF{};
    std::array<double, 6> eventInputs{}, inputs{};
    int perturbed = 0, initCount = 0, solved = 0;
};

// What a model keeps from call to call. Plain values: a copy of the record is a copy of the state.
struct ModelInstance {
    double modelTime = 0, startTime = 0, eventEpsilon = 1e-10, nonlinearTolerance = 0;
    double homotopyLambda = 1, homotopyAccepted = 0, homotopyStep = 0.1;
    int homotopyUsed = 0, homotopyActive = 0, homotopyTriedAt = 0, initCount = 0, lastRestartCount = 0,
        busyWord = 0;
    int initCallWord = 0, newInitWord = 0, keepNewInit = 0, eventModeWord = 0, eventIteration = 0,
        eventIterationLimit = 25;
    int lastIterationLogged = 0;    // of an event that did not end before its limit, though events are not
    int errorCode = 0, restartRequest = 0, iterateAgainWord = 0;
    int discreteChanged = 0, whenFired = 0, crossingSeen = 0;
    double auxiliariesTime = SolutionTimes::none;    // when level 3 was computed last
    std::vector<Relation> relations;
    std::vector<WhenClause> whenClauses;
    std::vector<DelayBuffer> delays;
    std::vector<SampleCounter> samples;
    double nextTimeEvent = 0;    // the earliest one that this pass has asked for
    CrossingPrediction prediction;
    std::vector<PreValue> preValues;
    std::vector<double> homotopyValues;    // of the last step of a homotopy that worked
    SolutionHistory history;
    std::vector<std::string> strings = std::vector<std::string>(1252);    // of the model's text variables

    // Of each nonlinear system: how often it was solved, its residuals and its Jacobian were evaluated.
    std::vector<int> nonlinearSolves, nonlinearResiduals, nonlinearJacobians;
    std::vector<NonlinearMemory> nonlinearMemory;
    int nonlinearCausesShown = 0;    // the first failure after an initialization lists what may cause it
};

void visitFields(Relation& r, auto&& visitor) {
    visitEach(r, visitor, r.value, r.offset, r.scale, r.state, r.evaluated);
}
void visitFields(WhenClause& w, auto&& visitor) { visitEach(w, visitor, w.armed, w.armedNext); }
void visitFields(SampleCounter& s, auto&& visitor) {
    visitEach(s, visitor, s.accepted, s.current, s.started, s.startedNow);
}
void visitFields(CrossingPrediction& p, auto&& visitor) {
    visitEach(p, visitor, p.eventTime, p.baseStep, p.nextStep, p.callTime, p.firstWindowEnd,
              p.secondWindowEnd, p.origin, p.previousPoint, p.stepRatio, p.previousRatio, p.fraction,
              p.complement, p.now, p.last, p.before, p.longBefore);
}
void visitFields(PreValue& p, auto&& visitor) { visitEach(p, visitor, p.value, p.start); }
void visitFields(Solution& s, auto&& visitor) { visitEach(s, visitor, s.older, s.newer); }
void visitFields(SolutionTimes& t, auto&& visitor) { visitEach(t, visitor, t.older, t.newer); }
void visitFields(SolutionHistory& h, auto&& visitor) {
    visitEach(h, visitor, h.solutions, h.times, h.auxiliaryTimes);
}
void visitFields(NonlinearMemory& n, auto&& visitor) {
    visitEach(n, visitor, n.x, n.f, n.unperturbedX, n.unperturbedF, n.eventInputs, n.inputs, n.perturbed,
              n.initCount, n.solved);
}
void visitFields(ModelInstance& m, auto&& visitor) {
    visitEach(m, visitor, m.modelTime, m.startTime, m.eventEpsilon, m.nonlinearTolerance, m.homotopyLambda,
              m.homotopyAccepted, m.homotopyStep, m.homotopyUsed, m.homotopyActive, m.homotopyTriedAt,
              m.initCount, m.lastRestartCount, m.busyWord, m.initCallWord, m.newInitWord, m.keepNewInit,
              m.eventModeWord, m.eventIteration, m.eventIterationLimit, m.lastIterationLogged, m.errorCode,
              m.restartRequest, m.iterateAgainWord, m.discreteChanged, m.whenFired, m.crossingSeen,
              m.auxiliariesTime, m.relations, m.whenClauses, m.delays, m.samples, m.nextTimeEvent,
              m.prediction, m.preValues, m.homotopyValues, m.history, m.strings, m.nonlinearSolves,
              m.nonlinearResiduals, m.nonlinearJacobians, m.nonlinearMemory, m.nonlinearCausesShown);
}
