#include "dsmodel/component_vectors.h"
#include <algorithm>

ComponentVectors::ComponentVectors(Declarations& declarations) : declarations(declarations) {
    for (size_t kind = 0; kind < own.size(); kind++) {
        own[kind] = declarations.startValues(Kind(kind));
        places[kind] = own[kind].data();
    }
    declarations.bind(places);
    for (const Declaration& d : declarations.variables) {
        constexpr int discrete = 64;
        if ((d.kind == Kind::auxiliary || d.kind == Kind::output) && d.code & discrete && !d.isConstant)
            lasting.push_back({d.kind, d.index, own[int(d.kind)][d.index]});
    }
}

std::array<std::span<double>, 3> ComponentVectors::keptValues() {
    return {own[int(Kind::kept)], own[int(Kind::state)], own[int(Kind::input)]};
}

int ComponentVectors::stateIndex(const Variable& variable) const {
    const std::vector<double>& states = own[int(Kind::state)];
    const ptrdiff_t index = placeOf(variable) - states.data();
    if (index >= 0 && size_t(index) < states.size()) return int(index);
    throw std::logic_error(nameOf(variable) + " is no state");
}

void ComponentVectors::startAnew() {
    for (const Lasting& variable : lasting) places[int(variable.kind)][variable.index] = variable.start;
}

std::vector<ModelVariableRecord> ComponentVectors::records() const {
    std::vector<ModelVariableRecord> records;
    records.reserve(declarations.variables.size());
    for (size_t i = 0; i < declarations.variables.size(); i++) records.push_back(declarations.record(i));
    for (const auto& [variable, remembered] : declarations.remembered)
        records[variable].remembered = remembered;
    return records;
}

void ComponentVectors::bind(const ModelCallArguments& call) {
    std::array<double*, 7> wanted = places;
    wanted[int(Kind::parameter)] = call.DP;
    wanted[int(Kind::derivative)] = call.F;
    wanted[int(Kind::output)] = call.Y;
    wanted[int(Kind::auxiliary)] = call.W;
    if (wanted == places) return;
    places = wanted;
    declarations.bind(places);
}

static std::vector<double>& of(std::array<std::vector<double>, 7>& vectors, Kind kind) {
    return vectors[int(kind)];
}

ComponentVectors::AtFixedPlace::AtFixedPlace(ComponentVectors& vectors, ModelCallArguments& call)
    : vectors(vectors), call(call), names(vectors.declarations), X(call.X), U(call.U) {
    vectors.bind(call);
    std::vector<double>&states = of(vectors.own, Kind::state), &inputs = of(vectors.own, Kind::input);
    std::copy_n(X, states.size(), states.data());
    std::copy_n(U, inputs.size(), inputs.data());
    call.X = states.data();
    call.U = inputs.data();
}
ComponentVectors::AtFixedPlace::~AtFixedPlace() {
    std::ranges::copy(of(vectors.own, Kind::state), X);
    call.X = X;
    call.U = U;
}
