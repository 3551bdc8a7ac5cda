/*
 * Describes the rear axle to its base by a table of numbers for each side, and extends the base's
 * preparation steps to the inboard suspension and its anti-roll bar.
 */
#include "suspension/rear_axle.h"

// No number occurs on both sides: the loops and the upright's rod take 10 to 12 on the left and 13
// to 15 on the right.
static const AxleDesign design{
    .left = {.left = true,
             .steered = false,
             .upperArmLoop = 10,
             .uprightRod = 11,
             .steeringLoop = 12,
             .trackrod = 98,
             .pushrod = {18, 54}},
    .right = {.left = false,
              .steered = false,
              .upperArmLoop = 13,
              .uprightRod = 14,
              .steeringLoop = 15,
              .trackrod = 99,
              .pushrod = {16, 57}},
    .adjustable = {.common = parameter(false), .frontOnly = false, .unused = false}};

RearAxle::RearAxle(const Name& name, const World& world) : Axle(name, design, world) {}

void RearAxle::dependentParameters() {
    Axle::dependentParameters();
    inboardSuspension.dependentParameters();
}

void RearAxle::nameJoints(const Joint& chassis) {
    nameMounts(chassis, chassisCut);
    inboardSuspension.nameJoints(chassis);
    inboardSuspension.antiRoll.nameJoints(chassis);
}
