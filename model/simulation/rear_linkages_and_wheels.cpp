#include "equation_blocks.h"

// rear left: place, move (10 to 12)
void simulationBlock009(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheel 3: contact and slip forces (system 10; 62, 63)
void simulationBlock011(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// rear right: place, move (13 to 15)
void simulationBlock013(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheel 4: contact and slip forces (system 11; 55, 56)
void simulationBlock015(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
