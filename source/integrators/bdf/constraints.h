#pragma once
#include "integrators/bdf/bdf_result.h"
#include "integrators/core.h"

// ODASSL has more residuals than unknowns. The first NEQ are solved as by DASSL; the rest, the constraints C,
// are met by each iteration.

void resizeConstraints(CoreCall& call);

// Forms and factors the matrix A of the unknowns and that of the constraints, C A^-1 C'.
BdfResult RPDAC4(CoreCall& call, const CoreCallbacks& model);

// Replaces the first NEQ elements of DELTA by the change of the unknowns.
void solveWithConstraints(CoreCall& call);
