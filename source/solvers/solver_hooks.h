#pragma once
#include <functional>

// What the program adds to the solvers; empty until it does.
struct SolverHooks {
    // Whether the user stops the solve, to see what it is at.
    std::function<int(int evaluations, int n, const double* x, const char* const* names)> interrupt;
    // After a solve, for the summary of the run.
    std::function<void(int capacity, int system, const char* tag)> solved;
};
inline SolverHooks& solverHooks() {
    static SolverHooks hooks;
    return hooks;
}
