/*
 * Holds the gear and clutch pedal that the driver selects, the settings for working the clutch,
 * and the sensed motion that other parts of the driver use. dependentParameters fills the settings
 * from the profile and sets gear, clutch and anti-stall demand from initialGear, initialClutch and
 * antiStallOff.
 */
#pragma once
#include "driver/driver_profile.h"

// Shift lever and clutch pedal. They stay as they are at the start.
struct GearClutchControl : Component {
    using Component::Component;

    // Must have its value before dependentParameters runs, which copies it to gear; the same goes
    // for the initial clutch.
    Integer initialGear{"initialGear", "Initial gear"};
    Real initialClutch{"initialClutch", "Initial clutch pedal, 1 pressed [1]"};
    Integer gear{"integerConstant_GearOut.k", "Gear that the driver selects", known(1)};
    Real clutchPosition{"const_ClutchPosition.k", "Clutch pedal, 1 pressed [1]"};
    Real antiStallOff{"antiStallToRefrence.deactivationY", "Demand while nothing prevents a stall",
                      parameter(0)};
    Real antiStallSubstitute{"antiStallToRefrence.uSubstitute.k", "Demand while nothing prevents a stall"};

    // What the driver knows of the car's motion over the road.
    struct SensedState : Component {
        using Component::Component;
        // Comes with its derivative, as does the speed below.
        RealWithDer w{"w", "w-ground co-ordinate [m]"};
        RealWithDer v_x{"v_x", "Velocity along the car [m/s]"};
    } sensedState{"sensedState"};

    // from the profile
    Real wLow{"wLow", "Engine speed at which the clutch is pressed [rad/s]"};
    // Should differ from wLow, or pressing and releasing would meet at one engine speed.
    Real wRelease{"wRelease", "Engine speed at which the clutch is released [rad/s]"};
    Real pressRate{"pressRate", "Rate of pressing the clutch [1/s]"};
    Real changingUpReleaseRate{"changingUpReleaseRate", "Rate of releasing it in a higher gear [1/s]"};
    Real changingDownReleaseRate{"changingDownReleaseRate", "Rate of releasing it in a lower gear [1/s]"};
    Boolean includeProp{"includeProp", "=true to control the clutch by the engine speed's error"};
    Real kProportional{"kProportional", "Gain of that error"};
    Boolean includeIntegral{"includeIntegral", "=true to use its integral"};
    Real kIntegral{"kIntegral", "Gain of its integral"};
    Real tIntegral{"tIntegral", "Time over which it is integrated [s]"};
    Boolean includeDerivative{"includeDerivative", "=true to use its derivative"};
    Real kDerivative{"kDerivative", "Gain of its derivative"};
    Real tDerivative{"tDerivative", "Time constant of its derivative [s]"};
    // Filled from longWeights of the profile: three rows, with one column for the speed and three
    // for the weights.
    TableRecord<3, 4> weights{"weights"};

    void dependentParameters(const DriverProfile& profile);
};
