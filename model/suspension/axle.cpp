#include "suspension/axle.h"

Axle::Axle(const Name& name, const AxleDesign& design, const World& world)
    : Component(name),
      world(world),
      adjustable(design.adjustable),
      adjustmentControl("adjustmentControl", adjustable),
      leftLinkage("leftLinkage", design.left, *this),
      rightLinkage("rightLinkage", design.right, *this) {}
