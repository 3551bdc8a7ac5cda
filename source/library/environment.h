#pragma once

// Environment, clock and process for model code. Paths have slashes here, so the wish to convert them changes
// nothing.

// The value is a temporary text, empty for a variable that does not exist.
void ModelicaInternal_getenvValue(const char* name, int convertToSlash, const char** value, int* exists);
struct EnvironmentValue {
    const char* value;
    int exists;
};
EnvironmentValue ModelicaInternal_getenv(const char* name, int convertToSlash);
void ModelicaInternal_setenv(const char* name, const char* value, int convertFromSlash);

void ModelicaInternal_getTime(int* ms, int* sec, int* min, int* hour, int* day, int* mon,
                              int* year);    // local
int ModelicaInternal_getpid();
