#include "equation_blocks.h"
#include "suspension/rear_axle.h"

// limits of tables; fixed look-ups of the engine; driver: look along the road; spring preloads; rockers:
// choose; rear right rocker (16)
void initializationBlock068(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.rightLinkage.rockerPushrod.place(Branch::nearestToGuess);
    });    // others to be written
}

// anti-roll bar: choose, right joint (17); rear left rocker (18)
void initializationBlock069(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.leftLinkage.rockerPushrod.place(Branch::nearestToGuess);
    });    // others to be written
}

// Nothing: the constants of the tyres are parameters.
void initializationBlock070(Car&, ModelCallArguments&) {}
