/*
 * Answers a DASSL call with what methodMissing returns, without touching BdfState.
 */
#include "integrators/methods.h"

int RPDAB1(CoreCall& call, const CoreCallbacks&) { return methodMissing(call, "DASSL"); }
