#include "equation_blocks.h"

// chassis on the road (system 19)
void simulationBlock067(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// driver: planned points
void simulationBlock068(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// linkages: second derivatives
void simulationBlock069(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// anti-roll bar, dampers and springs: second derivatives (113 to 116)
void simulationBlock072(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// brakes and differential
void simulationBlock075(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
