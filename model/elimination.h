#pragma once
#include <span>

// Linear equations that are mostly zeros, solved in a given order that keeps them so.
struct Pivot {
    int row, column;    // of the equation, and of the unknown that it gives
};

// The columns of the matrix stand one after the other. False: the equations are too near to singular ones.
bool eliminate(std::span<const Pivot> order, std::span<const double> matrix, std::span<double> factors);

// x gets the unknowns for the right side b, which is lost.
void solveEliminated(std::span<const Pivot> order, std::span<const double> factors, std::span<double> b,
                     std::span<double> x);
