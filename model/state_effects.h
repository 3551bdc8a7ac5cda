#pragma once
#include "model_description.h"

// Which derivatives the car's states change.
std::span<const StateEffect> stateEffects();
