#include "suspension/rear_axle.h"

static const AxleDesign design{
    .left = {.left = true, .steered = false, .upperArmLoop = 10, .steeringLoop = 12, .pushrodLoop = 18},
    .right = {.left = false, .steered = false, .upperArmLoop = 13, .steeringLoop = 15, .pushrodLoop = 16},
    .adjustable = {.common = parameter(false), .frontOnly = false, .unused = false}};

RearAxle::RearAxle(const Name& name, const World& world) : Axle(name, design, world) {}
