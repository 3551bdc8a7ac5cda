#pragma once
#include "integrators/core.h"

// Makes YP consistent by a step of implicit Euler from T, which may become shorter than H. IDID is stepTaken,
// with TN behind the step, or startDerivatives. False if the model failed for good.
bool RPDAZ3(CoreCall& call, const CoreCallbacks& model);
