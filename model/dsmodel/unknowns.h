#pragma once
#include "model_call.h"
#include "variables/variables.h"
#include <vector>

// The unknowns of a small system of equations, with their names for reports and their last solutions.
class Unknowns {
public:
    Unknowns(const std::vector<Real*>& variables) : variables(variables) {}
    void prepare(const ModelCallArguments& call, bool withHistory);    // before the first use in a call
    int count() const { return int(variables.size()); }
    const char* const* names() const { return nameList.data(); }

    // null: the model keeps no history of it
    const Solution* last(const ModelCallArguments& call, int i) const {
        return places[i] < 0 ? nullptr : &call.instance.history.solutions[places[i]];
    }

    std::array<double, 3> values() const;
    void set(const std::array<double, 3>& values) const;

private:
    std::vector<Real*> variables;
    std::vector<std::string> fullNames;
    std::vector<const char*> nameList;
    std::vector<int> places;    // in the history
};
