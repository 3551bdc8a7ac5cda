#pragma once
#include "solvers/nonlinear/qarnl.h"

namespace nonlinear {
// What the entries of the solver print: before a solve, and after it.
void announceSolve(const QarNLargs& system);
void reportOutcome(const QarNLargs& system, int failureTrace);    // and sets the caller's failure flag
bool hasCounters(const QarNLargs& system);
}    // namespace nonlinear

// R: the factor of the last Jacobian, packed by rows; null when there was none.
void QarNLfailReport(const QarNLargs& system, const double* R, int trace);
void QarNLsummary(const QarNLargs& system);
