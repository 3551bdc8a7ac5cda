#pragma once
#include "integrators/methods.h"
#include <string>

int integMethodByName(std::string name);    // its number; 0 if the name, or its beginning, leads to none

// Of the current run
void integMethodDefault();       // the method for its model becomes the Algorithm
void integMethodInfo();          // all options and limits of the integrator, from the settings
void integMethodRestart();       // it begins anew
void integMethodStatistics();    // notes the performance indicators
