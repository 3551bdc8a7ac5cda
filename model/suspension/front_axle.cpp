/*
 * Ties the steering and the inboard suspension to the two front corners. The design table gives
 * each side its own set of indices, with none used twice, and goes to Axle. Parameters are passed
 * on in a fixed order: the mount frames of both corners are checked before Axle computes its own,
 * then come steering and inboard suspension.
 */
#include "suspension/front_axle.h"

static const AxleDesign design{
    .left = {.left = true,
             .steered = true,
             .upperArmLoop = 4,
             .uprightRod = 5,
             .steeringLoop = 6,
             .trackrod = 96,
             .pushrod = {39, 50}},
    .right = {.left = false,
              .steered = true,
              .upperArmLoop = 7,
              .uprightRod = 8,
              .steeringLoop = 9,
              .trackrod = 97,
              .pushrod = {43, 44}},
    .adjustable = {.common = parameter(false), .frontOnly = parameter(false), .unused = parameter(false)}};

FrontAxle::FrontAxle(const Name& name, const World& world) : Axle(name, design, world) {
    // The body runs after the members are built, so the rack exists here.
    connect(steering.steeringLinkage.rack.body.frame_a, leftLinkage.steeringFrame);
}

void FrontAxle::dependentParameters() {
    for (const SuspensionLinkage* corner : {&leftLinkage, &rightLinkage}) {
        corner->upperControlArmMounts.checkFrames();
        corner->lowerControlArmMounts.checkFrames();
    }
    Axle::dependentParameters();
    steering.dependentParameters();
    inboardSuspension.dependentParameters();
}

void FrontAxle::nameJoints(const Joint& chassis, const PositionFilter& hands) {
    nameMounts(chassis, chassisCut);
    steering.nameJoints(chassis, hands);
    inboardSuspension.nameJoints(chassis);
}
