/*
 * Takes each call of the caller through checks, trace and counters to the solver core. QarNL first
 * screens the residuals, because that may change mode, which the trace, the counters and the
 * solver read afterwards. QarNLsolve checks the arguments and tolerances and builds a new Solve on
 * every call. The report follows once mode is no longer positive.
 */
#include "solvers/nonlinear/qarnl.h"
#include "messages/log.h"
#include "messages/unit_lines.h"
#include "solvers/nonlinear/report.h"
#include "solvers/nonlinear/short_entries.h"
#include "solvers/nonlinear/solve.h"
#include <algorithm>
#include <cfloat>
#include <cmath>

using namespace nonlinear;

void QarNLsolve(const QarNLargs& system, int* pivots) {
    if (!system.mode || !system.info) return;
    const auto refuse = [&](int info) {
        *system.info = info;
        *system.mode = 0;
    };
    const long n = system.n;
    // For n = 10 at least 145 elements are needed. Too little work space gives info -1, the other
    // refusals give 0.
    if (system.lwork < n * (n + 15) / 2 + 20) return refuse(-1);
    if (n < 1 || system.method < 1 || system.method > 3) return refuse(0);
    const auto positive = [](double nominal) { return nominal > 0; };
    if (system.nominals && !std::all_of(system.nominals, system.nominals + n, positive)) return refuse(0);

    const double root = std::sqrt(double(n));
    // Tolerances are per residual but compared with a norm: four residuals of 1e-6 have the norm
    // 2e-6.
    double acceptable = root * system.tolerance;
    // Catches zero, negative and NaN tolerances alike.
    if (!(acceptable > 0)) acceptable = std::sqrt(DBL_EPSILON);
    // The strict tolerance can never be looser than the acceptable one.
    const double strict = std::min(acceptable, root * system.strictTolerance);
    Solve solve{system, pivots, system.strictFallback ? strict : acceptable, strict};
    QarNLcore(solve);
    if (*system.info == noProgress) *system.info = 4;
}

// A residual that is no number counts as a failed evaluation.
static void checkResiduals(const QarNLargs& system) {
    int& mode = *system.mode;
    const bool given = mode > 0 || (mode >= -40 && mode <= -10);
    // NaN fails both comparisons. DBL_MAX itself is refused as well as infinity.
    const auto usable = [](double f) { return -DBL_MAX <= f && f < DBL_MAX; };
    if (!given || mode >= 100 || system.n < 1 || std::all_of(system.f, system.f + system.n, usable)) return;

    const bool quiet = system.trace & Trace::quiet;
    // Here the caller brought residuals along with the start. Mode -1 lies outside that range, so
    // they are neither traced nor counted.
    if (mode <= 0) {
        if (!quiet) simConsoleWrite("First evaluation failed for non-linear solver.\n");
        mode = -1;
        return;
    }
    if (!quiet) {
        simConsoleWrite("Residual was NaN or Inf.\n");
        simConsoleWrite("Non-linear solver will attempt to handle this problem.\n");
    }
    // Added rather than assigned, so that the request that failed can still be told from the sum.
    mode += Ask::failed;
}

static void traceIteration(const QarNLargs& system) {
    const int mode = *system.mode;
    // Differences and scans take many evaluations that are no iterations, and would flood the
    // trace.
    if (!(system.trace & Trace::iterations) || mode == Ask::difference || mode == Ask::scan) return;
    QarNLprintValues(system.n, system.x, system.names, 0);
    if (mode != -1) {
        unitLogText("Residual:");
        QarNLprintValues(system.n, system.f, nullptr, 0);
    }
    unitLogText(" ");
}

// Differences are counted as residuals, and taken off from the Jacobians.
static void count(const QarNLargs& system) {
    if (!hasCounters(system)) return;
    const int mode = *system.mode;
    int &residuals = system.residualCounts[system.systemNumber - 1],
        &jacobians = system.jacobianCounts[system.systemNumber - 1];
    // A start with mode -15 raises both counters, one with -30 only that of the residuals.
    if (mode > 0 || (mode >= -40 && mode <= -10)) residuals++;
    if (mode == Ask::jacobian || (mode >= -19 && mode <= -11)) jacobians++;
    if (mode == Ask::difference) jacobians--;
}

void QarNL(QarNLargs& system) {
    if (!system.mode || !system.info) return;
    if (*system.mode < 0) announceSolve(system);
    checkResiduals(system);
    traceIteration(system);
    count(system);
    // The pivots begin after the first 20 elements of iwork.
    QarNLsolve(system, system.iwork + 20);
    if (*system.mode <= 0) reportOutcome(system, system.trace);
}

// The return value is always 0; the outcome is found in mode and info.
int QarNLref(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
             double strictTolerance, int& info, double* work, int lwork, int* iwork) {
    QarNLplain(mode, method, n, x, f, jac, tolerance, strictTolerance, info, work, lwork, iwork, nullptr);
    return 0;
}
