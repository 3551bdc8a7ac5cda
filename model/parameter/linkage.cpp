/*
 * Groups the parameter steps of one linkage so that the same functions serve the left and right
 * side of an axle. They work on the linkage in place and return nothing. A linkage runs through
 * them from the construction axes over the upright and both arms to the trackrod and the rocker
 * with its pushrod.
 */
#include "parameter/linkage.h"

void constructionAxes(SuspensionLinkage& corner) {
    corner.armAxes();
    corner.uprightAndTrackrodAxes();
    corner.adjustmentAxes();
    corner.pushrodAxes();
    corner.rockerAxes();
}

// The setup is a separate argument because the axle holds one for each side. It is taken over
// first, ahead of the upright's adjustments.
void uprightJoints(SuspensionLinkage& corner, const Axle& axle, const SuspensionSetup& setup) {
    corner.takeSetup(setup, axle.adjustmentControl, axle.manualOverride);
    corner.upright.hardpoints();
    corner.upright.adjustments();
    corner.upright.massAndAxes();
    corner.upright.joints();
    corner.upright.handToBody();
}

void uprightBody(SuspensionLinkage& corner) {
    UprightBody& upright = corner.upright.upright;
    upright.hubBearing();
    // System mass and world come from the linkage itself, so this function needs no axle or car.
    upright.frameBody(corner.systemMass, corner.world);
    upright.strutsFromFrame();
    upright.hubBody(corner.systemMass, corner.world);
    upright.camberAndToe();
    upright.adjusters();
    upright.hubCompliance();
    upright.strutsBetweenJoints();
}

void upperArm(SuspensionLinkage& corner) {
    corner.upperControlArm.innerJoints();
    corner.upperControlArmMounts.dependentParameters();
    corner.upperControlArm.outerJoint();
    corner.upperControlArm.massProperties();
    corner.upperControlArm.bodyAndLinks();
    corner.upperControlArm.shimAndForces();
}

void lowerArm(SuspensionLinkage& corner) {
    corner.lowerControlArm.innerJoints();
    corner.lowerControlArm.outerJoint();
    corner.lowerControlArm.massProperties();
    corner.lowerControlArm.bodyAndLinks();
    corner.lowerControlArm.shimAndForces();
    // Both calls for the mounts stand behind the arm's own steps, unlike in upperArm, where the
    // mounts come between the inner and outer joints.
    corner.lowerControlArmMounts.dependentParameters();
    corner.lowerControlArmMounts.hinge();
}

void trackrod(SuspensionLinkage& corner) {
    corner.trackrod.jointsAndMass();
    corner.trackrod.compliance();
    corner.trackrod.rod();
}

void rockerAndPushrod(SuspensionLinkage& corner) {
    corner.rockerPushrod.hardpoints();
    corner.rockerPushrod.masses();
    corner.rockerPushrod.joints();
    corner.rockerPushrod.rods();
    corner.rockerPushrod.bodies();
}
