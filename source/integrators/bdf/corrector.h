#pragma once
#include "integrators/bdf/bdf_result.h"
#include "integrators/core.h"

// Finds the unknowns at the end of a step from the predicted ones, with the sum of all changes in E.
BdfResult correctStep(CoreCall& call, const CoreCallbacks& model);
