#pragma once
#include "model_description.h"
#include "visit_fields.h"
#include <functional>
#include <vector>

// What the runtime asks of the model. Every function but blockV returns 0, or the status of the call; 999
// stands for a model that is not set up.

enum class EventOutcome { noRestart, restart, failure, terminate };
struct ModelSetup {
    int NX = 0, NU = 0, NY = 0, NZ = 0, NW = 0, modelType = 0;
    bool stepEvents = false, analyticJacobian = false;
    std::vector<double> X, XD, xScale;
    DefaultExperiment experiment = {};
};
int dsblockSetup(ModelSetup&);    // sizes, start values X, XD, xScale, experiment defaults

// Where the model is asked.
struct BlockPoint {
    double T;
    double *X, *XD, *U;
};
int blockS(const BlockPoint&, double& TEVENT, int* HCROSS);           // start
int blockF(CallInfo&, const BlockPoint&, double* F);                  // derivatives
int blockG(CallInfo&, const BlockPoint&, double* Y);                  // outputs
int blockP(CallInfo&, const BlockPoint&, double* W);                  // auxiliary variables
int blockH(CallInfo&, const BlockPoint&, double* Z);                  // crossing functions
EventOutcome blockV(CallInfo&, const BlockPoint&, double& TEVENT);    // event
int blockT(bool succeeded, const BlockPoint&, double* Y);             // end
int blockJ(const BlockPoint&, JacobianRequest&);                      // Jacobian
int blockK(const BlockPoint&, double* elementsOfA, const int* rows, const int* columns, int count);
void blockAfterStep(const BlockPoint&);
bool blockStopQuery();    // whether the model wants an event now; asked once, the wish is gone
int blockC();             // the model as it was before its start

// The vectors of the block keep their addresses from the set-up to the end of the run. Values of the model
// come from the calls above: the last evaluation may have left out some, or was one of another point.
struct BlockVectors {
    std::vector<double> DP, F, Y, W, Z;
    Duser DUSER;
    Iuser IUSER;
    std::vector<std::string> strings;    // values of the string parameters
};
void visitFields(Iuser& i, auto&& visitor) {
    visitEach(i, visitor, i.prediction, i.trace, i.allowSingular, i.perturbed, i.hasStepped, i.fixedStep,
              i.stepEvent, i.storeAll, i.restartCounter, i.knownValues, i.valuesSet);
}
void visitFields(Duser& d, auto&& visitor) {
    visitEach(d, visitor, d.smallestSample, d.stepFactor, d.nextTimeEvent, d.timeReference);
}
void visitFields(BlockVectors& v, auto&& visitor) {
    visitEach(v, visitor, v.DP, v.F, v.Y, v.W, v.Z, v.DUSER, v.IUSER, v.strings);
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
