#pragma once
#include "mechanics/frame.h"

// Frame that lies on the world's.
struct FixedFrame : Component {
    using Component::Component;
    RealVector r_0{"r_0", framePlace, constant(0)};
    RealOrientation R{"R", worldAxes};
};
