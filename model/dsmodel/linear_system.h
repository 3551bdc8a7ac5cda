#pragma once
#include "dsmodel/nonlinear_system.h"

// Cramer's rule for A x = b. False: the equations are near to singular ones, or the solution is no number.
bool solveRegular(const double* A, std::array<double, 3>& b);

// Three linear equations A x = b, such as those for the rates of what a nonlinear system has found. A system
// that leaves some unknowns open gets the solution nearest to their last accepted values, in the
// initialization the smallest one.
class LinearSystem {
public:
    LinearSystem(const SystemNumbers& numbers, const std::vector<Real*>& unknowns)
        : numbers(numbers), unknowns(unknowns, numbers.solvedAt()) {}

    // A has one column for each unknown. False: the call fails, leave the pass.
    bool solve(ModelCallArguments& call, const double* A, std::array<double, 3> b);

private:
    const SystemNumbers numbers;
    Unknowns unknowns;
};
