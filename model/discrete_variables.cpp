/*
 * Lists discrete variables by their full names, each with the kind of change it stands for. Both
 * toggles bring the same seven entries, and the kinds repeat those that toggle.h gives to
 * discrete: startFlag for newActive, state for delaySignal, t_next and the two available flags.
 * Toggle variables declared with a plain discrete(), such as T2.onDelay.u, have no entry. The
 * names are plain strings, so the compiler does not notice when a variable is renamed and its
 * entry is not.
 */
#include "car_model.h"

// Those whose values before an event the model reads, and those whose change is an event.
static const DiscreteVariable variables[] = {
    {"vehicle.engine.friction.bearingFrictionVariableInput.mode", Change::state},
    {"vehicle.engine.friction.bearingFrictionVariableInput.startForward", Change::startFlag},
    {"vehicle.engine.friction.bearingFrictionVariableInput.startBackward", Change::startFlag},
    {"vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect.free", Change::state},
    {"vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect.afterInitial", Change::state},

    {"vehicle.transmission.gearset.distanceCheck.condition", Change::state},
    {"vehicle.transmission.gearset.bearing.distanceCheck.condition", Change::state},

    {"vehicle.engineController.revLimiter.toggle_fuelCut.True.newActive", Change::startFlag},
    {"vehicle.engineController.revLimiter.toggle_fuelCut.False.newActive", Change::startFlag},
    {"vehicle.engineController.revLimiter.toggle_fuelCut.T2.waitStep.newActive", Change::startFlag},
    {"vehicle.engineController.revLimiter.toggle_fuelCut.T2.onDelay.delaySignal", Change::state},
    {"vehicle.engineController.revLimiter.toggle_fuelCut.T2.onDelay.t_next", Change::state},
    {"vehicle.engineController.revLimiter.toggle_fuelCut.True.outPort[1].available", Change::state},
    {"vehicle.engineController.revLimiter.toggle_fuelCut.False.outPort[1].available", Change::state},

    {"vehicle.engineController.idleSpeedControl.toggle_IdleSpeed.True.newActive", Change::startFlag},
    {"vehicle.engineController.idleSpeedControl.toggle_IdleSpeed.False.newActive", Change::startFlag},
    {"vehicle.engineController.idleSpeedControl.toggle_IdleSpeed.T2.waitStep.newActive", Change::startFlag},
    {"vehicle.engineController.idleSpeedControl.toggle_IdleSpeed.T2.onDelay.delaySignal", Change::state},
    {"vehicle.engineController.idleSpeedControl.toggle_IdleSpeed.T2.onDelay.t_next", Change::state},
    {"vehicle.engineController.idleSpeedControl.toggle_IdleSpeed.True.outPort[1].available", Change::state},
    {"vehicle.engineController.idleSpeedControl.toggle_IdleSpeed.False.outPort[1].available", Change::state},

    {"controlBus.engineControlBus.ignitionOn", Change::signal},
    {"controlBus.engineControlBus.engineStart", Change::signal},
};
// The span only points at the array, which is static and so lasts as long as the program. Its
// length comes from the array, so a new entry needs no count to be changed.
const std::span<const DiscreteVariable> discreteVariables = variables;
