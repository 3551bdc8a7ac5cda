#include "dsmodel/instance.h"
#include <algorithm>

ModelInstance& modelInstance() {
    static ModelInstance instance;
    return instance;
}

void modelReset(const ModelInUse& model) {
    const ModelDescription& description = model.description;
    ModelInstance& m = modelInstance() = {};
    m.relations.resize(description.relations);
    m.whenClauses.resize(description.whenClauses);
    m.delays.resize(description.delays);
    m.preValues.resize(model.discreteVariables.size());
    m.homotopyValues.resize(model.homotopyVariables.size());
    m.history.solutions.resize(model.solutionHistory.size());
    for (std::vector<int>* counts : {&m.nonlinearSolves, &m.nonlinearResiduals, &m.nonlinearJacobians})
        counts->resize(description.nonlinearSystems);
    std::ranges::fill(description.memory, std::byte(0));
}
