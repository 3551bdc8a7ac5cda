#pragma once
#include "suspension/corner_mechanics.h"

// What the car's equations of motion are solved for. Both systems make these numbers from their own unknowns.
template <class T> struct CarMotion {
    FrameAcceleration<T> chassis;
    struct Corner {
        T joint, rod;       // der_w of the lower arm's joint, force of the upright's rod
        Vector3<T> belt;    // acceleration of the tyre's belt, where it is solved for
    } corners[4];           // rear right, rear left, front right, front left
    Vector3<T> housing;     // acceleration of the transmission's origin
    T sa, flywheel, inputShaft, variatorInput, outputShaft, wheel_4, wheel_3;
    T driveShaftTorque;
};

// What is left over of them and must be zero.
template <class T> struct CarLeftOver {
    Load<T> chassis;
    struct Corner {
        T rod, joint;
        Vector3<T> belt;
    } corners[4];
    Vector3<T> housing;
    T flywheel, variator, zeroGear, outputShaft, differential, wheel_4, wheel_3;
};

// Expected of the parts, each at the chassis' origin and in its axes:
//
//   steering/steering.h      RackEnds<T> Steering::accelerate(const FrameAcceleration<T>& chassis)
//                            { Vector3<T> right, left; }: accelerations of the frames that hold the trackrods
//                            Load<T> Steering::load(const FrameAcceleration<T>& chassis, const RackEnds<T>&,
//                                                   const Load<T>& rightTrackrod, const Load<T>&
//                                                   leftTrackrod)
//   powertrain_mechanics.h   Load<T> loadOfPowertrain(Vehicle&, const ControlBus&,
//                                                     const FrameAcceleration<T>& chassis,
//                                                     const Vector3<T>& housing, const T& flywheel,
//                                                     const GearsetTorques<T>&)
//                            engine, housing and mounts, without drivelineMount.t[2]
//   wheels/wheel.h           T Wheel::spinLeftOver(const T& der_w, const T& z_x, const T& hubTorque,
//                                                  Brake&, double brakeTorque)
//                            z_x: of the carrier about the axle; stores what the rear wheels name
