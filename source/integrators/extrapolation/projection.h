#pragma once
#include "integrators/core.h"

enum class Projection { done, noConvergence, singular, modelFailed };

// Moves the states in y onto the constraints and invariants at t, and prepares the matrices of the next
// steps.
Projection MEXX_matrix(CoreCall& call, const CoreCallbacks& model, double t, std::vector<double>& y);
