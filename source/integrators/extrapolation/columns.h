#pragma once
#include "integrators/core.h"

inline constexpr int substeps[] = {0, 2, 4, 6, 8, 10, 12, 16, 20, 24, 32, 40, 48};    // of each column

// What a column has cost, with those before it.
constexpr int columnWork(int j) { return j == 1 ? 6 : columnWork(j - 1) + substeps[j]; }

enum class ColumnResult { done, rejected, modelFailed };

// Goes on from T by H in the substeps of column j and extrapolates with the columns before. The first row of
// the tableau becomes the best result, ERR its error. A rejected column has shortened H.
ColumnResult MEXX_column(CoreCall& call, const CoreCallbacks& model, int j);

// The derivatives of the states; counted.
bool MEXX_slopes(CoreCall& call, const CoreCallbacks& model, double t, const double* y, double* f);

// Root of the mean square of the states in v, in units of their tolerances.
double MEXX_norm(const CoreCall& call, const double* v);

// ATOL / RTOL: below this size of a state its absolute tolerance counts.
double smallState(const CoreCall& call, int i);
