/*
 * Declares the driver's controllers, from a plain gain on an error up to one with integral and
 * derivative shares. Each output builds on the one of its base class and adds its own share to y.
 * The methods are not virtual, so the caller must use the actual type to get all shares. For the
 * speed controllers, u and recentIntegral must be current before output is called.
 */
#pragma once
#include "controllers/signals.h"
#include "model_call.h"

// Controller of the driver for one error.
struct DriverPID : Component {
    using Component::Component;

    Real kProportional{"kProportional", "Gain of the error"};
    Real kIntegral{"kIntegral", "Gain of its integral"};
    Real tIntegral{"tIntegral", "Time over which it is integrated [s]"};
    Real kDerivative{"kDerivative", "Gain of its derivative"};
    Real tDerivative{"tDerivative", "Time constant of its derivative [s]"};
    // output multiplies by this copy, so gains has to be called before the first error comes in.
    Real proportionalGain{"gain_Proportional.k", "Gain of the error"};
    Real proportional{"gain_Proportional.y", "Share of the error"};
    Real y{"y", "Demand of the controller"};

    void gains(double proportional, double integral, double integralTime, double derivative,
               double derivativeTime);
    double output(double error) { return y = proportional = proportionalGain * error; }
};

struct HeadingPID : DriverPID {
    using DriverPID::DriverPID;
    Derivative derivative{"derivative", parameter(0)};
    Real rate{"derivative.y", "Share of the error's derivative"};

    double output(const Real& error) {
        rate = derivative.of(error);
        // The base first sets y to the share of the error alone, and the sum then replaces it.
        return y = DriverPID::output(error) + rate;
    }
};

// Integrates over the last seconds only: the integral minus what it was then.
struct SpeedPID : DriverPID {
    using DriverPID::DriverPID;

    Real u{"u", "Error of the speed, weighted [m/s]"};
    // Also read when a run continues: together with the integral it tells how large the integral
    // was one delay time ago.
    Real recentIntegral{"add_PID.u2", "Share of the error's integral over the last seconds [1]"};
    struct Integral : Component {
        using Component::Component;
        Real k{"k", "Gain"};
        Real yToLim{"yToLim", "Integral since the last reset"};
        Real uMax{"limiter.uMax", "Highest integral", constant(1e60)};
        Real uMin{"limiter.uMin", "Lowest integral", constant(-1e60)};
        Real y{"y", "The same within its limits"};
        Real resetTrigger{"resetTrigger", "=0 while the integral is reset"};
        RealWithDer uInt{"uInt", "Integral of the error", state(0)};
        // Starts at 0 and has no input in its rate, so it stays there and no reset occurs unless
        // its value is set from outside.
        RealWithDer filtered{"filtered", "Integral, filtered", state()};
        RealWithDer latchOut{"latchOut", "Integral at the last reset", state()};
    } integral{"integral"};
    struct Delay : Component {
        using Component::Component;
        Real delayTime{"delayTime", "Time over which the error is integrated [s]"};
        Real y{"y", "Integral at the begin of that time"};
        Real ofIntegral{"continuousDelay.delayTime", "Delay of the integral [s]"};
        Real ofRate{"continuousDelayDer.delayTime", "Delay of its rate [s]"};
        Real rateThen{"continuousDelayDer.y", "Rate of the integral at that time"};
    } delay_Integral{"delay_Integral"};

    // Two separate histories, since each delayed signal needs its own.
    const OwnDelay ofIntegral, ofRate;

    void integrate();

    // The model keeps histories of the integral and of its rate.
    void rememberIntegral(ModelCallArguments& call);
    // Needs the rates of this step, so it comes after changeStates.
    void rememberRate(ModelCallArguments& call);
    // With a gain of 0.5, u = 2 and a recent integral of 0.3 this gives 1 + 0.3 = 1.3.
    double output() { return y = DriverPID::output(u) + recentIntegral; }

    void startIntegral();
    void checkIntegral(ModelCallArguments& call, RelationNumber above, RelationNumber below) const;
    void checkContinuity(const ModelCallArguments& call);
    void changeStates();    // rates of its states

private:
    double limitedIntegral(ModelCallArguments& call) const;
    void recallPast(ModelCallArguments& call) const;
    // checkContinuity keeps them between calls, to compare one iteration of an event with the one
    // before.
    Kept lastIntegral, lastTime;    // at an event
};

struct CurrentSpeedPID : SpeedPID {
    using SpeedPID::SpeedPID;
    Derivative derivative{"derivative", parameter(-5)};
    Real rate{"derivative.y", "Share of the error's derivative"};

    double output() {
        rate = derivative.of(u);
        return y = SpeedPID::output() + rate;
    }
};
