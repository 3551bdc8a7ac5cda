/*
 * Derives the axes and rods of the four linkages, the tyres' constants and the rims' axes in
 * blocks 099 to 103. The chassis mounts of all linkages come first. After them the steps of a
 * linkage are spread over several blocks, so the two helpers hold just the steps that run together
 * on both sides of an axle.
 */
#include "body/vehicle_motion.h"
#include "equation_blocks.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"

// Axes and rods of the linkages, constants of the tyres, behind the data that they follow from.

static void rearLinkage(SuspensionLinkage& corner) {
    // The rear trackrods are not part of this helper: the left one follows in block 100, the right
    // one in block 102.
    corner.rockerPushrod.loopGeometry();
    corner.upright.steeringPivot();
    corner.upright.rodBetweenJoints();
    corner.upperControlArmMounts.armJoint();
}
// The steering pivot and the upright's rod are done by the callers beforehand: the pivots in block
// 099, the rod there for the right side and in block 101 for the left.
static void frontLinkage(SuspensionLinkage& corner) {
    corner.upperControlArmMounts.armJoint();
    corner.trackrod.rodBetweenJoints();
    corner.rockerPushrod.loopGeometry();
}

void parameterBlock099(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        // This loop is complete before any steering pivot or loop geometry is worked out, so no
        // linkage goes ahead while another still lacks its mounts.
        for (SuspensionLinkage* corner : car.vehicle.linkages) corner->chassisMounts();
        car.vehicle.frontAxle.leftLinkage.upright.steeringPivot();
        car.vehicle.frontAxle.rightLinkage.upright.steeringPivot();
        car.vehicle.frontAxle.rightLinkage.upright.rodBetweenJoints();
        rearLinkage(car.vehicle.rearAxle.rightLinkage);
        rearLinkage(car.vehicle.rearAxle.leftLinkage);
    });
}
void parameterBlock100(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.rearAxle.leftLinkage.trackrod.rodBetweenJoints();
        car.vehicle.rearAxle.inboardSuspension.antiRoll.dropLinks();
        frontLinkage(car.vehicle.frontAxle.rightLinkage);
    });
}
void parameterBlock101(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.wheel_2.tyreForces.constants();
        car.vehicle.frontAxle.leftLinkage.upright.rodBetweenJoints();
        frontLinkage(car.vehicle.frontAxle.leftLinkage);
        car.vehicle.wheel_1.tyreForces.constants();
    });
}
void parameterBlock102(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        car.vehicle.wheel_3.tyreForces.constants();
        car.vehicle.wheel_4.tyreForces.constants();
        car.vehicle.rearAxle.rightLinkage.trackrod.rodBetweenJoints();
    });
}
void parameterBlock103(Car& car, ModelCallArguments& call) {
    equations(call, [&] {
        Vehicle& vehicle = car.vehicle;
        vehicle.motion.externalLoads();
        for (SuspensionLinkage* corner : vehicle.linkages) corner->rodShapes();
        // A loop of its own, so the rod shapes of all linkages are done before the first arm
        // forces; merging the two loops would mix that order.
        for (SuspensionLinkage* corner : vehicle.linkages) corner->armForces();
        for (Wheel* wheel : vehicle.wheels) wheel->rim.visualiser.axes();
    });
}
