#pragma once
#include "solvers/sqp/sqp_core.h"
#include <string>

// What lives between the calls.
struct RPMMOSstate {
    std::vector<int> objectives, constraints;    // places in F; equalities come first
    SqpIteration iteration;

    // Differences: the variable that is moved, by how much, and from where; none while X itself is evaluated.
    static constexpr int none = -1;
    int variable = none;
    double difference = 0, centre = 0;
    SqpValues here, above;
    SqpGradients gradients;
};

// Minimises functions of X within bounds and under constraints; of several objectives the largest. The caller
// sets MODE to 0, evaluates F at X and calls again until MODE is 4. 1 asks for F at the first point of an
// iteration, 2 at a further one, 3 for a gradient. In the end ITER is the number of iterations, and F belongs
// to another point than X. An objective that is NaN or at least 1e100 marks a point that can't be evaluated.
struct RPMMOSargs {
    std::vector<double> X, F, XL, XU, XSCALE;    // XSCALE empty: 1 for every variable
    std::vector<int> types;                      // of each function: 0 objective, 1 F <= 1, 2 F = 1
    double ACC = 1e-6, differenceStep = 0;       // 0: the default step
    int ITER = 100, gradientMethod = 1;          // 1 forward, other values central differences
    int MODE = 0, errorNumber = 0;               // errorNumber: of the last message
    RPMMOSstate state;
};
int RPMMOS(RPMMOSargs& problem);    // 1 after a message

// Leaves the text of an error in the message buffer and its number in rpderrNumber. Returns 1.
int RPERRT(int number, const std::string& text, int& rpderrNumber);
