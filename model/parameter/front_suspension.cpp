/*
 * Runs the parameters of the front axle step by step, straight on the car and without using the
 * call. The left linkage fills blocks 037 to 043 and the right one 043 to 049, both with the same
 * steps in the same order. The blocks cut that order at different places on the two sides, so a
 * group of steps can begin in one block and end in the next. Blocks 100, 101, 109 and 110 add the
 * loop geometry and the left arms' shapes.
 */
#include "equation_blocks.h"
#include "suspension/front_axle.h"

// Returned as a plain Axle, which is enough for the setup, the system mass and the linkages;
// nothing special to the front axle can be reached through it.
static Axle& axleOf(Car& car) { return car.vehicle.frontAxle; }
static SuspensionLinkage& leftOf(Car& car) { return car.vehicle.frontAxle.leftLinkage; }
static SuspensionLinkage& rightOf(Car& car) { return car.vehicle.frontAxle.rightLinkage; }

void parameterBlock037(Car& car, ModelCallArguments&) {
    Axle& axle = axleOf(car);
    axle.systemMass.assignSystem();
    // The shared part of the setup is kept on the left. It is copied before block 044 hands the
    // right setup to its linkage, which would otherwise take over old values.
    axle.setup.right.shared = axle.setup.left.shared;
    axle.leftLinkage.armAxes();
    axle.leftLinkage.uprightAndTrackrodAxes();
    axle.leftLinkage.adjustmentAxes();
}

void parameterBlock038(Car& car, ModelCallArguments&) {
    SuspensionLinkage& corner = leftOf(car);
    // These two steps finish the left construction axes that block 037 began; on the right all
    // five stand together in block 043.
    corner.pushrodAxes();
    corner.rockerAxes();
    corner.takeSetup(axleOf(car).setup.left, axleOf(car).adjustmentControl, axleOf(car).manualOverride);
    corner.upright.hardpoints();
    corner.upright.adjustments();
    corner.upright.massAndAxes();
    corner.upright.joints();
    corner.upright.handToBody();
}

void parameterBlock039(Car& car, ModelCallArguments&) {
    // The inner upright is the body held by the outer one, which handed over to it at the end of
    // block 038.
    UprightBody& upright = leftOf(car).upright.upright;
    upright.hubBearing();
    upright.frameBody(axleOf(car).systemMass, car.world);
    upright.strutsFromFrame();
    upright.hubBody(axleOf(car).systemMass, car.world);
    upright.camberAndToe();
    upright.adjusters();
    upright.hubCompliance();
    upright.strutsBetweenJoints();
}

void parameterBlock040(Car& car, ModelCallArguments&) {
    SuspensionLinkage& corner = leftOf(car);
    corner.upperControlArm.innerJoints();
    // The mounts take their parameters between the inner joints and the outer joint of the upper
    // arm. For the lower arm they come after the whole arm.
    corner.upperControlArmMounts.dependentParameters();
    corner.upperControlArm.outerJoint();
    corner.upperControlArm.massProperties();
    corner.upperControlArm.bodyAndLinks();
}

void parameterBlock041(Car& car, ModelCallArguments&) {
    SuspensionLinkage& corner = leftOf(car);
    // Last step of the upper arm, whose other steps stand in block 040.
    corner.upperControlArm.shimAndForces();
    corner.lowerControlArm.innerJoints();
    corner.lowerControlArm.outerJoint();
    corner.lowerControlArm.massProperties();
    corner.lowerControlArm.bodyAndLinks();
    corner.lowerControlArm.shimAndForces();
    corner.lowerControlArmMounts.dependentParameters();
}

void parameterBlock042(Car& car, ModelCallArguments&) {
    SuspensionLinkage& corner = leftOf(car);
    // Follows the mounts' dependentParameters at the end of block 041; on the right both calls
    // stand in block 047.
    corner.lowerControlArmMounts.hinge();
    corner.trackrod.jointsAndMass();
    corner.trackrod.compliance();
    corner.trackrod.rod();
    corner.rockerPushrod.hardpoints();
    corner.rockerPushrod.masses();
    corner.rockerPushrod.joints();
}

void parameterBlock043(Car& car, ModelCallArguments&) {
    // The left linkage ends here with its pushrod's rods and bodies, and the right one starts in
    // the same block.
    leftOf(car).rockerPushrod.rods();
    leftOf(car).rockerPushrod.bodies();
    SuspensionLinkage& corner = rightOf(car);
    corner.armAxes();
    corner.uprightAndTrackrodAxes();
    corner.adjustmentAxes();
    corner.pushrodAxes();
    corner.rockerAxes();
}

void parameterBlock044(Car& car, ModelCallArguments&) {
    SuspensionLinkage& corner = rightOf(car);
    corner.takeSetup(axleOf(car).setup.right, axleOf(car).adjustmentControl, axleOf(car).manualOverride);
    corner.upright.hardpoints();
    corner.upright.adjustments();
    corner.upright.massAndAxes();
    corner.upright.joints();
    corner.upright.handToBody();
    corner.upright.upright.hubBearing();
    // The right upright's body is cut after this step, and block 045 goes on with the struts that
    // start from the frame.
    corner.upright.upright.frameBody(axleOf(car).systemMass, car.world);
}

void parameterBlock045(Car& car, ModelCallArguments&) {
    UprightBody& upright = rightOf(car).upright.upright;
    upright.strutsFromFrame();
    upright.hubBody(axleOf(car).systemMass, car.world);
    upright.camberAndToe();
    upright.adjusters();
    upright.hubCompliance();
    upright.strutsBetweenJoints();
    // The upper arm begins here, so block 046 must run after this one to complete it.
    rightOf(car).upperControlArm.innerJoints();
}

void parameterBlock046(Car& car, ModelCallArguments&) {
    SuspensionLinkage& corner = rightOf(car);
    corner.upperControlArmMounts.dependentParameters();
    corner.upperControlArm.outerJoint();
    corner.upperControlArm.massProperties();
    corner.upperControlArm.bodyAndLinks();
    corner.upperControlArm.shimAndForces();
}

void parameterBlock047(Car& car, ModelCallArguments&) {
    SuspensionLinkage& corner = rightOf(car);
    corner.lowerControlArm.innerJoints();
    corner.lowerControlArm.outerJoint();
    corner.lowerControlArm.massProperties();
    corner.lowerControlArm.bodyAndLinks();
    corner.lowerControlArm.shimAndForces();
    corner.lowerControlArmMounts.dependentParameters();
    corner.lowerControlArmMounts.hinge();
}

void parameterBlock048(Car& car, ModelCallArguments&) {
    SuspensionLinkage& corner = rightOf(car);
    corner.trackrod.jointsAndMass();
    corner.trackrod.compliance();
    corner.trackrod.rod();
    corner.rockerPushrod.hardpoints();
    corner.rockerPushrod.masses();
    corner.rockerPushrod.joints();
    // The bodies, which follow the rods on the left within block 043, have block 049 to themselves
    // on the right.
    corner.rockerPushrod.rods();
}

void parameterBlock049(Car& car, ModelCallArguments&) { rightOf(car).rockerPushrod.bodies(); }

// Closed loops, and the shapes of the left control arms.

void parameterBlock100(Car& car, ModelCallArguments&) { rightOf(car).rockerPushrod.loopGeometry(); }
void parameterBlock101(Car& car, ModelCallArguments&) { leftOf(car).rockerPushrod.loopGeometry(); }
void parameterBlock109(Car& car, ModelCallArguments&) { leftOf(car).upperControlArm.shapes(); }
void parameterBlock110(Car& car, ModelCallArguments&) { leftOf(car).lowerControlArm.shapes(); }
