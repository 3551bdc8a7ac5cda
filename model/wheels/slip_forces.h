#pragma once
#include "wheels/tyre_coefficients.h"

struct SlipForces;
struct Wheel;

// The formulas know left wheels in their own axes. To them a right wheel leans like its mirror image.
struct Camber {
    Camber(const Real& gamma, bool left)
        : gamma(gamma), left(left), angle(left ? gamma : -gamma), sine(std::sin(angle)) {}
    friend std::string nameOf(const Camber& camber);    // of the sine

    const Real& gamma;
    bool left;
    double angle, sine;
};

// A part of the tyre with its own copy of the coefficients that it uses.
template <class... Groups> struct TyrePart : Component, Groups... {
    explicit TyrePart(const Name& name) : Component(name) {}
    void take(const TyreCoefficients& tyre) { ((static_cast<Groups&>(*this) = tyre), ...); }
};

// Deflection of the contact patch, the slip that it stands for, and what the other parts need to know of it.
struct SlipCalculation : TyrePart<RelaxationCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers,
                                  TyreRange, LateralCoefficients> {
    SlipCalculation(const Name& name, SlipForces& tyre);

    // of the wheel
    const Real &fz, &v_x, &gamma, &dpi, &kappa;

    Real fz0Prime{"vert.fz0Prime", "Nominal wheel load with its scale [N]"};
    Real Cy{"pureLat.Cy", "Shape of lateral force over slip angle [1]"};
    RealWithDer u{"u", "Longitudinal deflection of contact patch [m]", state()};
    RealWithDer v{"v", "Lateral deflection of contact patch [m]", state()};

    // computed
    Real dfz{"vert.dfz", "Wheel load above the nominal one, as a share of it [1]"};
    Real Vsx{"Vsx", "Longitudinal slip velocity [m/s]"};
    Real v_y{"v_y", "Lateral velocity of contact point in the axes of the tyre [m/s]"};
    Real Vs{"slip.Vs", "Slip speed [m/s]"};
    Real lmuxV{"slip.lmuxV", "Scale of longitudinal friction at this slip speed [1]"};
    Real lmuyV{"slip.lmuyV", "Scale of lateral friction at this slip speed [1]"};
    Real lmuyPrime{"slip.lmuyPrime", "Scale of vertical shifts of lateral force [1]"};
    Real tanAlpha{"slip.tanAlpha", "Tangent of slip angle [1]"};
    Real kVlow{"kVlow", "Damping of the deflection at low velocity [N.s/m]"};
    Real sigmaAlpha{"sigmaAlpha", "Lateral relaxation length [m]"};
    Real sigmaKappa{"sigmaKappa", "Longitudinal relaxation length [m]"};
    Real mueY{"pureLat.mueY", "Lateral friction coefficient [1]"};
    Real Dy{"pureLat.Dy", "Highest lateral force [N]"};
    Real By{"pureLat.By", "How fast lateral force grows with slip angle [1]"};
    Real SHy{"pureLat.SHy", "Horizontal shift of lateral force [1]"};
    Real SVy{"pureLat.SVy", "Vertical shift of lateral force [N]"};
    Real kyAlpha{"pureLat.kyAlpha", "Cornering stiffness [N/rad]"};
    Real kyAlphaGamma0{"pureLat.kyAlphaGamma0", "Cornering stiffness of the upright wheel [N/rad]"};
    Real Dx{"pureLong.Dx", "Highest longitudinal force [N]"};
    Real kxKappa{"pureLong.kxKappa", "Slip stiffness [N]"};
    Real fy{"fy", "Lateral force in the axes of the tyre [N]"};

    void compareLoad();
    void friction(const Real& mue);
    double digressive(const Real& friction) const;
    void relaxation();
    double slipAngle() const;
    double slipRatio() const;
    void deflect(double rollingVelocity);
};
struct PureLateral : TyrePart<LateralCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;

    void grip(SlipCalculation& slip, const Camber& camber) const;
    void uprightStiffness(SlipCalculation& slip) const;
    double force(SlipCalculation& slip, const Camber& camber) const;
    double uprightForce(const SlipCalculation& slip) const;

private:
    double friction(const SlipCalculation& slip) const;
    double stiffness(const SlipCalculation& slip, double load) const;
    double horizontalShift(const SlipCalculation& slip) const;
    double verticalShift(const SlipCalculation& slip) const;
};
struct PureLongitudinal
    : TyrePart<LongitudinalCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
    Real Cx{"Cx", "Shape of longitudinal force over slip [1]"};

    double stiffness(const SlipCalculation& slip) const;
    double force(SlipCalculation& slip) const;
};
struct EffectiveRadius
    : TyrePart<TyreRange, VerticalCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
    Real cz{"cz", "Vertical stiffness at the present pressure [N/m]"};

    double rolling(const Real& fz, const Real& w) const;
};
// Nominal load and pressure, to which the other parts refer.
struct LoadScaling : TyrePart<VerticalCoefficients, TyreRange, ScaleFactors, SmallNumbers> {
    using TyrePart::TyrePart;
};
struct RollingResistance
    : TyrePart<RollingResistanceCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;

    double torque(const SlipCalculation& slip, double fx, const Real& inflationPressure,
                  double rollingVelocity) const;
};
struct OverturningTorque
    : TyrePart<OverturningCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;

    double torque(const SlipCalculation& slip, const Camber& camber) const;
};
struct CombinedLongitudinalSlip
    : TyrePart<CombinedLongitudinalCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;

    double share(const SlipCalculation& slip, const Camber& camber) const;
};
struct CombinedLateralSlip
    : TyrePart<CombinedLateralCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;

    double share(const SlipCalculation& slip, double sineOfCamber) const;
    double forceFromSlip(const SlipCalculation& slip, const Camber& camber) const;
};
struct AligningTorque
    : TyrePart<AligningCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers, TyreRange> {
    using TyrePart::TyrePart;
    Real Ct{"Ct", "Shape of trail over slip angle [1]"};

    double torque(const SlipCalculation& slip, const Camber& camber, double uprightFy, double fx) const;

private:
    double trail(const SlipCalculation& slip, const Camber& camber, double friction) const;
    double residual(const SlipCalculation& slip, const Camber& camber, double friction) const;
    double residualShare(const SlipCalculation& slip, double friction) const;
    double equivalentAngle(const SlipCalculation& slip, double angle, const char* square) const;
};

// Forces and torques of the Magic Formula. It knows left wheels in its own axes; signs make the others fit.
struct SlipForces : Component, TyreCoefficients {
    SlipForces(const Name& name, Wheel& wheel);
    Wheel& wheel;

    Boolean leftWheel;
    Boolean pureSlipCalculation{"pureSlipCalculation", "=true to neglect the effects of combined slip"};

    // computed
    Integer mirrorVy{"mirrorVy.k", "Sign of lateral velocity"};
    Integer convertAxesFy{"convertAxesFy.k", "Sign of lateral force"};
    Integer convertAxesTy{"convertAxesTy.k", "Sign of rolling resistance torque"};
    Integer mirrorAligningTorque{"mirrorAligningTorque.k", "Sign of aligning torque"};
    Real dpi{"dpi", "Inflation pressure above the nominal one, as a share of it [1]"};
    Real gamma{"gamma", "Camber angle within the limits of the tyre [rad|deg]"};

    // components
    SlipCalculation slipCalculation{"slipCalculation", *this};
    PureLateral pureLateral{"pureLateral"};
    PureLongitudinal pureLongitudinal{"pureLongitudinal"};
    EffectiveRadius effectiveRadius{"effectiveRadiusCalc"};
    LoadScaling verticalDynamics{"verticalDynamics"};
    RollingResistance rollingResistanceTorque{"rollingResistanceTorque"};
    OverturningTorque overturningTorque{"overturningTorque"};
    CombinedLongitudinalSlip combinedLongitudinalSlip{"combinedLongitudinalSlip"};
    CombinedLateralSlip combinedLateralSlip{"combinedLateralSlip"};
    AligningTorque aligningTorque{"aligningTorque"};

    void takeCoefficients(const TyreCoefficients& tyre, double verticalStiffness);
    void signs();
    void constants(double inflationPressure);

    void forces(const Real& mue);    // from the load, the camber and the speeds of the contact point
    void deflect();                  // rates of the contact patch

private:
    double rollingVelocity() const;
    void slipSpeeds();
    void slipAngle(const Camber& camber);
    void publish() const;
};
