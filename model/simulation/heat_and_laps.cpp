#include "equation_blocks.h"

// heat and friction
void simulationBlock091(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// laps (system 20; 117)
void simulationBlock095(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
