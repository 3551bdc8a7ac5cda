#pragma once
#include "integrators/core.h"

// The matrix I - H EL0 J of the corrector, J the Jacobian of the derivatives at TN, where SAVF holds them.
enum class MatrixResult { ready, singular, failed };
MatrixResult formIterationMatrix(CoreCall& call, const CoreCallbacks& model);

// Its size, with that of its pivots.
void resizeIterationMatrix(CoreCall& call);

// The solution replaces b.
void solveWithIterationMatrix(const CoreCall& call, double* b);
