#include "equation_blocks.h"
#include "suspension/rear_axle.h"

// rockers: choose; rear right rocker (16)
void initializationBlock068(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.rearAxle.rightLinkage.rockerPushrod.place(Branch::nearestToGuess); });
}

// anti-roll bar: choose, right joint (17); rear left rocker (18)
void initializationBlock069(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.inboardSuspension.antiRoll.placeRight(Branch::nearestToGuess);
        car.vehicle.rearAxle.leftLinkage.rockerPushrod.place(Branch::nearestToGuess);
    });
}
