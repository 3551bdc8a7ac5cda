#pragma once
#include "delay_buffer.h"
#include <vector>

// A comparison in the model, whose truth changes at events only.
struct Relation {
    double value = 0, offset = 0, scale = 1;
    int state = 0, evaluated = 0;
};
struct WhenClause {
    int armed = 0, armedNext = 0;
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
    std::vector<Relation> relations;
    std::vector<WhenClause> whenClauses;
    std::vector<DelayBuffer> delays;
};
