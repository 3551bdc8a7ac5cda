#include "dsmodel/model_in_use.h"
#include <array>
#include <string_view>
#include <unordered_map>

double valueAt(const ModelCallArguments& call, const VariablePlace& place) {
    return place.sign * elementAt(call, place);
}

namespace {

enum RecordKind { text, alias = 7 };

// The variables that the lists of a model name.
class NamedVariables {
public:
    explicit NamedVariables(const ModelDescription& model) {
        for (const DiscreteVariable& v : model.discreteVariables) want(v.name);
        for (const HistoryVariable& v : model.solutionHistory) {
            want(v.name);
            if (v.firstGuess) want(v.firstGuess);
        }
        for (const char* name : model.homotopyVariables) want(name);
        for (const StateEffect& effect : model.stateEffects) {
            want(effect.state);
            for (const char* name : effect.derivatives) want(name);
        }
        for (const ModelVariableRecord& record : model.variables()) take(record);
    }

    // Where it stands. A name without a variable, or with one of another sort, is an unknown one.
    VariablePlace place(const char* name) {
        const VariablePlace& found = places.find(name)->second;
        if (found.index >= 0 && size_t(found.index) < count(found.vector)) return found;
        return missing(name);
    }
    VariablePlace place(const char* name, VariablePlace::Vector vector) {
        const VariablePlace found = place(name);
        return found.vector == vector ? found : missing(name);
    }
    double start(const VariablePlace& place) const {
        return place.index < 0 ? 0 : place.sign * starts[place.vector][place.index];
    }
    size_t count(VariablePlace::Vector vector) const { return starts[vector].size(); }
    std::string unknownName;

private:
    std::unordered_map<std::string_view, VariablePlace> places;
    std::array<std::vector<double>, 8> starts;

    VariablePlace missing(const char* name) {
        if (unknownName.empty()) unknownName = name;
        return {VariablePlace::W, -1};
    }
    void want(const char* name) { places.try_emplace(name, VariablePlace{VariablePlace::W, -1}); }

    void take(const ModelVariableRecord& record) {
        using enum VariablePlace::Vector;
        static constexpr VariablePlace::Vector aliasGroups[] = {W, X, U, Y, W, W, F, DP};
        const int kind = record.flags & 7;
        VariablePlace place{VariablePlace::Vector(kind), int(starts[kind].size())};
        if (kind == alias)
            place = {aliasGroups[record.flags >> 3 & 7], record.index, record.start > 0 ? 1.0 : -1.0};
        else
            starts[kind].push_back(record.start);

        if (kind == text || places.empty()) return;
        const auto wanted = places.find(record.name);
        if (wanted != places.end() && wanted->second.index < 0) wanted->second = place;
    }
};

}    // namespace

ModelInUse prepareModel(const ModelDescription& description) {
    ModelInUse model;
    model.description = description;
    NamedVariables variables(description);
    for (const DiscreteVariable& v : description.discreteVariables) {
        const VariablePlace place = variables.place(v.name);
        model.discreteVariables.push_back({v.name, v.change, place, variables.start(place)});
    }
    for (const HistoryVariable& v : description.solutionHistory) {
        model.solutionHistory.push_back(
            {variables.place(v.name), variables.place(v.firstGuess ? v.firstGuess : v.name), v.level});
    }
    for (const char* name : description.homotopyVariables)
        model.homotopyVariables.push_back(variables.place(name));

    model.stateEffects.resize(variables.count(VariablePlace::X));
    for (const StateEffect& effect : description.stateEffects) {
        const VariablePlace state = variables.place(effect.state, VariablePlace::X);
        for (const char* name : effect.derivatives) {
            const VariablePlace derivative = variables.place(name, VariablePlace::F);
            if (state.index >= 0) model.stateEffects[state.index].push_back(derivative.index);
        }
    }
    model.unknownName = variables.unknownName;
    return model;
}
