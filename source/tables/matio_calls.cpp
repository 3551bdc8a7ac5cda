/*
 * Finds functions of the MATIO_NAME library by name, loading it once, at the first call.
 */
#include "tables/matio_calls.h"
#include "dsmodel/model_error.h"
#include <dlfcn.h>

void* matio::find(const char* name) {
    static void* const library = dlopen(MATIO_NAME, RTLD_LAZY);
    if (!library) modelError("Not possible to load " MATIO_NAME ", which files of MATLAB need.\n");
    return dlsym(library, name);
}
