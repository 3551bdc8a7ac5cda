#include "equation_blocks.h"
#include "parameter/linkage.h"
#include "suspension/rear_axle.h"

void parameterBlock054(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        RearAxle& axle = car.vehicle.rearAxle;
        axle.systemMass.assignSystem();
        axle.setup.right.shared = axle.setup.left.shared;
        constructionAxes(axle.leftLinkage);
        uprightJoints(axle.leftLinkage, axle, axle.setup.left);
    });
}
