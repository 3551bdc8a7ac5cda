#include "suspension/axle.h"
#include "mechanics/connector.h"

Axle::Axle(const Name& name, const AxleDesign& design, const World& world)
    : Component(name),
      world(world),
      adjustable(design.adjustable),
      adjustmentControl("adjustmentControl", adjustable),
      leftLinkage("leftLinkage", design.left, *this),
      rightLinkage("rightLinkage", design.right, *this) {}

// The linkages hang on the chassis and on its subframe, without an offset between them and the mounts.
void Axle::nameMounts(const Joint& chassis, const CutLoad& chassisCut) {
    const Inside axle(*this);
    connector("chassisFrame[1]", chassis);
    connector("subFrame[1]", chassis);
    connector("systemMass.frame_resolve", chassis.beyondFrame());
    const Joint mount = Joint(chassis).carries(chassisCut.f, chassisCut.t);
    connectors("offset_Chassis[1]", mount, mount.reaction());
    connectors("offset_Subframe[1]", chassis, chassis);
    Joint ofLinkages = chassis;
    ofLinkages.rates = nullptr;    // they show those of their own parts
    leftLinkage.nameJoints(ofLinkages);
    rightLinkage.nameJoints(ofLinkages);
    connector("hubFrame_L", leftLinkage.upright.upright.hubBearing_2.wheelCarrier);
    connector("hubFrame_R", rightLinkage.upright.upright.hubBearing_2.wheelCarrier);
}
