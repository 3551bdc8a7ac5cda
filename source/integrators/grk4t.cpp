#include "integrators/methods.h"

int RPDOR1(CoreCall& call, const CoreCallbacks&) { return methodMissing(call, "GRK4T"); }
