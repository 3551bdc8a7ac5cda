#pragma once
#include "integrators/core.h"

enum class StepResult { accepted, errorTests, corrector, modelFailed };

// Takes one step, with as many attempts as it needs. Unless it is accepted, the history stays at TN.
StepResult takeNordsieckStep(CoreCall& call, const CoreCallbacks& model);
