#pragma once
#include "simulation/run_state.h"

using CoreFunction = std::function<int(CoreCall&, const CoreCallbacks&)>;

// Goes on to the next output point of the current instance, through all events on the way.
RunStatus aadsbs(const CoreFunction& core = callCore);
