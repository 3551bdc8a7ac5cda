#pragma once
#include "integrators/core.h"

enum class AdamsStep { accepted, tooSmall, modelFailed };

// Room for the differences of all orders, and the first of them: the derivatives.
void startAdamsSteps(CoreCall& call);

// Goes on from X by H, or less if the error is too large, and chooses order and size of the next step.
AdamsStep takeAdamsStep(CoreCall& call, const CoreCallbacks& model);

// The solution at t, in or just behind the last step.
void interpolateAdams(const CoreCall& call, double t, double* y);

// Derivatives at (t, y); counted.
bool evaluateAdams(CoreCall& call, const CoreCallbacks& model, double t, const std::vector<double>& y,
                   std::vector<double>& yp);
