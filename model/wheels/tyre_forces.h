/*
 * Declares the force side of a wheel: its coefficients, the slip forces, and a vertical spring and
 * damper. dependentParameters spreads radius and coefficients to the parts and sets the inflation
 * pressure; constants passes that pressure on, so it must come later. TyreSpring::load turns a
 * radius and its rate into the wheel load.
 */
#pragma once
#include "wheels/slip_forces.h"

// The data of a tyre.
struct TyreData : Component, TyreCoefficients, VerticalInteraction {
    explicit TyreData(const Name& name) : Component(name, parameter()) {}
    Boolean transient{"transient", "=true if the contact patch needs time to deflect", constant(true)};
};

// The tyre as a spring and damper between rim and road.
struct TyreSpring : TyrePart<VerticalCoefficients, TyreRange>, VerticalInteraction {
    using TyrePart::TyrePart;
    Boolean kelvinModel{"kelvinModel", "=true for constant stiffness and damping", constant(true)};
    RealWithDer tyreDeflection{"tyreDeflection", "Compression of the tyre [m]"};

    // Hides the take of TyrePart but calls it, then adds the group that TyrePart does not know.
    void take(const TyreData& data);
    // der_radius is negative while the tyre is being compressed, which makes the damping add to
    // the load.
    double load(double radius, double der_radius);
};

struct TyreForces : Component {
    TyreForces(const Name& name, Wheel& wheel) : Component(name), slipForces("slipForces", wheel) {}

    // given
    Settled settled;
    Boolean pureSlipCalculation{"pureSlipCalculation", "=true to neglect the effects of combined slip"};
    Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
    Real rRim{"rRim", "Radius of rim [m]"};
    Real width{"width", "Width of tyre [m]"};
    Real fz_external{"const.k", "External vertical force [N]", parameter(0)};

    // computed
    Real inflationPressure{"inflationPressureConstant.k", "Inflation pressure [Pa]"};
    // The limiter has no object here: its two limits are members with dotted names, filled from
    // data.
    Real gammaMax{"gammaLimiter.uMax", "Highest camber angle [rad|deg]"};
    Real gammaMin{"gammaLimiter.uMin", "Lowest camber angle [rad|deg]"};

    // components
    Moving moving;
    TyreData data{"data"};
    SlipForces slipForces;
    TyreSpring verticalDynamics{"verticalDynamics"};

    void nameSignals() const;    // for its parts
    void dependentParameters();
    void constants() { slipForces.constants(inflationPressure); }

private:
    // Reads the radius from data, so that must be set before the call.
    double verticalStiffness() const;
};
