/*
 * Describes a tyre as a set of parts around one shared record of slip. SlipForces owns the parts,
 * gives each its own copy of the coefficients and calls them in order. SlipCalculation holds the
 * two deflection states and the intermediate results; a part reads these from it and writes back
 * what later parts need. Values that matter to one part alone stay in that part. Right wheels are
 * mirrored on the way in by Camber and the sign members, and mirrored back on the way out.
 */
#pragma once
#include "wheels/tyre_coefficients.h"

struct SlipForces;
struct Wheel;

// The formulas know left wheels in their own axes. To them a right wheel leans like its mirror image.
struct Camber {
    // A right wheel with gamma = 0.05 gets angle = -0.05. Angle and sine are fixed at
    // construction, so a Camber serves one evaluation and has to be made anew when gamma changes.
    Camber(const Real& gamma, bool left)
        : gamma(gamma), left(left), angle(left ? gamma : -gamma), sine(std::sin(angle)) {}
    friend std::string nameOf(const Camber& camber);    // of the sine

    // A reference, kept so that nameOf can give the name of the signal; it must outlive the
    // Camber.
    const Real& gamma;
    bool left;
    // angle has to stay declared before sine, which is initialised from it.
    double angle, sine;
};

// A part of the tyre with its own copy of the coefficients that it uses.
template <class... Groups> struct TyrePart : Component, Settled, Groups..., Moving {
    explicit TyrePart(const Name& name) : Component(name) { storeOnRequest(); }
    // Assigns the matching slice of the whole set to each group in turn. Members outside the
    // groups, such as computed values, keep what they hold, and later changes of the source arrive
    // only through another call.
    void take(const TyreCoefficients& tyre) { ((static_cast<Groups&>(*this) = tyre), ...); }
};

// Deflection of the contact patch, the slip that it stands for, and what the parts of the tyre tell each
// other.
struct SlipCalculation : TyrePart<RelaxationCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers,
                                  TyreRange, LateralCoefficients> {
    // Takes references to load, speed, camber, pressure and slip instead of copies, so the tyre
    // and its wheel must outlive this part.
    SlipCalculation(const Name& name, SlipForces& tyre);

    // of the wheel
    const Real &fz, &v_x, &gamma, &dpi, &kappa;

    struct Load : Component {
        using Component::Component;
        // Set once by SlipForces::constants and a divisor from compareLoad on, where it is tested.
        Real fz0Prime{"fz0Prime", "Nominal wheel load with its scale [N]"};
        Real dfz{"dfz", "Wheel load above the nominal one, as a share of it [1]"};
    } vert{"vert"};
    // Filled in stages: Vs from slipSpeeds, the scales from friction, tanAlpha from slipAngle.
    // cosAlphaPrime comes last, from direction, and is not valid before the aligning torque.
    struct Slip : Component {
        using Component::Component;
        Real Vs{"Vs", "Slip speed [m/s]"};
        Real lmuxV{"lmuxV", "Scale of longitudinal friction at this slip speed [1]"};
        Real lmuyV{"lmuyV", "Scale of lateral friction at this slip speed [1]"};
        Real lmuxPrime{"lmuxPrime", "Scale of vertical shifts of longitudinal force [1]"};
        Real lmuyPrime{"lmuyPrime", "Scale of vertical shifts of lateral force [1]"};
        Real tanAlpha{"tanAlpha", "Tangent of slip angle [1]"};
        Real cosAlphaPrime{"cosAlphaPrime", "Cosine of slip angle, 0 at standstill [1]"};
    } slip{"slip"};
    // Cy comes from constants; grip, uprightStiffness, force and uprightForce fill the rest in
    // that order. Reading a value ahead of its step gives that of the previous evaluation.
    struct LateralSlip : Component {
        using Component::Component;
        Real Cy{"Cy", "Shape of lateral force over slip angle [1]"};
        Real mueY{"mueY", "Lateral friction coefficient [1]"};
        Real Dy{"Dy", "Highest lateral force [N]"};
        Real By{"By", "How fast lateral force grows with slip angle [1]"};
        Real SHy{"SHy", "Horizontal shift of lateral force [1]"};
        Real SVy{"SVy", "Vertical shift of lateral force [N]"};
        // Its sign follows coefficients such as PKY1, which is why publish takes the absolute
        // value.
        Real kyAlpha{"kyAlpha", "Cornering stiffness [N/rad]"};
        Real kyAlphaGamma0{"kyAlphaGamma0", "Cornering stiffness of the upright wheel [N/rad]"};
        Real fy{"fy", "Lateral force without longitudinal slip [N]"};
        Real fy0Gamma0{"fy0Gamma0", "The same of the upright wheel [N]"};
    } pureLat{"pureLat"};
    struct LongitudinalSlip : Component {
        using Component::Component;
        Real Dx{"Dx", "Highest longitudinal force [N]"};
        // Never below epsilonK, as it divides the damping of the slip ratio.
        Real kxKappa{"kxKappa", "Slip stiffness [N]"};
        Real fx{"fx", "Longitudinal force without slip angle [N]"};
    } pureLong{"pureLong"};

    // A state: forces reads its value and changeStates sets its rate. It settles with the sign
    // opposite to Vsx, so it is positive for a driven wheel.
    RealWithDer u{"u", "Longitudinal deflection of contact patch [m]", state()};
    RealWithDer v{"v", "Lateral deflection of contact patch [m]", state()};

    // computed
    Real du{"du", "Rate of longitudinal deflection without its limits [m/s]"};
    // v.der differs from this when dvMax cuts the rate.
    Real dv{"dv", "Rate of lateral deflection without its limits [m/s]"};
    Real Vr{"Vr", "Rolling velocity [m/s]"};
    Real Vsx{"Vsx", "Longitudinal slip velocity [m/s]"};
    Real v_y{"v_y", "Lateral velocity of contact point in the axes of the tyre [m/s]"};
    Real Vc{"Vc", "Speed of contact point [m/s]"};
    // 0 above Vlow, so the slip then follows from the deflection alone.
    Real kVlow{"kVlow", "Damping of the deflection at low velocity [N.s/m]"};
    // At least sigmaAlphaMin, which the load cannot push it below; the rate of v divides by it.
    Real sigmaAlpha{"sigmaAlpha", "Lateral relaxation length [m]"};
    Real sigmaKappa{"sigmaKappa", "Longitudinal relaxation length [m]"};
    Real alphaPrime{"alphaPrime", "Slip angle by the deflection of the contact patch [rad|deg]"};
    Real alphaDamping{"alphaDamping", "Slip angle by its damping at low velocity [rad|deg]"};
    Real kappaPrime{"kappaPrime", "Slip by the deflection of the contact patch [1]"};
    Real kappaDamping{"kappaDamping", "Slip by its damping at low velocity, with the opposite sign [1]"};
    Real fy{"fy", "Lateral force in the axes of the tyre [N]"};
    // Stored here by the aligning torque, which therefore takes this part without const.
    Real alpha_r_eq{"alpha_r_eq", "Slip angle and slip ratio together, for the residual torque [rad|deg]"};

    void compareLoad();
    void friction(const Real& mue);
    // Leaves no trace in the members; friction calls it once for each direction.
    double digressive(const Real& friction) const;
    // Sets both relaxation lengths and the damping, so it goes before slipAngle and slipRatio.
    void relaxation();
    double slipAngle();
    double slipRatio();
    // Uses v_y in the axes of the tyre, so slipSpeeds must have run.
    void direction();
    // Works with Vsx, v_y and the relaxation lengths of the last evaluation and computes none of
    // them anew.
    void changeStates(double rollingVelocity);
};

// What slip in the other direction leaves of a force.
struct SlipWeight {
    // The names are passed in because CombinedLateralSlip holds two weights that must be told
    // apart.
    struct Names {
        const char *fall, *unshifted, *share;
    };
    explicit SlipWeight(const Names& names)
        : fall(names.fall, "How fast the force falls with slip in the other direction [1]"),
          unshifted(names.unshifted, "Weight of the force without that slip [1]"),
          share(names.share, "What that slip leaves of the force [1]") {}
    // fall is an input, set by the owner before weigh; the other two are results.
    Real fall, unshifted, share;

    // slip includes the shift already: for kappa = 0.1 and a shift of 0.02 it is called with 0.12
    // and 0.02.
    void weigh(double C, double E, double slip, double shift);
};

// Computes the lateral force twice, for the wheel as it leans and for an upright one. The second
// is needed for the aligning torque, whose trail acts on the upright force.
struct PureLateral : TyrePart<LateralCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
    // Lateral force per sine of camber; it moves the curve sideways through SHy.
    Real kyGamma0{"kyGamma0", "Camber stiffness [N/rad]"};
    Real sVyGamma{"sVyGamma", "Vertical shift of lateral force by camber [N]"};
    Real alphaY{"alphaY", "Slip angle with its shift [1]"};
    Real Ey{"Ey", "Curvature of lateral force [1]"};

    // of the upright wheel
    Real mueYGamma0{"mueYGamma0", "Lateral friction coefficient of the upright wheel [1]"};
    Real dyGamma0{"dyGamma0", "Highest lateral force of the upright wheel [N]"};
    Real byGamma0{"byGamma0", "How fast lateral force of the upright wheel grows with slip angle [1]"};
    Real sHyGamma0{"sHyGamma0", "Horizontal shift of lateral force of the upright wheel [1]"};
    Real alphaYGamma0{"alphaYGamma0", "Slip angle of the upright wheel with its shift [1]"};
    Real eyGamma0{"eyGamma0", "Curvature of lateral force of the upright wheel [1]"};
    Real sVyGamma0{"sVyGamma0", "Vertical shift of lateral force of the upright wheel [N]"};

    // Needs dfz and lmuyV and gives peak, stiffness and slope, all before the slip angle is known.
    void grip(SlipCalculation& tyre, const Camber& camber);
    void uprightStiffness(SlipCalculation& tyre) const;
    // Reads tanAlpha and stores the upright shifts that uprightForce picks up, so it goes between
    // slipAngle and uprightForce.
    void force(SlipCalculation& tyre, const Camber& camber);
    void uprightForce(SlipCalculation& tyre);

private:
    // Takes the load as a ratio, since grip and uprightStiffness relate it to different reference
    // loads.
    double stiffness(const SlipCalculation& tyre, double load) const;
};
struct PureLongitudinal
    : TyrePart<LongitudinalCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
    // Set by SlipForces::constants, never below 0.
    Real Cx{"Cx", "Shape of longitudinal force over slip [1]"};
    Real mueX{"mueX", "Longitudinal friction coefficient [1]"};
    Real Bx{"Bx", "How fast longitudinal force grows with slip [1]"};
    Real SHx{"SHx", "Horizontal shift of longitudinal force [1]"};
    Real kappaX{"kappaX", "Slip with its shift [1]"};
    Real Ex{"Ex", "Curvature of longitudinal force [1]"};
    Real SVx{"SVx", "Vertical shift of longitudinal force [N]"};

    // Stores nothing; forces puts the result into pureLong.kxKappa, where slipRatio and force read
    // it.
    double stiffness(const SlipCalculation& tyre) const;
    void force(SlipCalculation& tyre);
};
struct EffectiveRadius
    : TyrePart<TyreRange, VerticalCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
    // Set by constants, so a change of pressure takes effect only after constants is called again.
    Real cz{"cz", "Vertical stiffness at the present pressure [N/m]"};
    Real freeRadius{"freeRadius", "Radius of the spinning tyre without load [m]"};
    Real lost{"radiusLoss", "What the load takes of it for the rolling radius [m]"};

    // Returns freeRadius less lost and keeps both as signals.
    double rolling(const Real& fz, const Real& w);
};
// Nominal load and pressure, to which the other parts refer.
struct LoadScaling : TyrePart<VerticalCoefficients, TyreRange, ScaleFactors, SmallNumbers> {
    using TyrePart::TyrePart;
};
struct RollingResistance
    : TyrePart<RollingResistanceCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
    Real ty{"ty", "Rolling resistance torque in the axes of the tyre [N.m]"};

    // fx is the combined force, so this comes after the longitudinal weight.
    double torque(const SlipCalculation& tyre, double fx, const Real& inflationPressure,
                  double rollingVelocity) const;
};
struct OverturningTorque
    : TyrePart<OverturningCoefficients, TyreRange, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
    Real Mx{"Mx", "Overturning torque in the axes of the tyre [N.m]"};

    double torque(const SlipCalculation& tyre, const Camber& camber) const;
};
// Gives only a weight, as slip angle takes from the longitudinal force but adds none of its own.
struct CombinedLongitudinalSlip
    : TyrePart<CombinedLongitudinalCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
    Real alphaS{"alphaS", "Slip angle with its shift [1]"};
    Real exAlpha{"exAlpha", "Curvature of the fall with slip angle [1]"};
    SlipWeight weight{{"bxAlpha", "gxAlpha0", "gxAlpha"}};

    void weigh(const SlipCalculation& tyre, const Camber& camber);
};
struct CombinedLateralSlip
    : TyrePart<CombinedLateralCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers> {
    using TyrePart::TyrePart;
    Real sHyKappa{"sHyKappa", "Shift of slip [1]"};
    Real kappaS{"kappaS", "Slip with its shift [1]"};
    Real eyKappa{"eyKappa", "Curvature of the fall with slip [1]"};
    SlipWeight weight{{"byKappa", "gyKappa0", "gyKappa"}};
    // The same weight with the camber term left out of its fall; it scales the upright force for
    // the aligning torque.
    SlipWeight upright{{"By_kappa_gamma0", "Gy_kappa_0_gamma0", "Gy_kappa_gamma0"}};
    Real dVyKappa{"dVyKappa", "Highest lateral force from slip [N]"};
    // Not reduced by weight, since it is itself an effect of slip.
    Real sVyKappa{"sVyKappa", "Lateral force from slip [N]"};

    void weigh(const SlipCalculation& tyre, const Camber& camber);
    void forceFromSlip(const SlipCalculation& tyre, const Camber& camber);
};
struct AligningTorque
    : TyrePart<AligningCoefficients, ScaleFactors, TurnSlipFactors, SmallNumbers, TyreRange> {
    using TyrePart::TyrePart;
    Real Ct{"Ct", "Shape of trail over slip angle [1]"};
    Real lmuyV{"lmuyV", "Scale of friction at this slip speed, whatever the road [1]"};
    // Set by digressiveFriction alone; torque does not touch it.
    Real lmuyPrime{"lmuyPrime", "The same, falling less where friction is low [1]"};
    // The stiffness plus epsilonK, so that the quotients of the residual torque stay defined
    // without load.
    Real kyAlphaPrime{"kyAlphaPrime", "Cornering stiffness as a divisor [N/rad]"};

    // the trail and what lateral force does with it
    Real Dt_0{"Dt_0", "Highest trail of the upright wheel [m]"};
    // Dt_0 with the effect of camber and turn slip added.
    Real Dt{"Dt", "Highest trail [m]"};
    Real Bt{"Bt", "How fast the trail falls with slip angle [1]"};
    Real Et{"Et", "Curvature of the trail [1]"};
    Real SHt{"SHt", "Shift of slip angle for the trail [1]"};
    Real alphaT{"alphaT", "Slip angle with this shift [1]"};
    Real alpha_t_eq{"alpha_t_eq", "Slip angle and slip ratio together, for the trail [rad|deg]"};
    Real t{"t", "Trail [m]"};
    // Already reduced by the share that longitudinal slip leaves.
    Real fyPrime{"fyPrime", "Lateral force of the upright wheel [N]"};
    Real mzPrime{"mzPrime", "Torque of lateral force [N.m]"};

    // what remains without a trail
    Real Dr{"Dr", "Highest residual torque [N.m]"};
    Real Br{"Br", "How fast the residual torque falls with slip angle [1]"};
    Real SHf{"SHf", "Shift of slip angle for the residual torque [1]"};
    Real alphaR{"alphaR", "Slip angle with this shift [1]"};
    Real mzR{"mzR", "Residual torque [N.m]"};

    Real s{"s", "Arm of longitudinal force [m]"};
    Real Mz{"Mz", "Aligning torque in the axes of the tyre [N.m]"};

    // Sums the torque of the trail, the residual torque and that of the longitudinal force on its
    // arm. fx is the final force, uprightShare that of the upright weight.
    void torque(SlipCalculation& tyre, const Camber& camber, double uprightShare, double fx);
    void digressiveFriction();

private:
    void trail(const SlipCalculation& tyre, const Camber& camber);
    // Runs after trail, which tests the divisor lmuyV, and after direction, which sets
    // cosAlphaPrime.
    void residual(SlipCalculation& tyre, const Camber& camber);
    double equivalentAngle(const SlipCalculation& tyre, const Real& angle) const;
};

// Forces and torques of the Magic Formula. It knows left wheels in its own axes; signs make the others fit.
struct SlipForces : Component, Settled, TyreCoefficients {
    SlipForces(const Name& name, Wheel& wheel);
    // Must stay declared ahead of slipCalculation, whose constructor reaches the wheel through it.
    Wheel& wheel;

    Boolean leftWheel;
    Boolean pureSlipCalculation{"pureSlipCalculation", "=true to neglect the effects of combined slip"};
    // A factor on peak over stiffness: with 3, the peak is taken to lie at three times the slip of
    // the straight line. Only alphaMax and kappaMax on the bus depend on it.
    Real slipOfPeak{"slipOfPeak",
                    "Slip of the highest force, per slip at which a straight line reaches it [1]",
                    parameter(3)};

    // computed
    Integer mirrorVy{"mirrorVy.k", "Sign of lateral velocity"};
    // Depends on coefficientsInISO and the side, so signs has to run again when either changes.
    Integer convertAxesFy{"convertAxesFy.k", "Sign of lateral force"};
    Integer convertAxesTy{"convertAxesTy.k", "Sign of rolling resistance torque"};
    Integer mirrorAligningTorque{"mirrorAligningTorque.k", "Sign of aligning torque"};
    // 0.1 for a pressure 10 % above nominal; slipCalculation refers to it and so follows each call
    // of constants.
    Real dpi{"dpi", "Inflation pressure above the nominal one, as a share of it [1]"};
    Moving moving;
    // An input of forces, which reads but does not limit it.
    Real gamma{"gamma", "Camber angle within the limits of the tyre [rad|deg]"};
    Real sinGamma{"sinGamma", "Sine of the camber angle, as of a left wheel [1]"};

    // components
    SlipCalculation slipCalculation{"slipCalculation", *this};
    PureLateral pureLateral{"pureLateral"};
    PureLongitudinal pureLongitudinal{"pureLongitudinal"};
    EffectiveRadius effectiveRadius{"effectiveRadiusCalc"};
    // constants takes nominal load, its scale and nominal pressure from this copy.
    LoadScaling verticalDynamics{"verticalDynamics"};
    RollingResistance rollingResistanceTorque{"rollingResistanceTorque"};
    OverturningTorque overturningTorque{"overturningTorque"};
    CombinedLongitudinalSlip combinedLongitudinalSlip{"combinedLongitudinalSlip"};
    CombinedLateralSlip combinedLateralSlip{"combinedLateralSlip"};
    AligningTorque aligningTorque{"aligningTorque"};

    void nameSignals() const;
    // Goes before signs and constants, since both work with the coefficients it brings.
    void takeCoefficients(const TyreCoefficients& tyre, double verticalStiffness);
    void signs();
    // Enough once per set of coefficients and pressure; nothing in it depends on load or slip.
    void constants(double inflationPressure);

    void forces(const Real& mue);    // from the load, the camber and the speeds of the contact point
    // Goes after forces, whose slip velocities, relaxation lengths and rolling radius it uses.
    void changeStates();             // rates of the contact patch

private:
    // Reads the radius from the bus, so it is valid once slipSpeeds has written it.
    double rollingVelocity() const;
    void slipSpeeds();
    void slipAngle(const Camber& camber);
    // Copies the finished forces and torques to the bus and adds the slips at which the peaks are
    // expected.
    void publish() const;
};
