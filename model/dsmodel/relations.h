#pragma once
#include "variables/variables.h"

// The truth of a numbered relation. Between events it stays as it is.
inline bool greater(int /*relation*/, const Real& left, double right) { return left > right; }
