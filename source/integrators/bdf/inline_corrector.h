#pragma once
#include "integrators/bdf/matrix_age.h"
#include "visit_fields.h"
#include <functional>
#include <vector>

enum class Evaluation;

// A step of IDASSL for a model that solves it within its own equations. Each of the leading `count` unknowns
// is A + CJ times its derivative.
struct InlineCorrector {
    enum Status { solved, slow, singular, failed };

    // For the model.
    int NEQ = 0, count = 0, maxIterations = 4;
    double H = 0, ALPHAS = 0, CJ = 0;
    std::vector<double> A, WT;

    // From the model. JCALC, CJOLD (CJ of its matrix) and S come back with the next step.
    MatrixAge JCALC = MatrixAge::due;
    double CJOLD = 0, S = 100;
    Status status = solved;
    std::vector<double> error;    // of the predicted unknowns; where it stays 0, their change is taken

    // Work space of inlineNewtonSolve.
    std::vector<double> matrix, F, changed;
    std::vector<int> pivots;
};

void visitFields(InlineCorrector& c, auto&& visitor) {
    visitEach(c, visitor, c.NEQ, c.count, c.maxIterations, c.H, c.ALPHAS, c.CJ, c.A, c.WT, c.JCALC, c.CJOLD,
              c.S, c.status, c.error, c.matrix, c.F, c.changed, c.pivots);
}

void resizeInlineCorrector(InlineCorrector& corrector, int NEQ, int count);

// An unknown of the model's equations: a component of Y, or the derivative of one.
struct InlineUnknown {
    int component;
    bool derivative;
};

struct InlineSolution {
    bool converged;
    int iterations, matrices;
};

// Solves F(X) = 0 for a model within its RESI, by Newton's method; there are at most NEQ unknowns.
InlineSolution inlineNewtonSolve(InlineCorrector& corrector, const std::vector<InlineUnknown>& unknowns,
                                 double* X,
                                 const std::function<Evaluation(const double* X, double* F)>& residuals);
