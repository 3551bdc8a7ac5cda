/*
 * Links an array of up to three values to the variables of an equation system. values and set both
 * follow the order of the list given to the constructor, and prepare looks up names and history
 * places only once.
 */
#include "dsmodel/unknowns.h"
#include "dsmodel/pre_values.h"
#include "variables/declarations.h"

Unknowns::Unknowns(const std::vector<Real*>& variables, int solvedAt, bool atStart)
    : variables(variables), withHistory(solvedAt) {
    for (const Real* variable : variables) {
        if (solvedAt) remembered(*variable).solvedAt = uint8_t(solvedAt);
        if (atStart) remembered(*variable).atStart = true;
    }
}

void Unknowns::prepare(const ModelCallArguments& call) {
    if (!places.empty()) return;
    for (const Real* variable : variables) {
        fullNames.push_back(listedNameOf(*variable));
        places.push_back(withHistory && call.model ? solutionIndex(*variable) : -1);
    }
    // Only after all names are in: a growing fullNames may move its strings and leave earlier
    // pointers dangling.
    for (const std::string& name : fullNames) nameList.push_back(name.c_str());
}

std::array<double, 3> Unknowns::values() const {
    std::array<double, 3> values{};
    for (size_t i = 0; i < variables.size(); i++) values[i] = *variables[i];
    return values;
}
void Unknowns::set(const std::array<double, 3>& values) const {
    for (size_t i = 0; i < variables.size(); i++) *variables[i] = values[i];
}
