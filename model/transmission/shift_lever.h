/*
 * Holds the lever's geometry and the steps from its place to a gear; dependentParameters must run
 * before gearAt, which reads only the copies in shiftOutput.
 */
#pragma once
#include "variables/variables.h"

// From the place of the shift lever to the gear, at the gearbox.
struct GearboxShiftActuation : Component {
    using Component::Component;

    // given
    Real crossGateDisplacement{"crossGateDisplacement", "Distance between two gates [m]", parameter(0.05)};
    // A share of 0.5 at 0.05 m makes crossGateWidth 0.025, and gearAt takes an intoGear within
    // half of that, 0.0125 m either way, as neutral.
    Real gateShare{"gateShare", "Width of a gate per distance of two gates [1]", parameter(0.5)};
    Boolean reverseOnLeft{"reverseOnLeft", "=true if reverse gear is on the left", parameter(true)};

    // computed
    Real crossGateWidth{"crossGateWidth", "Width of a gate [m]"};
    struct ShiftOutput : Component {
        using Component::Component;
        Real crossGateDisplacement{"crossGateDisplacement", "Distance between two gates [m]"};
        Real crossGateWidth{"crossGateWidth", "Width of a gate [m]"};
        Boolean reverseOnLeft{"reverseOnLeft", "=true if reverse gear is on the left"};
        Integer cgPosition{"cgPosition", "Gears in the gates before the lever's"};
        // Raw number: gearAt turns 7 into -1 only while reverseOnLeft is false, and otherwise
        // limits it to 6.
        Integer gear2{"gear2", "Gear at the lever's place, 7 for reverse on the right"};
    } shiftOutput{"shiftOutput"};

    void dependentParameters();
    int gearAt(double intoGear, double crossGate);    // reverse -1, neutral 0
};
