/*
 * Hands calls for LSODE to methodMissing; link either this or nordsieck.cpp.
 */
#include "integrators/methods.h"

int RPDOB1(CoreCall& call, const CoreCallbacks&) { return methodMissing(call, "LSODE"); }
