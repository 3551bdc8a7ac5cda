/*
 * Passes a call to the entry that integMethodProperties gives for its method.
 */
#include "integrators/core.h"
#include "integrators/methods.h"

int callCore(CoreCall& call, const CoreCallbacks& model) {
    return integMethodProperties(call.method).entry(call, model);
}
