#pragma once
#include "model_call.h"
#include "solvers/nonlinear/qarnl.h"

namespace nonlinear {

// What comes next in a solve. A phase does its part and returns the one that follows.
enum class Phase {
    callersTurn,    // the mode word says what the caller evaluates, or 0 at the end
    start,
    pointEvaluated,    // f belongs to x, and a Jacobian is needed
    differences,       // the Jacobian is formed column by column
    jacobianReady,
    jacobianAccepted,    // the solve goes on from the point of this Jacobian
    step,
    stepJudged,
};

// What the mode word asks for. A caller who cannot evaluate it adds `failed`.
namespace Ask {
enum {
    residuals = 1,
    jacobian = 2,
    difference = 3,
    trial = 4,
    scan = 5,
    search = 6,
    limitedTrial = 10,    // plus the number of steps that are left
    perturbed = 88,
    failed = 100
};
}

// The caller's system, and by name what lies in his arrays between the calls. Until a solve ends, f holds
// scaled residuals from the Jacobian's scaling on.
struct Solve {
    const QarNLargs& system;
    int* pivots;
    double acceptable, strict;    // tolerances: before the solver gives up, and at any time

    int &mode = *system.mode, &info = *system.info;
    const int n = system.n;
    double *x = system.x, *f = system.f, *jac = system.jac;

    double* work = system.work;
    double &actred = work[0], &delta = work[1], &fnorm = work[2], &fnorm1 = work[3], &pnorm = work[4];
    double &prered = work[5], &ratio = work[6];
    double &unshifted = work[10], &shift = work[11], &relativeShift = work[12];
    double &perturbFactor = work[14], &perturbStep = work[15], &perturbRefNorm = work[16];
    double &bracketLow = work[17], &bracketHigh = work[18];

    double *diag = work + 20, *qtf = diag + n;
    double* wa1 = qtf + n;    // the step
    double* wa2 = wa1 + n;    // the trial point
    double* wa3 = wa2 + n;    // the point that it started from
    double* wa4 = wa3 + n;    // residuals of the other of these two points
    double *rscale = wa4 + n, *R = rscale + n;

    int* iwork = system.iwork;
    int &evaluations = iwork[0], &jacobians = iwork[1], &iter = iwork[3], &stepsLeft = iwork[7];
    int &ncfail = iwork[8], &ncsuc = iwork[9], &nslow1 = iwork[10], &nslow2 = iwork[11];
    int &differenceOutcome = iwork[12], &firstFromCaller = iwork[13], &fresh = iwork[14], &sing = iwork[15];
    int &column = iwork[16], &side = iwork[17], &perturbIndex = iwork[18];
    int &bracketBits = iwork[19], &keepJacobian = iwork[19];    // for one unknown, and for more

    bool traced(int bit) const { return system.trace & bit; }
    bool debug() const { return traced(Trace::debug); }
    bool debugIterations() const { return debug() && traced(Trace::iterations); }
    double nominal(int j) const { return system.nominals ? system.nominals[j] : 1; }
    bool bracketed() const { return n == 1 && (bracketBits & 3) == 3; }
};

enum { noPerturbation = 0, perturbationGivenUp = -1 };    // of perturbIndex; else the number of the unknown
enum { noProgress = 5 };                                  // of info inside the solver

void QarNLcore(Solve& s);

// Shared steps
Phase ask(Solve& s, int mode);
Phase finish(Solve& s, int info);    // with unscaled residuals
void scaleResiduals(Solve& s);       // and take their norm
void unscaleResiduals(Solve& s);
double residualNorm(int n, const double* f);
Phase startDifferences(Solve& s);
void debugLine(const char* text, double value);

// Jacobian by differences: the core asks for residuals as long as it says so.
enum class Difference { finished, evaluate, failed };
Difference QarNLnumJac(Solve& s);

// Recovery: singular Jacobian
Phase perturbUnknown(Solve& s);
Phase halvePerturbation(Solve& s);
Phase judgePerturbedPoint(Solve& s, bool failed);
Phase recoverPoint(Solve& s);

// Recovery: one unknown
void updateBracket(Solve& s);
double insideBracket(Solve& s, double x);
void judgeBisection(Solve& s);
bool slopeChangedSign(Solve& s);
Phase startSearch(Solve& s);
Phase searchPointEvaluated(Solve& s, bool failed);

// The residuals along the last step, as a table to plot
Phase startScan(Solve& s, bool interrupted);
Phase scanPointEvaluated(Solve& s);
Phase endScan(Solve& s);

}    // namespace nonlinear
