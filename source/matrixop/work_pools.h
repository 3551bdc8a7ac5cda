#pragma once
#include "array_records.h"

// Pools whose contents stay until the program ends.
double* RealbufferNonAlloc(long long n);
int* IntegerbufferNonAlloc(long long n);
int* SizebufferNonAlloc(long long n);
const char** StringbufferNonAlloc(long long n);
