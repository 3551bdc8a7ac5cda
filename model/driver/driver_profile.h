/*
 * Collects the settings of a driver in one record, grouped by speed, steering, view of the road,
 * clutch and gears. It computes nothing itself, so a different driver needs only other values and
 * no other code. Single settings have defaults here, while the tables over speed are filled by
 * designDriver. Table widths and numbers of look-ahead points belong together and must be changed
 * together.
 */
#pragma once
#include "driver/driver_settings.h"

// Everything that makes one driver different from another.
struct DriverProfile : Component {
    explicit DriverProfile(const Name& name) : Component(name, parameter()) {}

    // speed and pedals
    PedalSettings pedals{"", parameter()};
    Real kFinal{"kFinal", "Gain of the whole demand [1]", parameter(1)};
    SpeedGains speed{"", parameter()};
    // Three rows of a speed and three weights, one for each point of longitudinal. designDriver
    // uses rows for 0, 10 and 30 m/s.
    TableRecord<3, 4> longWeights{"longWeights", tableOfHolder()};

    // steering
    SteeringGains steering{"", parameter()};
    Real latGain{"latGain", "Gain of the steering [1]", parameter(1)};
    // One row: speed 0, then a weight for each of the four lateral points. The weights add up to 1
    // and fall with their column.
    Reals<1, 5> latWeights{"latWeights", "Speed [m/s] and weights of the points ahead [1]",
                           parameters({0, 0.4, 0.3, 0.2, 0.1})};

    // what the driver looks at
    static constexpr LookAheadNames lateralNames{"latLookAheadDistance", "latTimeAheadDistance",
                                                 "latUpperDistanceLimits", "latLowerDistanceLimits"};
    // Static, so the names exist before the members below are constructed with them.
    static constexpr LookAheadNames longitudinalNames{"longLookAheadDistance", "longTimeAheadDistance",
                                                      "longUpperLimits", "longLowerLimits"};
    LookAhead<4> lateral{"", lateralNames, parameter(), parameter(1)};
    LookAhead<3> longitudinal{"", longitudinalNames, parameter(), constant(1)};
    CurvatureSettings curvature{"", parameter()};
    TableRecord<3, 4> lookAheadTime{"lookAheadTime", tableOfHolder()};
    SpeedSettings speeds{"", parameter()};

    // clutch
    Real wLow{"wLow", "Engine speed at which the clutch is pressed [rad/s]", parameter(105)};
    // Lies 45 rad/s above wLow by default. At 120 rad/s, for example, the engine is past the one
    // speed and short of the other.
    Real wRelease{"wRelease", "Engine speed at which the clutch is released [rad/s]", parameter(150)};
    // At 5 per second the whole way of the pedal from 0 to 1 takes 0.2 s. The release rates of 3
    // make it about 0.33 s.
    Real pressRate{"pressRate", "Rate of pressing the clutch [1/s]", parameter(5)};
    Real changingUpReleaseRate{"changingUpReleaseRate", "Rate of releasing it in a higher gear [1/s]",
                               parameter(3)};
    Real changingDownReleaseRate{"changingDownReleaseRate", "Rate of releasing it in a lower gear [1/s]",
                                 parameter(3)};
    // Switch and gain belong together: the gain is 0 by default, so the switch alone adds nothing.
    // The same holds for integral and derivative.
    Boolean includeClutchProp{"includeClutchProp", "=true to control the clutch by the engine speed's error",
                              parameter(false)};
    Real kClutchProp{"kClutchProp", "Gain of that error", parameter(0)};
    Boolean includeClutchIntegral{"includeClutchIntegral", "=true to use its integral", parameter(false)};
    Real kClutchIntegral{"kClutchIntegral", "Gain of its integral", parameter(0)};
    Real tClutchIntegral{"tClutchIntegral", "Time over which it is integrated [s]", parameter(1)};
    Boolean includeClutchDer{"includeClutchDer", "=true to use its derivative", parameter(false)};
    Real kClutchDerivative{"kClutchDerivative", "Gain of its derivative", parameter(0)};
    Real tClutchDerivative{"tClutchDerivative", "Time constant of its derivative [s]", parameter(0.1)};

    // gears
    PullAwaySettings pullAway{"", parameter()};
    ShiftSettings shifts{"", parameter()};
};
