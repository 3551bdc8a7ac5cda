#include "dsmodel/pre_values.h"
#include "dsmodel/evaluate.h"
#include <algorithm>
#include <stdexcept>

static const VariablePlace& placeIn(const ModelInUse::Discrete& entry) { return entry.place; }
static const VariablePlace& placeIn(const ModelInUse::History& entry) { return entry.place; }

template <class Entry>
static int find(const std::vector<Entry>& list, const Variable& variable, const char* nameOfList) {
    const auto isIt = [&, call = runningCall()](const Entry& entry) {
        return &elementAt(*call, placeIn(entry)) == placeOf(variable);
    };
    const auto found = std::ranges::find_if(list, isIt);
    if (found == list.end())
        throw std::logic_error(nameOf(variable) + " is not among the " + nameOfList + " of the model");
    return int(found - list.begin());
}

double preValue(const Variable& variable) {
    const ModelCallArguments* const call = runningCall();
    if (!call) return *placeOf(variable);
    const int i = find(call->model->discreteVariables, variable, "discrete variables");
    return call->model->discreteVariables[i].place.sign * call->instance.preValues[i].value;
}
int solutionIndex(const Variable& variable) {
    return find(runningCall()->model->solutionHistory, variable, "variables with a solution history");
}
