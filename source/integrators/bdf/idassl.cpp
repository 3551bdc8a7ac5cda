/*
 * Returns the answer of methodMissing for an inline IDASSL call.
 */
#include "integrators/methods.h"

int RPDAA1_inline(CoreCall& call, const CoreCallbacks&) { return methodMissing(call, "IDASSL"); }
