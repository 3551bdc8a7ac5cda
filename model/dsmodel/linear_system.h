#pragma once
#include "dsmodel/nonlinear_system.h"

// Three linear equations A x = b, such as those for the rates of what a nonlinear system has found. The model
// keeps a history of the unknowns: a system that leaves some open gets the solution nearest to the last
// accepted values, in the initialization the smallest one.
class LinearSystem {
public:
    LinearSystem(const SystemNumbers& numbers, const std::vector<Real*>& unknowns)
        : numbers(numbers), unknowns(unknowns) {}

    // A has one column for each unknown. False: the call fails, leave the pass.
    bool solve(ModelCallArguments& call, const double* A, std::array<double, 3> b);

private:
    const SystemNumbers numbers;
    Unknowns unknowns;
};
