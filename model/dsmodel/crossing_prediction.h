#pragma once
#include "model_call.h"

// Integrators with a fixed step cannot search for a crossing. After a completed call this predicts the next
// one: DUSER.stepFactor shortens the step that leads there, and lengthens the one after it, so that
// both together make two steps. The first `scaledCount` derivatives take the factor too, for an integrator
// that knows nothing of it.
void modelCrossingPredict(ModelCallArguments& call, int scaledCount);
