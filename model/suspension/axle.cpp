/*
 * Builds an axle from a left and a right linkage, hands both their parameters and names the points
 * where they meet chassis and hubs.
 */
#include "suspension/axle.h"
#include "mechanics/connector.h"

Axle::Axle(const Name& name, const AxleDesign& design, const World& world)
    : Component(name),
      world(world),
      adjustable(design.adjustable),
      adjustmentControl("adjustmentControl", adjustable),
      leftLinkage("leftLinkage", design.left, *this),
      rightLinkage("rightLinkage", design.right, *this) {}

void Axle::dependentParameters() {
    // Comes first, so that both sides work with the same shared values. Those of the left side
    // win.
    setup.right.shared = setup.left.shared;
    leftLinkage.dependentParameters(setup.left, *this);
    rightLinkage.dependentParameters(setup.right, *this);
}

// The linkages hang on the chassis and on its subframe, without an offset between them and the mounts.
void Axle::nameMounts(const Joint& chassis, const CutLoad& chassisCut) {
    const Inside axle(*this);
    connector("chassisFrame[1]", chassis);
    connector("subFrame[1]", chassis);
    connector("systemMass.frame_resolve", chassis.without(members::frame));
    alsoNamed("systemMass.calculateTotalMass", "=true to add its mass to that of the car", true);
    // The chassis offset shows the cut from both sides, the subframe offset only the plain frame.
    const Joint mount = chassis.carries(chassisCut);
    connectors("offset_Chassis[1]", mount, mount.reaction());
    connectors("offset_Subframe[1]", chassis, chassis);
    for (SuspensionLinkage* linkage : {&leftLinkage, &rightLinkage})
        linkage->nameJoints(chassis.without(members::der_T));    // they show those of their own parts
    // Takes the frame of the wheel carrier, the accelerations of the hub bearing and the cut at
    // the wheel hub, alike for both sides.
    const auto hub = [](const UprightBody& upright) {
        const UprightBody::HubBearing& bearing = upright.hubBearing_2;
        const CutLoad& load = upright.cuts.wheelhub;
        return Joint(bearing.wheelCarrier).accelerates(bearing.a_0, bearing.z_a).carries(load);
    };
    connector("hubFrame_L", hub(leftLinkage.upright.upright));
    connector("hubFrame_R", hub(rightLinkage.upright.upright));
}
