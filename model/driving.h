#pragma once
#include "car.h"
#include "model_call.h"

// The driver and the car in his hands. Steps that return false have failed the call: leave the pass.

// With the parameters: from his gear over the place of the lever to the ratio.
void selectGear(Car& car, ModelCallArguments& call);

// He looks at the road and at his speed, steers, accelerates and brakes. At the start hands and feet stand
// where he wants them.
bool startDriving(Car& car, ModelCallArguments& call);
bool startThrottleShare(Car& car, ModelCallArguments& call);    // behind the accelerations
bool drive(Car& car, ModelCallArguments& call);

void moveHandsAndFeet(Car& car);    // rates of his states
bool followRoad(Car& car, ModelCallArguments& call);
