#pragma once
// Arrays and texts of model code.
#include "matrixop/array_when.h"
#include "matrixop/external_utilities.h"
#include "matrixop/integer_algebra.h"
#include "matrixop/integer_arrays.h"
#include "matrixop/matrix_access.h"
#include "matrixop/real_algebra.h"
#include "matrixop/real_arrays.h"
#include "matrixop/string_arrays.h"
#include "matrixop/strings.h"
