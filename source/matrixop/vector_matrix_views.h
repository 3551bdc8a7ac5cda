#pragma once
#include "matrixop/array_operations.h"

// An array seen as a vector or a matrix. They stand apart, since the car's variables have types of these
// names.
inline constexpr auto& RealVector = arrays::vector<double>;
inline constexpr auto& RealMatrix = arrays::matrix<double>;
inline constexpr auto& IntegerVector = arrays::vector<int>;
inline constexpr auto& IntegerMatrix = arrays::matrix<int>;
inline constexpr auto& StringVector = arrays::vector<const char*>;
inline constexpr auto& StringMatrix = arrays::matrix<const char*>;
