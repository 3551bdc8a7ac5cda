/*
 * Hands calls for LSODAR to methodMissing; link either this or nordsieck.cpp.
 */
#include "integrators/methods.h"

int RPDOC1(CoreCall& call, const CoreCallbacks&) { return methodMissing(call, "LSODAR"); }
