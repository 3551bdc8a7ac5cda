/*
 * Holds the parts of the idle speed control: a PID with anti-windup, switches that replace signals
 * while the ignition is off, and two speed limits with a gap between them. IdleSpeedControl owns
 * these parts and connects them through shared members such as u_s and u_m rather than through
 * arguments. Each step begins with compare(); control() and change() read what it left there.
 * change() in turn feeds the toggle that the next compare() reads.
 */
#pragma once
#include "controllers/lookup_table.h"
#include "controllers/toggle.h"

// Turns the error of the idle speed into a throttle demand. While the demand is at its limits the integral
// part is held back.
struct IdleSpeedPID : Component {
    explicit IdleSpeedPID(const Name& name) : Component(name) { nameSignals(); }

    // given
    Real k{"k", "Gain [1]", parameter(0.01)};
    // The integral gain is its reciprocal, 2 per second for 0.5, so it must not be zero.
    Real Ti{"Ti", "Time constant of integral part [s]", parameter(0.5)};
    Real Td{"Td", "Time constant of derivative part [s]", parameter(0.1)};
    Real wp{"wp", "Weight of the target in the proportional part [1]", parameter(1)};
    // At 0 the derivative part sees only the engine's speed: a jump of the target from 0 to 900
    // does not reach it.
    Real wd{"wd", "Weight of the target in the derivative part [1]", parameter(0)};
    // With Ti = 0.5 and Ni = 0.9 the integral part gives way at a limit with a time constant of
    // 0.45 s.
    Real Ni{"Ni", "Ni*Ti is the time constant of the anti-windup [1]", parameter(0.9)};
    Real Nd{"Nd", "Td/Nd is the delay of the derivative part [1]", parameter(10)};
    // startValues() puts it into I.y as it stands, while restart() takes it as the wanted output
    // and divides it by k.
    Real xi_start{"xi_start", "Integral part at the start", parameter(0)};
    Real xd_start{"xd_start", "State of derivative part at the start", parameter(0)};
    // Has to lie between yMin and yMax, since start() makes it the output and the checks compare
    // that with the limits.
    Real y_start{"y_start", "Output at the start", parameter(0)};
    Real yMax{"yMax", "Upper limit of the output", parameter(0.3)};
    Real yMin{"yMin", "Lower limit of the output", parameter(0)};

    // components
    Real u_s{"u_s", "Target speed [rev/min]"};
    Real u_m{"u_m", "Speed of engine [rev/min]"};
    // Taken without weights, so it differs from addP.y as soon as wp is not 1.
    Real controlError{"controlError", "Speed that is missing [rev/min]"};
    // Weighted sum of two inputs. With k2 = -1, as the three sums below have it, it forms a
    // difference.
    struct Sum : Component {
        Sum(const Name& name, const Given& k1, double k2)
            : Component(name),
              k1("k1", "Gain of first input [1]", k1),
              k2("k2", "Gain of second input [1]", parameter(k2)) {}
        Real k1, k2;
        Real y{"y", "Sum"};
        void add(double u1, double u2) { y = k1 * u1 + k2 * u2; }
    };
    Sum addP{"addP", computed(), -1};
    Real proportionalGain{"P.k", "Gain of proportional part [1]", parameter(1)};
    Real proportionalPart{"P.y", "Proportional part"};
    Real derivativePart{"addPID.u2", "Derivative part"};
    Real proportionalShare{"addPID.k1", "Gain of first input [1]", parameter(1)};
    Real derivativeShare{"addPID.k2", "Gain of second input [1]", parameter(1)};
    // control() sets the rate of y, while start() and restart() set y itself to reach a wanted
    // output.
    struct Integral : Component {
        using Component::Component;
        Real k{"k", "Gain [1/s]"};
        Real y_start{"y_start", "Output at the start"};
        Real kPID{"kPID", "Gain of the controller [1]"};
        RealWithDer y{"y", "Output", state()};
    } I{"I"};
    Derivative D{"D", computed()};
    Sum addD{"addD", computed(), -1};
    // Limited minus unlimited output: 0 within the limits, but 0.3 - 1 = -0.7 for an output of 1,
    // which then slows the integral part.
    Sum addSat{"addSat", parameter(1), -1};
    Real sum{"gainPID.u", "Sum of all parts"};
    Real gain{"gainPID.k", "Gain of the controller [1]"};
    Real output{"gainPID.y", "Output before its limits"};
    Real uMax{"limiter.uMax", "Upper limit of the output"};
    Real uMin{"limiter.uMin", "Lower limit of the output"};
    // During the initialization it may lie beyond the limits, since control() then lets the output
    // through.
    Real limited{"limiter.y", "Output within its limits"};
    Real trackingGain{"gainTrack.k", "Gain of the anti-windup [1]"};
    Real tracking{"addI.u3", "Share of the anti-windup in the integral"};
    Real toIntegral{"I.u", "What is integrated"};
    Real targetShare{"addI.k1", "Gain of first input [1]", parameter(1)};
    Real speedShare{"addI.k2", "Gain of second input [1]", parameter(-1)};
    Real trackingShare{"addI.k3", "Gain of third input [1]", parameter(1)};
    Boolean resetSignal{"resetSignal", "=true while the controller is in use", discrete()};

    void dependentParameters();
    void startValues();

    double control();
    void start();      // so that the output is y_start
    void restart();    // so that the output is xi_start
    void checkLimits() const;
    void checkDemand(const Real& demand) const;

private:
    // In both, index 0 belongs to the lower limit and index 1 to the upper one.
    const OwnRelations<2> demandChecks = 2, limitChecks = 90;
    void errors();
    double besideIntegral() const;
    void nameSignals() const;
};

// Replaces a signal while the ignition is off.
struct SwitchFromZero : Component {
    explicit SwitchFromZero(const Name& name) : Component(name) {
        alsoNamed("const[1].y", substitute);
        alsoNamed("switch1[1].u1", substitute);
        alsoNamed("switch1[1].u2", off);
        alsoNamed("switch1[1].u3", u);
        alsoNamed("firstOrder[1].u", chosen);
        alsoNamed("firstOrder[1].gain.u", chosen);
        alsoNamed("firstOrder[1].gain.y", y);
        alsoNamed("firstOrder[1].y", y);
    }

    Real substitute{"const[1].k", "Signal while the ignition is off", parameter(0)};
    Real k{"firstOrder[1].k", "Gain [1]", parameter(1)};
    Real gain{"firstOrder[1].gain.k", "Gain [1]"};

    Real off{"u1", "=1 while the ignition is off [1]"};
    Real u{"u[1]", "Signal"};
    Real chosen{"switch1[1].y", "Signal or its substitute"};
    Real y{"y[1]", "The same with its gain"};

    void dependentParameters() { gain = k; }
    // Holds no state: the signal passes at once, although some of the names say firstOrder. While
    // the ignition is off the result is gain * substitute, 0 by default, whatever the signal is.
    // The gain must have been set by dependentParameters().
    double pass(double signal, bool ignitionOn) {
        off = !ignitionOn;
        u = signal;
        chosen = ignitionOn ? u : substitute;
        return y = gain * chosen;
    }
};

// Keeps the engine running while nobody presses the pedal.
struct IdleSpeedControl : Component {
    explicit IdleSpeedControl(const Name& name) : Component(name) { nameSignals(); }

    // given
    Real highAccelThreshold{"highAccelThreshold",
                            "Acceleration from which on the idle speed is raised [m/s2]", parameter(3)};
    Real idleCutLimit{"idleCutLimit", "Speed per idle speed above which the control goes off [1]",
                      parameter(1.4)};
    // Must stay below idleCutLimit, else one speed could ask for on and off together. For 900
    // rev/min the factors 1.1 and 1.4 give 990 and 1260, and between these neither is asked for.
    Real reactivationLimit{"reactivationLimit", "Speed per idle speed below which the control comes on [1]",
                           parameter(1.1)};
    // Each row is an input with its value, so the data needs rows * width numbers: 4 here and 12
    // in the next table.
    TableRecord<2, 2> idleSpeedTable{"idleSpeedTable", tableWithEnds};
    TableRecord<6, 2> highAccelBoostTable{"highAccelBoostTable", tableWithEnds};

    // target speed
    LookupTable<2, 2> looku1Ds_IdleSpeed{"looku1Ds_IdleSpeed", 57};
    Timer timer_AccelTime{"timer_AccelTime", 0.1};
    Real accelerationThreshold{"greaterThreshold_Acceleration.threshold",
                               "Acceleration from which on the idle speed is raised [m/s2]"};
    LookupTable<6, 2> lookup1Ds_HighAccel{"lookup1Ds_HighAccel", 58};
    Real boostShare{"add_HighAccelBoostTemperature.k1", "Gain of the boost [1]", parameter(1)};
    Real temperatureShare{"add_HighAccelBoostTemperature.k2", "Gain of the idle speed by temperature [1]",
                          parameter(1)};
    // A target of 0 makes the error of a running engine negative, which drives the demand towards
    // yMin.
    Real zeroError{"const_zeroError.k", "Target while the control is off [rev/min]", parameter(0)};
    BlendingSwitch switch_TargetIdleSpeed{"switch_TargetIdleSpeed", 0};

    // speed, idle speed and acceleration, while the ignition is on
    SwitchFromZero switchFromZero{"switchFromZero"};
    SwitchFromZero switchFromZero1{"switchFromZero1"};
    SwitchFromZero switchFromZero2{"switchFromZero2"};

    // throttle demand, and when it is needed
    IdleSpeedPID PID_IdleThrottleDemand{"PID_IdleThrottleDemand"};
    Toggle toggle_IdleSpeed{"toggle_IdleSpeed", parameter(0.05), {93, 94}};
    Real idleSpeed{"add_HighAccelBoostTemperature.u2", "Idle speed by temperature [rev/min]"};
    Real target{"add_HighAccelBoostTemperature.y", "Idle speed with its boost [rev/min]"};
    // Its other names speak of an upper limit, yet this is the one that tooSlow is tested against.
    Real lowerLimit{"less_IdleUpperLimit.u2", "Speed below which the engine needs the control [rev/min]"};
    // Brought up to date in change() only, not in compare() like the lower limit.
    Real upperLimit{"less_IdleLowerLimit.u2", "Speed above which it does not [rev/min]"};
    Boolean tooSlow{"less_IdleUpperLimit.y", "=true if the engine needs the control"};
    Real ignitionIsOn{"and_LowRPMandIginition.u2", "=1 if the ignition is on [1]"};
    Real runsTooSlow{"or_OutOfRange.u2", "=1 if the engine needs the control and can use it [1]"};
    Real accelerates{"greaterThreshold_Acceleration.y", "=1 if the car accelerates much [1]"};
    Real enableIdleControl{"enableIdleControl", "=1 while the control is needed [1]"};
    Real idleThrottleDemand{"idleThrottleDemand", "Throttle that keeps the idle speed [1]"};
    Real comesOnBelow{"gain_IdleSpeedGreaterThan.k", "Speed per idle speed, lower limit [1]"};
    Real goesOffAbove{"gain_IdleSpeedLessThan.k", "Speed per idle speed, upper limit [1]"};

    void dependentParameters();

    void compare(double speed, bool ignitionOn);    // with the idle speed
    void control(double acceleration, bool ignitionOn);
    // Uses tooSlow, idleSpeed and u_m of the last compare(), so it must not run before it.
    void change() {
        upperLimit = goesOffAbove * idleSpeed;
        toggle_IdleSpeed.change(tooSlow, PID_IdleThrottleDemand.u_m > upperLimit);
    }

private:
    void nameSignals() const;
};
