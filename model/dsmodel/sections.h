#pragma once
#include "array_records.h"
#include "model_call.h"
#include "variables/own_number.h"
#include <utility>
#include <vector>

// A pass over the model runs sections. Each starts with a question whether it is wanted now.

// The parts of an initialization.
bool openInitialPass(ModelCallArguments& call);
bool openNewParameters(ModelCallArguments& call);
bool openInitialEquations(ModelCallArguments& call);    // unless the run goes on from known values
bool openStartValues(ModelCallArguments& call);

// Outputs, derivatives, auxiliary variables, and what is left: levels 1 to 4.
bool openLevel(ModelCallArguments& call, int level);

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

// The relations, nonlinear systems and delays that the start has used so far, each with its number.
using Used = std::vector<std::pair<Numbered, int>>;
Used usedByStart(const ModelInstance& m);
void refuseOthers(const Used& ofSteps, const Used& all);

// Runs what only results show, the end of level 3. Steps may leave it out, so a start refuses by name each
// relation, search and delay in it.
template <class Body> void showOnly(const ModelCallArguments& call, const Body& body) {
    const auto ofSteps = usedByStart(call.instance);
    body();
    refuseOthers(ofSteps, usedByStart(call.instance));
}

// Runs all sections.
template <class Body> void sections(ModelCallArguments& call, const Body& body) {
    if (passGoesOn(call)) {
        body();
        ResetMarks();    // its arrays and texts
    }
    takeErrorCode(call);
}
