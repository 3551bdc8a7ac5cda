/*
 * Turns the driver's demands into positions of the pedals and the shift lever. dependentParameters
 * must run first, because it copies the gains, limits and filter frequencies that the later calls
 * use. A demand is then scaled, for a pedal also limited, and handed to a position filter, whose
 * rates changeStates computes. A gear moves the lever at once but counts as engaged only after a
 * delay.
 */
#include "driver/driver_environment.h"
#include "driver/driver_pid.h"
#include "dsblock5/delay.h"
#include "dsmodel/guards.h"
#include <numbers>

void DriverEnvironment::dependentParameters() {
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

void PedalConverter::press(double byDriver) {
    demand = byDriver;
    gainOutput = gainApplication * demand;
    // The limit acts on the demand of the filter, not on its output. With a gain of 0.1 and s_max
    // of 0.04, a demand of 0.5 gives 0.05, cut to 0.04.
    position.demand = modelMax(modelMin(uMax, gainOutput), uMin);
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

void DriverEnvironment::placeLever(int gear) {
    ShiftActuation::ShiftInput& in = shiftActuation.shiftInput;
    in.gear2 = gear == -1 && !in.reverseOnLeft ? 7 : gear;
    const bool neutral = in.gear2 == 0, odd = modelMod(in.gear2, 2) > 0;
    shiftConnector.intoGear = neutral ? 0 : odd ? in.intoGearDisplacement : -in.intoGearDisplacement;
    // Two gears share a gate: 3 and 4 both give floor(1) and floor(1.5) = 1, so 0.05 m. Reverse as
    // -1 gives -1, one gate left of first gear, and as 7 it gives 3, so 0.15 m.
    shiftConnector.crossGate = neutral ? 0 : std::floor((in.gear2 - 1) * 0.5) * in.crossGateDisplacement;
}

// A gear is engaged when it was selected some time ago.
void DriverEnvironment::selectGear(ModelCallArguments& call, int gear) {
    placeLever(gear);
    ModelInstance& m = call.instance;
    shiftActuation.shiftInput.gear = gear;
    shiftActuation.delayedGear =
        delayDiscreteEvent(m.delays, gear, shiftActuation.delayTime, shiftActuation.ofGear, m.modelTime,
                           m.eventModeWord, m.relations[0].value, call.Z, m.iterateAgainWord);
    // The delay works on real numbers, so the result is rounded before it is compared with the
    // whole gear.
    shiftActuation.engagedGear = int(std::lround(shiftActuation.delayedGear));
    inGear = shiftActuation.engagedGear == gear;
}

void DriverEnvironment::changeStates() {
    clutchPedalConverter.position.changeStates();
    brakePedalConverter.position.changeStates();
}

void PositionFilter::dependentParameters(double frequency) {
    f_crit = frequency;
    w_crit = f_crit * 2 * std::numbers::pi;
}

void PositionFilter::changeStates() {
    position.der = speed;
    // At rest the speed is 0 and the position equals the demand. b_1 is a divisor and must not be
    // 0.
    speed.der = ((demand - position) * w_crit - a_1 * speed) * w_crit / b_1;
}
