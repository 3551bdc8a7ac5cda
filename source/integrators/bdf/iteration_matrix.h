#pragma once
#include "integrators/bdf/bdf_result.h"
#include "integrators/core.h"

// Puts the residuals at TN, Y and YP into DELTA.
BdfResult evaluateResiduals(CoreCall& call, const CoreCallbacks& model, Purpose purpose, double* DELTA);

// The number of residuals, and how many of them hold -YP.
int residualCount(const CoreCall& call);
int derivativeRows(const CoreCall& call);

// Space for the matrix dG/dY + CJ dG/dYP and its factors.
void resizeMatrix(CoreCall& call);

// Column i of the matrix, by differences to the residuals in DELTA.
BdfResult differenceColumn(CoreCall& call, const CoreCallbacks& model, int i, double* column);

// Forms and factors the matrix, where DELTA holds the residuals.
BdfResult RPDAZ8(CoreCall& call, const CoreCallbacks& model);

// The solution replaces DELTA.
void RPDA_solve(CoreCall& call);
