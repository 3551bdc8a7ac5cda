#pragma once
#include "model_call.h"

// What a pass computes beside the motion. It leaves out nothing else, and only where nobody looks (unseen):
// there it is asked for derivatives or crossing functions alone.

// The forces inside the mechanics. Only outputs and results have them.
inline bool wantsInnerForces(const ModelCallArguments& call) { return !call.unseen; }

// What the sensors find on the road. No derivative depends on it, but each step searches from the last one's
// place.
inline bool wantsSensorsOnRoad(const ModelCallArguments& call) {
    return !call.unseen || call.demandLevel == Demand::crossings;
}

// An engine that stands may break loose by its torque. No other event depends on accelerations.
inline bool wantsAccelerations(const ModelCallArguments& call, bool engineStands) {
    return !call.unseen || call.demandLevel != Demand::crossings || engineStands;
}
