/*
 * Gives the values that pass between the parts of the tyre a second name inside each part that
 * uses them. TyreForces::nameSignals runs SlipForces::nameSignals first and then adds the names at
 * its own level. Both build short lists of name, variable and sign and pass them to receive or
 * takeOver, which differ in calling alsoNamed or alsoCopied. No force is computed here: the
 * variables belong to the wheel, its bus and the slip calculation, and these functions just refer
 * to them.
 */
#include "wheels/wheel.h"

// What the parts of the tyre call the values that they take from each other.

namespace {
// The variable is held by reference, so it has to outlive the list; the lists below refer to
// members of the wheel and last for one call. A sign of -1 gives the name to the negated value.
struct Signal {
    Label name;
    const Variable& variable;
    double sign = 1;
};
}    // namespace

// The Inside object has to exist before the loop and until its end, because it decides under which
// part the names are put.
static void receive(const Component& part, std::initializer_list<Signal> signals) {
    const Inside inside(part);
    for (const Signal& s : signals) alsoNamed(s.name, nullptr, s.variable, s.sign);
}
// What the formulas are given stays with them as copies.
static void takeOver(const Component& part, std::initializer_list<Signal> signals) {
    const Inside inside(part);
    for (const Signal& s : signals) alsoCopied(s.name, nullptr, s.variable, s.sign);
}

// Takes a whole component instead of single variables, so that a group of results gets one name in
// the part.
static void receive(const Component& part, const char* name, const Component& signals) {
    const Inside inside(part);
    alsoNamed(name, signals);
}

void SlipForces::nameSignals() const {
    const RealVector& f_1 = wheel.forceApplication.resolveForcesAndTorques.f_1;
    const RealVector& t_1 = wheel.forceApplication.resolveForcesAndTorques.t_1;
    const WheelBus::TyreForces& bus = wheel.bus.tyreForces;
    const WheelBus::ContactPoint& point = wheel.bus.contactPoint;
    const SlipCalculation& slip = slipCalculation;

    // The parts know the wheel as if it were on the left.
    const double side = wheel.left ? 1 : -1;
    const Signal fz{"fz", f_1.z}, fx{"fx", f_1.x}, fy{"fy", slip.fy};
    // Slip angle and camber change sign on the right: alpha = 0.02 on the bus is -0.02 for the
    // parts of a right wheel and stays 0.02 on the left. Mirroring the wheel does not change the
    // longitudinal slip, so kappa has no side.
    const Signal alpha{"alpha", bus.alpha, side}, camber{"gamma", gamma, side}, kappa{"kappa", bus.kappa};
    const Signal pressure{"dpi", dpi}, v_x{"v_x", point.v_x}, v_y{"v_y", slip.v_y};
    const Signal w{"w", wheel.rim.mass.w}, radius{"effectiveRadius", bus.effectiveRadius};
    // Two names for one variable; the vertical dynamics get both.
    const Signal inflationPressure{"inflationPressure", wheel.tyreForces.inflationPressure},
        pi{"pi", wheel.tyreForces.inflationPressure};

    takeOver(slip, {fz, alpha, camber, kappa, pressure, v_x, w, radius, {"mue", point.mue}});
    takeOver(pureLateral, {fz, alpha, camber, pressure});
    takeOver(pureLongitudinal, {fz, camber, kappa, pressure});
    takeOver(effectiveRadius, {fz, w, pressure, radius});
    receive(verticalDynamics, {fz, inflationPressure, pi, pressure});
    takeOver(rollingResistanceTorque, {fz, fx, camber, v_x, w, radius, inflationPressure});
    receive(rollingResistanceTorque, {pi});
    // The torque about the forward axis has to be mirrored like alpha and camber, so it gets the
    // side as well.
    takeOver(overturningTorque, {fz, fy, camber, pressure, {"tx", t_1.x, side}});
    takeOver(combinedLongitudinalSlip, {alpha, camber, kappa, fx});
    takeOver(combinedLateralSlip, {fz, alpha, camber, kappa, fy});
    takeOver(aligningTorque, {fz, fx, fy, alpha, camber, kappa, pressure, v_x, v_y});
    // The results of the slip calculation go out in four groups, each with its own list of parts.
    // The aligning torque is in all four lists, while the vertical dynamics get just the group for
    // the load.
    for (const Component* part : std::initializer_list<const Component*>{
             &pureLateral, &pureLongitudinal, &verticalDynamics, &combinedLongitudinalSlip,
             &combinedLateralSlip, &aligningTorque})
        receive(*part, "vert", slip.vert);
    for (const Component* part :
         std::initializer_list<const Component*>{&pureLateral, &pureLongitudinal, &combinedLongitudinalSlip,
                                                 &combinedLateralSlip, &aligningTorque})
        receive(*part, "slip", slip.slip);
    for (const Component* part :
         std::initializer_list<const Component*>{&pureLateral, &combinedLateralSlip, &aligningTorque})
        receive(*part, "pureLat", slip.pureLat);
    for (const Component* part : std::initializer_list<const Component*>{
             &pureLongitudinal, &combinedLongitudinalSlip, &aligningTorque})
        receive(*part, "pureLong", slip.pureLong);

    // factors of the formulas that are coefficients themselves
    receive(combinedLongitudinalSlip,
            {{"cxAlpha", combinedLongitudinalSlip.RCX1}, {"sHxAlpha", combinedLongitudinalSlip.RHX1}});
    receive(combinedLateralSlip, {{"cyKappa", combinedLateralSlip.RCY1}});
    receive(aligningTorque, {{"Cr", aligningTorque.zeta7}});

    // the tyre as a whole, and the signs between its axes and those of the wheel
    receive(*this, {fz,
                    fx,
                    {"fy", f_1.y},
                    {"tx", t_1.x},
                    {"ty", t_1.y},
                    {"tz", t_1.z},
                    {"alpha", bus.alpha},
                    kappa,
                    v_x,
                    {"v_y", point.v_y},
                    w,
                    radius,
                    {"mue", point.mue},
                    inflationPressure,
                    pi,
                    {"mirrorAlpha.u", bus.alpha, side},
                    {"mirrorAlpha.y", bus.alpha},
                    {"mirrorGamma.u", gamma},
                    {"mirrorGamma.y", gamma, side},
                    {"mirrorVy.u", point.v_y},
                    {"mirrorVy.y", slip.v_y},
                    {"convertAxesFy.u", slip.fy},
                    {"convertAxesFy.y", f_1.y},
                    {"convertAxesTy.u", rollingResistanceTorque.ty},
                    {"convertAxesTy.y", t_1.y},
                    {"mirrorAligningTorque.u", aligningTorque.Mz},
                    {"mirrorAligningTorque.y", t_1.z}});
}

void TyreForces::nameSignals() const {
    const Wheel& wheel = slipForces.wheel;
    const WheelBus::ContactPoint& point = wheel.bus.contactPoint;
    const Real& fz = wheel.forceApplication.resolveForcesAndTorques.f_1.z;
    slipForces.nameSignals();
    // The wheel's constructor connects tyreRadius with the z of the contact point, so the
    // derivative of that z serves as the derivative of the radius.
    receive(verticalDynamics, {{"rOmega", verticalDynamics.rUnloaded},
                               {"tyreRadius", point.tyreRadius},
                               {Label("tyreRadius").der(1), wheel.contact.findContactPoint.der_z},
                               {"fz", fz}});
    // Here gamma is the camber from the bus, before the limits. The parts of the slip forces were
    // given the limited one, which Wheel::press stores in slipForces.gamma.
    receive(*this, {{"gammaLimiter.u", point.gamma},
                    {"gammaLimiter.y", slipForces.gamma},
                    {"const.y", fz_external},
                    {"inflationPressureConstant.y", inflationPressure},
                    {"gamma", point.gamma},
                    {"tyreRadius", point.tyreRadius},
                    {"v_x", point.v_x},
                    {"v_y", point.v_y},
                    {"w", wheel.rim.mass.w},
                    {"mue", point.mue},
                    {"fz_external", fz_external}});
}
