/*
 * Writes what the user reads about a nonlinear solve: an announcement before it, a short summary
 * when it succeeds, a long diagnosis when it fails. After the solve reportOutcome looks at info
 * and passes the record on to QarNLsummary or QarNLfailReport. The failure report goes from common
 * causes to why the solver stopped, then to what the residual and the Jacobian's factor suggest,
 * and ends with the last point. The numbers come straight from the caller's arrays, so x, f, work
 * and info must still be as the solver left them.
 */
#include "solvers/nonlinear/report.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include "messages/unit_lines.h"
#include "model_call.h"
#include "solvers/solver_hooks.h"
#include <algorithm>
#include <cfloat>
#include <cmath>

using namespace nonlinear;

static const int warning = 1;

static void put(const std::string& line) { unitPutLine(warning, line); }

// Without names the values go out as one vector and the indentation is ignored. With names each
// value gets its own line, and names must then hold n strings.
void QarNLprintValues(int n, const double* values, const char* const* names, int indentation) {
    if (!names) {
        unitLogVector("", values, n);
        return;
    }
    // The clamp keeps room at 40 or more, so an odd indentation can neither give a negative string
    // length nor wrap the unsigned subtraction. An indentation of 4 leaves 136 characters; a
    // longer name is cut there and gets three dots.
    const std::string indent(std::clamp(indentation, 0, 100), ' ');
    const size_t room = 140 - indent.size();
    for (int i = 0; i < n; i++) {
        std::string name = names[i];
        if (name.size() > room) name = name.substr(0, room) + "...";
        unitLogTextReal(indent + name + " = ", values[i]);
    }
}

// System numbers start at 1 and the arrays at 0, so system 3 uses entry 2. Ask here before
// indexing the counts, since the arrays are optional and hold capacity entries.
bool nonlinear::hasCounters(const QarNLargs& system) {
    return system.residualCounts && system.jacobianCounts && system.systemNumber >= 1 &&
           system.systemNumber <= system.capacity;
}

void nonlinear::announceSolve(const QarNLargs& system) {
    if (!(system.trace & Trace::results)) return;
    unitLogText(" ");
    unitLogTextInt("Solving nonlinear system of equations number = ", system.systemNumber);
    if (system.tag) simConsoleWrite(system.tag);
    unitLogTextReal("        iteratively at Time = ", system.time);
}

void nonlinear::reportOutcome(const QarNLargs& system, int failureTrace) {
    // The hook runs before info is looked at, so it hears of failed solves as well as successful
    // ones.
    if ((system.trace & Trace::solverSummary) && solverHooks().solved)
        solverHooks().solved(system.capacity, system.systemNumber, system.tag);
    const bool results = system.trace & Trace::results, quiet = system.trace & Trace::quiet;
    if (*system.info == 1) {
        if (results) QarNLsummary(system);
        return;
    }
    // A failure goes unprinted only when quiet is set and results is not; the failure flag below
    // is set in either case.
    if (results || !quiet) {
        // The bound of the first step comes with the first factors.
        const bool factored = *system.info > 0 && system.work[1] > 0;
        // The factor lies behind 20 scalars and seven vectors of length n, as Solve lays out work;
        // for n = 3 it starts at work[41]. A change to that layout must be repeated here. Null
        // keeps the report from judging the Jacobian.
        QarNLfailReport(system, factored ? system.work + 20 + 7 * system.n : nullptr, failureTrace);
    }
    // Success does not clear the flag, so the caller has to reset it before a new solve.
    if (system.failed) *system.failed = 1;
}

void QarNLsummary(const QarNLargs& system) {
    double largest = 0;
    for (int i = 0; i < system.n; i++) largest = std::max(largest, std::abs(system.f[i]));
    unitLogTextReal("  Solution: Infinity-norm of residue = ", largest);
    if (hasCounters(system)) {
        const int residuals = system.residualCounts[system.systemNumber - 1];
        const int jacobians = system.jacobianCounts[system.systemNumber - 1];
        if (residuals > 0)
            unitLogTextInt(jacobians > 0 ? "            Acc. number of residue     calc.:"
                                         : "            Acc. number of residue calculations:",
                           residuals);
        if (jacobians > 0) unitLogTextInt("            Acc. number of symbolic Jacobian calc.:", jacobians);
    }
    QarNLprintValues(system.n, system.x, system.names, 0);
    unitLogText("Residual:");
    QarNLprintValues(system.n, system.f, nullptr, 0);
}

// ---- Failure ----

static void explainCauses(bool initialization) {
    put("  Common causes:");
    if (initialization) {
        put("   * The system of equations has no solution - the residual will be above zero.\n"
            "     - This may be caused by initial conditions not being fully specified, check the translation log.\n"
            "     - In some cases the event-logic can cause this.");
        put("   * Starting values are too far from the solution, see homotopy in the manual.\n"
            "     - In rare cases this could occur at events.");
    } else {
        put("   * The system of equations has no solution - the residual will be above zero.\n"
            "     - In some cases the event-logic can cause this.");
        put("   * Starting values are too far from the solution.\n"
            "     - In rare cases this could occur at events.");
    }
    put("   * The equations are too discontinuous for the nonlinear solver - the residual will have knees.\n"
        "     - Likely caused by over-using noEvent.");
    if (initialization)
        put("  Especially consider the first two items above when the nonlinear solver fails during "
            "initialization.");
    put("");
    put("  To get more information consider the options:");
    put("   * Simulation/Setup/Translation/Generate listing of translated Modelica code in dsmodel.mof");
    put("   * Simulation/Setup/Translation/List non-linear iteration variables");
    if (initialization)
        put("   * Simulation/Setup/Debug/Store variables after failed initialization\n"
            "     - If a failure to solve a nonlinear equation caused failed initialization.");
    put("   * The options under the group Simulation/Setup/Debug/Nonlinear solver diagnostics");
}

static void explainStop(const QarNLargs& system) {
    // Reached through reportOutcome, info is not 1 here, since that value means a solution.
    const int info = *system.info;
    if (info == 0) {
        put("  The nonlinear solver stopped due to:");
        put("   * Improper input parameters (wrong initialization)");
    } else if (info >= 2 && info <= 4) {
        put("  The nonlinear solver stopped since:");
        if (info == 2) {
            put("   * Number of calls to nonlinear solver QarNL has reached or exceeded");
            // The limit is worked out again here and not handed over, so it has to agree with the
            // solver's own. For n = 3 it is 800 with method 2 and 400 with others.
            unitPutTextInt(warning, "     the maximum allowed number of function calls=",
                           (system.method == 2 ? 200 : 100) * (system.n + 1));
        } else if (info == 3) {
            put(clocSprintf("   * The tolerance of %G is too small. No further improvement",
                            system.tolerance));
            put("     in the approximate solution is possible.");
        } else {
            put("   * Iteration is not making good progress.");
        }
    } else {
        put(clocSprintf("  Argument INFO = %d of solver QarNL is wrong.", info));
    }
    if (hasCounters(system)) {
        const int residuals = system.residualCounts[system.systemNumber - 1];
        const int jacobians = system.jacobianCounts[system.systemNumber - 1];
        if (residuals > 0)
            unitPutTextInt(warning, "  Accumulated number of residual calculations:", residuals);
        if (jacobians > 0)
            unitPutTextInt(warning, "  Accumulated number of symbolic Jacobian calculations:", jacobians);
    }
    put("");
}

// Whether the system looks singular, has no solution or only a bad start.
static void explainResidual(const QarNLargs& system, const double* R, double residual) {
    double smallest = DBL_MAX, largest = 0;
    // Row k of the packed upper triangle has n - k entries and starts with its diagonal element;
    // for n = 3 these lie at offsets 0, 3 and 5. Their extreme magnitudes give a cheap estimate of
    // the condition.
    for (int k = 0; R && k < system.n; k++) {
        smallest = std::min(smallest, std::abs(*R));
        largest = std::max(largest, std::abs(*R));
        R += system.n - k;
    }
    // Without R the loop does not run, largest stays 0 and smallest DBL_MAX, and no estimate is
    // printed. A diagonal of nothing but zeros also leaves largest at 0, which is why smallest is
    // tested too.
    const bool factored = largest > 0 || smallest == 0;
    if (smallest == 0)
        put("  The Jacobian is estimated to be singular.");
    else if (factored)
        put(clocSprintf("  Jacobian inverse norm estimate: %g\n  Condition number estimate: %g", 1 / smallest,
                        largest / smallest));

    if (residual < DBL_MAX)
        put(clocSprintf("  1-norm of the residual = %G", residual));
    else
        put("  Failed to evaluate any residual. Try to give better start-values.");

    const bool nearlySolved = residual < 0.001;
    // The negated test sends a NaN norm here as well. In the next branch a single unknown is
    // judged by size, because its smallest and largest are the same number and their ratio says
    // nothing. With more unknowns 1e-5 against 20 counts as nearly singular, as 1e6 * 1e-5 = 10 is
    // below 20.
    if (!(residual <= 1e6)) {
        put("  The residual is large, using better start values can be a solution.");
    } else if (factored && ((system.n == 1 && smallest < 0.01) || 1e6 * smallest < largest)) {
        put("  The estimates indicate that the Jacobian is close to singular, suggesting that there is no "
            "solution.");
        if (nearlySolved) put("   - Especially since the norm of the last residual vector is small.");
        if (nearlySolved && system.demandLevel != 0)
            put("   - Check if any variable has reached its physical limit.");
    } else if (nearlySolved) {
        put("  The residual is small, but it is not clear that it is close to a singular point.\n"
            "   - It could be that there are discontinuities (knees).");
    }
}

void QarNLfailReport(const QarNLargs& system, const double* R, int trace) {
    // Level 0 stands for initialization and changes the wording and the advice.
    const bool initialization = system.demandLevel == 0;
    put("\nERROR: Failed to solve nonlinear system using Newton solver.");
    put(clocSprintf(initialization ? "  During initialization at time: %.16G" : "  Time: %.16G",
                    system.time));
    if (system.tag) put(clocSprintf("  %.400s", system.tag));
    put("");
    // The long list of causes is printed once per flag, and later failures refer back to it. A
    // caller without a flag gets the list with each failure.
    if (system.firstFailureShown && *system.firstFailureShown) {
        put("  For debugging help refer to the first error message of this type.");
    } else {
        explainCauses(initialization);
        if (system.firstFailureShown) *system.firstFailureShown = 1;
    }
    put("");
    // This trace is the argument and not system.trace, so an entry can print the report and still
    // leave this paragraph out by passing 0.
    if (trace & (Trace::results | Trace::iterations | Trace::debug | Trace::solverSummary))
        explainStop(system);

    double residual = 0;
    for (int i = 0; i < system.n; i++) residual += std::abs(system.f[i]);
    if (*system.info > 0) explainResidual(system, R, residual);
    put("");
    put("  Last value of the solution:");
    QarNLprintValues(system.n, system.x, system.names, 4);
    // An infinite or NaN sum fails this comparison, and then f is not worth printing.
    if (residual < DBL_MAX) {
        put("  Last value of the residual:");
        unitPutVectorIndented(0, "", system.f, system.n, 4);
    }
    unitPutText(warning, " ");
}
