#pragma once
#include "visit_fields.h"
#include <vector>

// Events that were nearly missed: crossing functions and time events close to the end of a step. The event
// log holds what was found.
struct CrossingDiagnostics {
    std::vector<double> nominals;    // mean magnitude of each function
    std::vector<double> previous;    // values at the last look
    double previousTime = 0;
    int updateCount = -1;    // looks in this run; -1: none yet
};

void visitFields(CrossingDiagnostics& d, auto&& visitor) {
    visitEach(d, visitor, d.nominals, d.previous, d.previousTime, d.updateCount);
}

// After a search for events between T0 and T1. marks: of the functions that changed sign.
void diagSearched(double T0, const double* G0, double T1, const double* G1, const int* marks, bool found);
bool diagNearEvent(double T);    // whether a time event is near

// The integrators report what is traced at present. At the start of a run, and when the user changes it.
void diagWatchRun();
