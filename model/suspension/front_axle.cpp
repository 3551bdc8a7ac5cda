#include "suspension/front_axle.h"

static const AxleDesign design{
    .left = {.left = true, .steered = true, .upperArmLoop = 4, .steeringLoop = 6, .pushrodLoop = 39},
    .right = {.left = false, .steered = true, .upperArmLoop = 7, .steeringLoop = 9, .pushrodLoop = 43},
    .adjustable = {.common = parameter(false), .frontOnly = parameter(false), .unused = parameter(false)}};

FrontAxle::FrontAxle(const Name& name, const World& world) : Axle(name, design, world) {}
