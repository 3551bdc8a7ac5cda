/*
 * Prepares a model for use by sorting its variable records into the lists that later calls need:
 * discrete variables, solution histories and values for the homotopy. Each entry holds a place,
 * that is a vector, an index and a sign, through which valueAt reads the variable.
 */
#include "dsmodel/model_in_use.h"
#include <algorithm>
#include <array>

double valueAt(const ModelCallArguments& call, const VariablePlace& place) {
    return place.sign * elementAt(call, place);
}

ModelInUse prepareModel(const ModelDescription& description) {
    using enum VariablePlace::Vector;
    static constexpr VariablePlace::Vector aliasGroups[] = {W, X, U, Y, W, W, F, DP};
    constexpr int alias = 7;
    ModelInUse model{.description = description};
    std::array<int, 8> counts{};
    for (const ModelVariableRecord& r : description.variables()) {
        const int kind = r.flags & 7;
        // The index is a running number within each kind, so the order of the records determines
        // where a variable lies.
        VariablePlace place{VariablePlace::Vector(kind), counts[kind]++};
        // An alias names its target instead: flags of 15 have kind 7 and group 1, which is X. Its
        // start value serves as the sign, where zero counts as negative.
        if (kind == alias) place = {aliasGroups[r.flags >> 3 & 7], r.index, r.start > 0 ? 1.0 : -1.0};
        const auto& [change, solvedAt, atStart] = r.remembered;
        if (change != Change::none)
            model.discreteVariables.push_back({std::string(r.name), change, place, r.start});
        if (solvedAt) model.solutionHistory.push_back({place, solvedAt});
        if (atStart) model.homotopyVariables.push_back(place);
    }
    // pre() searches from the front.
    const auto isRead = [](const ModelInUse::Discrete& d) { return d.change != Change::unread; };
    std::ranges::stable_partition(model.discreteVariables, isRead);
    model.stateEffects.assign(description.stateEffects.begin(), description.stateEffects.end());
    // One entry for each state: missing ones are added with their default, surplus ones dropped.
    model.stateEffects.resize(counts[X]);
    return model;
}
