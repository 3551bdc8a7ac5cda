/*
 * Holds the numbers that describe a tyre, split into small structs so that a part of the model can
 * inherit just the groups it needs. TyreCoefficients joins groups for the tyre's data, and a part
 * copies a whole group from there through the common base class. In the Magic Formula many changes
 * are counted as relative deviations from a nominal load and pressure, so the first coefficient of
 * such a series holds at the nominal point and the others add nothing there.
 */
#pragma once
#include "variables/variables.h"

// Coefficients of the Magic Formula, in groups. Each part of the tyre has its own copy of the groups it uses;
// they are parameters in the tyre's data only. The first letters tell what a coefficient belongs to: P pure
// and R combined slip, Q torques and radius, S arm of the longitudinal force, L a scale that is usually 1.

struct TyreRange {
    // Has no value here: TyreForces writes its own radius into the data before the parts take
    // theirs from it.
    Real rUnloaded{"rUnloaded", "Radius of unloaded tyre [m]"};
    // Speeds are divided by it, which leaves the coefficients for spin and rolling without a unit.
    Real V0{"V0", "Reference velocity [m/s]", given(16.7)};
    // Pressure enters as (p - pi0) / pi0, so 250000 Pa against 200000 gives 0.25. TyreForces sets
    // its inflation pressure to pi0, where this deviation is 0.
    Real pi0{"pi0", "Nominal inflation pressure [Pa]", given(200'000)};
    // Load enters as (load - fz0) / fz0, so 6000 N against 4000 gives 0.5 and 2000 N gives -0.5. A
    // coefficient for a change with load therefore belongs to its fz0 and cannot be carried over
    // to another.
    Real fz0{"fz0", "Nominal wheel load [N]", given(4000)};
    Real kappaMax{"kappaMax", "Highest slip [1]", given(1)};
    // At -1 the wheel is locked: its slip speed equals its speed of travel.
    Real kappaMin{"kappaMin", "Lowest slip [1]", given(-1)};
    // About 86 degrees, just short of pi/2, where the tangent of the slip angle has no bound.
    Real alphaMax{"alphaMax", "Highest slip angle [rad|deg]", given(1.5)};
    Real alphaMin{"alphaMin", "Lowest slip angle [rad|deg]", given(-1.5)};
    // About 11.5 degrees. TyreForces copies both camber limits from here.
    Real gammaMax{"gammaMax", "Highest camber angle [rad|deg]", given(0.2)};
    Real gammaMin{"gammaMin", "Lowest camber angle [rad|deg]", given(-0.2)};
    Real piMax{"piMax", "Highest inflation pressure [Pa]", given(250'000)};
    Real piMin{"piMin", "Lowest inflation pressure [Pa]", given(150'000)};
};

// The curve over slip is built from a slope, a peak, a shape and a curvature. Its stiffness factor
// has no coefficient of its own: it is the slip stiffness divided by shape times peak, so higher
// friction raises the peak and leaves the slope at zero slip as it was.
struct LongitudinalCoefficients {
    Real PCX1{"PCX1", "Shape of longitudinal force over slip [1]", given()};
    // With 1.2 here and -0.1 in PDX2, a load of 6000 N at fz0 4000 gives a friction of 1.2 - 0.1 *
    // 0.5 = 1.15.
    Real PDX1{"PDX1", "Longitudinal friction at nominal load [1]", given()};
    Real PDX2{"PDX2", "Change of longitudinal friction with load [1]", given()};
    // Subtracted, so a positive value is a loss whichever way the wheel leans.
    Real PDX3{"PDX3", "Change of longitudinal friction with camber squared [1]", given()};
    // The curvature that results from this series has to stay at or below 1, or the curve loses
    // its proper shape at high slip.
    Real PEX1{"PEX1", "Curvature of longitudinal force at nominal load [1]", given()};
    Real PEX2{"PEX2", "Change of curvature with load [1]", given()};
    Real PEX3{"PEX3", "Change of curvature with load squared [1]", given()};
    // Enters with the sign of the slip: 0.1 leaves 0.9 of the curvature in driving and makes it
    // 1.1 in braking.
    Real PEX4{"PEX4", "Difference of curvature between driving and braking [1]", given()};
    Real PKX1{"PKX1", "Slip stiffness per load at nominal load [1]", given()};
    Real PKX2{"PKX2", "Change of slip stiffness with load [1]", given()};
    // Works through exp(PKX3 * deviation of load), so at fz0 the factor is 1 whatever the value
    // here.
    Real PKX3{"PKX3", "Exponent of load in slip stiffness [1]", given()};
    // The shifts let the curve miss the origin, so that a small force can remain at zero slip.
    Real PHX1{"PHX1", "Horizontal shift of longitudinal force at nominal load [1]", given()};
    Real PHX2{"PHX2", "Change of horizontal shift with load [1]", given()};
    Real PVX1{"PVX1", "Vertical shift of longitudinal force per load at nominal load [1]", given()};
    Real PVX2{"PVX2", "Change of vertical shift with load [1]", given()};
    Real PPX1{"PPX1", "Change of slip stiffness with pressure [1]", given()};
    Real PPX2{"PPX2", "Change of slip stiffness with pressure squared [1]", given()};
    Real PPX3{"PPX3", "Change of longitudinal friction with pressure [1]", given()};
    Real PPX4{"PPX4", "Change of longitudinal friction with pressure squared [1]", given()};
};

// These form a weight by which the force of pure slip is multiplied. The weight is divided by its
// own value at zero slip angle, so it is 1 there even if RHX1 is not 0.
struct CombinedLongitudinalCoefficients {
    Real RBX1{"RBX1", "How fast longitudinal force falls with slip angle [1]", given()};
    // Works through cos(atan(RBX2 * slip)), which is 1 without slip and shrinks as slip grows in
    // either direction. The sign of RBX2 makes no difference.
    Real RBX2{"RBX2", "Change of that fall with slip [1]", given()};
    Real RBX3{"RBX3", "Change of that fall with camber squared [1]", given()};
    Real RCX1{"RCX1", "Shape of that fall [1]", given()};
    Real REX1{"REX1", "Curvature of that fall at nominal load [1]", given()};
    Real REX2{"REX2", "Change of its curvature with load [1]", given()};
    Real RHX1{"RHX1", "Shift of that fall [1]", given()};
};

// Built like the longitudinal curve, but camber has more to say: it lowers friction and cornering
// stiffness, and it brings a thrust of its own even at zero slip angle.
struct LateralCoefficients {
    Real PCY1{"PCY1", "Shape of lateral force over slip angle [1]", given()};
    Real PDY1{"PDY1", "Lateral friction at nominal load [1]", given()};
    Real PDY2{"PDY2", "Change of lateral friction with load [1]", given()};
    Real PDY3{"PDY3", "Change of lateral friction with camber squared [1]", given()};
    Real PEY1{"PEY1", "Curvature of lateral force at nominal load [1]", given()};
    Real PEY2{"PEY2", "Change of curvature with load [1]", given()};
    Real PEY3{"PEY3", "Difference of curvature between both directions [1]", given()};
    Real PEY4{"PEY4", "Change of that difference with camber [1]", given()};
    Real PEY5{"PEY5", "Change of curvature with camber squared [1]", given()};
    Real PKY1{"PKY1", "Highest cornering stiffness per nominal load [1]", given()};
    // Cornering stiffness follows sin(PKY4 * atan(load / (PKY2 * fz0))). With PKY4 at 2 its
    // highest value lies at PKY2 * fz0, so 1.5 and 4000 N put it at 6000 N. With PKY4 at 1.5 it
    // moves to about 1.73 times that load, so change the two together.
    Real PKY2{"PKY2", "Load of the highest cornering stiffness per nominal load [1]", given()};
    // Multiplies the size of the camber angle, so both sides lose alike: 0.5 at 0.2 rad takes away
    // 10 percent.
    Real PKY3{"PKY3", "Loss of cornering stiffness with camber [1]", given()};
    Real PKY4{"PKY4", "Shape of cornering stiffness over load [1]", given()};
    Real PKY5{"PKY5", "Change of the load in PKY2 with camber squared [1]", given()};
    // The thrust from camber is turned into a horizontal shift by dividing it by the cornering
    // stiffness, a divisor that epsilonK keeps from being 0.
    Real PKY6{"PKY6", "Camber stiffness per load at nominal load [1]", given()};
    Real PKY7{"PKY7", "Change of camber stiffness with load [1]", given()};
    Real PHY1{"PHY1", "Horizontal shift of lateral force at nominal load [1]", given()};
    Real PHY2{"PHY2", "Change of horizontal shift with load [1]", given()};
    // With scales of 1, a value of 0.01 at 4000 N moves the curve by 40 N.
    Real PVY1{"PVY1", "Vertical shift of lateral force per load at nominal load [1]", given()};
    Real PVY2{"PVY2", "Change of vertical shift with load [1]", given()};
    Real PVY3{"PVY3", "Change of vertical shift with camber [1]", given()};
    Real PVY4{"PVY4", "Change of vertical shift with camber and load [1]", given()};
    Real PPY1{"PPY1", "Change of cornering stiffness with pressure [1]", given()};
    Real PPY2{"PPY2", "Change of the load in PKY2 with pressure [1]", given()};
    Real PPY3{"PPY3", "Change of lateral friction with pressure [1]", given()};
    Real PPY4{"PPY4", "Change of lateral friction with pressure squared [1]", given()};
    Real PPY5{"PPY5", "Change of camber stiffness with pressure [1]", given()};
};

// Two effects in one group: a weight that lets the lateral force fall with slip, and a force that
// slip adds by itself, in the RVY series. The second is added after the weight and is not reduced
// by it.
struct CombinedLateralCoefficients {
    Real RBY1{"RBY1", "How fast lateral force falls with slip [1]", given()};
    Real RBY2{"RBY2", "Change of that fall with slip angle [1]", given()};
    // Subtracted from the slip angle before RBY2 multiplies it, so it has no effect while RBY2 is
    // 0.
    Real RBY3{"RBY3", "Shift of the slip angle in that change [1]", given()};
    Real RBY4{"RBY4", "Change of that fall with camber squared [1]", given()};
    Real RCY1{"RCY1", "Shape of that fall [1]", given()};
    Real REY1{"REY1", "Curvature of that fall at nominal load [1]", given()};
    Real REY2{"REY2", "Change of its curvature with load [1]", given()};
    Real RHY1{"RHY1", "Shift of that fall at nominal load [1]", given()};
    Real RHY2{"RHY2", "Change of that shift with load [1]", given()};
    // This and the next two are multiplied by friction and load, so the added force disappears
    // with the load.
    Real RVY1{"RVY1", "Lateral force from slip at nominal load [1]", given()};
    Real RVY2{"RVY2", "Change of the force from slip with load [1]", given()};
    Real RVY3{"RVY3", "Change of the force from slip with camber [1]", given()};
    Real RVY4{"RVY4", "Change of the force from slip with slip angle [1]", given()};
    // With RVY6 it forms sin(RVY5 * atan(RVY6 * slip)), which is 0 at zero slip or if either
    // coefficient is 0.
    Real RVY5{"RVY5", "Shape of the force from slip [1]", given()};
    Real RVY6{"RVY6", "How fast the force from slip grows [1]", given()};
};

// The torque about the vertical axis has three sources: the lateral force on the arm of the trail,
// a residual torque, and the longitudinal force on the arm from the SSZ series. The trail and the
// residual torque share the QBZ and QDZ series, so the number decides which of them a coefficient
// belongs to.
struct AligningCoefficients {
    Real QBZ1{"QBZ1", "How fast the trail falls with slip angle at nominal load [1]", given()};
    Real QBZ2{"QBZ2", "Change of that fall with load [1]", given()};
    Real QBZ3{"QBZ3", "Change of that fall with load squared [1]", given()};
    Real QBZ4{"QBZ4", "Change of that fall with signed camber [1]", given()};
    Real QBZ5{"QBZ5", "Change of that fall with camber [1]", given()};
    Real QBZ6{"QBZ6", "Change of that fall with camber squared [1]", given()};
    Real QBZ9{"QBZ9", "How fast the residual torque falls with slip angle [1]", given()};
    Real QBZ10{"QBZ10", "Change of that fall with cornering stiffness [1]", given()};
    Real QCZ1{"QCZ1", "Shape of trail over slip angle [1]", given()};
    // At nominal load the trail is this times the radius: 0.1 and 0.3 m give 0.03 m.
    Real QDZ1{"QDZ1", "Highest trail per radius at nominal load [1]", given()};
    Real QDZ2{"QDZ2", "Change of highest trail with load [1]", given()};
    Real QDZ3{"QDZ3", "Change of highest trail with camber [1]", given()};
    Real QDZ4{"QDZ4", "Change of highest trail with camber squared [1]", given()};
    // QDZ6 and QDZ7 are scaled by LMR, which starts from 0, so they count only once LMR is set.
    // The camber terms that follow go by LKZG instead.
    Real QDZ6{"QDZ6", "Residual torque per radius and load at nominal load [1]", given()};
    Real QDZ7{"QDZ7", "Change of residual torque with load [1]", given()};
    Real QDZ8{"QDZ8", "Change of residual torque with camber [1]", given()};
    Real QDZ9{"QDZ9", "Change of residual torque with camber and load [1]", given()};
    Real QDZ10{"QDZ10", "Change of residual torque with camber squared [1]", given()};
    Real QDZ11{"QDZ11", "Change of residual torque with camber squared and load [1]", given()};
    Real QEZ1{"QEZ1", "Curvature of trail at nominal load [1]", given()};
    Real QEZ2{"QEZ2", "Change of curvature with load [1]", given()};
    Real QEZ3{"QEZ3", "Change of curvature with load squared [1]", given()};
    Real QEZ4{"QEZ4", "Difference of curvature between both directions [1]", given()};
    Real QEZ5{"QEZ5", "Change of that difference with camber [1]", given()};
    Real QHZ1{"QHZ1", "Shift of trail at nominal load [1]", given()};
    Real QHZ2{"QHZ2", "Change of that shift with load [1]", given()};
    Real QHZ3{"QHZ3", "Change of that shift with camber [1]", given()};
    Real QHZ4{"QHZ4", "Change of that shift with camber and load [1]", given()};
    // Subtracted: 0.5 at a pressure 25 percent above pi0 leaves 1 - 0.5 * 0.25 = 0.875 of the
    // trail.
    Real PPZ1{"PPZ1", "Loss of trail with pressure [1]", given()};
    Real PPZ2{"PPZ2", "Change of residual torque with pressure [1]", given()};
    // Lateral force and camber move the contact patch sideways, and a longitudinal force beside
    // the wheel plane then turns the wheel.
    Real SSZ1{"SSZ1", "Arm of longitudinal force per radius [1]", given()};
    Real SSZ2{"SSZ2", "Change of that arm with lateral force [1]", given()};
    Real SSZ3{"SSZ3", "Change of that arm with camber [1]", given()};
    Real SSZ4{"SSZ4", "Change of that arm with camber and load [1]", given()};
};

// QSX4 to QSX9 are one product, a cosine over load times a sine of camber and lateral force. If
// QSX4 is 0 the other five have no effect, so fit or replace them as a set.
struct OverturningCoefficients {
    Real QSX1{"QSX1", "Overturning torque per radius and load [1]", given()};
    Real QSX2{"QSX2", "Change of overturning torque with camber [1]", given()};
    Real QSX3{"QSX3", "Change of overturning torque with lateral force [1]", given()};
    Real QSX4{"QSX4", "Height of its joint change with load, camber and lateral force [1]", given()};
    Real QSX5{"QSX5", "Shape of the joint change over load [1]", given()};
    Real QSX6{"QSX6", "How fast the joint change varies with load [1]", given()};
    Real QSX7{"QSX7", "Share of camber in the joint change [1]", given()};
    Real QSX8{"QSX8", "Share of lateral force in the joint change [1]", given()};
    Real QSX9{"QSX9", "How fast the joint change varies with lateral force [1]", given()};
    Real QSX10{"QSX10", "Change of overturning torque with load and camber [1]", given()};
    Real QSX11{"QSX11", "How fast that change varies with load [1]", given()};
    Real QSX12{"QSX12", "Change of overturning torque with camber squared [1]", given()};
    Real QSX13{"QSX13", "Change of overturning torque with lateral force alone [1]", given()};
    Real QSX14{"QSX14", "Change of overturning torque with lateral force and camber [1]", given()};
    Real PPMX1{"PPMX1", "Change of the effect of camber with pressure [1]", given()};
};

struct RollingResistanceCoefficients {
    Real QSY1{"QSY1", "Rolling resistance per load [1]", given()};
    Real QSY2{"QSY2", "Change of rolling resistance with longitudinal force [1]", given()};
    Real QSY3{"QSY3", "Change of rolling resistance with speed [1]", given()};
    // Speed is taken against V0: at twice V0 this coefficient counts 16 times, QSY3 only twice.
    Real QSY4{"QSY4", "Change of rolling resistance with the fourth power of speed [1]", given()};
    Real QSY5{"QSY5", "Change of rolling resistance with camber squared [1]", given()};
    Real QSY6{"QSY6", "Change of rolling resistance with camber squared and load [1]", given()};
    // The base of the power is the load over the nominal load, so the factor is 1 at nominal load;
    // QSY8 does the same with pressure and pi0.
    Real QSY7{"QSY7", "Exponent of load in rolling resistance [1]", given()};
    Real QSY8{"QSY8", "Exponent of pressure in rolling resistance [1]", given()};
};

// Two descriptions of the same spring. TyreSpring::load uses cz_0 and dz_0; QFZ1 and QFZ2 describe
// a load that grows with the square of the deflection too, and TyreForces::verticalStiffness takes
// its slope if kelvinModel is false.
struct VerticalCoefficients {
    // At this default, 4000 N compress the tyre by about 19 mm.
    Real cz_0{"cz_0", "Vertical stiffness [N/m]", given(209'651)};
    Real dz_0{"dz_0", "Vertical damping [N.s/m]", given(500)};
    Real PFZ1{"PFZ1", "Change of vertical stiffness with pressure [1]", given()};
    // Goes with the square of the spin, so twice the speed gives four times the growth.
    Real QV1{"QV1", "Growth of radius with spin [1]", given()};
    Real QREO{"QREO", "Free radius per unloaded radius [1]", given()};
    // Deflection is taken per radius: 0.02 m at a radius of 0.3 m gives 4000 * (15 * 0.0667 + 10 *
    // 0.0044), about 4180 N with the defaults.
    Real QFZ1{"QFZ1", "Vertical stiffness, linear part [1]", given(15)};
    Real QFZ2{"QFZ2", "Vertical stiffness, quadratic part [1]", given(10)};
    // Forms Dreff * atan(Breff * load / fz0), which levels off at high load, where the part from
    // Freff goes on growing in proportion.
    Real Breff{"Breff", "How fast the rolling radius falls at low load [1]", given()};
    Real Dreff{"Dreff", "Fall of rolling radius at low load [1]", given()};
    Real Freff{"Freff", "Fall of rolling radius with load [1]", given()};
};

// Kept out of TyreCoefficients, as TyreData inherits it separately. With this base in both places
// TyreData would contain it twice, and the assignment in TyreSpring::take could not tell which
// copy is meant.
struct VerticalInteraction {
    Real QV2{"QV2", "Change of vertical stiffness with spin [1]", given()};
    // This and QFCY enter squared and are subtracted, so their signs do not matter and either
    // force softens the tyre.
    Real QFCX{"QFCX", "Change of vertical stiffness with longitudinal force [1]", given()};
    Real QFCY{"QFCY", "Change of vertical stiffness with lateral force [1]", given()};
};

// Slip deflects the contact patch over a rolled distance, the relaxation length, and not at once.
struct RelaxationCoefficients {
    // Rolling is what lets the deflection settle. Near standstill that effect is lost and the tyre
    // would swing on its own stiffness, so damping is added.
    Real Vlow{"Vlow", "Velocity below which the deflection is damped [m/s]", given(2.5)};
    Real kVlow0{"kVlow0", "Damping of the deflection at standstill [N.s/m]", given(770)};
    // Set apart from the fzMin of TyreVisualiser, which only chooses a colour, though both start
    // from 100.
    Real fzMin{"fzMin", "Load below which this damping fades [N]", given(100)};
    // The time to settle is this length over the speed, 5 ms for 0.1 m at 20 m/s. Without a lower
    // limit it would shrink with the load and force tiny steps on the integrator.
    Real sigmaKappaMin{"sigmaKappaMin", "Lowest longitudinal relaxation length [m]", given(0.1)};
    Real sigmaAlphaMin{"sigmaAlphaMin", "Lowest lateral relaxation length [m]", given(0.1)};
    Real duMax{"duMax", "Highest rate of longitudinal deflection [m/s]", given(50)};
    Real dvMax{"dvMax", "Highest rate of lateral deflection [m/s]", given(50)};
    Real PTX1{"PTX1", "Longitudinal relaxation length per radius at nominal load [1]", given()};
    Real PTX2{"PTX2", "Change of longitudinal relaxation length with load [1]", given()};
    Real PTX3{"PTX3", "Exponent of load in longitudinal relaxation length [1]", given()};
    Real PTY1{"PTY1", "Highest lateral relaxation length per radius [1]", given()};
    // The highest length lies at PTY2 * fz0: 2 and 4000 N put it at 8000 N.
    Real PTY2{"PTY2", "Load of the highest lateral relaxation length per nominal load [1]", given()};
};

// A factor of 1 leaves its term as the coefficients give it, so a tyre can be adapted without
// touching them. LMUV and LMR start from 0, which switches their terms off.
struct ScaleFactors {
    Real LMUX{"LMUX", "Scale of longitudinal friction [1]", given(1)};
    Real LKXK{"LKXK", "Scale of slip stiffness [1]", given(1)};
    Real LCX{"LCX", "Scale of the shape of longitudinal force [1]", given(1)};
    Real LEX{"LEX", "Scale of the curvature of longitudinal force [1]", given(1)};
    Real LHX{"LHX", "Scale of the horizontal shift of longitudinal force [1]", given(1)};
    Real LVX{"LVX", "Scale of the vertical shift of longitudinal force [1]", given(1)};
    Real LMUY{"LMUY", "Scale of lateral friction [1]", given(1)};
    Real LKYA{"LKYA", "Scale of cornering stiffness [1]", given(1)};
    Real LCY{"LCY", "Scale of the shape of lateral force [1]", given(1)};
    Real LEY{"LEY", "Scale of the curvature of lateral force [1]", given(1)};
    Real LHY{"LHY", "Scale of the horizontal shift of lateral force [1]", given(1)};
    Real LVY{"LVY", "Scale of the vertical shift of lateral force [1]", given(1)};
    Real LKYG{"LKYG", "Scale of camber stiffness [1]", given(1)};
    // Friction is divided by 1 + LMUV * slip speed / V0: 0.1 at a slip speed equal to V0 leaves
    // about 0.91 of it.
    Real LMUV{"LMUV", "Loss of friction with slip speed [1]", given(0)};
    Real LKZG{"LKZG", "Scale of the residual torque from camber [1]", given(1)};
    Real LT{"LT", "Scale of trail [1]", given(1)};
    Real LMR{"LMR", "Scale of residual torque [1]", given(0)};
    Real LXA{"LXA", "Scale of the effect of slip angle on longitudinal force [1]", given(1)};
    Real LYK{"LYK", "Scale of the effect of slip on lateral force [1]", given(1)};
    Real LVYK{"LVYK", "Scale of the lateral force from slip [1]", given(1)};
    Real LS{"LS", "Scale of the arm of longitudinal force [1]", given(1)};
    Real LSGKP{"LSGKP", "Scale of longitudinal relaxation length [1]", given(1)};
    Real LSGAL{"LSGAL", "Scale of lateral relaxation length [1]", given(1)};
    Real LGYR{"LGYR", "Scale of gyroscopic torque [1]", given(1)};
    // Applied to fz0 before the deviation of load is formed: 1.5 makes 6000 N the nominal load of
    // a tyre with fz0 4000.
    Real LFZ0{"LFZ0", "Scale of nominal load [1]", given(1)};
    Real LMX{"LMX", "Scale of overturning torque [1]", given(1)};
    Real LVMX{"LVMX", "Scale of the constant part of overturning torque [1]", given(1)};
    Real LMY{"LMY", "Scale of rolling resistance [1]", given(1)};
};

// Factors by which a turn on the spot changes the forces; 1 without it.
struct TurnSlipFactors {
    // No turn factor, so 1 is not its resting value. It turns a friction scale s into 10 * s / (1
    // + 9 * s): 1 stays 1, but 0.5 becomes about 0.91, so what uses it falls more slowly than
    // friction.
    Real aMue{"aMue", "Factor of the digressive friction [1]", given(10)};
    Real zeta0{"zeta0", "Effect of turn slip on camber thrust [1]", given(1)};
    Real zeta1{"zeta1", "Effect of turn slip on longitudinal friction [1]", given(1)};
    Real zeta2{"zeta2", "Effect of turn slip on lateral friction [1]", given(1)};
    Real zeta3{"zeta3", "Effect of turn slip on cornering stiffness [1]", given(1)};
    // This and zeta8 are not multiplied but added as their value less 1, so 1 still means no
    // effect.
    Real zeta4{"zeta4", "Effect of turn slip on the shift of lateral force [1]", given(1)};
    Real zeta5{"zeta5", "Effect of turn slip on trail [1]", given(1)};
    Real zeta6{"zeta6", "Effect of turn slip on the fall of residual torque [1]", given(1)};
    Real zeta7{"zeta7", "Effect of turn slip on the shape of residual torque [1]", given(1)};
    Real zeta8{"zeta8", "Effect of turn slip on residual torque [1]", given(1)};
};

// They keep divisors away from zero.
struct SmallNumbers {
    // Without load the peak force is 0, and the slip stiffness is divided by it.
    Real epsilonX{"epsilonX", "Small longitudinal force [N]", given(1e-6)};
    Real epsilonY{"epsilonY", "Small lateral force [N]", given(1e-6)};
    Real epsilonK{"epsilonK", "Small stiffness [N]", given(1e-6)};
    // Large enough to be felt near standstill: speed / (speed + epsilonV) is 0.5 at 0.1 m/s and
    // 0.995 at 20 m/s.
    Real epsilonV{"epsilonV", "Small velocity [m/s]", given(0.1)};
    Real epsilonVx{"epsilonVx", "Small longitudinal velocity [m/s]", given(1e-6)};
    Real epsilonDeflection{"epsilonDeflection", "Small deflection [m]", given(1e-6)};
    Real epsilonC{"epsilonC", "Small stiffness of the contact patch [N/m]", given(1e-6)};
    Real epsilonSigma{"epsilonSigma", "Small relaxation length [m]", given(1e-6)};
};

// Inheritance lets a coefficient be reached directly, as in data.fz0, while a part can still copy
// one base as a whole. A name must occur in one group only, or such an access becomes ambiguous.
struct TyreCoefficients : TyreRange,
                          LongitudinalCoefficients,
                          CombinedLongitudinalCoefficients,
                          LateralCoefficients,
                          CombinedLateralCoefficients,
                          AligningCoefficients,
                          OverturningCoefficients,
                          RollingResistanceCoefficients,
                          VerticalCoefficients,
                          RelaxationCoefficients,
                          ScaleFactors,
                          TurnSlipFactors,
                          SmallNumbers {
    // Other axis systems count some angles and forces with the opposite sign, so the same tyre has
    // some coefficients of opposite sign there.
    Boolean coefficientsInISO{"coefficientsInISO", "=true if the coefficients are given in ISO axes",
                              given(1)};
};
