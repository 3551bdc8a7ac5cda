#pragma once
#include "mechanics/cut_load.h"
#include "mechanics/orientation_rates.h"

// The members of a connector.
namespace members {
enum {
    r_0 = 1,
    der_r_0 = 2,
    der2_r_0 = 4,
    place = r_0 | der_r_0 | der2_r_0,
    T = 8,
    w = 16,
    axes = T | w,
    frame = r_0 | der_r_0 | axes,    // what a Frame holds
    der_T = 32,
    der_w = 64,
    f = 128,
    t = 256,
    load = f | t
};
}

// What the components that are joined at one frame share there. A variable is left out where nobody computes
// it. Each function gives the joint as it is but for what the function says.
struct [[nodiscard]] Joint {
    Joint() = default;
    Joint(const Frame& frame) : Joint(frame.r_0, frame.R) {}
    Joint(const VectorWithDer& r_0, const RealOrientation& R) : r_0(&r_0), v_0(&r_0.der), T(&R.T), w(&R.w) {}
    explicit Joint(const VectorWithDer& r_0) : r_0(&r_0), v_0(&r_0.der) {}
    explicit Joint(const RealOrientation& R) : T(&R.T), w(&R.w) {}
    Joint(const RealVector& r_0, const RealOrientation& R) : r_0(&r_0), T(&R.T), w(&R.w) {}

    Joint carries(const RealVector& force, const RealVector& torque) const;
    Joint carries(const CutLoad& load) const { return carries(load.f, load.t); }
    Joint carries(const RealVector& force) const;    // a ball joint takes no torque
    Joint carriesNothing() const;
    Joint reaction() const;    // as the other side feels it

    Joint accelerates(const RealVector& acceleration, const RealVector& angular) const;
    Joint turns(const FrameRates& ofChassis) const;
    Joint turnsAcross(const FrameRates& ofChassis) const;    // with the axes of the powertrain
    Joint turns(const RealMatrix& derivative) const;         // of its axes, at all points of the part

    // Another point of the same part, and no point at all.
    Joint at(const RealVector& point, const RealVector& velocity, const RealVector& acceleration) const;
    Joint at(const VectorWithDer& point, const RealVector& acceleration) const;
    Joint at(const VectorWithDer2& point) const { return at(point, point.der2); }
    Joint at(const VectorWithDer& point) const;
    Joint at(const RealVector& point) const;
    Joint axes() const;
    Joint orientation() const;    // only how it stands and turns

    // Without members that the component declares itself, such as without(members::place).
    Joint without(int which) const;
    // These are copies that follow the joint, not further names of its variables.
    Joint copies(int which) const;

    const RealVector *r_0 = nullptr, *v_0 = nullptr, *a_0 = nullptr;
    const RealMatrix *T = nullptr, *der_T = nullptr;
    const RealVector *w = nullptr, *z_a = nullptr;
    const RealVector *f = nullptr, *t = nullptr;
    double sign = 1;                      // of the load
    const FrameRates* rates = nullptr;    // of the chassis, whose axes it has
    bool liesAcross = false;              // with the axes of the powertrain instead
    bool hasNoForce = false, hasNoTorque = false;
    int copied = 0;
};

// What flanges of shafts and sliding ones share.
inline constexpr Description flangeAngle{"Absolute rotation angle of flange [rad|deg]"},
    flangeTorque{"Cut torque in the flange [N.m]", true}, flangePosition{"Absolute position of flange [m]"},
    flangePull{"Cut force directed into flange [N]", true};

// Names the joint as the component does that bears the name: connector("link_1.frame_a", atInnerJoint). Force
// and torque act on that component.
void connector(const Name& name, const Joint& joint);
void connectors(const Name& component, const Joint& frame_a, const Joint& frame_b);

// The same for a flange of a shaft, and for one that slides.
void shaftFlange(const Name& name, const Real& phi, const Real& tau, double sign = 1);
void slidingFlange(const Name& name, const Real& s, const Real& f, double sign = 1);

// Flange of a shaft together with the frame of its bearing.
void bearingFlange(const Name& name, const Joint& bearing, const Real& phi);
void bearingFlange(const Name& name, const Joint& bearing, const Real& phi, const Real& tau, double sign = 1);

// One that is fixed at the origin.
void fixedShaftFlange(const Name& name, const Real& tau, double sign = 1);
void fixedSlidingFlange(const Name& name, const Real& f, double sign = 1);
