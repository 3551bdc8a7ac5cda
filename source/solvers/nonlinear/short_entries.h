/*
 * Declares entries to the nonlinear solver that take separate arguments and build the record
 * themselves. They are called again and again during a solve: mode carries the request out and the
 * answer in, starting from -1 in the entries that announce a solve. Arrays passed in belong to the
 * caller and must keep their contents until mode is back at 0.
 */
#pragma once
#include "solvers/nonlinear/qarnl.h"

// The nonlinear solver for callers without a record.

// QarNLsolve without pivots, reports and names
void QarNLplain(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                double strictTolerance, int& info, double* work, int lwork, int* iwork,
                const double* nominals);

// These report, but don't check the residuals; names serve the reports only.
int QarNLnamed(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
               double strictTolerance, int& info, double* work, int lwork, int* iwork, int trace,
               int systemNumber, double time, int* residualCounts, int* jacobianCounts, int capacity,
               const char* const* names, int& failed);
// As QarNLnamed, with the unknowns printed as one vector.
int QarNLnamedNoNames(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                      double strictTolerance, int& info, double* work, int lwork, int* iwork, int trace,
                      int systemNumber, double time, int* residualCounts, int* jacobianCounts, int capacity,
                      int& failed);
// Uses its tolerance for the strict one as well, and has no names.
int QarNLnamedOneTol(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                     int& info, double* work, int lwork, int* iwork, int trace, int systemNumber, double time,
                     int* residualCounts, int* jacobianCounts, int capacity, int& failed);
// Takes no iwork: the integers are kept inside, one array for each systemNumber. The number must
// therefore be unique among the systems being solved, even when nothing is counted or printed.
int QarNLtraced(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance, int& info,
                double* work, int lwork, int trace, int systemNumber, double time, int* residualCounts,
                int* jacobianCounts, int capacity, int& failed);

// QarNL without the fields that are missing here.
void QarNLvalues(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                 double strictTolerance, int& info, double* work, int lwork, int* iwork, int trace,
                 int fullStep, int systemNumber, double time, int* residualCounts, int* jacobianCounts,
                 int capacity, const char* const* names, const double* nominals, int* failed, const char* tag,
                 int demandLevel, int* firstFailureShown, int strictFallback);
// Leaves out the tag, the level, the flag for the first failure and the strict fallback; they
// become null or 0. A caller who wants the long failure text only once needs QarNLvalues.
void QarNLvaluesNoTag(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                      double strictTolerance, int& info, double* work, int lwork, int* iwork, int trace,
                      int fullStep, int systemNumber, double time, int* residualCounts, int* jacobianCounts,
                      int capacity, const char* const* names, const double* nominals, int* failed);
// As QarNLvaluesNoTag with fullStep 0. Note that systemNumber directly follows trace here.
void QarNLvaluesNoFullStep(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                           double strictTolerance, int& info, double* work, int lwork, int* iwork, int trace,
                           int systemNumber, double time, int* residualCounts, int* jacobianCounts,
                           int capacity, const char* const* names, const double* nominals, int* failed);
