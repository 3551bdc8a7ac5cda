#include "wheels/slip_forces.h"
#include "dsmodel/guards.h"
#include "functions/limits.h"
#include "functions/smooth_sign.h"
#include "wheels/wheel.h"
#include <algorithm>
#include <numbers>

// Each divisor is tested where it is met first: what has passed there needs no test in a later part.

std::string nameOf(const Camber& camber) {
    return (camber.left ? "sin(" : "sin( -") + nameOf(camber.gamma) + ')';
}

SlipForces::SlipForces(const Name& name, Wheel& wheel)
    : Component(name), wheel(wheel), leftWheel("leftWheel", "=true for a left wheel", constant(wheel.left)) {}

SlipCalculation::SlipCalculation(const Name& name, SlipForces& tyre)
    : TyrePart(name),
      fz(tyre.wheel.forceApplication.resolveForcesAndTorques.f_1.z),
      v_x(tyre.wheel.bus.contactPoint.v_x),
      gamma(tyre.gamma),
      dpi(tyre.dpi),
      kappa(tyre.wheel.bus.tyreForces.kappa) {}

void SlipForces::takeCoefficients(const TyreCoefficients& tyre, double verticalStiffness) {
    TyreCoefficients::operator=(tyre);
    cz_0 = verticalStiffness;
    const auto handOn = [&](auto&... parts) { (parts.take(*this), ...); };
    handOn(slipCalculation, pureLateral, pureLongitudinal, effectiveRadius, verticalDynamics,
           rollingResistanceTorque, overturningTorque, combinedLongitudinalSlip, combinedLateralSlip,
           aligningTorque);
}

void SlipForces::signs() {
    const int axes = coefficientsInISO ? 1 : -1, side = leftWheel ? 1 : -1;
    mirrorVy = -axes * side;
    convertAxesFy = axes * side;
    convertAxesTy = axes;
    mirrorAligningTorque = axes * side;
}

void SlipForces::constants(double inflationPressure) {
    dpi = reciprocal(verticalDynamics.pi0) * (inflationPressure - verticalDynamics.pi0);
    slipCalculation.fz0Prime = verticalDynamics.LFZ0 * verticalDynamics.fz0;
    effectiveRadius.cz = effectiveRadius.cz_0 * (effectiveRadius.PFZ1 * dpi + 1);
    slipCalculation.Cy = std::max(pureLateral.PCY1 * pureLateral.LCY, 0.0);
    pureLongitudinal.Cx = std::max(pureLongitudinal.PCX1 * pureLongitudinal.LCX, 0.0);
    aligningTorque.Ct = std::max(double(aligningTorque.QCZ1), 0.0);
}

// The whole tyre

double SlipForces::rollingVelocity() const { return wheel.rim.mass.w * wheel.bus.tyreForces.effectiveRadius; }

void SlipForces::slipSpeeds() {
    SlipCalculation& slip = slipCalculation;
    slip.compareLoad();
    wheel.bus.tyreForces.effectiveRadius = effectiveRadius.rolling(slip.fz, wheel.rim.mass.w);
    slip.Vsx = slip.v_x - rollingVelocity();
    slip.v_y = mirrorVy * wheel.bus.contactPoint.v_y;
    slip.Vs =
        squareRoot(slip.Vsx * slip.Vsx + slip.v_y * slip.v_y, Expression("%1^2+%2^2", slip.Vsx, slip.v_y));
}

void SlipForces::slipAngle(const Camber& camber) {
    SlipCalculation& slip = slipCalculation;
    pureLateral.grip(slip, camber);
    slip.relaxation();
    pureLateral.uprightStiffness(slip);
    const double alpha = slip.slipAngle();
    slip.tanAlpha = std::tan(alpha);
    wheel.bus.tyreForces.alpha = camber.left ? alpha : -alpha;
}

void SlipForces::forces(const Real& mue) {
    SlipCalculation& slip = slipCalculation;
    RealVector& f_1 = wheel.forceApplication.resolveForcesAndTorques.f_1;
    RealVector& t_1 = wheel.forceApplication.resolveForcesAndTorques.t_1;
    const Camber camber(gamma, wheel.left);

    // slip
    slipSpeeds();
    slip.friction(mue);
    slipAngle(camber);
    const double pureFy = pureLateral.force(slip, camber);
    slip.kxKappa = pureLongitudinal.stiffness(slip);
    wheel.bus.tyreForces.kappa = slip.slipRatio();

    // forces
    slip.fy = pureFy * combinedLateralSlip.share(slip, camber.sine) +
              combinedLateralSlip.forceFromSlip(slip, camber);
    f_1.x = pureLongitudinal.force(slip) * combinedLongitudinalSlip.share(slip, camber);
    f_1.y = convertAxesFy * slip.fy;

    // torques
    const double overturning = overturningTorque.torque(slip, camber);
    const double uprightFy = pureLateral.uprightForce(slip) * combinedLateralSlip.share(slip, 0);
    t_1.x = camber.left ? overturning : -overturning;
    t_1.y = convertAxesTy * rollingResistanceTorque.torque(slip, f_1.x, wheel.tyreForces.inflationPressure,
                                                           rollingVelocity());
    t_1.z = mirrorAligningTorque * aligningTorque.torque(slip, camber, uprightFy, f_1.x);
    publish();
}

void SlipForces::publish() const {
    const SlipCalculation& slip = slipCalculation;
    const RealVector& f_1 = wheel.forceApplication.resolveForcesAndTorques.f_1;
    const RealVector& t_1 = wheel.forceApplication.resolveForcesAndTorques.t_1;
    WheelBus::TyreForces& bus = wheel.bus.tyreForces;
    bus.fx = f_1.x;
    bus.fy = f_1.y;
    bus.fz = f_1.z;
    bus.tx = t_1.x;
    bus.ty = t_1.y;
    bus.tz = t_1.z;

    // three times the slip at which a straight line would reach the highest force
    bus.alphaMax = std::max(3 * std::abs(slip.Dy) / std::max(std::abs(slip.kyAlpha), 1e-6), 0.001);
    bus.kappaMax = std::max(3 * slip.Dx / std::max<double>(slip.kxKappa, 1e-6), 0.001);
}

// Common shapes

static double cosOfAtan(double x) { return 1 / std::sqrt(1 + x * x); }

// The curve of the Magic Formula, of which the sine gives a force and the cosine a share.
static double curve(double B, double E, double x) {
    const double y = B * x;
    return std::atan(y - E * (y - std::atan(y)));
}
// What slip in the other direction leaves of a force. No number that a double holds has the cosine 0.
static double shareLeft(double C, double B, double E, double slip, double shift) {
    return std::max(std::cos(C * curve(B, E, slip + shift)) / std::cos(C * curve(B, E, shift)), 0.0);
}
static double curvature(double E) { return std::min(E, 1.0); }
static double growth(double exponent) { return std::exp(std::min(690.8, exponent)); }

static double divide(double n, const Real& d, const auto& numerator) {
    return divide(n, d, numerator, Expression("%1", d));
}

// Load, rolling radius, slip speeds and friction

void SlipCalculation::compareLoad() {
    dfz = divide(fz - fz0Prime, fz0Prime, Expression("%1-%2", fz, fz0Prime));
}

double EffectiveRadius::rolling(const Real& fz, const Real& w) const {
    const double spin = divide(rUnloaded * w, V0, Expression("%1*%2", rUnloaded, w));
    const double freeRadius = rUnloaded * (QREO + QV1 * spin * spin);
    const double load = fz / fz0;
    return freeRadius - divide(fz0 * (Freff * load + Dreff * std::atan(Breff * load)), cz,
                               Expression("%1*(%2*%3/%1+%4*atan(%5*%3/%1))", fz0, Freff, fz, Dreff, Breff));
}

void SlipCalculation::friction(const Real& mue) {
    const double loss = 1 + LMUV * Vs / V0;
    lmuyV = divide(LMUY * mue, loss, Expression("%1*%2", mue, LMUY), Expression("1+%1*%2/%3", LMUV, Vs, V0));
    lmuxV = LMUX * mue / loss;
}

// Where friction is low, the vertical shifts of the forces fall less than the forces do.
double SlipCalculation::digressive(const Real& friction) const {
    return divide(aMue * friction, 1 + (aMue - 1) * friction, Expression("%1*%2", aMue, friction),
                  Expression("1+(%1-1)*%2", aMue, friction));
}

// Cornering stiffness and slip angle

// Friction coefficient of the upright wheel.
double PureLateral::friction(const SlipCalculation& slip) const {
    const double dpi = slip.dpi;
    return (PDY1 + PDY2 * slip.dfz) * (1 + PPY3 * dpi + PPY4 * dpi * dpi) * slip.lmuyV;
}

// Cornering stiffness of the upright wheel. The load is related to that of the highest stiffness.
double PureLateral::stiffness(const SlipCalculation& slip, double load) const {
    return PKY1 * slip.fz0Prime * (1 + PPY1 * slip.dpi) * std::sin(PKY4 * std::atan(load)) * zeta3 * LKYA;
}

void PureLateral::grip(SlipCalculation& slip, const Camber& camber) const {
    const double c = camber.sine;
    slip.mueY = friction(slip) * (1 - PDY3 * c * c);
    slip.Dy = slip.mueY * slip.fz * zeta2;
    const double load = divide(
        slip.fz, slip.fz0Prime * (PKY2 + PKY5 * c * c) * (1 + PPY2 * slip.dpi), Expression("%1", slip.fz),
        Expression("%1*(%2+%3*%4^2)*(1+%5*%6)", slip.fz0Prime, PKY2, PKY5, camber, PPY2, slip.dpi));
    slip.kyAlpha = stiffness(slip, load) * (1 - PKY3 * std::abs(c));
    slip.By = divide(slip.kyAlpha, slip.Cy * slip.Dy + epsilonY, Expression("%1", slip.kyAlpha),
                     Expression("%1*%2+%3", slip.Cy, slip.Dy, epsilonY));
}

void PureLateral::uprightStiffness(SlipCalculation& slip) const {
    const double load =
        divide(std::max<double>(slip.fz, epsilonK), slip.fz0Prime * PKY2 * (1 + PPY2 * slip.dpi),
               Expression("max(%1, %2)", slip.fz, epsilonK),
               Expression("%1*%2*(1+%3*%4)", slip.fz0Prime, PKY2, PPY2, slip.dpi));
    slip.kyAlphaGamma0 = stiffness(slip, load);
}

void SlipCalculation::relaxation() {
    const double load =
        divide(fz, PTY2 * fz0 * LFZ0, Expression("%1", fz), Expression("%1*%2*%3", PTY2, fz0, LFZ0));
    const double lateral = PTY1 * std::sin(2 * std::atan(load)) * (1 - PKY3 * std::abs(gamma)) * LFZ0 * LSGAL;
    const double longitudinal = fz / fz0 * (PTX1 + PTX2 * dfz) * growth(PTX3 * dfz) * LSGKP;
    sigmaAlpha = std::max<double>(lateral * rUnloaded, sigmaAlphaMin);
    sigmaKappa = std::max<double>(longitudinal * rUnloaded, sigmaKappaMin);

    // At low velocity the contact patch would swing on the stiffness of the tyre.
    kVlow = 0;
    if (std::abs(v_x) > Vlow) return;
    const double angle =
        divide(std::numbers::pi * std::abs(v_x), Vlow, Expression("3.141592653589793*abs(%1)", v_x));
    kVlow = kVlow0 / 2 * (1 + std::cos(angle)) * std::min(divide(fz, fzMin, Expression("%1", fz)), 1.0);
}

double SlipCalculation::slipAngle() const {
    const double deflection = divide(v, epsilonSigma + sigmaAlpha, Expression("%1", v),
                                     Expression("%1+%2", epsilonSigma, sigmaAlpha));
    const double damping = divide(kVlow * v_y, kyAlphaGamma0, Expression("%1*%2", kVlow, v_y));
    return limited(deflection + damping, alphaMin, alphaMax);
}

// Lateral force

double PureLateral::horizontalShift(const SlipCalculation& slip) const {
    return (PHY1 + PHY2 * slip.dfz) * LHY + zeta4 - 1;
}
double PureLateral::verticalShift(const SlipCalculation& slip) const {
    return slip.fz * (PVY1 + PVY2 * slip.dfz) * LVY * slip.lmuyPrime * zeta2;
}

double PureLateral::force(SlipCalculation& slip, const Camber& camber) const {
    const double fz = slip.fz, dfz = slip.dfz, c = camber.sine;
    slip.lmuyPrime = slip.digressive(slip.lmuyV);

    // Camber shifts the curve in both directions.
    const double kyGamma0 = fz * (PKY6 + PKY7 * dfz) * (1 + PPY5 * slip.dpi) * LKYG;
    const double sVyGamma = fz * (PVY3 + PVY4 * dfz) * c * LKYG * slip.lmuyPrime * zeta2;
    slip.SHy =
        horizontalShift(slip) + divide(zeta0 * (kyGamma0 * c - sVyGamma), slip.kyAlpha + epsilonK,
                                       Expression("%1*(%2.kyGamma0*%3-%2.sVyGamma)", zeta0, *this, camber),
                                       Expression("%1+%2", slip.kyAlpha, epsilonK));
    slip.SVy = verticalShift(slip) + sVyGamma;

    const double alphaY = slip.tanAlpha + slip.SHy;
    const double asymmetry = (PEY3 + PEY4 * c) * smoothSign(alphaY);
    const double Ey = curvature((PEY1 + PEY2 * dfz) * (1 + PEY5 * c * c - asymmetry) * LEY);
    return slip.Dy * std::sin(slip.Cy * curve(slip.By, Ey, alphaY)) + slip.SVy;
}

double PureLateral::uprightForce(const SlipCalculation& slip) const {
    const double Dy = friction(slip) * slip.fz * zeta2, By = slip.kyAlphaGamma0 / (slip.Cy * Dy + epsilonY);
    const double alphaY = slip.tanAlpha + horizontalShift(slip);
    const double Ey = curvature((PEY1 + PEY2 * slip.dfz) * (1 - PEY3 * smoothSign(alphaY, 1000)) * LEY);
    return Dy * std::sin(slip.Cy * curve(By, Ey, alphaY)) + verticalShift(slip);
}

double CombinedLateralSlip::share(const SlipCalculation& slip, double sineOfCamber) const {
    const double turn = cosOfAtan(RBY2 * (slip.tanAlpha - RBY3)) * LYK;
    const double B = std::max((RBY1 + RBY4 * sineOfCamber * sineOfCamber) * turn, 0.0);
    return shareLeft(RCY1, B, curvature(REY1 + REY2 * slip.dfz), slip.kappa, RHY1 + RHY2 * slip.dfz);
}
double CombinedLateralSlip::forceFromSlip(const SlipCalculation& slip, const Camber& camber) const {
    const double highest = slip.mueY * slip.fz * (RVY1 + RVY2 * slip.dfz + RVY3 * camber.sine) *
                           cosOfAtan(RVY4 * slip.tanAlpha) * zeta2;
    return highest * std::sin(RVY5 * std::atan(RVY6 * slip.kappa)) * LVYK;
}

// Slip ratio and longitudinal force

// A little load remains, so that the slip of a wheel in the air is defined.
double PureLongitudinal::stiffness(const SlipCalculation& slip) const {
    const double dpi = slip.dpi, dfz = slip.dfz, load = std::max<double>(slip.fz, epsilonK);
    return std::max<double>(load * (PKX1 + PKX2 * dfz) * growth(PKX3 * dfz) *
                                (1 + PPX1 * dpi + PPX2 * dpi * dpi) * LKXK,
                            epsilonK);
}

double SlipCalculation::slipRatio() const {
    const double deflection = divide(u, epsilonSigma + sigmaKappa, Expression("%1", u),
                                     Expression("%1+%2", epsilonSigma, sigmaKappa));
    const double damping = divide(kVlow * Vsx, kxKappa, Expression("%1*%2", kVlow, Vsx));
    return limited(deflection - damping, kappaMin, kappaMax);
}

double PureLongitudinal::force(SlipCalculation& slip) const {
    const double fz = slip.fz, dfz = slip.dfz, dpi = slip.dpi;
    const double mueX = (PDX1 + PDX2 * dfz) * (1 + PPX3 * dpi + PPX4 * dpi * dpi) *
                        (1 - PDX3 * slip.gamma * slip.gamma) * slip.lmuxV;
    slip.Dx = std::max(mueX * fz * zeta1, 0.0);
    const double Bx = divide(slip.kxKappa, Cx * slip.Dx + epsilonX, Expression("%1", slip.kxKappa),
                             Expression("%1*%2+%3", Cx, slip.Dx, epsilonX));

    const double kappaX = slip.kappa + (PHX1 + PHX2 * dfz) * LHX;
    const double Ex =
        curvature((PEX1 + PEX2 * dfz + PEX3 * dfz * dfz) * (1 - PEX4 * smoothSign(kappaX)) * LEX);
    const double SVx = fz * (PVX1 + PVX2 * dfz) * LVX * slip.digressive(slip.lmuxV) * zeta1;
    return slip.Dx * std::sin(Cx * curve(Bx, Ex, kappaX)) + SVx;
}

double CombinedLongitudinalSlip::share(const SlipCalculation& slip, const Camber& camber) const {
    const double turn = cosOfAtan(RBX2 * slip.kappa) * LXA;
    const double B = std::max((RBX1 + RBX3 * camber.sine * camber.sine) * turn, 0.0);
    return shareLeft(RCX1, B, curvature(REX1 + REX2 * slip.dfz), slip.tanAlpha, RHX1);
}

// Torques

double OverturningTorque::torque(const SlipCalculation& slip, const Camber& camber) const {
    const double load = slip.fz / fz0, side = slip.fy / fz0, gamma = camber.angle;
    const double lean = QSX1 * LVMX - QSX2 * gamma * (1 + PPMX1 * slip.dpi) + QSX3 * side +
                        QSX10 * std::atan(QSX11 * load) * gamma;
    const double atanLoad = std::atan(QSX6 * load);
    const double joint =
        QSX4 * std::cos(QSX5 * atanLoad * atanLoad) * std::sin(QSX7 * gamma + QSX8 * std::atan(QSX9 * side));
    return rUnloaded * slip.fz * (lean + joint) * LMX;
}

// It is against the rolling of the wheel and fades when the wheel stands.
double RollingResistance::torque(const SlipCalculation& slip, double fx, const Real& inflationPressure,
                                 double rollingVelocity) const {
    if (slip.fz == 0) return 0;
    const double load = slip.fz / fz0, speed = slip.v_x / V0;
    const double drag = QSY1 + QSY2 * fx / fz0 + QSY3 * std::abs(speed) + QSY4 * modelPowInt(speed, 4) +
                        (QSY5 + QSY6 * load) * slip.gamma * slip.gamma;
    const double growth = modelPow(load, Expression("%1/%2", slip.fz, fz0), QSY7, Expression("%1", QSY7));
    const double pressure = modelPow(inflationPressure / pi0, Expression("%1/%2", inflationPressure, pi0),
                                     QSY8, Expression("%1", QSY8));
    return -slip.fz * rUnloaded * drag * growth * pressure * LMY * smoothSign(rollingVelocity);
}

// Slip angle and slip ratio together, as one angle. The text is that of its square.
double AligningTorque::equivalentAngle(const SlipCalculation& slip, double angle, const char* square) const {
    const double ratio = slip.kappa * slip.kxKappa / (slip.kyAlpha + epsilonK);
    return smoothSign(angle) *
           squareRoot(angle * angle + ratio * ratio, Expression(square, *this, slip.kappa, slip.kxKappa));
}

double AligningTorque::trail(const SlipCalculation& slip, const Camber& camber, double friction) const {
    const double dfz = slip.dfz, c = camber.sine, lean = std::abs(c);
    const double fall = (QBZ1 + QBZ2 * dfz + QBZ3 * dfz * dfz) * (1 + QBZ5 * lean + QBZ6 * c * c) * LKYA;
    const double B = divide(fall, friction,
                            Expression("(%1+%2*%3+%4*%3^2)*(1.0+%5*abs(%6)+%7*%6^2)*%8", QBZ1, QBZ2, slip.dfz,
                                       QBZ3, QBZ5, camber, QBZ6, LKYA),
                            Expression("%1.lmuyV", *this));
    const double Bt = std::max(B, 0.0);

    const double alphaT = slip.tanAlpha + QHZ1 + QHZ2 * dfz + (QHZ3 + QHZ4 * dfz) * c;
    const double asymmetry = (QEZ4 + QEZ5 * c) * 2 / std::numbers::pi * std::atan(Bt * Ct * alphaT);
    const double Et = curvature((QEZ1 + QEZ2 * dfz + QEZ3 * dfz * dfz) * (1 + asymmetry));
    const double angle = equivalentAngle(slip, alphaT, "%1.alphaT^2+%2^2*(%3/%1.kyAlphaPrime)^2");

    const double highest = slip.fz * rUnloaded / slip.fz0Prime * (QDZ1 + QDZ2 * dfz) * (1 - PPZ1 * slip.dpi) *
                           LT * (1 + QDZ3 * lean + QDZ4 * c * c) * zeta5;
    return highest * std::cos(Ct * curve(Bt, Et, angle));
}

// What remains without a trail.
double AligningTorque::residual(const SlipCalculation& slip, const Camber& camber, double friction) const {
    const double dfz = slip.dfz, c = camber.sine;
    const double fromCamber =
        (QDZ8 + QDZ9 * dfz) * (1 + PPZ2 * slip.dpi) + (QDZ10 + QDZ11 * dfz) * std::abs(c);
    return slip.fz * rUnloaded * friction *
           ((QDZ6 + QDZ7 * dfz) * LMR * zeta2 + fromCamber * c * LKZG * zeta0);
}
double AligningTorque::residualShare(const SlipCalculation& slip, double friction) const {
    const double Br = (QBZ10 * slip.By * slip.Cy + QBZ9 * LKYA / friction) * zeta6;
    const double alphaR = slip.tanAlpha + slip.SHy + slip.SVy / (slip.kyAlpha + epsilonK);
    const double angle = equivalentAngle(slip, alphaR, "%1.alphaR^2+%2^2*(%3/%1.kyAlphaPrime)^2");
    return std::cos(zeta7 * std::atan(Br * angle));
}

// Apart from the share of the longitudinal force it fades at low velocity.
double AligningTorque::torque(const SlipCalculation& slip, const Camber& camber, double uprightFy,
                              double fx) const {
    const double friction = LMUY / (1 + LMUV * slip.Vs / V0);
    const double pneumaticTrail = trail(slip, camber, friction);
    const double velocity =
        squareRoot(slip.v_x * slip.v_x + slip.v_y * slip.v_y, Expression("%1^2+%2^2", slip.v_x, slip.v_y));
    const double rolling =
        smoothSign(slip.v_x) * divide(slip.v_x, velocity + slip.epsilonV, Expression("%1", slip.v_x),
                                      Expression("%1.Vc+%2", slip, slip.epsilonV));
    const double arm =
        rUnloaded * (SSZ1 + SSZ2 * slip.fy / slip.fz0Prime + (SSZ3 + SSZ4 * slip.dfz) * camber.sine) * LS;
    return -pneumaticTrail * rolling * uprightFy +
           (residual(slip, camber, friction) * rolling + zeta8 - 1) * residualShare(slip, friction) +
           arm * fx;
}

// Deflection

// The deflection follows the slip velocity and fades over the relaxation length.
void SlipCalculation::deflect(double rollingVelocity) {
    const double velocity = std::max({std::abs(rollingVelocity), std::abs(v_x), 1.0});
    u.der = limited(-(Vsx + velocity * u / (epsilonSigma + sigmaKappa)), -duMax, duMax);
    v.der = limited(-(v_y + velocity * v / (epsilonSigma + sigmaAlpha)), -dvMax, dvMax);
}
void SlipForces::deflect() { slipCalculation.deflect(rollingVelocity()); }
