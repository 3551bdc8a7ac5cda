#pragma once
#include "car.h"
#include "mechanics/load.h"
#include "transmission/gearset.h"

// What engine and gearbox need at the chassis' origin. housing is the acceleration of the gearbox, flywheel
// the der_w of the flywheel, and clutch the torque of the engine on the clutch. The final drive has a mount
// of its own, whose torque is not part of this.
template <class T> Load<T> loadOfPowertrain(Vehicle& vehicle, const FrameAcceleration<T>& chassis,
                                            const Vector3<T>& housing, const T& flywheel,
                                            const GearsetTorques<T>& gearset, double clutch);
