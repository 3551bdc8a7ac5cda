#pragma once
#include "integrators/core.h"

// LSODAR chooses between the Adams and the BDF formulas, LSODE keeps to one kind.
inline bool choosesFormulas(const CoreCall& call) { return call.method == 4; }

// Norm of v in units of the tolerances: of the largest element for LSODAR, of the mean one for LSODE.
double nordsieckNorm(const CoreCall& call, const double* v);

enum class StepResult { accepted, errorTests, corrector, modelFailed };

// Takes one step, with as many attempts as it needs. Unless it is accepted, the history stays at TN.
StepResult takeNordsieckStep(CoreCall& call, const CoreCallbacks& model);
