#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

// Axes and rods of the linkages, behind the data that they follow from.

void parameterBlock099(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.rightLinkage.rockerPushrod.loopGeometry();
        car.vehicle.rearAxle.leftLinkage.rockerPushrod.loopGeometry();
    });
}
void parameterBlock100(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.frontAxle.rightLinkage.rockerPushrod.loopGeometry(); });
}
void parameterBlock101(Car& car, ModelCallArguments& call) {
    equations(call, [&] { car.vehicle.frontAxle.leftLinkage.rockerPushrod.loopGeometry(); });
}
