#pragma once
#include "car.h"
#include "model_call.h"

// Steps of the driver that take the car, for the blocks of both sections. Those that return false have failed
// the call: leave the block.

void readDriverTables(Car& car);    // their limits

// Initialization: hands and feet stand where he wants them.
void startDriver(Car& car);
bool startSteering(Car& car, ModelCallArguments& call);
void startPedals(Car& car);
bool startThrottleShare(Car& car, ModelCallArguments& call);

// Simulation: he looks at the road and at his speed.
bool steer(Car& car, ModelCallArguments& call);
void accelerateAndBrake(Car& car, ModelCallArguments& call);
void checkDriver(Car& car, ModelCallArguments& call);

// Rates of his states.
void moveClutchAndSpeedControl(Car& car);
void moveBrakeAndHeadingControl(Car& car);

// What is only shown.
bool followRoad(Car& car, ModelCallArguments& call);
void engageGear(Car& car, ModelCallArguments& call);
