#pragma once
#include "inboard/inboard_suspension.h"

struct RearAxle : Axle {
    RearAxle(const Name& name, const World& world);

    RearInboardSuspension inboardSuspension{"inboardSuspension", *this, 11};
};
