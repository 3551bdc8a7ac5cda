/*
 * Copies the clutch settings and the speed weights from the driver's profile into the control,
 * then sets its three constant outputs from their initial values. The profile is only read, so a
 * later change to it needs another call.
 */
#include "driver/gear_clutch_control.h"

void GearClutchControl::dependentParameters(const DriverProfile& profile) {
    wLow = profile.wLow;
    wRelease = profile.wRelease;
    pressRate = profile.pressRate;
    changingUpReleaseRate = profile.changingUpReleaseRate;
    changingDownReleaseRate = profile.changingDownReleaseRate;
    includeProp = profile.includeClutchProp;
    kProportional = profile.kClutchProp;
    includeIntegral = profile.includeClutchIntegral;
    kIntegral = profile.kClutchIntegral;
    tIntegral = profile.tClutchIntegral;
    includeDerivative = profile.includeClutchDer;
    kDerivative = profile.kClutchDerivative;
    tDerivative = profile.tClutchDerivative;
    weights = profile.longWeights;

    gear = initialGear;
    clutchPosition = initialClutch;
    antiStallSubstitute = antiStallOff;
}
