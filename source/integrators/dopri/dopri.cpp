#include "integrators/methods.h"

int RPDOL1(CoreCall& call, const CoreCallbacks&) { return methodMissing(call, "DOPRI5"); }
int RPDOM1(CoreCall& call, const CoreCallbacks&) { return methodMissing(call, "DOPRI8"); }
