#pragma once
#include "integrators/core.h"

// Sets up step size, consistent derivatives and history at T. IDID is stepTaken, or tells why there is no
// start. False if the model failed for good.
bool startBdf(CoreCall& call, const CoreCallbacks& model);
