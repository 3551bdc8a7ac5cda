#pragma once
#include <vector>

struct RPMMOSstate {};    // what lives between the calls, sized by the optimiser

// Minimises functions of X within bounds and under constraints. The caller evaluates F as MODE asks.
struct RPMMOSargs {
    std::vector<double> X, F, XL, XU, XSCALE;    // XSCALE empty: 1 for every variable
    std::vector<int> types;                      // of each function: 0 objective, 1 F <= 1, 2 F = 1
    double ACC = 1e-6, differenceStep = 0;       // 0: the default step
    int ITER = 100, gradientMethod = 1;          // 1 forward, other values central differences
    int MODE = 0, errorNumber = 0;               // errorNumber: of the last message
    RPMMOSstate state;
};
int RPMMOS(RPMMOSargs& problem);
