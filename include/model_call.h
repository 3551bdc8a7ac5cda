#pragma once
#include "model_instance.h"

struct CallInfo {
    int computedLevel = 0;
    bool unseen = false;    // nobody looks at this point: the model may leave out what it was not asked for
};

// Where the model's Jacobian goes, column-major; null: not wanted.
struct JacobianRequest {
    double *A = {}, *B = {}, *C = {}, *D = {};
};

// What a run sets for the model. An initialization call takes it over.
struct RunSettings {
    double timeTolerance = 0, minimumDelay = 0, StopTime = 0, eventEpsilon = 1e-10, Tolerance = 1e-4;
    int resultPrecision = 2, trace = 100, eventIterationLimit = 20, fixedStep = 0;
};

// What the runtime and the model tell each other, from call to call.
struct Iuser {
    int prediction = 0;        // of crossings, for fixed steps: see crossing_prediction.h
    int trace = 0;             // what to log: bits of Trace
    int allowSingular = 0;     // linear systems without a solution are logged, and the run goes on
    int perturbed = 0;         // states vary to see what they change; 2: to linearize; a delay makes it 1
    int hasStepped = 0;        // a step has been accepted
    int fixedStep = 0;         // the model wants EULER; 2: or steps that are no longer than smallestSample
    int stepEvent = 0;         // the model wants an event behind this step
    int storeAll = 0;          // results have the auxiliary variables
    int restartCounter = 0;    // another number than last time: the model starts anew
    int knownValues = 0;       // the run goes on from known values
    int valuesSet = 0;         // by a host, or by somebody who asks: their event is still to come
};
struct Duser {
    double smallestSample = 0;    // of the model
    double stepFactor = 0;        // for the next fixed step, which shall meet a crossing
    double nextTimeEvent = 0;
    double timeReference = 0;    // the latest start of samples: their rounding depends on it
};

struct ModelInUse;

// One evaluation of the model. What the model sets comes back.
struct ModelCallArguments {
    int demandLevel = 0, computedLevel = 0, statusWord = 0;
    double time = 0;
    double *X = {}, *XD = {}, *U = {};                      // the caller's
    double *DP = {}, *F = {}, *Y = {}, *W = {}, *Z = {};    // the block's
    Duser* DUSER = {};
    Iuser* IUSER = {};
    bool unseen = false;    // as in CallInfo
    JacobianRequest* jacobian = {};
    const RunSettings* settings = {};    // null: those of the last run
    const ModelInUse* model = {};        // modelEvaluate fills it in
    ModelInstance& instance;
};

namespace Demand {
enum { initialization, outputs, derivatives, auxiliaries, crossings, event, terminal = 7 };
}
namespace Status {
enum {
    modelError = 1,
    noDelayMemory = -500,
    onlyCrossings = -994,
    nothingChanged = -995,
    homotopyStep = -996,
    startHomotopy = -997,
    terminatePending = -998,
    terminate = -999
};
}
// The codes from -995 to -990 tell how an event ended.
inline bool endedAnEvent(int status) { return status >= Status::nothingChanged && status <= -990; }

// Bits of Iuser::trace.
namespace Trace {
enum {
    events = 0x2,
    initialization = 0x4,
    results = 0x40,
    iterations = 0x80,
    debug = 0x100,
    quiet = 0x400,
    minimumNorm = 0x1000,
    steps = 0x8000,
    failurePoint = 0x10000,
    solverSummary = 0x20000
};
}

// Whether changes at events are logged. Those of an initialization have a switch of their own.
inline bool logsEvents(const ModelCallArguments& call) {
    const int trace = call.IUSER->trace;
    return trace & Trace::events && (!call.instance.initCallWord || trace & Trace::initialization);
}
