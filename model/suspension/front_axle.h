#pragma once
#include "inboard/inboard_suspension.h"
#include "steering/steering.h"

struct FrontAxle : Axle {
    FrontAxle(const Name& name, const World& world);

    Real fRack{"summary.fRack", "Force on the rack, to the left [N]"};
    Steering steering{"steering", *this};
    InboardSuspension inboardSuspension{"inboardSuspension", *this, 3};
};
