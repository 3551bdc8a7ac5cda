#include "equation_blocks.h"

// chassis: move; steering: turn
void simulationBlock001(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// front left: place, move (4 to 6)
void simulationBlock002(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheel 1: contact and slip forces (system 8; 51, 52)
void simulationBlock003(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// front right: place, move (7 to 9)
void simulationBlock005(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheel 2: contact and slip forces (system 9; 48, 49)
void simulationBlock007(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
