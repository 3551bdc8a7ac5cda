#pragma once
#include "car.h"
#include "model_call.h"

// The driver looks at the road and at his speed, steers, accelerates and brakes. At the start hands and feet
// stand where he wants them.
void startDriving(Car& car, ModelCallArguments& call);
void drive(Car& car, ModelCallArguments& call);
