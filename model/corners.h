#pragma once
#include "car.h"

// Steps that take linkage, brake and wheel of a corner, for the blocks of both sections. Corners have the
// numbers of their wheels: 1 is front left, 4 rear right.

void placeOnRoad(Car& car, int corner);    // once: the linkage near its guesses, then the contact point
void moveLinkage(Car& car, int corner);
void startBrake(Car& car, int corner);

// What the road, the air and the brake do to the wheel's carrier.
void loadCarrier(Car& car, int corner);

void showForces(Car& car, int corner);
