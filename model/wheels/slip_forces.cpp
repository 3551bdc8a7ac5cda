/*
 * Turns wheel load, camber, inflation pressure, road friction and the velocities of the contact
 * point into the forces and torques of a tyre by the Magic Formula. Coefficients are handed to the
 * parts first; constants then derives fixed values from those copies, and signs fits the axes. On
 * that basis, forces runs from slip speeds through friction, slip angle and slip ratio to forces
 * and torques. The parts pass results on through SlipCalculation and the bus of the wheel, so the
 * order of calls is part of the calculation. changeStates follows with the rates of the deflection
 * from which the next slip is found.
 */
#include "wheels/slip_forces.h"
#include "dsmodel/guards.h"
#include "functions/limits.h"
#include "functions/smooth_sign.h"
#include "wheels/wheel.h"
#include <algorithm>
#include <numbers>

// Each divisor is tested where it is met first: what has passed there needs no test in a later part.

std::string nameOf(const Camber& camber) {
    // The text stands for the sine because the formulas multiply by camber.sine. With an angle
    // named gamma, a left wheel gives sin(gamma) and a right wheel sin( -gamma).
    return (camber.left ? "sin(" : "sin( -") + nameOf(camber.gamma) + ')';
}

SlipForces::SlipForces(const Name& name, Wheel& wheel)
    : Component(name), wheel(wheel), leftWheel("leftWheel", "=true for a left wheel", constant(wheel.left)) {}

// The references go through tyre.wheel while tyre is still under construction, which works because
// wheel is declared before slipCalculation. As kappa refers to the bus, the slip that forces
// writes there is what the parts read as tyre.kappa.
SlipCalculation::SlipCalculation(const Name& name, SlipForces& tyre)
    : TyrePart(name),
      fz(tyre.wheel.forceApplication.resolveForcesAndTorques.f_1.z),
      v_x(tyre.wheel.bus.contactPoint.v_x),
      gamma(tyre.gamma),
      dpi(tyre.dpi),
      kappa(tyre.wheel.bus.tyreForces.kappa) {}

void SlipForces::takeCoefficients(const TyreCoefficients& tyre, double verticalStiffness) {
    TyreCoefficients::operator=(tyre);
    // The stiffness has to replace cz_0 before the copies are handed out; set later, it would miss
    // effectiveRadius, whose own cz_0 is used in constants.
    cz_0 = verticalStiffness;
    const auto handOn = [&](auto&... parts) { (parts.take(*this), ...); };
    handOn(slipCalculation, pureLateral, pureLongitudinal, effectiveRadius, verticalDynamics,
           rollingResistanceTorque, overturningTorque, combinedLongitudinalSlip, combinedLateralSlip,
           aligningTorque);
}

void SlipForces::signs() {
    // For ISO coefficients a left wheel gets mirrorVy = -1 and 1 for the other three; a right
    // wheel gets mirrorVy = 1 and -1 for lateral force and aligning torque. Rolling resistance
    // takes no side, as a torque about the lateral axis looks the same in a mirror.
    const int axes = coefficientsInISO ? 1 : -1, side = leftWheel ? 1 : -1;
    mirrorVy = -axes * side;
    convertAxesFy = axes * side;
    convertAxesTy = axes;
    mirrorAligningTorque = axes * side;
}

void SlipForces::constants(double inflationPressure) {
    // The stiffness below depends on dpi, so this comes first. With pi0 = 200000 and a pressure of
    // 220000, dpi is 0.1, and PFZ1 = 0.7 then makes cz 1.07 times cz_0.
    dpi = reciprocal(verticalDynamics.pi0) * (inflationPressure - verticalDynamics.pi0);
    slipCalculation.vert.fz0Prime = verticalDynamics.LFZ0 * verticalDynamics.fz0;
    effectiveRadius.cz = effectiveRadius.cz_0 * (effectiveRadius.PFZ1 * dpi + 1);
    // A negative shape would turn the sign of the sine term and so of the force; at 0 that term
    // vanishes and the vertical shift alone is left.
    slipCalculation.pureLat.Cy = std::max(pureLateral.PCY1 * pureLateral.LCY, 0.0);
    pureLongitudinal.Cx = std::max(pureLongitudinal.PCX1 * pureLongitudinal.LCX, 0.0);
    aligningTorque.Ct = std::max(double(aligningTorque.QCZ1), 0.0);
}

// The whole tyre

double SlipForces::rollingVelocity() const { return wheel.rim.mass.w * wheel.bus.tyreForces.effectiveRadius; }

void SlipForces::slipSpeeds() {
    SlipCalculation& tyre = slipCalculation;
    tyre.compareLoad();
    // rollingVelocity reads this radius back from the bus, so it must be written before Vr is
    // taken. compareLoad runs earlier still: it tests fz0Prime, a product that contains fz0, and
    // rolling then divides by fz0 without a test.
    wheel.bus.tyreForces.effectiveRadius = effectiveRadius.rolling(tyre.fz, wheel.rim.mass.w);
    tyre.Vr = rollingVelocity();
    // A radius of 0.3 m at 50 rad/s gives Vr = 15 m/s; with v_x = 16 m/s the slip velocity is 1
    // m/s, positive for a wheel that turns too slowly.
    tyre.Vsx = tyre.v_x - tyre.Vr;
    tyre.v_y = mirrorVy * wheel.bus.contactPoint.v_y;
    tyre.slip.Vs =
        squareRoot(tyre.Vsx * tyre.Vsx + tyre.v_y * tyre.v_y, Expression("%1^2+%2^2", tyre.Vsx, tyre.v_y));
}

// The slip angle needs sigmaAlpha and kVlow from relaxation and kyAlphaGamma0 from
// uprightStiffness, so both precede it. The formulas go on with the tangent, while the bus gets
// the angle itself, with its sign turned back for a right wheel.
void SlipForces::slipAngle(const Camber& camber) {
    SlipCalculation& tyre = slipCalculation;
    pureLateral.grip(tyre, camber);
    tyre.relaxation();
    pureLateral.uprightStiffness(tyre);
    const double alpha = tyre.slipAngle();
    tyre.slip.tanAlpha = std::tan(alpha);
    wheel.bus.tyreForces.alpha = camber.left ? alpha : -alpha;
}

// The load is read through a reference to f_1.z, and gamma as it stands, so both must be up to
// date before the call. Of the force vector only x and y are written here.
void SlipForces::forces(const Real& mue) {
    SlipCalculation& tyre = slipCalculation;
    RealVector& f_1 = wheel.forceApplication.resolveForcesAndTorques.f_1;
    RealVector& t_1 = wheel.forceApplication.resolveForcesAndTorques.t_1;
    const Camber camber(gamma, wheel.left);
    sinGamma = camber.sine;

    // slip
    slipSpeeds();
    tyre.friction(mue);
    slipAngle(camber);
    pureLateral.force(tyre, camber);
    // slipRatio divides its damping by this stiffness. The weights and forces below read its
    // result as tyre.kappa, so if these two lines moved down they would work with the slip of the
    // previous call.
    tyre.pureLong.kxKappa = pureLongitudinal.stiffness(tyre);
    wheel.bus.tyreForces.kappa = tyre.slipRatio();

    // forces
    combinedLateralSlip.weigh(tyre, camber);
    combinedLateralSlip.forceFromSlip(tyre, camber);
    // The weight applies to the pure force alone; what slip itself causes is added in full. The
    // sum stays in the axes of the tyre, as the overturning and aligning torques need it that way.
    tyre.fy = tyre.pureLat.fy * combinedLateralSlip.weight.share + combinedLateralSlip.sVyKappa;
    pureLongitudinal.force(tyre);
    combinedLongitudinalSlip.weigh(tyre, camber);
    f_1.x = tyre.pureLong.fx * combinedLongitudinalSlip.weight.share;
    f_1.y = convertAxesFy * tyre.fy;

    // torques
    overturningTorque.Mx = overturningTorque.torque(tyre, camber);
    // Needs the shifts sHyGamma0 and sVyGamma0 that force has stored. Its result enters the
    // aligning torque below, not the lateral force of the wheel.
    pureLateral.uprightForce(tyre);
    rollingResistanceTorque.ty =
        rollingResistanceTorque.torque(tyre, f_1.x, wheel.tyreForces.inflationPressure, rollingVelocity());
    aligningTorque.torque(tyre, camber, combinedLateralSlip.upright.share, f_1.x);
    // The side alone decides this sign; coefficientsInISO has no part in it.
    t_1.x = camber.left ? overturningTorque.Mx : -overturningTorque.Mx;
    t_1.y = convertAxesTy * rollingResistanceTorque.ty;
    t_1.z = mirrorAligningTorque * aligningTorque.Mz;
    publish();
}

void SlipForces::publish() const {
    const SlipCalculation& tyre = slipCalculation;
    const RealVector& f_1 = wheel.forceApplication.resolveForcesAndTorques.f_1;
    const RealVector& t_1 = wheel.forceApplication.resolveForcesAndTorques.t_1;
    WheelBus::TyreForces& bus = wheel.bus.tyreForces;
    bus.fx = f_1.x;
    bus.fy = f_1.y;
    bus.fz = f_1.z;
    bus.tx = t_1.x;
    bus.ty = t_1.y;
    bus.tz = t_1.z;

    // The floors keep the quotients defined for a tyre without stiffness. With slipOfPeak = 3, a
    // peak of 4000 N and 120000 N/rad, a straight line reaches the peak at 0.033 and alphaMax
    // becomes 0.1. Without any force, alphaMax and kappaMax stay at 0.001, so they can serve as
    // divisors.
    const double lateralStiffness = std::max(std::abs(tyre.pureLat.kyAlpha), 1e-6),
                 slipStiffness = std::max<double>(tyre.pureLong.kxKappa, 1e-6);
    bus.alphaMax = std::max(slipOfPeak * std::abs(tyre.pureLat.Dy) / lateralStiffness, 0.001);
    bus.kappaMax = std::max(slipOfPeak * tyre.pureLong.Dx / slipStiffness, 0.001);
}

// Common shapes

static double cosOfAtan(double x) { return 1 / std::sqrt(1 + x * x); }

// The curve of the Magic Formula, of which the sine gives a force and the cosine a share.
static double curve(double B, double E, double x) {
    // E bends the curve between atan(y) at 0 and atan(atan(y)) at 1. For y = 1 and E = 0.5 the
    // inner value is 1 - 0.5 * (1 - 0.785) = 0.893 and the result 0.729. The curve is odd in x, so
    // the sign of the slip carries through to the force.
    const double y = B * x;
    return std::atan(y - E * (y - std::atan(y)));
}
// No number that a double holds has the cosine 0.
void SlipWeight::weigh(double C, double E, double slip, double shift) {
    // Dividing by the value at the shift makes the share exactly 1 when the real slip is 0. With C
    // = 1, E = 0, fall = 10, no shift and a slip of 0.1, the share is cos(atan(1)) = 0.707. Below
    // 0 it is cut, since a weight must not reverse the force.
    unshifted = std::cos(C * curve(fall, E, shift));
    share = std::max(std::cos(C * curve(fall, E, slip)) / unshifted, 0.0);
}
// Up to 1 the curve rises steadily with slip. Above 1 it would turn back: with E = 2 and y = 10
// the inner value is about -7, so a large slip would give a force of the wrong sign.
static double curvature(double E) { return std::min(E, 1.0); }
// exp(690.8) is about 1e300, still below the largest double, so an extreme load gives a huge but
// finite factor.
static double growth(double exponent) { return std::exp(std::min(690.8, exponent)); }

// For a divisor that is a single variable: its text is made from d itself, so the caller spells
// out only the numerator.
static double divide(double n, const Real& d, const auto& numerator) {
    return divide(n, d, numerator, Expression("%1", d));
}

// Load, rolling radius, slip speeds and friction

void SlipCalculation::compareLoad() {
    // The value is 0 at nominal load, 0.25 for 5000 N against 4000 N, and -1 for a wheel in the
    // air.
    vert.dfz = divide(fz - vert.fz0Prime, vert.fz0Prime, Expression("%1-%2", fz, vert.fz0Prime));
}

double EffectiveRadius::rolling(const Real& fz, const Real& w) {
    const double spin = divide(rUnloaded * w, V0, Expression("%1*%2", rUnloaded, w));
    freeRadius = rUnloaded * (QREO + QV1 * spin * spin);
    const double load = fz / fz0;
    // fz0 / cz is the deflection at nominal load. With 4000 N and 200000 N/m it is 0.02 m; Freff =
    // 0.1, Dreff = 0.25 and Breff = 8 turn that into a loss of about 0.009 m at this load.
    lost = divide(fz0 * (Freff * load + Dreff * std::atan(Breff * load)), cz,
                  Expression("%1*(%2*%3/%1+%4*atan(%5*%3/%1))", fz0, Freff, fz, Dreff, Breff));
    return freeRadius - lost;
}

void SlipCalculation::friction(const Real& mue) {
    // With LMUV = 0 friction does not depend on slip speed. The first quotient tests loss, so the
    // second can do without.
    const double loss = 1 + LMUV * slip.Vs / V0;
    slip.lmuyV =
        divide(LMUY * mue, loss, Expression("%1*%2", mue, LMUY), Expression("1+%1*%2/%3", LMUV, slip.Vs, V0));
    slip.lmuxV = LMUX * mue / loss;
    slip.lmuyPrime = digressive(slip.lmuyV);
    slip.lmuxPrime = digressive(slip.lmuxV);
}

// Where friction is low, the vertical shifts of the forces fall less than the forces do.
double SlipCalculation::digressive(const Real& friction) const {
    // With aMue = 10 a friction scale of 0.1 becomes 1 / 1.9 = 0.53, while 1 stays 1 and 0 stays
    // 0.
    return divide(aMue * friction, 1 + (aMue - 1) * friction, Expression("%1*%2", aMue, friction),
                  Expression("1+(%1-1)*%2", aMue, friction));
}

// Cornering stiffness and slip angle

// Cornering stiffness of the upright wheel. The load is related to that of the highest stiffness.
double PureLateral::stiffness(const SlipCalculation& tyre, double load) const {
    // With PKY4 = 2 the sine is 1 at load = 1 and falls to 0.8 both at half and at twice that
    // load, so a heavily loaded tyre gets less stiff again.
    return PKY1 * tyre.vert.fz0Prime * (1 + PPY1 * tyre.dpi) * std::sin(PKY4 * std::atan(load)) * zeta3 *
           LKYA;
}

void PureLateral::grip(SlipCalculation& tyre, const Camber& camber) {
    const double c = camber.sine, dpi = tyre.dpi;
    SlipCalculation::LateralSlip& lateral = tyre.pureLat;
    // Kept without the camber term because uprightForce needs it later. friction must have set
    // lmuyV by now.
    mueYGamma0 = (PDY1 + PDY2 * tyre.vert.dfz) * (1 + PPY3 * dpi + PPY4 * dpi * dpi) * tyre.slip.lmuyV;
    lateral.mueY = mueYGamma0 * (1 - PDY3 * c * c);
    lateral.Dy = lateral.mueY * tyre.fz * zeta2;
    const double load = divide(
        tyre.fz, tyre.vert.fz0Prime * (PKY2 + PKY5 * c * c) * (1 + PPY2 * dpi), Expression("%1", tyre.fz),
        Expression("%1*(%2+%3*%4^2)*(1+%5*%6)", tyre.vert.fz0Prime, PKY2, PKY5, camber, PPY2, tyre.dpi));
    lateral.kyAlpha = stiffness(tyre, load) * (1 - PKY3 * std::abs(c));
    // By is chosen so that By * Cy * Dy, the slope of the curve at its origin, is the cornering
    // stiffness: 100000 N/rad with Cy = 1.25 and Dy = 4000 N gives 20. epsilonY keeps the divisor
    // from vanishing with the load.
    lateral.By =
        divide(lateral.kyAlpha, lateral.Cy * lateral.Dy + epsilonY, Expression("%1", lateral.kyAlpha),
               Expression("%1*%2+%3", lateral.Cy, lateral.Dy, epsilonY));
}

void PureLateral::uprightStiffness(SlipCalculation& tyre) const {
    // A load of 0 would make the sine in stiffness 0, and slipAngle divides by the result;
    // epsilonK stands in for the missing load.
    const double load =
        divide(std::max<double>(tyre.fz, epsilonK), tyre.vert.fz0Prime * PKY2 * (1 + PPY2 * tyre.dpi),
               Expression("max(%1, %2)", tyre.fz, epsilonK),
               Expression("%1*%2*(1+%3*%4)", tyre.vert.fz0Prime, PKY2, PPY2, tyre.dpi));
    tyre.pureLat.kyAlphaGamma0 = stiffness(tyre, load);
}

void SlipCalculation::relaxation() {
    const double load =
        divide(fz, PTY2 * fz0 * LFZ0, Expression("%1", fz), Expression("%1*%2*%3", PTY2, fz0, LFZ0));
    const double lateral = PTY1 * std::sin(2 * std::atan(load)) * (1 - PKY3 * std::abs(gamma)) * LFZ0 * LSGAL;
    const double longitudinal = fz / fz0 * (PTX1 + PTX2 * vert.dfz) * growth(PTX3 * vert.dfz) * LSGKP;
    // Without load both products are 0, so the minima take over. The lengths are divisors in
    // slipAngle, slipRatio and changeStates.
    sigmaAlpha = std::max<double>(lateral * rUnloaded, sigmaAlphaMin);
    sigmaKappa = std::max<double>(longitudinal * rUnloaded, sigmaKappaMin);

    // At low velocity the contact patch would swing on the stiffness of the tyre.
    kVlow = 0;
    if (std::abs(v_x) > Vlow) return;
    // The angle runs from 0 at standstill to pi at Vlow, so the damping goes from kVlow0 through
    // half of it at Vlow / 2 to 0, without a jump where the early return takes over. Below fzMin
    // it shrinks with the load.
    const double angle =
        divide(std::numbers::pi * std::abs(v_x), Vlow, Expression("3.141592653589793*abs(%1)", v_x));
    kVlow = kVlow0 / 2 * (1 + std::cos(angle)) * std::min(divide(fz, fzMin, Expression("%1", fz)), 1.0);
}

double SlipCalculation::slipAngle() {
    // A deflection of 0.02 m over a length of 0.5 m stands for 0.04. The damping then works on the
    // velocity itself and is 0 above Vlow.
    alphaPrime = divide(v, epsilonSigma + sigmaAlpha, Expression("%1", v),
                        Expression("%1+%2", epsilonSigma, sigmaAlpha));
    alphaDamping = divide(kVlow * v_y, pureLat.kyAlphaGamma0, Expression("%1*%2", kVlow, v_y));
    return limited(alphaPrime + alphaDamping, alphaMin, alphaMax);
}

// Lateral force

void PureLateral::force(SlipCalculation& tyre, const Camber& camber) {
    const double fz = tyre.fz, dfz = tyre.vert.dfz, c = camber.sine;
    SlipCalculation::LateralSlip& lateral = tyre.pureLat;
    sHyGamma0 = (PHY1 + PHY2 * dfz) * LHY + zeta4 - 1;
    sVyGamma0 = fz * (PVY1 + PVY2 * dfz) * LVY * tyre.slip.lmuyPrime * zeta2;

    // Camber shifts the curve in both directions.
    kyGamma0 = fz * (PKY6 + PKY7 * dfz) * (1 + PPY5 * tyre.dpi) * LKYG;
    sVyGamma = fz * (PVY3 + PVY4 * dfz) * c * LKYG * tyre.slip.lmuyPrime * zeta2;
    // The stiffness turns the camber force into the shift of slip angle that would cause it. What
    // sVyGamma already adds vertically is taken off first, so that it does not count twice.
    lateral.SHy = sHyGamma0 + divide(zeta0 * (kyGamma0 * c - sVyGamma), lateral.kyAlpha + epsilonK,
                                     Expression("%1*(%2*%3-%4)", zeta0, kyGamma0, camber, sVyGamma),
                                     Expression("%1+%2", lateral.kyAlpha, epsilonK));
    lateral.SVy = sVyGamma0 + sVyGamma;

    alphaY = tyre.slip.tanAlpha + lateral.SHy;
    const double asymmetry = (PEY3 + PEY4 * c) * smoothSign(alphaY);
    Ey = curvature((PEY1 + PEY2 * dfz) * (1 + PEY5 * c * c - asymmetry) * LEY);
    lateral.fy = lateral.Dy * std::sin(lateral.Cy * curve(lateral.By, Ey, alphaY)) + lateral.SVy;
}

void PureLateral::uprightForce(SlipCalculation& tyre) {
    // Repeats the curve of force with the camber terms left out, from values that grip,
    // uprightStiffness and force have stored. tanAlpha is still that of the real wheel.
    SlipCalculation::LateralSlip& lateral = tyre.pureLat;
    dyGamma0 = mueYGamma0 * tyre.fz * zeta2;
    byGamma0 = lateral.kyAlphaGamma0 / (lateral.Cy * dyGamma0 + epsilonY);
    alphaYGamma0 = tyre.slip.tanAlpha + sHyGamma0;
    eyGamma0 = curvature((PEY1 + PEY2 * tyre.vert.dfz) * (1 - PEY3 * smoothSign(alphaYGamma0, 1000)) * LEY);
    lateral.fy0Gamma0 = dyGamma0 * std::sin(lateral.Cy * curve(byGamma0, eyGamma0, alphaYGamma0)) + sVyGamma0;
}

void CombinedLateralSlip::weigh(const SlipCalculation& tyre, const Camber& camber) {
    const double c = camber.sine, turn = cosOfAtan(RBY2 * (tyre.slip.tanAlpha - RBY3)) * LYK;
    sHyKappa = RHY1 + RHY2 * tyre.vert.dfz;
    kappaS = tyre.kappa + sHyKappa;
    eyKappa = curvature(REY1 + REY2 * tyre.vert.dfz);
    // A fall of 0 makes the curve 0 for both slip and shift, so the share is 1 and longitudinal
    // slip takes nothing from the force.
    weight.fall = std::max((RBY1 + RBY4 * c * c) * turn, 0.0);
    weight.weigh(RCY1, eyKappa, kappaS, sHyKappa);
    upright.fall = std::max(RBY1 * turn, 0.0);
    upright.weigh(RCY1, eyKappa, kappaS, sHyKappa);
}
void CombinedLateralSlip::forceFromSlip(const SlipCalculation& tyre, const Camber& camber) {
    // The peak scales with friction and load; without longitudinal slip the sine below is 0 and no
    // force is added.
    dVyKappa = tyre.pureLat.mueY * tyre.fz * (RVY1 + RVY2 * tyre.vert.dfz + RVY3 * camber.sine) *
               cosOfAtan(RVY4 * tyre.slip.tanAlpha) * zeta2;
    sVyKappa = dVyKappa * std::sin(RVY5 * std::atan(RVY6 * tyre.kappa)) * LVYK;
}

// Slip ratio and longitudinal force

// A little load remains, so that the slip of a wheel in the air is defined.
double PureLongitudinal::stiffness(const SlipCalculation& tyre) const {
    const double dpi = tyre.dpi, dfz = tyre.vert.dfz, load = std::max<double>(tyre.fz, epsilonK);
    // The outer floor also covers coefficients that make the product negative, because slipRatio
    // divides by this stiffness.
    return std::max<double>(load * (PKX1 + PKX2 * dfz) * growth(PKX3 * dfz) *
                                (1 + PPX1 * dpi + PPX2 * dpi * dpi) * LKXK,
                            epsilonK);
}

double SlipCalculation::slipRatio() {
    kappaPrime = divide(u, epsilonSigma + sigmaKappa, Expression("%1", u),
                        Expression("%1+%2", epsilonSigma, sigmaKappa));
    // Subtracted below because changeStates drives u against Vsx: a positive slip velocity stands
    // for a negative slip.
    kappaDamping = divide(kVlow * Vsx, pureLong.kxKappa, Expression("%1*%2", kVlow, Vsx));
    return limited(kappaPrime - kappaDamping, kappaMin, kappaMax);
}

void PureLongitudinal::force(SlipCalculation& tyre) {
    const double fz = tyre.fz, dfz = tyre.vert.dfz, dpi = tyre.dpi;
    SlipCalculation::LongitudinalSlip& longitudinal = tyre.pureLong;
    // Camber enters squared, so the side of the wheel does not matter and gamma can be taken
    // without Camber.
    mueX = (PDX1 + PDX2 * dfz) * (1 + PPX3 * dpi + PPX4 * dpi * dpi) * (1 - PDX3 * tyre.gamma * tyre.gamma) *
           tyre.slip.lmuxV;
    longitudinal.Dx = std::max(mueX * fz * zeta1, 0.0);
    Bx = divide(longitudinal.kxKappa, Cx * longitudinal.Dx + epsilonX, Expression("%1", longitudinal.kxKappa),
                Expression("%1*%2+%3", Cx, longitudinal.Dx, epsilonX));

    SHx = (PHX1 + PHX2 * dfz) * LHX;
    kappaX = tyre.kappa + SHx;
    Ex = curvature((PEX1 + PEX2 * dfz + PEX3 * dfz * dfz) * (1 - PEX4 * smoothSign(kappaX)) * LEX);
    SVx = fz * (PVX1 + PVX2 * dfz) * LVX * tyre.slip.lmuxPrime * zeta1;
    longitudinal.fx = longitudinal.Dx * std::sin(Cx * curve(Bx, Ex, kappaX)) + SVx;
}

void CombinedLongitudinalSlip::weigh(const SlipCalculation& tyre, const Camber& camber) {
    const double turn = cosOfAtan(RBX2 * tyre.kappa) * LXA;
    alphaS = tyre.slip.tanAlpha + RHX1;
    exAlpha = curvature(REX1 + REX2 * tyre.vert.dfz);
    weight.fall = std::max((RBX1 + RBX3 * camber.sine * camber.sine) * turn, 0.0);
    // Passing RHX1 as the shift leaves the force whole when tanAlpha is 0.
    weight.weigh(RCX1, exAlpha, alphaS, RHX1);
}

// Torques

double OverturningTorque::torque(const SlipCalculation& tyre, const Camber& camber) const {
    // Load and lateral force are taken per nominal load. fy is the combined force, so it must be
    // stored before this call.
    const double load = tyre.fz / fz0, side = tyre.fy / fz0, gamma = camber.angle;
    const double lean = QSX1 * LVMX - QSX2 * gamma * (1 + PPMX1 * tyre.dpi) + QSX3 * side +
                        QSX10 * std::atan(QSX11 * load) * gamma;
    const double atanLoad = std::atan(QSX6 * load);
    const double joint =
        QSX4 * std::cos(QSX5 * atanLoad * atanLoad) * std::sin(QSX7 * gamma + QSX8 * std::atan(QSX9 * side));
    return rUnloaded * tyre.fz * (lean + joint) * LMX;
}

// It is against the rolling of the wheel and fades when the wheel stands.
double RollingResistance::torque(const SlipCalculation& tyre, double fx, const Real& inflationPressure,
                                 double rollingVelocity) const {
    // The torque is 0 without load in any case; leaving early keeps 0 from being the base of a
    // power, which has no finite value for a negative QSY7.
    if (tyre.fz == 0) return 0;
    const double load = tyre.fz / fz0, speed = tyre.v_x / V0;
    const double drag = QSY1 + QSY2 * fx / fz0 + QSY3 * std::abs(speed) + QSY4 * modelPowInt(speed, 4) +
                        (QSY5 + QSY6 * load) * tyre.gamma * tyre.gamma;
    const double growth = modelPow(load, Expression("%1/%2", tyre.fz, fz0), QSY7, Expression("%1", QSY7));
    const double pressure = modelPow(inflationPressure / pi0, Expression("%1/%2", inflationPressure, pi0),
                                     QSY8, Expression("%1", QSY8));
    return -tyre.fz * rUnloaded * drag * growth * pressure * LMY * smoothSign(rollingVelocity);
}

void SlipCalculation::direction() {
    Vc = squareRoot(v_x * v_x + v_y * v_y, Expression("%1^2+%2^2", v_x, v_y));
    // With v_x = 4 and v_y = 3 the speed is 5 and the cosine about 0.8. epsilonV makes it 0 at
    // standstill instead of 0 / 0.
    slip.cosAlphaPrime = divide(v_x, Vc + epsilonV, Expression("%1", v_x), Expression("%1+%2", Vc, epsilonV));
}

// Slip angle and slip ratio together, as one angle.
double AligningTorque::equivalentAngle(const SlipCalculation& tyre, const Real& angle) const {
    const Real &kappa = tyre.kappa, &stiffness = tyre.pureLong.kxKappa;
    // The stiffnesses convert slip into an angle of like effect. With kappa = 0.02 and a stiffness
    // ratio of 2 this is 0.04; together with an angle of 0.03 the result is 0.05, with the sign of
    // the angle.
    const double ratio = kappa * stiffness / kyAlphaPrime;
    return smoothSign(angle) *
           squareRoot(angle * angle + ratio * ratio,
                      Expression("%1^2+%2^2*(%3/%4)^2", angle, kappa, stiffness, kyAlphaPrime));
}

void AligningTorque::trail(const SlipCalculation& tyre, const Camber& camber) {
    const double dfz = tyre.vert.dfz, c = camber.sine, lean = std::abs(c);
    const double fall = (QBZ1 + QBZ2 * dfz + QBZ3 * dfz * dfz) * (1 + QBZ5 * lean + QBZ6 * c * c) * LKYA;
    const double B = divide(fall, lmuyV,
                            Expression("(%1+%2*%3+%4*%3^2)*(1.0+%5*abs(%6)+%7*%6^2)*%8", QBZ1, QBZ2,
                                       tyre.vert.dfz, QBZ3, QBZ5, camber, QBZ6, LKYA));
    Bt = std::max(B, 0.0);

    SHt = QHZ1 + QHZ2 * dfz + (QHZ3 + QHZ4 * dfz) * c;
    alphaT = tyre.slip.tanAlpha + SHt;
    // The factor 2 / pi brings the arctangent into -1 to 1, so QEZ4 + QEZ5 * c is the largest
    // asymmetry.
    const double asymmetry = (QEZ4 + QEZ5 * c) * 2 / std::numbers::pi * std::atan(Bt * Ct * alphaT);
    Et = curvature((QEZ1 + QEZ2 * dfz + QEZ3 * dfz * dfz) * (1 + asymmetry));
    alpha_t_eq = equivalentAngle(tyre, alphaT);

    Dt_0 = tyre.fz * rUnloaded / tyre.vert.fz0Prime * (QDZ1 + QDZ2 * dfz) * (1 - PPZ1 * tyre.dpi) * LT *
           smoothSign(tyre.v_x);
    Dt = Dt_0 * (1 + QDZ3 * lean + QDZ4 * c * c) * zeta5;
}

void AligningTorque::residual(SlipCalculation& tyre, const Camber& camber) {
    const double dfz = tyre.vert.dfz, c = camber.sine;
    const double fromCamber =
        (QDZ8 + QDZ9 * dfz) * (1 + PPZ2 * tyre.dpi) + (QDZ10 + QDZ11 * dfz) * std::abs(c);
    const double highest =
        tyre.fz * rUnloaded * lmuyV * ((QDZ6 + QDZ7 * dfz) * LMR * zeta2 + fromCamber * c * LKZG * zeta0);
    Dr = highest * smoothSign(tyre.v_x) * tyre.slip.cosAlphaPrime + zeta8 - 1;
    // Divides by lmuyV without a test, which holds as long as trail has run before.
    Br = (QBZ10 * tyre.pureLat.By * tyre.pureLat.Cy + QBZ9 * LKYA / lmuyV) * zeta6;
    SHf = tyre.pureLat.SHy + tyre.pureLat.SVy / kyAlphaPrime;
    alphaR = tyre.slip.tanAlpha + SHf;
    tyre.alpha_r_eq = equivalentAngle(tyre, alphaR);
    mzR = Dr * std::cos(zeta7 * std::atan(Br * tyre.alpha_r_eq));
}

// Apart from the share of the longitudinal force it fades at low velocity.
void AligningTorque::torque(SlipCalculation& tyre, const Camber& camber, double uprightShare, double fx) {
    // Both divisors are set before trail and residual use them, and direction runs before
    // cosAlphaPrime is read. mue is left out, unlike in friction.
    lmuyV = LMUY / (1 + LMUV * tyre.slip.Vs / V0);
    kyAlphaPrime = tyre.pureLat.kyAlpha + epsilonK;
    trail(tyre, camber);
    tyre.direction();
    t = Dt * std::cos(Ct * curve(Bt, Et, alpha_t_eq)) * tyre.slip.cosAlphaPrime;
    fyPrime = uprightShare * tyre.pureLat.fy0Gamma0;
    // A trail of 0.03 m and 2000 N give -60 N.m: the torque acts against the slip that causes the
    // force.
    mzPrime = -t * fyPrime;
    residual(tyre, camber);
    s = rUnloaded *
        (SSZ1 + SSZ2 * tyre.fy / tyre.vert.fz0Prime + (SSZ3 + SSZ4 * tyre.vert.dfz) * camber.sine) * LS;
    Mz = mzPrime + mzR + s * fx;
}

void AligningTorque::digressiveFriction() {
    // The formula of digressive with a fixed 10. It reads lmuyV, so torque has to run first.
    lmuyPrime = divide(10 * lmuyV, 1 + 9 * lmuyV, Expression("10*%1", lmuyV), Expression("1+9*%1", lmuyV));
}

// Deflection

// The deflection follows the slip velocity and fades over the relaxation length.
void SlipCalculation::changeStates(double rollingVelocity) {
    // The floor of 1 m/s lets a deflection fade at standstill too, within about 0.5 s for a length
    // of 0.5 m.
    const double velocity = std::max({std::abs(rollingVelocity), std::abs(v_x), 1.0});
    // At rest of u the slip is -Vsx / velocity: Vsx = -1 m/s at 20 m/s settles at 0.05. The
    // lengths come from the last relaxation, so forces has to run before.
    du = -(Vsx + velocity * u / (epsilonSigma + sigmaKappa));
    dv = -(v_y + velocity * v / (epsilonSigma + sigmaAlpha));
    // The limits bound what is integrated, while du and dv keep the full rate.
    u.der = limited(du, -duMax, duMax);
    v.der = limited(dv, -dvMax, dvMax);
}
void SlipForces::changeStates() { slipCalculation.changeStates(rollingVelocity()); }
