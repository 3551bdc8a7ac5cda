#pragma once
#include "wheels/tyre_coefficients.h"

// A part of the tyre with its own copy of the coefficients that it uses.
template <class... Groups> struct TyrePart : Component, Groups... {
    explicit TyrePart(const Name& name) : Component(name) {}
    void take(const TyreCoefficients& tyre) { ((static_cast<Groups&>(*this) = tyre), ...); }
};

// Deflection of the contact patch, and the slip that it stands for.
struct SlipCalculation : TyrePart<RelaxationCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers,
                                  TyreRange, LateralCoefficients> {
    using TyrePart::TyrePart;
    Real fz0Prime{"vert.fz0Prime", "Nominal wheel load with its scale [N]"};
    Real Cy{"pureLat.Cy", "Shape of lateral force over slip angle [1]"};
    RealWithDer u{"u", "Longitudinal deflection of contact patch [m]", state()};
    RealWithDer v{"v", "Lateral deflection of contact patch [m]", state()};
};
struct PureLateral : TyrePart<LateralCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
};
struct PureLongitudinal
    : TyrePart<LongitudinalCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
    Real Cx{"Cx", "Shape of longitudinal force over slip [1]"};
};
struct EffectiveRadius
    : TyrePart<TyreRange, VerticalCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
    Real cz{"cz", "Vertical stiffness at the present pressure [N/m]"};
};
// Nominal load and pressure, to which the other parts refer.
struct LoadScaling : TyrePart<VerticalCoefficients, TyreRange, ScaleFactors, SmallNumbers> {
    using TyrePart::TyrePart;
};
struct RollingResistance
    : TyrePart<RollingResistanceCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
};
struct OverturningTorque
    : TyrePart<OverturningCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
};
struct CombinedLongitudinalSlip
    : TyrePart<CombinedLongitudinalCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
};
struct CombinedLateralSlip
    : TyrePart<CombinedLateralCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
};
struct AligningTorque
    : TyrePart<AligningCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers, TyreRange> {
    using TyrePart::TyrePart;
    Real Ct{"Ct", "Shape of trail over slip angle [1]"};
};

// Forces and torques of the Magic Formula. It knows left wheels in its own axes; signs make the others fit.
struct SlipForces : Component, TyreCoefficients {
    SlipForces(const Name& name, bool left)
        : Component(name), leftWheel("leftWheel", "=true for a left wheel", constant(left)) {}

    Boolean leftWheel;
    Boolean pureSlipCalculation{"pureSlipCalculation", "=true to neglect the effects of combined slip"};

    // computed
    Integer mirrorVy{"mirrorVy.k", "Sign of lateral velocity"};
    Integer convertAxesFy{"convertAxesFy.k", "Sign of lateral force"};
    Integer convertAxesTy{"convertAxesTy.k", "Sign of rolling resistance torque"};
    Integer mirrorAligningTorque{"mirrorAligningTorque.k", "Sign of aligning torque"};
    Real dpi{"dpi", "Inflation pressure above the nominal one, as a share of it [1]"};

    // components
    SlipCalculation slipCalculation{"slipCalculation"};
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
};
