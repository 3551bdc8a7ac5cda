#pragma once
#include "initial/initial_problem.h"

// Brings all variables as near as possible to their desired values, with the residue equations as
// constraints.
IvpOutcome ivpSolveByOptimization(IvpData&);
