#pragma once
#include "mechanics/system_mass.h"

// Frame between chassis and suspension or engine.
struct Subframe : Component {
    using Component::Component;
    SystemMass systemMass{"systemMass"};
};
