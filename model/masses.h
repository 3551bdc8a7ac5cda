#pragma once
#include "car.h"

// Every system gets its number in the registry, where its bodies enter.
void registerSystems(Car& car);

// First guesses of their motion.
void startBodies(Vehicle& vehicle);

// Where body and driver are, with what they weigh: every body enters its system, every system the whole car.
void weigh(Car& car);

// The axes that are drawn on each body.
void placeAxesOfBodies(Car& car);

// That no body on a shaft has a negative mass. The wheels check their own.
void checkMasses(const Car& car);
