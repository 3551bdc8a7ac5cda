#pragma once
#include "model_call.h"
#include "variables/variables.h"
#include <vector>

// The unknowns of a system of equations, with their names for reports and their last solutions.
class Unknowns {
public:
    // solvedAt is their level in the simulation, 0 without one. atStart: a homotopy may lead to them.
    Unknowns(const std::vector<Real*>& variables, int solvedAt, bool atStart = false);
    void prepare(const ModelCallArguments& call);    // before the first use in a call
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
    const bool withHistory;
    std::vector<std::string> fullNames;
    std::vector<const char*> nameList;
    std::vector<int> places;    // in the history
};
