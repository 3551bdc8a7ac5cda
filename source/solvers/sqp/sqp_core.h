#pragma once
#include "solvers/sqp/least_squares.h"

// An objective f, and constraints c: the first ones are to be zero, the others not negative.
struct SqpValues {
    double f = 0;
    std::vector<double> c;
};
struct SqpGradients {
    std::vector<double> f;
    std::vector<std::vector<double>> c;
};

enum class SqpPhase { start, trial, gradients, ended };    // what the core waits for

struct SqpIteration {
    SqpPhase phase = SqpPhase::start;
    SqpError error = SqpError::none;
    double ACC = 0;
    int limit = 0, equalities = 0;
    std::vector<double> lower, upper;

    // The point that the step starts from.
    std::vector<double> x;
    SqpValues values;
    SqpGradients gradients;
    LdlFactors B;    // approximates the second derivatives of the Lagrangian
    std::vector<double> multipliers;
    bool wasReset = false;

    // The search along the step. The merit is f with the weighted violations of the constraints.
    std::vector<double> step, weights;
    double merit = 0, slope = 0;
    int trials = 0;
};

// Takes the values at X, and the gradients unless it waits for a trial, and moves X on. ITER counts.
void sqpCore(SqpIteration& iteration, std::vector<double>& X, const SqpValues& values,
             const SqpGradients& gradients, int& ITER);
