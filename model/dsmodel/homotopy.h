#pragma once
#include "model_call.h"

// A model whose initial equations cannot be solved as they are starts from simplified ones and is led to the
// actual ones in steps. Called after each try of the first pass; true: the homotopy wants another one.
bool continueHomotopy(ModelCallArguments& call);

// A mixture of both, by the progress of the homotopy.
double modelHomotopy(double actual, double simplified, ModelInstance& instance);
