/*
 * Adds up the load that engine and gearbox put on the chassis, from given accelerations and
 * gearset torques. The gearbox acceleration is carried over to the engine's origin, each unit
 * turns its motion into a load, and the mounts bring the sum to the chassis.
 */
#include "powertrain_mechanics.h"
#include "engine/engine.h"
#include "mechanics/mention.h"
#include "mechanics/passing.h"
#include "transmission/engine_mounts.h"
#include "transmission/transmission.h"

template <class T> Load<T> loadOfPowertrain(Vehicle& vehicle, const FrameAcceleration<T>& chassis,
                                            const Vector3<T>& housing, const T& flywheel,
                                            const GearsetTorques<T>& gearset, double clutch) {
    const Frame& frame = vehicle.chassisFrame;
    Transmission& transmission = vehicle.transmission;
    // The gearbox has a linear acceleration of its own but turns with the chassis, so z_a is
    // shared.
    const FrameAcceleration<T> gearbox{housing, chassis.z_a};
    // The offset is negated to go back from the gearbox: with (0.5, 0, 0) the point lies at (-0.5,
    // 0, 0). The result is also stored in engine.origin, so a call changes the vehicle.
    const Vector3<T> origin =
        store(vehicle.engine.origin, acceleration(frame, gearbox, -1 * transmission.localOffset));

    const Load<T> ofTransmission = transmission.load(frame, gearbox, gearset);
    const Load<T> ofEngine =
        vehicle.engine.load(frame, FrameAcceleration<T>{origin, chassis.z_a}, flywheel, clutch);
    return vehicle.mounts.load(frame, chassis, ofTransmission + ofEngine);
}

// The template's body is in this file only, so each number type in use needs its instantiation
// here; without it the program does not link.
template Load<double> loadOfPowertrain(Vehicle&, const FrameAcceleration<double>&, const Vector&,
                                       const double&, const GearsetTorques<double>&, double);
template Load<Columns> loadOfPowertrain(Vehicle&, const FrameAcceleration<Columns>&, const Vector3<Columns>&,
                                        const Columns&, const GearsetTorques<Columns>&, double);
template Load<Passing> loadOfPowertrain(Vehicle&, const FrameAcceleration<Passing>&, const Vector3<Passing>&,
                                        const Passing&, const GearsetTorques<Passing>&, double);
template Load<Mention> loadOfPowertrain(Vehicle&, const FrameAcceleration<Mention>&, const Vector3<Mention>&,
                                        const Mention&, const GearsetTorques<Mention>&, double);
