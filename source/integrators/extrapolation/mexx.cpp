#include "integrators/methods.h"

int MEXX_entry(CoreCall& call, const CoreCallbacks&) { return methodMissing(call, "MEXX"); }
