#include "driver/driver_environment.h"
#include <numbers>

void DriverEnvironment::converters() {
    brakePedalConverter.dependentParameters();
    steeringConverter.dependentParameters();
    BrakeByWireConverter.dependentParameters();
    AcceleratorByWireConverter.dependentParameters();
    shiftActuation.dependentParameters(initialGear);
    clutchPedalConverter.dependentParameters();
}

void PedalConverter::dependentParameters() {
    s_min = -s_max;
    gainApplication = gain;
    position.dependentParameters(f_crit);
    uMax = s_max;
    uMin = s_min;
}

void SteeringConverter::dependentParameters() {
    gainApplication = gain;
    position.dependentParameters(f_crit);
}

void ShiftActuation::dependentParameters(int gear) {
    initialGear = gear;
    shiftInput.crossGateDisplacement = crossGateDisplacement;
    shiftInput.intoGearDisplacement = intoGearDisplacement;
    shiftInput.reverseOnLeft = reverseOnLeft;
}

void PositionFilter::dependentParameters(double frequency) {
    f_crit = frequency;
    w_crit = f_crit * 2 * std::numbers::pi;
}
