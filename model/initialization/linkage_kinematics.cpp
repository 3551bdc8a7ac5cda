/*
 * Finds the starting places of the rear rockers and the right side of the anti-roll bar, choosing
 * the solution nearest to the guess, whereas applyForces() defaults to the known branch.
 */
#include "equation_blocks.h"
#include "suspension/rear_axle.h"

void initializationBlock068(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.rearAxle.rightLinkage.rockerPushrod.place(Branch::nearestToGuess); });
}

void initializationBlock069(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.inboardSuspension.antiRoll.placeRight(Branch::nearestToGuess);
        car.vehicle.rearAxle.leftLinkage.rockerPushrod.place(Branch::nearestToGuess);
    });
}
