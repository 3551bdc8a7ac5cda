#pragma once
#include "brakes/brakes.h"
#include "suspension/suspension_linkage.h"
#include "wheels/wheel.h"

// How the parts of a corner accelerate, from the chassis outwards.
template <class T> struct CornerAccelerations {
    FrameAcceleration<T> lowerArm, upperArm;
    Upright::Accelerations<T> upright;
    FrameAcceleration<T> carrier, rocker, pushrod;
    Vector3<T> belt;
    Vector3<T> beltFromUpright;    // zero, or what is left over where the belt is solved for
};

// What a corner needs at the chassis' origin and, for the trackrod, at the frame that holds it. Two balances
// are left over and must be zero: the upper arm's about its joint, as a force along the upright's rod, and
// the lower arm's, as a torque.
template <class T> struct CornerLoads {
    Load<T> lowerArm, upperArm, rocker, trackrod;
    T rod, joint;
};

// Linkage, brake and wheel of one corner in motion. Next to what the chassis does, the unknowns are der_w of
// the lower arm's joint, f_rod of the upright's rod, and the acceleration of the belt where it is solved for.
struct CornerMechanics {
    SuspensionLinkage& linkage;
    Brake& brake;
    Wheel& wheel;

    // steering is the acceleration of the frame that holds the trackrod. The belt goes with the upright, or
    // everything on the wheel carrier goes with the belt.
    template <class T> CornerAccelerations<T> accelerate(const FrameAcceleration<T>& chassis,
                                                         const Vector3<T>& steering, const T& der_w);
    template <class T> CornerAccelerations<T> accelerate(const FrameAcceleration<T>& chassis,
                                                         const Vector3<T>& steering, const T& der_w,
                                                         const Vector3<T>& belt);

    template <class T> CornerLoads<T> load(const CornerAccelerations<T>& a, const T& f_rod);

    // Stores the angular acceleration of the wheel carrier alone.
    void turnCarrier(const FrameAcceleration<double>& chassis, const Vector& steering, double der_w) {
        brake.caliper.body.z_a = accelerateUpright(chassis, steering, der_w).carrier.z_a;
    }

    // A driven wheel turns with der_w against its carrier. What is left over of the torques about the axle
    // must be zero; hub is the one that the shaft takes.
    template <class T> T spinLeftOver(const T& der_w, const Vector3<T>& carrier, const T& hub);

private:
    template <class T> CornerAccelerations<T> accelerateUpright(const FrameAcceleration<T>& chassis,
                                                                const Vector3<T>& steering, const T& der_w);
    template <class T> void accelerateCarrier(const FrameAcceleration<T>& chassis, CornerAccelerations<T>& a);
    template <class T> Load<T> loadOnRod(const CornerAccelerations<T>& a, CornerLoads<T>& loads);
};

// In the order of the wheels, from front left to rear right.
struct Vehicle;
std::array<CornerMechanics, 4> cornersOf(Vehicle& vehicle);

// Outwards

template <class T> CornerAccelerations<T>
CornerMechanics::accelerate(const FrameAcceleration<T>& chassis, const Vector3<T>& steering, const T& der_w) {
    CornerAccelerations<T> a = accelerateUpright(chassis, steering, der_w);
    a.belt = store(wheel.beltAcceleration, wheel.beltOn(a.carrier));
    accelerateCarrier(chassis, a);
    return a;
}
template <class T> CornerAccelerations<T> CornerMechanics::accelerate(const FrameAcceleration<T>& chassis,
                                                                      const Vector3<T>& steering,
                                                                      const T& der_w,
                                                                      const Vector3<T>& belt) {
    CornerAccelerations<T> a = accelerateUpright(chassis, steering, der_w);
    a.belt = store(wheel.beltAcceleration, belt);
    a.beltFromUpright = belt - wheel.beltOn(a.carrier);
    a.carrier.a_0 = a.carrier.a_0 + a.beltFromUpright;
    accelerateCarrier(chassis, a);
    return a;
}

template <class T>
CornerAccelerations<T> CornerMechanics::accelerateUpright(const FrameAcceleration<T>& chassis,
                                                          const Vector3<T>& steering, const T& der_w) {
    CornerAccelerations<T> a{};
    ControlArm &lowerArm = linkage.lowerControlArm, &upperArm = linkage.upperControlArm;
    a.lowerArm = linkage.lowerControlArmMounts.accelerate(chassis, der_w);
    const Vector3<T> lowerJoint = store(linkage.lowerOuterJoint, lowerArm.accelerate(a.lowerArm));
    a.upperArm = linkage.upperControlArmMounts.accelerate(upperArm.frame, chassis,
                                                          linkage.rollControlFrame.r_0, lowerJoint);
    const Vector3<T> upperJoint = store(linkage.upright.upperOuterJoint, upperArm.accelerate(a.upperArm));

    OuterJoints& joints = linkage.upright.outerJoints;
    const Vector3<T> rod = joints.upright.accelerate(lowerArm.frame, a.lowerArm.z_a, upperJoint - lowerJoint);
    const VectorWithDer& inner = linkage.trackrod.trackrod.r0_a;
    const Vector3<T> trackrod = store(
        joints.trackrodJoint, acceleration(linkage.steeringFrame, FrameAcceleration<T>{steering, chassis.z_a},
                                           linkage.trackrod.fixedTranslation_a.r));
    a.upright = linkage.upright.accelerate(joints.steeringPivot.accelerate(
        linkage.rollControlFrame, joints.upright.frame_ia, {lowerJoint, store(joints.rodAcceleration, rod)},
        {0, 0, 0}, inner, inner.der, trackrod));
    a.carrier = {a.upright.hub.a_0, linkage.upright.toWheelCarrier().T * a.upright.hub.z_a};
    return a;
}

template <class T>
void CornerMechanics::accelerateCarrier(const FrameAcceleration<T>& chassis, CornerAccelerations<T>& a) {
    a.upright.hub.a_0 = store(brake.caliper.body.a_0, a.carrier.a_0);
    store(brake.caliper.body.z_a, a.carrier.z_a);
    a.rocker = linkage.rockerPushrod.accelerate(chassis, a.upright.hub);
    a.pushrod = linkage.rockerPushrod.acceleratePushrod(a.rocker, a.upright.hub);
}

// Inwards

template <class T> CornerLoads<T> CornerMechanics::load(const CornerAccelerations<T>& a, const T& f_rod) {
    CornerLoads<T> loads;
    OuterJoints& joints = linkage.upright.outerJoints;
    ControlArm &lowerArm = linkage.lowerControlArm, &upperArm = linkage.upperControlArm;
    const Load<T> carried = loadOnRod(a, loads);
    const Vector3<T> end = joints.upright.forceAtEnd(joints.upright.forceAcross(carried), f_rod);
    const Vector3<T> atUpperArm =
        store(joints.upperControlArm, upperArm.frame.R.T * (transpose(lowerArm.frame.R.T) * end));
    const Load<T> onUpperArm = upperArm.load(a.upperArm, {atUpperArm, {}});
    const Load<T> onLowerArm = lowerArm.load(a.lowerArm, joints.upright.load(carried, end));

    // The rod's own share of the upper arm's balance is taken out and put in as what it is.
    const double lever =
        dot(cross(joints.flexureAxis, linkage.upperControlArmMounts.upperControlArmMount.r_b),
            joints.upright_eRod_b);
    loads.rod = f_rod * (1 - lever / joints.aux1) - dot(joints.flexureAxis, onUpperArm.t) / joints.aux1;
    loads.joint = dot(linkage.lowerControlArmMounts.joint_1.motion.e, onLowerArm.t);
    loads.upperArm = linkage.upperControlArmMounts.load(onUpperArm);
    loads.lowerArm = linkage.lowerControlArmMounts.load(onLowerArm);
    return loads;
}

// On the upright's rod, from wheel, brake, pushrod and trackrod.
template <class T>
Load<T> CornerMechanics::loadOnRod(const CornerAccelerations<T>& a, CornerLoads<T>& loads) {
    const Load<T> carrier = wheel.load(a.carrier, a.belt) + brake.load(a.carrier, wheel.rim.mass.w);
    const RockerPushrod::Loads<T> pushrod =
        linkage.rockerPushrod.load(a.rocker, a.pushrod, linkage.rockerFrame);
    loads.rocker = store(linkage.rockerOnChassis, pushrod.chassis);
    Upright& upright = linkage.upright;
    const Load<T> atShim =
        upright.load(a.upright, carrier, pushrod.hub, linkage.rockerPushrod.fixedTranslation.r);

    RevoluteWithLengthConstraint& pivot = upright.outerJoints.steeringPivot;
    Trackrod& trackrod = linkage.trackrod;
    const Vector3<T> force = trackrod.force(pivot.e, upright.acrossShim_16(atShim).t);
    loads.trackrod = Load<T>{force, {}}.at(trackrod.fixedTranslation_a.r);
    store(linkage.steeringTorque, loads.trackrod.t);
    const Vector3<T> onUpright =
        linkage.rollControlFrame.R.T * (transpose(linkage.chassisFrame.R.T) * (-1 * force));
    const Load<T> atPivot =
        upright.loadOnPivot(atShim, store(trackrod.trackrod.f_b, onUpright), trackrod.fixedTranslation_b.r);
    store(pivot.cut_b, -atPivot);
    return atPivot.behind(pivot.R_rel.T);
}

template <class T> T CornerMechanics::spinLeftOver(const T& der_w, const Vector3<T>& carrier, const T& hub) {
    const T acceleration = store(wheel.rim.mass.w.der, der_w) + carrier.x;
    const auto inertia = [](const RotatingBody& body) -> double { return body.internal.inertia.I_11; };
    const T belt = store(wheel.beltTurns, inertia(wheel.tyreBelt.beltMass) * acceleration);
    const T ring = store(wheel.rimTurns, inertia(wheel.rim.mass) * acceleration);
    const T disc = store(brake.discTurns, inertia(brake.disc.body) * acceleration);
    const double road = wheel.beltFlangeTorque, braking = brake.connection.torque;
    const T onRim = store(wheel.rimFlangeTorque, -1 * (belt + road));
    return ring + disc + hub + braking - onRim;
}
