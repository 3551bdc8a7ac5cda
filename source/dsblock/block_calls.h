#pragma once
#include "model_description.h"
#include "visit_fields.h"
#include <functional>
#include <vector>

// What the runtime asks of the model. Every function but blockEvent returns 0, or the status of the call; 999
// stands for a model that is not set up.

enum class EventOutcome { noRestart, restart, failure, terminate };
struct ModelSetup {
    int NX = 0, NU = 0, NY = 0, NZ = 0, NW = 0, modelType = 0;
    bool stepEvents = false, analyticJacobian = false;
    std::vector<double> X, XD, xScale;
    DefaultExperiment experiment = {};
};
int blockSetUp(ModelSetup&);    // sizes, start values X, XD, xScale, experiment defaults

// Where the model is asked.
struct BlockPoint {
    double T;
    double *X, *XD, *U;
};
int blockStart(const BlockPoint&, double& TEVENT, int* HCROSS);
int blockOutputs(CallInfo&, const BlockPoint&, double* Y);
int blockDerivatives(CallInfo&, const BlockPoint&, double* F);    // BLOCKF, as experiment files call it
int blockAuxiliaries(CallInfo&, const BlockPoint&, double* W);
int blockCrossings(CallInfo&, const BlockPoint&, double* Z);
EventOutcome blockEvent(CallInfo&, const BlockPoint&, double& TEVENT);
int blockTerminal(bool succeeded, const BlockPoint&, double* Y);
int blockJacobian(const BlockPoint&, JacobianRequest&);    // BLOCKJ
int blockJacobianElements(const BlockPoint&, double* values, const int* rows, const int* columns,
                          int count);    // of A
void blockAfterStep(const BlockPoint&);
bool blockWantsStepEvent();    // asked once: the wish is gone then
int blockReset();              // the model as it was before its start

// The vectors of the block keep their addresses from the set-up to the end of the run.
struct BlockVectors {
    std::vector<double> DP, F, Y, W, Z;
    ModelWords words;
    std::vector<std::string> strings;    // values of the string parameters
};
void visitFields(ModelWords& w, auto&& visitor) {
    visitEach(w, visitor, w.trace, w.allowSingular, w.storeAll, w.knownValues, w.restartCounter, w.perturbed,
              w.reportSteps, w.stepKind, w.prediction, w.outputStep, w.stepEvent, w.fixedStep,
              w.smallestSample, w.stepFactor, w.nextTimeEvent, w.timeReference);
}
void visitFields(BlockVectors& v, auto&& visitor) {
    visitEach(v, visitor, v.DP, v.F, v.Y, v.W, v.Z, v.words, v.strings);
}
BlockVectors& blockVectors();    // of the current instance

// What the run tells the model. Set it before the start.
RunSettings& runSettings();

// For a communication grid that the model controls.
void blosst(double increment);
bool BLO3GETST(double& increment);    // false: the model never set one

// What others hang into the calls. Each may stay empty.
struct BlockCallbacks {
    std::function<void()> interruptGate;                           // after every call
    std::function<bool()> stepEventWanted;                         // by a host, between the steps
    std::function<bool(const ModelCallArguments&)> beforeEvent;    // true: the model shall start anew
    std::function<int(double T)> runControl;                       // at output points; not 0: stop
    std::function<void(ModelCallArguments&)> outputPoint;
    std::function<void(ModelCallArguments&, bool start)> impulses;
    std::function<void()> reset;    // of a model that a host brings
};
BlockCallbacks& blockCallbacks();
