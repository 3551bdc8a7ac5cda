#pragma once
#include "integrators/bdf/inline_corrector.h"
#include "integrators/bdf/matrix_age.h"
#include "integrators/roots_state.h"
#include "visit_fields.h"
#include <vector>

// What DASSL, IDASSL and ODASSL keep between calls.
struct BdfState {
    // The history: column 0 holds the solution at TN, column j its scaled divided differences of order j.
    std::vector<double> PHI;
    double TN = 0;

    double H = 0;    // size and order of the next step
    int K = 1, MXORD = 5;
    bool IPHASE = false;    // they follow the errors; before, both grow with each step
    double HOLD = 0;        // size and order of the last step
    int KOLD = 0;
    int NS = 0;    // steps in a row with the same size and order

    // Coefficients of the step; PSI[j] is the time that its last j + 1 steps take.
    std::vector<double> ALPHA, BETA, GAMMA, PSI, SIGMA;

    // Corrector.
    double CJ = 0, CJOLD = 0;    // slope of YP over Y, now and in the matrix
    double S = 100;              // the way left to go, in units of the last change
    MatrixAge JCALC = MatrixAge::due;
    int NSF = 0;                         // singular matrices in a row
    std::vector<double> WT, DELTA, E;    // weights; residuals, then the change; sum of the changes
    std::vector<double> WM;              // the matrix; ODASSL: below it the rows of the constraints
    std::vector<double> savedY, savedYP;
    std::vector<int> pivots;

    // ODASSL: scale of each row; how the unknowns yield to each constraint, and each constraint to them.
    std::vector<double> SCALE, yielding, SCHUR;
    std::vector<int> constraintPivots;

    // DASSL: first-order steps that were solved, and those whose iterations diverged. Where these are many,
    // the steps grow slowly.
    int firstOrderSteps = 0, firstOrderDivergences = 0;
    bool firstOrderDamped = false;

    InlineCorrector inlineCorrector;
    int stepsBefore = 0;    // until this call
    RootSearch roots;
};

void visitFields(BdfState& s, auto&& visitor) {
    visitEach(s, visitor, s.PHI, s.TN, s.H, s.K, s.MXORD, s.IPHASE, s.HOLD, s.KOLD, s.NS, s.ALPHA, s.BETA,
              s.GAMMA, s.PSI, s.SIGMA, s.CJ, s.CJOLD, s.S, s.JCALC, s.NSF, s.WT, s.DELTA, s.E, s.WM, s.savedY,
              s.savedYP, s.pivots, s.SCALE, s.yielding, s.SCHUR, s.constraintPivots, s.firstOrderSteps,
              s.firstOrderDivergences, s.firstOrderDamped, s.inlineCorrector, s.stepsBefore, s.roots);
}
