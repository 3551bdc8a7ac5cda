#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

static void armShapes(Axle& axle) {
    for (SuspensionLinkage* corner : {&axle.leftLinkage, &axle.rightLinkage}) {
        corner->upperControlArm.shapes();
        corner->lowerControlArm.shapes();
    }
}
void parameterBlock107(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        armShapes(car.vehicle.frontAxle);
        armShapes(car.vehicle.rearAxle);
    });
}
