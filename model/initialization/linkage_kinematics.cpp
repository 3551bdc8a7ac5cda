#include "equation_blocks.h"
#include "powertrain.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

void initializationBlock068(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        powertrainTables(car);
        car.vehicle.frontAxle.inboardSuspension.preload();
        car.vehicle.rearAxle.inboardSuspension.preload();
        car.vehicle.rearAxle.rightLinkage.rockerPushrod.place(Branch::nearestToGuess);
    });
}

void initializationBlock069(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.inboardSuspension.antiRoll.placeRight(Branch::nearestToGuess);
        car.vehicle.rearAxle.leftLinkage.rockerPushrod.place(Branch::nearestToGuess);
    });
}
