/*
 * Computes the parameters of the rear right suspension corner and then those of the rear axle's
 * inboard units. The corner blocks run through equations() as a whole, while the inboard blocks
 * run through sections() and mostly hand the call on, so that the helpers can guard their own
 * steps.
 */
#include "equation_blocks.h"
#include "parameter/inboard_units.h"
#include "parameter/linkage.h"
#include "suspension/rear_axle.h"

void parameterBlock060(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        RearAxle& axle = car.vehicle.rearAxle;
        // The construction axes come before the joints of the upright, which also need the axle
        // and the setup of the right side.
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

void parameterBlock066(Car& car, ModelCallArguments& call) {
    sections(call, [&] { leftDamperParameters(car.vehicle.rearAxle.inboardSuspension, call); });
}
void parameterBlock067(Car& car, ModelCallArguments& call) {
    sections(call, [&] { middleParameters(car.vehicle.rearAxle.inboardSuspension, call); });
}
void parameterBlock068(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        RearInboardSuspension& inboard = car.vehicle.rearAxle.inboardSuspension;
        springParameters(inboard.rightSpring, call);
        // The flag is read after springParameters has had the call, so the points of the bar are
        // computed in whatever section that helper leaves active.
        if (call.instance.sectionActiveFlag) inboard.barPoints();
    });
}
