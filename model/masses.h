#pragma once
#include "car.h"

// Where body and driver are, with what they weigh: every body enters its system, every system the whole car.
void weigh(Car& car);

// The axes that are drawn on each body.
void placeAxesOfBodies(Car& car);

// That no body on a shaft has a negative mass. The wheels check their own.
void checkMasses(const Car& car);
