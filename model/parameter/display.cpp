#include "equation_blocks.h"

// front left and right linkages
void parameterBlock143(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// steering, front dampers and springs
void parameterBlock146(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// rear left and right linkages
void parameterBlock147(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// rear dampers and springs, anti-roll bar
void parameterBlock149(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// body and wheels
void parameterBlock150(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// engine, transmission, markers of the masses
void parameterBlock151(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
