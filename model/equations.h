#pragma once
#include "car.h"
#include "dsmodel/sections.h"

// One pass over the car: what a call wants, from the parameters to the results.
void equationsOfCar(Car& car, ModelCallArguments& call);

// What a pass begins with, where the parameters are new and where a run starts.
void takeParameters(Car& car, ModelCallArguments& call);
void takeStartValues(Car& car, ModelCallArguments& call);
