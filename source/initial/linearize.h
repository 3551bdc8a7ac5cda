#pragma once
#include "experiment/sim_input.h"

// The linear model xd = A x + B u, y = C x + D u around a point.
struct AlinearSystem {
    int nx = 0, nu = 0, ny = 0;
    std::vector<std::string> xuyName;    // states, inputs, outputs
    std::vector<double> ABCD;            // [A B; C D], column by column
};

// How far a variable moves for a difference quotient: half the step to each side, or the step to one side.
struct Perturbation {
    bool central;
    double step;
};
Perturbation linPerturbStep(const InitialVariable&, double relativeStep);

// Linearizes the current instance's model, once it has started, at the states and inputs of the experiment.
// Results: 0, or 1 after a message.
int linLinearize(const SimInput&, AlinearSystem&);
int linWriteFile(const std::string& path, bool binary, const AlinearSystem&, const std::string& description);
