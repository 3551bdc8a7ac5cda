#pragma once
#include "integrators/core.h"

// After a step of LSODAR with the error DSM: takes the other kind of formulas if they promise much longer
// steps. True if it did.
bool switchFormulas(CoreCall& call, double DSM, double PNORM);

// By how much a step may change if its error norm shall become tolerable: a safety factor and an order more
// than the error has.
double stepRatio(double safety, double error, int power);
