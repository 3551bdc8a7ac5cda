#pragma once
#include "integrators/input_checks.h"

// Why an interval cannot be started.
InputFault startFault(const CoreCall& call);

// Sets up formulas, history and first step at T. False if the model fails; a fault may show up on the way.
bool startHistory(CoreCall& call, const CoreCallbacks& model, InputFault& fault);
