/*
 * Hands a call for ODASSL to methodMissing, without using the callbacks.
 */
#include "integrators/methods.h"

int RPDAB1_odassl(CoreCall& call, const CoreCallbacks&) { return methodMissing(call, "ODASSL"); }
