#include "integrators/methods.h"

int RPDOA1(CoreCall& call, const CoreCallbacks&) { return methodMissing(call, "DEABM"); }
