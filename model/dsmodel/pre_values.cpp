/*
 * Finds a variable among what the runtime remembers by comparing addresses: that of an entry's
 * place in the vectors of the running call with that of the variable itself. The result is the
 * entry's index in its list. A variable without an entry ends in std::logic_error.
 */
#include "dsmodel/pre_values.h"
#include "dsmodel/evaluate.h"
#include <algorithm>
#include <stdexcept>

template <class Entry>
static int find(const std::vector<Entry>& list, const Variable& variable, const char* missing) {
    const auto isIt = [&, call = runningCall()](const Entry& entry) {
        return &elementAt(*call, entry.place) == placeOf(variable);
    };
    const auto found = std::ranges::find_if(list, isIt);
    if (found == list.end()) throw std::logic_error(nameOf(variable) + missing);
    return int(found - list.begin());
}

double preValue(const Variable& variable) {
    const ModelCallArguments* const call = runningCall();
    if (!call) return *placeOf(variable);
    constexpr const char* missing = " is read with pre(), but declared without a Change";
    const int i = find(call->model->discreteVariables, variable, missing);
    const ModelInUse::Discrete& d = call->model->discreteVariables[i];
    if (d.change == Change::unread) throw std::logic_error(d.name + missing);
    // Entry i of preValues belongs to entry i of discreteVariables, so both need the same order.
    return d.place.sign * call->instance.preValues[i].value;
}
int solutionIndex(const Variable& variable) {
    return find(runningCall()->model->solutionHistory, variable, " is no unknown of the simulation");
}
