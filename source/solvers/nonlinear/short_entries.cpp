/*
 * Offers the nonlinear solver through plain argument lists of several lengths. QarNLplain goes to
 * QarNLsolve, the group around QarNLnamed wraps its own reports around QarNLref, and the group
 * around QarNLvalues goes to QarNL; within a group the shorter entries call the longer ones with
 * defaults. A solve can take many calls: on return mode says what the caller must evaluate next,
 * and he calls again with the same arrays and system number. State between the calls lies in those
 * arrays, except that QarNLtraced keeps the integers itself.
 */
#include "solvers/nonlinear/short_entries.h"
#include "solvers/nonlinear/report.h"
#include "solvers/nonlinear/solve.h"
#include <array>
#include <map>

using namespace nonlinear;

// The record lasts for this call only, but it points at the caller's variables, so mode and info
// are written straight back to him. Fields that are not listed keep the defaults of QarNLargs.
void QarNLplain(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                double strictTolerance, int& info, double* work, int lwork, int* iwork,
                const double* nominals) {
    const QarNLargs system{.mode = &mode,
                           .method = method,
                           .n = n,
                           .x = x,
                           .f = f,
                           .jac = jac,
                           .tolerance = tolerance,
                           .strictTolerance = strictTolerance,
                           .info = &info,
                           .work = work,
                           .lwork = lwork,
                           .iwork = iwork,
                           .nominals = nominals};
    QarNLsolve(system, nullptr);
}

int QarNLnamed(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
               double strictTolerance, int& info, double* work, int lwork, int* iwork, int trace,
               int systemNumber, double time, int* residualCounts, int* jacobianCounts, int capacity,
               const char* const* names, int& failed) {
    // This record serves the reports alone; the solver gets its arguments directly below. That is
    // why jac, iwork and the strict tolerance are absent, and a report that comes to need one must
    // have it added. Level -1 makes the failure report speak of simulation, not initialization.
    const QarNLargs system{.mode = &mode,
                           .method = method,
                           .n = n,
                           .x = x,
                           .f = f,
                           .tolerance = tolerance,
                           .info = &info,
                           .work = work,
                           .trace = trace,
                           .systemNumber = systemNumber,
                           .time = time,
                           .residualCounts = residualCounts,
                           .jacobianCounts = jacobianCounts,
                           .capacity = capacity,
                           .names = names,
                           .failed = &failed,
                           .demandLevel = -1};

    // Until QarNLref runs, mode still tells what the caller has just evaluated, or -1 for a new
    // solve. Announcing, printing and counting must therefore come before that call, which puts
    // the next request there.
    if (mode == -1) announceSolve(system);
    // Differences need a point for each column of the Jacobian, and printing those would bury the
    // others.
    if ((trace & Trace::iterations) && mode != Ask::difference) QarNLprintValues(n, x, names, 0);
    // Each answer counts as a residual calculation, and mode 2 as a Jacobian too. A caller who
    // could not evaluate the Jacobian returns 102, which raises the residual count only.
    if (mode > 0 && hasCounters(system)) {
        residualCounts[systemNumber - 1]++;
        if (mode == Ask::jacobian) jacobianCounts[systemNumber - 1]++;
    }
    QarNLref(mode, method, n, x, f, jac, tolerance, strictTolerance, info, work, lwork, iwork);
    // A positive mode asks for another evaluation, so the outcome is known only at 0 or below. The
    // 0 passed as failure trace leaves out the paragraph on why the solver stopped.
    if (mode <= 0) reportOutcome(system, 0);
    // The return value is the same for success and failure; callers must look at failed or info.
    return 0;
}

// Without names the reports print x as one vector instead of a line for each unknown.
int QarNLnamedNoNames(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                      double strictTolerance, int& info, double* work, int lwork, int* iwork, int trace,
                      int systemNumber, double time, int* residualCounts, int* jacobianCounts, int capacity,
                      int& failed) {
    return QarNLnamed(mode, method, n, x, f, jac, tolerance, strictTolerance, info, work, lwork, iwork, trace,
                      systemNumber, time, residualCounts, jacobianCounts, capacity, nullptr, failed);
}

// The one tolerance fills both places, so the solver gets no looser bound to fall back on before
// it gives up.
int QarNLnamedOneTol(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                     int& info, double* work, int lwork, int* iwork, int trace, int systemNumber, double time,
                     int* residualCounts, int* jacobianCounts, int capacity, int& failed) {
    return QarNLnamedNoNames(mode, method, n, x, f, jac, tolerance, tolerance, info, work, lwork, iwork,
                             trace, systemNumber, time, residualCounts, jacobianCounts, capacity, failed);
}

int QarNLtraced(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance, int& info,
                double* work, int lwork, int trace, int systemNumber, double time, int* residualCounts,
                int* jacobianCounts, int capacity, int& failed) {
    // The integers must survive from call to call, and this caller brings no array for them. Two
    // solves with the same system number must not overlap, as they would share one. The 20 places
    // match iwork[0] to iwork[19] in Solve, so a new entry there needs more room here.
    static std::map<int, std::array<int, 20>> savedIntegers;    // one array for each system
    // The first use of a number creates an array of zeros. Map entries do not move when others are
    // added, so the pointer stays good.
    return QarNLnamedOneTol(mode, method, n, x, f, jac, tolerance, info, work, lwork,
                            savedIntegers[systemNumber].data(), trace, systemNumber, time, residualCounts,
                            jacobianCounts, capacity, failed);
}

void QarNLvalues(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                 double strictTolerance, int& info, double* work, int lwork, int* iwork, int trace,
                 int fullStep, int systemNumber, double time, int* residualCounts, int* jacobianCounts,
                 int capacity, const char* const* names, const double* nominals, int* failed, const char* tag,
                 int demandLevel, int* firstFailureShown, int strictFallback) {
    // The record is built anew on each call, so a plain value changed in it is lost on return;
    // only what it points at lasts. The fields must be listed in the order in which QarNLargs
    // declares them, as C++ requires of designators.
    QarNLargs system{.mode = &mode,
                     .method = method,
                     .n = n,
                     .x = x,
                     .f = f,
                     .jac = jac,
                     .tolerance = tolerance,
                     .strictTolerance = strictTolerance,
                     .info = &info,
                     .work = work,
                     .lwork = lwork,
                     .iwork = iwork,
                     .trace = trace,
                     .fullStep = fullStep,
                     .systemNumber = systemNumber,
                     .time = time,
                     .residualCounts = residualCounts,
                     .jacobianCounts = jacobianCounts,
                     .capacity = capacity,
                     .names = names,
                     .nominals = nominals,
                     .failed = failed,
                     .tag = tag,
                     .demandLevel = demandLevel,
                     .firstFailureShown = firstFailureShown,
                     .strictFallback = strictFallback};
    QarNL(system);
}

void QarNLvaluesNoTag(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                      double strictTolerance, int& info, double* work, int lwork, int* iwork, int trace,
                      int fullStep, int systemNumber, double time, int* residualCounts, int* jacobianCounts,
                      int capacity, const char* const* names, const double* nominals, int* failed) {
    // The four defaults are no tag, level 0, no flag for the first failure and no strict fallback.
    // QarNLfailReport takes level 0 for initialization, and without a flag it prints its list of
    // causes each time.
    QarNLvalues(mode, method, n, x, f, jac, tolerance, strictTolerance, info, work, lwork, iwork, trace,
                fullStep, systemNumber, time, residualCounts, jacobianCounts, capacity, names, nominals,
                failed, nullptr, 0, nullptr, 0);
}

void QarNLvaluesNoFullStep(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
                           double strictTolerance, int& info, double* work, int lwork, int* iwork, int trace,
                           int systemNumber, double time, int* residualCounts, int* jacobianCounts,
                           int capacity, const char* const* names, const double* nominals, int* failed) {
    // The 0 stands in the place of fullStep; it is easily mistaken for part of the neighbouring
    // integers.
    QarNLvaluesNoTag(mode, method, n, x, f, jac, tolerance, strictTolerance, info, work, lwork, iwork, trace,
                     0, systemNumber, time, residualCounts, jacobianCounts, capacity, names, nominals,
                     failed);
}
