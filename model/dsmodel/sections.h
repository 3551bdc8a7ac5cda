#pragma once
#include "array_records.h"
#include "model_call.h"

// A pass over the model runs sections. A start opens the one that follows and says whether it is wanted now;
// the plain blocks up to the next start run or rest with it.

// The parts of an initialization.
bool openInitialPass(ModelCallArguments& call);
bool openExternalObjects(ModelCallArguments& call);
bool openNewParameters(ModelCallArguments& call);
bool openInitialEquations(ModelCallArguments& call);    // unless the run goes on from known values
bool openStartValues(ModelCallArguments& call);

// Outputs, derivatives, auxiliary variables, and what is left: levels 1 to 4.
bool openLevel(ModelCallArguments& call, int level);
bool openAlways(ModelCallArguments& call);

// The condition of openInitialEquations as an expression of the model.
bool initial(ModelCallArguments& call);

// The last initial equation. False: the homotopy has not reached the actual equations, leave the pass.
bool endOfInitialization(ModelCallArguments& call);

// Whether the call still computes. A model that wants to terminate goes on to the end of the pass.
inline bool passGoesOn(const ModelCallArguments& call) {
    return !call.instance.restartRequest && (call.statusWord == 0 || call.statusWord == Status::terminate);
}
inline void takeErrorCode(ModelCallArguments& call) {
    if (call.instance.errorCode) call.statusWord = call.instance.errorCode;
}

// Runs a body that has section starts. Where it begins without one, it tests sectionActiveFlag itself.
template <class Body> void sections(ModelCallArguments& call, const Body& body) {
    if (passGoesOn(call)) {
        body();
        ResetMarks();    // its arrays and texts
    }
    takeErrorCode(call);
}
// Runs a body that belongs to the open section.
template <class Body> void equations(ModelCallArguments& call, const Body& body) {
    if (passGoesOn(call) && call.instance.sectionActiveFlag) {
        body();
        ResetMarks();
    }
    takeErrorCode(call);
}
// The same for a body that computes what is only shown. Crossing functions do without it.
template <class Body> void shown(ModelCallArguments& call, const Body& body) {
    if (call.demandLevel != Demand::crossings) equations(call, body);
}
