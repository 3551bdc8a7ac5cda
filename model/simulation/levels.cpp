#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

void simulationBlock030(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        if (openLevel(call, 2)) {
            car.vehicle.frontAxle.leftLinkage.lowerControlArmMounts.joint_1.turn();
            car.vehicle.frontAxle.rightLinkage.lowerControlArmMounts.joint_1.turn();
            car.vehicle.rearAxle.leftLinkage.lowerControlArmMounts.joint_1.turn();
            car.vehicle.rearAxle.rightLinkage.lowerControlArmMounts.joint_1.turn();
        }
    });
}

void simulationBlock031(Car&, ModelCallArguments& call) {
    sections(call, [&] { openLevel(call, 3); });
}
