#pragma once
#include <functional>

// What the program adds to the solvers; empty until it does.
struct SolverHooks {
    std::function<int(int evaluations, int n, const double* x, const char* const* names)> interrupt;
    std::function<void(int capacity, int system, const char* tag)> solved;
};
SolverHooks& solverHooks();
