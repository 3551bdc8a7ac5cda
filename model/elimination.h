#pragma once
#include <span>

// Linear equations that are mostly zeros, n of them. Their order keeps it so: the first gives the first
// unknown, and so on.

// Factors replace the matrix, whose columns stand one after the other. False: it is too near to a singular
// one.
bool eliminate(std::span<double> matrix, int n);

// The unknowns replace the right side.
void solveEliminated(std::span<const double> factors, std::span<double> b);
