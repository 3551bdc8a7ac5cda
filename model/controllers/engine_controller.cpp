/*
 * Turns key, pedal and engine speed into a throttle demand and a fuel cut. Parameters are derived
 * first, then the coolant's temperature fills the limits that later comparisons need. readKey
 * comes before start, throttleAndFuelCut and changeStates, which use the ignition and started.
 * throttleAndFuelCut reads what filter, timer and toggle hold, while changeStates gives them new
 * input. watch then compares the stored speed with its limits, and restartIdleIntegral acts on the
 * signal that watch leaves.
 */
#include "controllers/engine_controller.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/guards.h"
#include "dsmodel/relations.h"
#include "functions/conversions.h"

void RevLimiter::dependentParameters() {
    // From one fixed entry of the table, so the red line doesn't move with the coolant's
    // temperature as the limiter does. A highest speed of 6000 rev/min there and a share of 0.9
    // give 5400.
    redLine = redLineShare * speedLimiterTable.data(2, 1);
    table_TempMaxSpeed.take(speedLimiterTable);
    fuelReturnsBelow = lowerThreshold;
    // The toggle must have its time before it derives its own parameters on the next line.
    toggle_fuelCut.minimumTime = minimumTime;
    toggle_fuelCut.dependentParameters();
    redLineSource = redLine;
}

void RevLimiter::lookUp(double coolant) {
    table_TempMaxSpeed.lookUp(coolant);
    // At a highest speed of 6000 rev/min and 0.97 the fuel returns at 5820.
    lowerLimit = fuelReturnsBelow * table_TempMaxSpeed.y[0];
}

void Fuelling::dependentParameters() {
    lookup1Ds_OverHeatFuelOffMap.take(overHeatLimitTable);
    activateFuelCut = useFuelCutOff;
    // A Boolean becomes 0 or 1 here; at 0 there is never an overrun.
    mayCut = activateFuelCut;
    timeThreshold = FuelCutThreshold;
}

void Fuelling::changeStates(double engineSpeed, double pedalPosition) {
    speed = engineSpeed;
    pedal = pedalPosition;
    // The limit is the one looked up for the coolant's last temperature, so coolantTemperature has
    // to come first.
    fastEnough = speed >= lookup1Ds_OverHeatFuelOffMap.y[0];
    released = pedal < noAccelerator;
    overrun = fastEnough && released && mayCut;
    // The timer gets the overrun and not the cut: the fuel goes only when its reading exceeds
    // timeThreshold.
    timer_FuelCutTime.changeStates(overrun);
}

bool Fuelling::cut(bool tooFast, bool ignitionOff) {
    // All three reasons are stored before they are joined, so that each is up to date even if the
    // first one already cuts.
    cuts = {double(timer_FuelCutTime.read() > timeThreshold), double(tooFast), double(ignitionOff)};
    return cuts[0] || cuts[1] || cuts[2];
}

void ThrottleDemand::dependentParameters() {
    throttleFilter.dependentParameters();
    pedalGainApplication = pedalGain;
}

// With a pedal at 0.03 m, a gain of 10 and an idle demand of 0.1, demand is 0.3 and highest too.
// Until started, beforeStart replaces highest, while the pedal's own demand still enters the blend
// as its other side. The switch needs its input before blend.
double ThrottleDemand::choose(double pedalPosition, double idleDemand, double enableIdleControl,
                              bool started) {
    pedal = pedalPosition;
    demand = pedalGainApplication * pedal;
    highest = modelMax(idleDemand, demand);
    withIdleControl = started ? highest : beforeStart;
    switch_IdleControl.input(enableIdleControl);
    return switch_IdleControl.blend(withIdleControl, demand);
}

void EngineController::dependentParameters() {
    idleSpeedControl.toggle_IdleSpeed.checkWaitTime();
    revLimiter.toggle_fuelCut.checkWaitTime();
    idleSpeedControl.dependentParameters();
    revLimiter.dependentParameters();
    fuelling.dependentParameters();
    throttleDemand.dependentParameters();
}

void EngineController::startValues() {
    idleSpeedControl.PID_IdleThrottleDemand.startValues();
    throttleDemand.throttleFilter.startValue();
}

void EngineController::coolantTemperature(double T) {
    idleSpeedControl.looku1Ds_IdleSpeed.lookUp(T);
    fuelling.lookup1Ds_OverHeatFuelOffMap.lookUp(T);
    revLimiter.lookUp(T);
}

void EngineController::start(const ControlBus& bus, double w) {
    speed = to_rpm(w);
    idleSpeedControl.compare(speed, bus.engineControlBus.ignitionOn);
    // The idle demand is 0 here, as its PID starts only below. Writing the filter's state directly
    // spares the throttle a transient at the beginning.
    throttleDemand.throttleFilter.firstOrder.y = throttleDemand.choose(
        bus.driverBus.acceleratorPedalPosition, 0, idleSpeedControl.enableIdleControl, started);
    idleSpeedControl.PID_IdleThrottleDemand.start();
}

void EngineController::readKey(int key, EngineControlBus& bus) {
    bus.ignitionOn = key >= keyOn;
    bus.engineStart = key >= keyStart;
    ignitionOff = !bus.ignitionOn;
    starter = bus.engineStart;
    notStarting = !starter;
    // Goes by the key alone, not by the engine's speed: 1 gives false, 2 true and 3 false again
    // while the starter runs.
    started = !ignitionOff && notStarting;
}

void EngineController::throttleAndFuelCut(EngineControlBus& bus) {
    bus.throttleAngle_1 = throttleDemand.throttleFilter.output();
    bus.fuelCutOffReal = fuelling.cut(revLimiter.toggle_fuelCut.read(), !bus.ignitionOn);
}

void EngineController::changeStates(const ControlBus& bus, double w) {
    const double pedal = bus.driverBus.acceleratorPedalPosition;
    const bool ignitionOn = bus.engineControlBus.ignitionOn;
    speed = to_rpm(w);
    fuelling.changeStates(speed, pedal);
    idleSpeedControl.compare(speed, ignitionOn);
    idleSpeedControl.control(bus.chassisBus.longitudinalAcceleration, ignitionOn);
    // After compare and control, because choose takes demand and enabling from the idle speed
    // control.
    throttleDemand.throttleFilter.changeStates(throttleDemand.choose(
        pedal, idleSpeedControl.idleThrottleDemand, idleSpeedControl.enableIdleControl, started));
    idleSpeedControl.toggle_IdleSpeed.changeStates();
    revLimiter.toggle_fuelCut.changeStates();
    idleSpeedControl.PID_IdleThrottleDemand.checkLimits();
}

void EngineController::watch() {
    // Uses the speed stored by the last start or changeStates, so one of them must have run.
    revLimiter.change(speed);
    idleSpeedControl.change();
    idleSpeedControl.PID_IdleThrottleDemand.resetSignal =
        greater(idleControlIsOn, idleSpeedControl.enableIdleControl, 0.5);
}

// Whenever the idle control comes in.
void EngineController::restartIdleIntegral() {
    IdleSpeedPID& pid = idleSpeedControl.PID_IdleThrottleDemand;
    // Needs the resetSignal that watch has set. If the clause doesn't fire, the integral stays
    // untouched.
    if (!whenFires(idleControlComesIn, pid.resetSignal)) return;
    pid.restart();
    // Lets the running instance know that a when clause has acted.
    runningInstance().whenFired = 1;
}
