#pragma once
#include "integrators/core_state.h"
#include "visit_fields.h"
#include <functional>
#include <limits>
#include <vector>

// The numbers of the integration methods, the Algorithm of an experiment.
namespace Method {
enum {
    DEABM = 1,
    LSODE1,
    LSODE2,
    LSODAR,
    DOPRI5,
    DOPRI8,
    GRK4T,
    DASSL,
    ODASSL,
    MEXX,
    EULER,
    RKFIX2,
    RKFIX3,
    RKFIX4,
    IDASSL
};
}

// One call of an integrator advances T towards TOUT. This is all that the run driver and the integrators
// share.

enum class CallState { start, resume, failed };

enum class CallStatus {
    stepTaken = 1,            // everyStep: a step was taken, TOUT is not reached
    reached = 2,              // a step ended on TOUT or TSTOP
    interpolated = 3,         // TOUT was reached in another way
    root = 4,                 // a crossing function changed sign at T
    stepEvent = 5,            // the model wants an event at T
    rootAfterFailure = 14,    // as root, after a crossing function could not be evaluated
    muchWork = -1,
    tolerancesTooSmall = -2,
    zeroWeight = -3,
    stiff = -4,
    denseOutput = -5,
    errorTests = -6,
    corrector = -7,
    singularMatrix = -8,
    correctorAndErrorTests = -9,
    residualFailed = -10,
    residualStopped = -11,
    startDerivatives = -12
};

enum class Evaluation { done, failed, stop };    // failed: not at this point; stop: no other point will do
enum class Purpose { step, jacobian };

struct integINFO {    // options; the run driver writes them, an integrator changes only state
    CallState state = CallState::start;
    bool everyStep = false;         // return after every accepted step
    bool keepTSTOP = false;         // never pass TSTOP
    bool useJAC = false;            // iteration matrix from JAC, else from differences
    bool banded = false;            // band widths ML and MU
    bool nonNegative = false;       // DASSL: no unknown below 0
    bool findYP = false;            // DASSL: make YP consistent before the first step
    bool equilibrate = false;       // ODASSL: scale the rows ML to MU
    bool stiff = false;             // LSODE: backward differentiation formulas
    bool otherIteration = false;    // LSODE: not the usual corrector iteration
    bool askStepEvent = false;      // ask the model after every accepted step
    bool inlineModel = false;       // IDASSL: the model solves the corrector itself
};

struct integRealControl {
    double TSTOP = 0, HMAX = 0, H0 = 0,
           HMIN = 0;                       // in; 0: not set. HMAX is the step of the fixed-step methods
    double hLast = 0, hNext = 0;           // out
    double hSmallest = 0, hLargest = 0;    // out, of the whole run
    double tReached = 0, tSwitch = 0, toleranceFactor = 1;
};

struct integIntControl {
    int ML = 0, MU = 0, MAXORD = 0, MAXORDS = 0;    // in; 0: the limit of the method
    int orderLast = 0, orderNext = 0, familyLast = 0, familyNext = 0, worstState = -1;    // out
    int orderLargest = 0;                                                                 // of the whole run
    int steps = 0, evaluations = 0, crossings = 0, jacobians = 0,
        factorizations = 0;    // out, since the last start
    int rejected = 0, correctorFailures = 0;
};

struct CoreCall {    // plain values, so that a snapshot can copy the record
    int method = Method::DASSL, modelType = 0;
    int NEQ = 0, NG = 0;    // unknowns, crossing functions
    int NRES = 0;           // ODASSL: residuals, at least NEQ
    int NF1 = 0, NF4 = 0,
        NF5 = 0;             // leading rows with -y' (modelType 0: all); constraints and invariants of MEXX
    int inlineStates = 0;    // IDASSL: leading unknowns whose derivative is solved for
    double T = 0, TOUT = 0;
    std::vector<double> Y, YP, RTOL, ATOL;
    std::vector<int> JCROSS, JROOT;
    integINFO INFO;
    integRealControl realControl;
    integIntControl intControl;
    CallStatus IDID = CallStatus::reached;
    double gridStart = 0, eulerFactor = 1;    // the fixed-step methods
    double nextTimeEvent = std::numeric_limits<double>::infinity();
    int gridSteps = 0;
    bool alwaysCrossings = false;
    CoreState state;    // what the methods keep between calls
};

struct ColumnGroups {                           // columns without a common row, perturbed together
    std::vector<std::vector<int>> columns;      // [group]
    std::vector<std::vector<int>> rowColumn;    // [group][row]: the column that the row depends on, or -1
};

struct InlineCorrector;

struct CoreCallbacks {    // what an integrator may ask; those that it does not need stay empty
    std::function<Evaluation(Purpose, double T, const double* Y, double* YP)> F;
    std::function<Evaluation(Purpose, double T, const double* Y, const double* YP, double* DELTA)> RES;
    std::function<Evaluation(Purpose, double T, const double* Y, double* f, double* g, double* h)>
        FPROB;    // null: not wanted
    std::function<Evaluation(InlineCorrector&, double T, double* Y, double* YP)> RESI;
    std::function<Evaluation(double T, const double* Y, const double* YP, double CJ, double* PD, int NROWPD)>
        JAC;
    std::function<Evaluation(double T, const double* Y, double* GOUT)> G;
    std::function<bool()> stepEvent;
    const ColumnGroups* columnGroups = nullptr;
    std::function<void(double T, int kind)> stepAccepted;
    std::function<void(double T)> keepStepValues;
    std::function<void(double T, double H, int order, int rejected, int n, const double* p, const double* q,
                       double error, double scale, int divide)>
        logStep;
    std::function<void(double T0, const double* G0, double T1, const double* G1, const int* marks,
                       bool found)>
        searched;
    std::function<void(double T, int n, const double* WT, const double* E, double norm)> correctorReport;
};

// Advances call.T towards call.TOUT with call.method. 0: see call.IDID. 1: the call failed for good, its
// message is out.
int callCore(CoreCall& call, const CoreCallbacks& model);

// Every field once, for those who copy or store a call.
void visitFields(integINFO& i, auto&& visitor) {
    visitEach(i, visitor, i.state, i.everyStep, i.keepTSTOP, i.useJAC, i.banded, i.nonNegative, i.findYP,
              i.equilibrate, i.stiff, i.otherIteration, i.askStepEvent, i.inlineModel);
}
void visitFields(integRealControl& c, auto&& visitor) {
    visitEach(c, visitor, c.TSTOP, c.HMAX, c.H0, c.HMIN, c.hLast, c.hNext, c.hSmallest, c.hLargest,
              c.tReached, c.tSwitch, c.toleranceFactor);
}
void visitFields(integIntControl& c, auto&& visitor) {
    visitEach(c, visitor, c.ML, c.MU, c.MAXORD, c.MAXORDS, c.orderLast, c.orderNext, c.familyLast,
              c.familyNext, c.worstState, c.orderLargest, c.steps, c.evaluations, c.crossings, c.jacobians,
              c.factorizations, c.rejected, c.correctorFailures);
}
void visitFields(CoreCall& c, auto&& visitor) {
    visitEach(c, visitor, c.method, c.modelType, c.NEQ, c.NG, c.NRES, c.NF1, c.NF4, c.NF5, c.inlineStates,
              c.T, c.TOUT, c.Y, c.YP, c.RTOL, c.ATOL, c.JCROSS, c.JROOT, c.INFO, c.realControl, c.intControl,
              c.IDID, c.gridStart, c.eulerFactor, c.nextTimeEvent, c.gridSteps, c.alwaysCrossings, c.state);
}
