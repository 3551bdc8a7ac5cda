#pragma once
#include "mechanics/cut_load.h"
#include "mechanics/orientation_rates.h"

// What the components that are joined at one frame share there. A variable is left out where nobody computes
// it; others can be added later, as a point of its own is.
struct Joint {
    Joint() = default;
    Joint(const Frame& frame) : Joint(frame.r_0, frame.R) { v_0 = &frame.r_0.der; }
    Joint(const VectorWithDer& r_0, const RealOrientation& R) : r_0(&r_0), v_0(&r_0.der), T(&R.T), w(&R.w) {}
    explicit Joint(const VectorWithDer& r_0) : r_0(&r_0), v_0(&r_0.der) {}
    explicit Joint(const RealOrientation& R) : T(&R.T), w(&R.w) {}
    Joint(const RealVector& r_0, const RealOrientation& R) : r_0(&r_0), T(&R.T), w(&R.w) {}
    Joint(const Frame& frame, const CutLoad& load) : Joint(frame) { carries(load.f, load.t); }
    Joint(const RealVector& r_0, const RealOrientation& R, const CutLoad& load) : Joint(r_0, R) {
        carries(load.f, load.t);
    }

    Joint& carries(const RealVector& force, const RealVector& torque) {
        f = &force;
        t = &torque;
        return *this;
    }
    Joint& accelerates(const RealVector& acceleration, const RealVector& angular) {
        a_0 = &acceleration;
        z_a = &angular;
        return *this;
    }
    Joint& carries(const RealVector& force) {    // a ball joint takes no torque
        f = &force;
        hasNoTorque = true;
        return *this;
    }
    Joint& carriesNothing() {
        hasNoForce = hasNoTorque = true;
        return *this;
    }
    Joint& turns(const FrameRates& ofChassis, bool across = false) {
        rates = &ofChassis;
        liesAcross = across;
        return *this;
    }
    Joint& turnsWith(const RealMatrix& derivative) {    // of its axes, at all points of the part
        der_T = &derivative;
        return *this;
    }
    Joint& showsItsOwn() {    // place, velocity and axes, as copies
        isCopy = true;
        return *this;
    }
    // Its axes alone, and another point of the same part.
    Joint axes() const {
        Joint other;
        other.T = T;
        other.der_T = der_T;
        other.w = w;
        other.z_a = z_a;
        other.rates = rates;
        other.liesAcross = liesAcross;
        return other;
    }
    Joint at(const RealVector& point, const RealVector& velocity, const RealVector& acceleration) const {
        Joint other = axes();
        other.r_0 = &point;
        other.v_0 = &velocity;
        other.a_0 = &acceleration;
        return other;
    }
    Joint at(const RealVector& point) const {
        Joint other = axes();
        other.r_0 = &point;
        return other;
    }
    Joint at(const VectorWithDer& point) const {
        Joint other = at(static_cast<const RealVector&>(point));
        other.v_0 = &point.der;
        return other;
    }
    Joint at(const VectorWithDer& point, const RealVector& acceleration) const {
        return at(point, point.der, acceleration);
    }
    Joint at(const VectorWithDer2& point) const { return at(point, point.der, point.der2); }
    // What else belongs to a frame that holds its place and axes itself.
    Joint beyondFrame() const {
        Joint other = *this;
        other.r_0 = other.v_0 = other.w = nullptr;
        other.T = nullptr;
        return other;
    }
    Joint reaction() const {
        Joint other = *this;
        other.sign = -sign;
        return other;
    }

    const RealVector *r_0 = nullptr, *v_0 = nullptr, *a_0 = nullptr;
    const RealMatrix *T = nullptr, *der_T = nullptr;
    const RealVector *w = nullptr, *z_a = nullptr;
    const RealVector *f = nullptr, *t = nullptr;
    double sign = 1;                      // of the load
    const FrameRates* rates = nullptr;    // of the chassis, whose axes it has
    bool liesAcross = false;              // with the axes of the powertrain instead
    bool hasNoForce = false, hasNoTorque = false, isCopy = false;
    bool hasOwnAxes = false;    // copies of them alone
};

// Names the joint as the component does that bears the name: connector("link_1.frame_a", atInnerJoint).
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
