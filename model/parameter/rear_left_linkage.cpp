/*
 * Computes the parameters of the rear left suspension corner part by part, a block for each stage
 * from upright to pushrod. The blocks only choose the linkage; the functions they call serve the
 * right corner too.
 */
#include "equation_blocks.h"
#include "parameter/linkage.h"
#include "suspension/rear_axle.h"

void parameterBlock055(Car& car, ModelCallArguments& call) {
    equations(call, [&] { uprightBody(car.vehicle.rearAxle.leftLinkage); });
}
void parameterBlock056(Car& car, ModelCallArguments& call) {
    equations(call, [&] { upperArm(car.vehicle.rearAxle.leftLinkage); });
}
void parameterBlock058(Car& car, ModelCallArguments& call) {
    equations(call, [&] { lowerArm(car.vehicle.rearAxle.leftLinkage); });
}
void parameterBlock059(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        trackrod(car.vehicle.rearAxle.leftLinkage);
        rockerAndPushrod(car.vehicle.rearAxle.leftLinkage);
    });
}
