#pragma once
#include "mechanics/columns.h"

// Friction between a shaft and its bearing, which sticks or slides. The path parameter sa runs along the
// friction curve: it is the torque while the bearing sticks, and grows with the acceleration while it slides.
struct BearingFriction : Component {
    using Component::Component;
    enum Mode { backward = -1, stuck, forward, inactive, unknown };

    Real peak{"peak", "Friction at rest per sliding friction [1]", parameter(1)};
    Real w_small{"w_small", "Speed above which the bearing slides for sure [rad/s]", parameter(1e10)};
    Integer mode{
        "mode",
        "Mode of friction (-1: backward sliding, 0: stuck, 1: forward sliding, 2: inactive, 3: unknown)",
        discrete(unknown, Change::state)};
    Boolean startForward{"startForward", "=true when forward sliding begins", discrete(Change::startFlag)};
    Boolean startBackward{"startBackward", "=true when backward sliding begins", discrete(Change::startFlag)};
    Boolean locked{"locked", "=true while the bearing sticks", discrete()};
    Real u{"u", "Sliding friction by the speed, before its sign [N.m]"};
    Real sa{"sa", "Path parameter of the friction curve"};
    Real tau0{"tau0", "Sliding friction at rest [N.m]"};
    Real tau0_max{"tau0_max", "Friction that the bearing can hold [N.m]"};
    Real phi{"phi", "Angle of the shaft in its bearing [rad|deg]"};
    RealWithDer w{"w", "Speed of the shaft in its bearing [rad/s]"};
    Real lossPower{"lossPower", "Power that becomes heat [W]"};

    void slidingTorque(double friction);

    // Both follow from sa: the torque against the shaft, and how its speed in the bearing changes.
    template <class T> T torque(const T& sa) const;
    template <class T> T accelerate(const T& sa);

    // Decides between sticking and sliding by the sa that the car's accelerations gave. True: it changed, and
    // the accelerations with it. At the start the speed decides too.
    bool change(bool atStart);
    // The mode for the next event.
    void watch();

    // Whether its next event depends on sa.
    bool watchesTorque() const;

private:
    const OwnRelations<8> relations = 69;    // four for each way of sliding
    int direction() const;
    bool startsForward(bool atStart) const;
    bool startsBackward(bool atStart) const;
};

template <class T> T BearingFriction::torque(const T& sa) const {
    return locked ? sa : T(direction() * tau0);
}
template <class T> T BearingFriction::accelerate(const T& sa) {
    return store(w.der, locked ? T(0) : sa - direction() * tau0_max);
}
