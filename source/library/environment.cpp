/*
 * Gives models access to environment variables, the local time and the process number. Results go
 * out through pointers or a small structure, and failures to copy or set a variable are raised as
 * model errors.
 */
#include "library/environment.h"
#include "dsmodel/model_error.h"
#include "library/temporary_text.h"
#include <cerrno>
#include <cstdlib>
#include <time.h>
#include <unistd.h>

void ModelicaInternal_getenvValue(const char* name, int, const char** value, int* exists) {
    // An unset variable gives empty text with *exists = 0, so a null *value can only mean that
    // memory ran out.
    const char* const found = std::getenv(name);
    *exists = found != nullptr;
    *value = temporaryTextOrNull(found ? found : "");
    if (!*value)
        ModelicaFormatError("Not enough memory to allocate string for copying environment variable \"%s\".\n",
                            name);
}
EnvironmentValue ModelicaInternal_getenv(const char* name, int convertToSlash) {
    const Running function("ModelicaInternal_getenv");
    EnvironmentValue result;
    ModelicaInternal_getenvValue(name, convertToSlash, &result.value, &result.exists);
    return result;
}
void ModelicaInternal_setenv(const char* name, const char* value, int) {
    // The 1 replaces a value that is already set.
    if (setenv(name, value, 1) != 0)
        ModelicaFormatError("Not possible to set environment variable:\n%s", std::strerror(errno));
}

void ModelicaInternal_getTime(int* ms, int* sec, int* min, int* hour, int* day, int* mon, int* year) {
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    tm local{};
    // tm counts months from 0 and years from 1900, hence the corrections below: 0 and 100 become 1
    // and 2000.
    localtime_r(&now.tv_sec, &local);
    *ms = int(now.tv_nsec / 1'000'000);
    *sec = local.tm_sec;
    *min = local.tm_min;
    *hour = local.tm_hour;
    *day = local.tm_mday;
    *mon = local.tm_mon + 1;
    *year = local.tm_year + 1900;
}
int ModelicaInternal_getpid() { return getpid(); }
