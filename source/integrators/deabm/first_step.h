#pragma once
#include "integrators/core.h"

// A first step for order 1, from a look at the derivatives around the start. False if the model fails.
bool findFirstAdamsStep(CoreCall& call, const CoreCallbacks& model);
