#pragma once
#include "integrators/core.h"
#include <cfloat>

// The rounding unit in all tests of tolerances and step sizes; larger than that of a double.
inline constexpr double UROUND = 1e-14;

// RTOL |Y| + ATOL for each unknown. Returns the first one without a positive weight, or -1.
int errorWeights(const CoreCall& call, const double* Y, double* weights);

// Norms of v after each element was multiplied by its w.
double rmsNorm(int n, const double* v, const double* w);
double maxNorm(int n, const double* v, const double* w);

// A norm with an element that is no number is the largest one, so that no test accepts it.
inline double boundedNorm(double norm) { return norm <= DBL_MAX ? norm : DBL_MAX; }
