#pragma once
#include "model_description.h"
#include <vector>

// Where a variable has its value in the vectors of a call.
struct VariablePlace {
    enum Vector { DP = 1, X, F, Y, U, W } vector = W;    // numbered as the kinds of the records
    int index = 0;
    double sign = 1;
};
inline double& elementAt(const ModelCallArguments& call, const VariablePlace& place) {
    double* const vectors[] = {nullptr, call.DP, call.X, call.F, call.Y, call.U, call.W};
    return vectors[place.vector][place.index];
}
double valueAt(const ModelCallArguments& call, const VariablePlace& place);

// A model that is ready to run, with the places of what the runtime remembers.
struct ModelInUse {
    struct Discrete {
        std::string name;
        Change change;
        VariablePlace place;
        double start;
    };
    struct History {
        VariablePlace place;
        int level;
    };

    ModelDescription description;
    std::vector<Discrete> discreteVariables = {};
    std::vector<History> solutionHistory = {};
    std::vector<VariablePlace> homotopyVariables = {};
    std::vector<std::vector<int>> stateEffects = {};    // by state
};
ModelInUse prepareModel(const ModelDescription& description);
