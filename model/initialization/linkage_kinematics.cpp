#include "equation_blocks.h"

// limits of tables; fixed look-ups of the engine; driver: look along the road; spring preloads; rockers:
// choose; rear right rocker (16)
void initializationBlock068(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// anti-roll bar: choose, right joint (17); rear left rocker (18)
void initializationBlock069(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}

// wheels: constants of the tyres
void initializationBlock070(Car&, ModelCallArguments& call) {
    equations(call, [] {});    // to be written
}
