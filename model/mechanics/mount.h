#pragma once
#include "mechanics/orientation_rates.h"

// Brakes, bearings and the powertrain turn against mounts about the world's x axis. This is how far a mount
// has turned with the frame that holds it, how fast it turns, and how that changes.
double mountAngle(const RealMatrix& T);
double mountSpeed(const RealMatrix& T, const RealMatrix& der_T);
double mountAcceleration(const RealMatrix& T, const FrameRates& rates);
