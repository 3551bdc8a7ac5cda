#include "equation_blocks.h"
#include "parameter/linkage.h"
#include "suspension/rear_axle.h"

void parameterBlock060(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        RearAxle& axle = car.vehicle.rearAxle;
        constructionAxes(axle.rightLinkage);
        uprightJoints(axle.rightLinkage, axle, axle.setup.right);
    });
}
void parameterBlock061(Car& car, ModelCallArguments& call) {
    equations(call, [&] { uprightBody(car.vehicle.rearAxle.rightLinkage); });
}
void parameterBlock062(Car& car, ModelCallArguments& call) {
    equations(call, [&] { upperArm(car.vehicle.rearAxle.rightLinkage); });
}
void parameterBlock063(Car& car, ModelCallArguments& call) {
    equations(call, [&] { lowerArm(car.vehicle.rearAxle.rightLinkage); });
}
void parameterBlock065(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        trackrod(car.vehicle.rearAxle.rightLinkage);
        rockerAndPushrod(car.vehicle.rearAxle.rightLinkage);
    });
}
