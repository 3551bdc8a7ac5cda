/*
 * Runs the parameters of the steering, then those of the front inboard suspension, and starts on
 * the rear axle. Blocks 049 to 051 are plain equations. Blocks 052 to 054 work in sections and
 * pass the call on, because the dampers and springs create tables between their parameters. Their
 * order is left damper, left spring, right damper, right spring.
 */
#include "equation_blocks.h"
#include "parameter/inboard_units.h"
#include "parameter/linkage.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"

void parameterBlock049(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Steering& steering = car.vehicle.frontAxle.steering;
        steering.rackPoints();
        steering.steeringLinkage.span();
        steering.rackInertia();
        steering.rackAxes();
        steering.steeringLinkage.slide();
    });
}
void parameterBlock050(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Steering& steering = car.vehicle.frontAxle.steering;
        steering.steeringLinkage.body();
        steering.steeringLinkage.mounts();
        steering.steeringWheelModel.wheel();
        steering.steeringWheelModel.rimAndSpokes();
        steering.steeringWheelModel.column();
        steering.wheelPlace();
    });
}
void parameterBlock051(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        LowerColumn& column = car.vehicle.frontAxle.steering.lowerColumn;
        column.shaftData();
        column.shaftEnds();
        column.shaftBody();
        column.joints();
    });
}

void parameterBlock052(Car& car, ModelCallArguments& call) {
    sections(call, [&] { leftDamperParameters(car.vehicle.frontAxle.inboardSuspension, call); });
}
void parameterBlock053(Car& car, ModelCallArguments& call) {
    sections(call, [&] { middleParameters(car.vehicle.frontAxle.inboardSuspension, call); });
}
void parameterBlock054(Car& car, ModelCallArguments& call) {
    sections(call, [&] {
        springParameters(car.vehicle.frontAxle.inboardSuspension.rightSpring, call);
        // The spring may leave its last section inactive, and then the rear axle's parameters
        // below are skipped too.
        if (!call.instance.sectionActiveFlag) return;

        RearAxle& axle = car.vehicle.rearAxle;
        axle.systemMass.assignSystem();
        // Left and right share one part of the setup, held on the left, so a change to the shared
        // values has to be made there before this copy.
        axle.setup.right.shared = axle.setup.left.shared;
        constructionAxes(axle.leftLinkage);
        uprightJoints(axle.leftLinkage, axle, axle.setup.left);
    });
}
