#pragma once
#include "controllers/signals.h"

// Controller of the driver for one error.
struct DriverPID : Component {
    using Component::Component;

    Real kProportional{"kProportional", "Gain of the error"};
    Real kIntegral{"kIntegral", "Gain of its integral"};
    Real tIntegral{"tIntegral", "Time over which it is integrated [s]"};
    Real kDerivative{"kDerivative", "Gain of its derivative"};
    Real tDerivative{"tDerivative", "Time constant of its derivative [s]"};
    Real proportionalGain{"gain_Proportional.k", "Gain of the error"};

    void gains(double proportional, double integral, double integralTime, double derivative,
               double derivativeTime);
};

struct HeadingPID : DriverPID {
    using DriverPID::DriverPID;
    Derivative derivative{"derivative", parameter(0)};
};

// Integrates over the last seconds only: the integral minus what it was then.
struct SpeedPID : DriverPID {
    using DriverPID::DriverPID;

    struct Integral : Component {
        using Component::Component;
        Real k{"k", "Gain"};
        RealWithDer uInt{"uInt", "Integral of the error", state()};
        RealWithDer filtered{"filtered", "Integral, filtered", state()};
        RealWithDer latchOut{"latchOut", "Integral at the last reset", state()};
    } integral{"integral"};
    struct Delay : Component {
        using Component::Component;
        Real delayTime{"delayTime", "Time over which the error is integrated [s]"};
        Real ofIntegral{"continuousDelay.delayTime", "Delay of the integral [s]"};
        Real ofRate{"continuousDelayDer.delayTime", "Delay of its rate [s]"};
    } delay_Integral{"delay_Integral"};

    void integrate();
};

struct CurrentSpeedPID : SpeedPID {
    using SpeedPID::SpeedPID;
    Derivative derivative{"derivative", parameter(-5)};
};
