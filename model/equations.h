#pragma once
#include "car.h"
#include "dsmodel/sections.h"

// One pass over the car.
void equationsOfCar(Car& car, ModelCallArguments& call);

// What it begins with, when the parameters are new and at the start.
void takeParameters(Car& car, ModelCallArguments& call);
void takeStartValues(Car& car, ModelCallArguments& call);
