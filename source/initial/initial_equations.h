#pragma once
#include "initial/initial_problem.h"

// Solves for as many tuners as there are residue equations.
IvpOutcome ivpSolveByNonlinear(IvpData&);
