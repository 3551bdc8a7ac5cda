#pragma once
#include "integrators/core.h"

// A step shorter than this is no step.
double smallestStep(const CoreCall& call);

// Takes a step, with as many attempts as it needs. IDID is stepTaken, or tells why there is none; Y and YP
// are then those at TN. False if the model failed for good.
bool RPDAZ5(CoreCall& call, const CoreCallbacks& model);
