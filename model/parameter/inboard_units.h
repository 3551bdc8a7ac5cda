#pragma once
#include "inboard/inboard_suspension.h"
#include "model_call.h"

// The parameters of a damper, a spring or the anti-roll bar's torsion. Each has two tables in the middle.
void damperParameters(Damper& damper, ModelCallArguments& call);
void springParameters(Spring& spring, ModelCallArguments& call);
void torsionParameters(TorsionSpring& spring, ModelCallArguments& call);
