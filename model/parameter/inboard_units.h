#pragma once
#include "inboard/inboard_suspension.h"
#include "model_call.h"

// The parameters of a damper, a spring or the anti-roll bar's torsion. Each has two tables in the middle.
void damperParameters(Damper& damper, ModelCallArguments& call);
void springParameters(Spring& spring, ModelCallArguments& call);
void torsionParameters(TorsionSpring& spring, ModelCallArguments& call);

// Those of an axle are spread over three blocks: the mounts with the left damper, what lies between, the
// right spring.
void leftDamperParameters(InboardSuspension& suspension, ModelCallArguments& call);
void middleParameters(InboardSuspension& suspension, ModelCallArguments& call);
