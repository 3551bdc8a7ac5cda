#include "experiment/sim_input.h"
#include <cmath>

// A series of runs sets the same texts again and again.
void SimInput::describe(size_t variable, std::string_view description) {
    if (descriptions[variable] != description) descriptions[variable] = texts.keep(description);
}

double dsinNominalScale(double nominal) { return nominal == 0 ? 1 : std::abs(nominal); }

void dsinStateScales(const SimInput& input, double* scales) {
    for (const InitialVariable& v : input.entries)
        if (v.category == Category::state) *scales++ = dsinNominalScale(v.nominal);
}
