#pragma once
#include "array_records.h"
#include "model_call.h"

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

// Runs what only results show, the end of level 3. Steps may leave it out, so a start refuses by name each
// relation, search and delay in it.
class ShownOnly {
public:
    explicit ShownOnly(const ModelCallArguments& call);
    void refuseOthers() const;

private:
    const ModelInstance& m;
    const bool starts = m.initCallWord;
    std::vector<bool> before;    // what the steps use
};
template <class Body> void showOnly(const ModelCallArguments& call, const Body& body) {
    const ShownOnly shown(call);
    body();
    shown.refuseOthers();
}

// Runs all sections.
template <class Body> void sections(ModelCallArguments& call, const Body& body) {
    if (passGoesOn(call)) {
        body();
        ResetMarks();    // its arrays and texts
    }
    takeErrorCode(call);
}
