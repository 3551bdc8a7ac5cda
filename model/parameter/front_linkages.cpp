/*
 * Runs the parameters of the front linkages, the left one in blocks 038 to 042 and the right one
 * in 043 to 048. The steps themselves stand in the functions of parameter/linkage, which serve
 * either side, so the blocks just choose the linkage and its setup. Within a side the upright
 * comes first, then the upper arm, the lower arm, and the trackrod with the rocker and pushrod.
 */
#include "equation_blocks.h"
#include "parameter/linkage.h"
#include "suspension/front_axle.h"

void parameterBlock038(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        FrontAxle& axle = car.vehicle.frontAxle;
        // The axle is passed beside the linkage for its adjustmentControl and manualOverride, and
        // the setup has to be of the same side as the linkage.
        uprightJoints(axle.leftLinkage, axle, axle.setup.left);
    });
}
void parameterBlock039(Car& car, ModelCallArguments& call) {
    equations(call, [&] { uprightBody(car.vehicle.frontAxle.leftLinkage); });
}
void parameterBlock040(Car& car, ModelCallArguments& call) {
    equations(call, [&] { upperArm(car.vehicle.frontAxle.leftLinkage); });
}
void parameterBlock041(Car& car, ModelCallArguments& call) {
    equations(call, [&] { lowerArm(car.vehicle.frontAxle.leftLinkage); });
}
void parameterBlock042(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        trackrod(car.vehicle.frontAxle.leftLinkage);
        rockerAndPushrod(car.vehicle.frontAxle.leftLinkage);
    });
}

// The right linkage has a block of its own for the construction axes, ahead of its upright joints
// in block 044.
void parameterBlock043(Car& car, ModelCallArguments& call) {
    equations(call, [&] { constructionAxes(car.vehicle.frontAxle.rightLinkage); });
}
void parameterBlock044(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        FrontAxle& axle = car.vehicle.frontAxle;
        uprightJoints(axle.rightLinkage, axle, axle.setup.right);
    });
}
void parameterBlock045(Car& car, ModelCallArguments& call) {
    equations(call, [&] { uprightBody(car.vehicle.frontAxle.rightLinkage); });
}
void parameterBlock046(Car& car, ModelCallArguments& call) {
    equations(call, [&] { upperArm(car.vehicle.frontAxle.rightLinkage); });
}
void parameterBlock047(Car& car, ModelCallArguments& call) {
    equations(call, [&] { lowerArm(car.vehicle.frontAxle.rightLinkage); });
}
void parameterBlock048(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        trackrod(car.vehicle.frontAxle.rightLinkage);
        rockerAndPushrod(car.vehicle.frontAxle.rightLinkage);
    });
}
