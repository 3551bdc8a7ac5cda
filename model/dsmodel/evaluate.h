#pragma once
#include "dsmodel/model_in_use.h"

// Evaluates the model until everything that the call demands is computed and, at events, nothing changes any
// more. The outcome is call.statusWord.
void modelEvaluate(const ModelInUse& model, ModelCallArguments& call);

// The call that runs just now, for model code that has none at hand; null outside of calls.
ModelCallArguments* runningCall();
ModelInstance& runningInstance();    // its state, outside of calls that after the last one

// Makes a call the running one as long as this lives.
class RunningCall {
public:
    explicit RunningCall(ModelCallArguments& call);
    ~RunningCall();
    RunningCall(const RunningCall&) = delete;

private:
    ModelCallArguments* outer;
};
