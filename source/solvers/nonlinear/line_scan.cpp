/*
 * Tabulates the residuals along a line through the point where the solver failed. startScan makes
 * wa1 the first step and saves x and f in wa3 and wa4. After each evaluation scanPointEvaluated
 * prints a row, returns to the saved x and asks for a point on the other side, until endScan puts
 * x and f back. Between the calls wa1, wa3, wa4, fnorm and evaluations carry the state; wa2 is
 * scratch for the norm.
 */
#include "messages/log.h"
#include "messages/text_format.h"
#include "messages/unit_lines.h"
#include "solvers/nonlinear/linear_algebra.h"
#include "solvers/nonlinear/solve.h"
#include <algorithm>
#include <cmath>

namespace nonlinear {

// After a failure the residuals are evaluated on both sides of the last point, farther and farther away, and
// printed as a matrix. Here f holds unscaled residuals.

static double scaledNorm(const Solve& s) {
    for (int i = 0; i < s.n; i++) s.wa2[i] = s.rscale[i] * s.f[i];
    return residualNorm(s.n, s.wa2);
}

// A long row takes several lines.
static void printRow(const Solve& s, double alpha, double norm, const char* end) {
    std::string line = clocSprintf("{ %.16g, %.16g", alpha, norm);
    for (int i = 0; i < s.n; i++) {
        line += clocSprintf(", %.16g", s.f[i]);
        // Breaks follow i = 2, 7, 12, so the first line holds alpha, the norm and three residuals,
        // later full lines five residuals. With n = 3 the closing text gets a line of its own.
        if (i % 5 == 2) {
            simConsoleWrite(line);
            line.clear();
        }
    }
    simConsoleWrite(line + end);
}

static Phase evaluateNext(Solve& s) {
    for (int j = 0; j < s.n; j++) s.x[j] += s.wa1[j];
    return ask(s, Ask::scan);
}

Phase startScan(Solve& s, bool interrupted) {
    double* direction = s.wa1;
    for (int j = 0; j < s.n; j++) direction[j] *= 0.001;
    const double length = QarNLnorm(s.n, direction);
    // A direction of zero would keep every point at the start. The replacement follows the size of
    // the unknowns: x = 2 with nominal 1 gives a step of 0.003.
    if (!(length > 0 && std::isfinite(length)))
        for (int j = 0; j < s.n; j++) direction[j] = 0.001 * (std::abs(s.x[j]) + s.nominal(j));

    if (s.bracketed()) {
        simConsoleWrite("Had interval with sign-change and still failed");
        simConsoleWrite(clocSprintf("Interval: [%g %g]", s.bracketLow, s.bracketHigh));
    }
    unitLogVector("Search direction ", direction, s.n);
    for (const char* line :
         {"To investigate the properties of the function, you can plot the ",
          "function in the search direction by pasting the following ",
          "commands in the Qarela command window:", "  Amat={<...>};", "  plotArray(Amat[:,1],Amat[:,2],-1);",
          "The columns in Amat below are: {Line-search-alpha,scaled-residua-norm, residual[1] (unscaled), "
          "residual[2] (unscaled), ...}",
          "The search is done from the starting point in both direction along the search-direction, the "
          "line-search-alpha is 0 at the starting point.",
          "If the graph has discontinuities, local minima above zero,",
          " and/or knees that indicates the cause of the problem.", "", "Amat={"})
        simConsoleWrite(line);

    // After an interrupt the residuals of the point may be missing.
    s.evaluations = interrupted ? -1 : 0;
    if (!interrupted) {
        s.fnorm = scaledNorm(s);
        printRow(s, 0, s.fnorm, "},");
    }
    std::copy(s.x, s.x + s.n, s.wa3);
    std::copy(s.f, s.f + s.n, s.wa4);
    return evaluateNext(s);
}

Phase endScan(Solve& s) {
    std::copy(s.wa3, s.wa3 + s.n, s.x);
    std::copy(s.wa4, s.wa4 + s.n, s.f);
    return ask(s, 0);
}

Phase scanPointEvaluated(Solve& s) {
    const double norm = scaledNorm(s), distance = QarNLnorm(s.n, s.wa1);
    const int evaluated = ++s.evaluations;
    // Number 0 occurs only after an interrupt, where startScan had no norm to compare with; this
    // first point then supplies it.
    if (evaluated == 0) s.fnorm = norm;
    // A single unknown has to rise a thousandfold, more unknowns only by a tenth.
    const bool risen = norm >= 1.1 * s.fnorm && (s.n != 1 || norm >= 1000 * s.fnorm);
    const bool last = distance >= 1e100 || (risen && evaluated >= 20);
    printRow(s, evaluated % 2 ? -distance : distance, norm, last ? "}};" : "},");
    if (last) {
        simConsoleWrite("plotArray(Amat[:,1],Amat[:,2],-1);");
        simConsoleWrite("");
        return endScan(s);
    }
    std::copy(s.wa3, s.wa3 + s.n, s.x);
    // Offsets from the start run d, -1.1 d, 1.21 d, so the sides alternate and the distance grows
    // by a tenth each time.
    for (int j = 0; j < s.n; j++) s.wa1[j] *= -1.1;
    return evaluateNext(s);
}

}    // namespace nonlinear
