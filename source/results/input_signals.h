#pragma once
#include "trajectory/trajectory.h"
#include "visit_fields.h"
#include <limits>

// Inputs that a host continues between its steps as polynomials of the time.
struct InputDerivatives {
    static constexpr double unset = std::numeric_limits<double>::quiet_NaN();

    int nInputs = 0, highestOrder = 0;    // order 0: there are none
    std::vector<double> values;           // of all inputs at the anchor, then the derivatives of each order
    double anchorTime = unset;            // until it is set, the inputs keep their values
    double evaluatedTime = unset;         // what the host changes at this time stays
};

struct InputSignals {
    std::unique_ptr<Atrajectory> trajectory;    // without one the inputs keep their start values
    InputDerivatives derivatives;
};

// Of the current instance. Inputs that the file does not bring keep their start values; so do all after a
// result of -1. An empty path stands for "dsu.txt".
int dsuLoad(const std::string& path, double startTime, bool printWarnings, bool& indexAbscissa);
void dsuEvaluate(double T, double* U);    // inputs without a source keep their values
void dsuFromDerivatives(double T, double* U);

// The next jump of the trajectory. Without one nothing is changed.
void dsuNextEvent(double& nextTime, bool& pending);
void dsuEventDone();    // from now on the values after the jump count
void dsuFree();

void visitFields(InputDerivatives& d, auto&& visitor) {
    visitEach(d, visitor, d.nInputs, d.highestOrder, d.values, d.anchorTime, d.evaluatedTime);
}
void visitFields(AtrajMatrixState& s, auto&& visitor) {
    visitEach(s, visitor, s.lo, s.hi, s.cur, s.found, s.eventTime, leftOut(s.matrix));
}
// The signals themselves never change.
void visitFields(AtrajEval& e, auto&& visitor) {
    visitEach(e, visitor, e.states, e.eventPending, e.nextEvent, leftOut(e.signals));
}
void visitFields(InputSignals& inputs, auto&& visitor) {
    visitEach(inputs, visitor, inputs.derivatives, leftOut(inputs.trajectory));
    if (inputs.trajectory) visitor(*inputs.trajectory->eval);
}
