#pragma once
#include "integrators/core.h"

// After a step of LSODAR with the error DSM: takes the other kind of formulas if they promise much longer
// steps. True if it did.
bool switchFormulas(CoreCall& call, double DSM, double PNORM);

// The change of step size that makes an error of this norm tolerable, if it grows with the given power.
double stepRatio(double safety, double error, int power);
