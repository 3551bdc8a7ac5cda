#pragma once
#include "visit_fields.h"
#include <vector>

// What DEABM keeps between calls. Differences and their coefficients count from 1.
struct DeabmState {
    static constexpr int maxOrder = 12;
    enum Init { unknown, derivativeKnown, underWay };

    Init INIT = unknown;
    double X = 0, H = 0, HOLD = 0;    // end of the last step, next step and last one
    double DELSGN = 1, EPS = 1;
    double TOLD = 0, TLAST = 0;        // T after the last call and before it
    int KORD = 1, KOLD = 0, NS = 0;    // orders; steps of this size
    bool PHASE1 = true;                // order and size still grow with every step
    bool INTOUT = false;               // a step was taken that was not returned yet
    bool eventPending = false;         // the model was not asked after the last step
    int KSTEPS = 0, KLE4 = 0;          // attempts since the last warning; steps of low order in a row
    bool STIFF = false;
    int repeatedCalls = 0;    // without progress; a start does not clear them

    std::vector<double> PSI, PHI;             // distances to earlier steps, modified divided differences
    std::vector<double> YY, YP, WT;           // solution and derivatives at X, reciprocal weights
    std::vector<double> roundingError;        // that YY still has to make up for
    std::vector<double> E, P, D, rounding;    // work space of a step
};

void visitFields(DeabmState& s, auto&& visitor) {
    visitEach(s, visitor, s.INIT, s.X, s.H, s.HOLD, s.DELSGN, s.EPS, s.TOLD, s.TLAST, s.KORD, s.KOLD, s.NS,
              s.PHASE1, s.INTOUT, s.eventPending, s.KSTEPS, s.KLE4, s.STIFF, s.repeatedCalls, s.PSI, s.PHI,
              s.YY, s.YP, s.WT, s.roundingError, s.E, s.P, s.D, s.rounding);
}
