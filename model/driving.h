#pragma once
#include "car.h"
#include "model_call.h"

// The driver and the car in his hands.

// With the parameters: from his gear over the place of the lever to the ratio.
void selectGear(Car& car, ModelCallArguments& call);

// He looks at the road and at his speed, steers, accelerates and brakes. At the start hands and feet stand
// where he wants them.
void startDriving(Car& car, ModelCallArguments& call);
void startThrottleShare(Car& car, ModelCallArguments& call);    // behind the accelerations
void drive(Car& car, ModelCallArguments& call);

void moveHandsAndFeet(Car& car);    // rates of his states
void followRoad(Car& car, ModelCallArguments& call);
