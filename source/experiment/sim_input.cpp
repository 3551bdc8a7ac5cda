#include "experiment/sim_input.h"
#include <cmath>

double dsinNominalScale(double nominal) { return nominal == 0 ? 1 : std::abs(nominal); }

void dsinStateScales(const SimInput& input, double* scales) {
    for (const InitialVariable& v : input.entries)
        if (v.category == Category::state) *scales++ = dsinNominalScale(v.nominal);
}
