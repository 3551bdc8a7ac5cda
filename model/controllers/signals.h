#pragma once
#include "variables/variables.h"

// Small parts of controllers.

// Output that follows the input with a delay.
struct FirstOrderFilter : Component {
    explicit FirstOrderFilter(const Name& name) : Component(name) {
        alsoNamed("firstOrder.u", u);
        alsoNamed("gain.u", firstOrder.y);
        alsoNamed("gain.y", y);
    }

    // given
    Real k{"k", "Gain [1]", parameter(1)};
    Real T_fo{"T_fo", "Time constant [s]", parameter(0.05)};
    Real y_start{"y_start", "Output at the start", parameter(0)};

    // computed
    Real u{"u", "Input"};
    Real gain{"gain.k", "Gain [1]"};
    struct FirstOrder : Component {
        using Component::Component;
        Real T{"T", "Time constant [s]"};
        Real y_start{"y_start", "Output at the start"};
        RealWithDer y{"y", "Output", state()};
    } firstOrder{"firstOrder"};
    Real y{"y", "Output"};

    void dependentParameters();
    void startValue() { firstOrder.y = firstOrder.y_start; }
    void changeStates(double input);
    double output() { return y = gain * firstOrder.y; }
};

// Derivative of a signal. The state follows the signal with the delay T.
struct Derivative : Component {
    Derivative(const Name& name, const Given& start)
        : Component(name), x_start("x_start", "State at the start", start) {}

    Real k{"k", "Gain [s]"};
    Real T{"T", "Time constant [s]"};
    Boolean zeroGain{"zeroGain", "=true if the gain is so small that there is no derivative"};
    Real x_start;
    RealWithDer x{"x", "State", state()};

    void gains(double gain, double delay);
    double of(const Real& signal) const;
    void changeStates(const Real& signal);
};

// Blends two signals: u is 0 below the threshold and grows to 1 with the scale.
struct BlendingSwitch : Component {
    BlendingSwitch(const Name& name, double threshold)
        : Component(name),
          threshold("threshold", "Input from which on the first signal comes in", parameter(threshold)) {}

    Real threshold;
    Real scale{"scale", "Growth of its share over the input", parameter(1)};
    Real u{"u", "Share of the first signal, 0 to 1 [1]"};

    void input(double x);
    double blend(double first, double second) const { return first * u + second * (1 - u); }
};

// Time for which a signal has been on. It fades while the signal is off.
struct Timer : Component {
    Timer(const Name& name, double decay)
        : Component(name), T("T", "Time constant of the decay [s]", parameter(decay)) {
        alsoNamed("u", "=1 while the signal is on [1]", absolute.der);
    }

    Real T;
    RealWithDer absolute{"absolute", "Time for which the signal has been on [s]", state()};
    RealWithDer baseline{"baseline", "Time that has faded [s]", state()};
    Real y{"y", "Time since the signal came on [s]"};

    double read() { return y = absolute - baseline; }
    void changeStates(bool on);
};
