/*
 * Builds, for each state of the car, the list of rates that a change of it can alter. States with
 * lists that do not overlap can then share one evaluation of the Jacobian. Two small helpers fill
 * the lists: one for states with a few known effects, one for states that reach the rest of the
 * car. The lists of the second kind are completed at the very end.
 */
#include "brakes/brakes.h"
#include "car_model.h"
#include "controllers/engine_controller.h"
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "engine/engine.h"
#include "suspension/suspension_linkage.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"

// A Jacobian takes one evaluation for all states without a common rate. Here stand those that leave most of
// the car alone. Trying out what they change would miss some of it, such as the throttle while the driver
// brakes. A state that nobody names may change every rate, and forces change its own: it takes an evaluation.
std::vector<std::vector<int>> stateEffects(CarModel& model) {
    // An empty list stands for a state that may change every rate. Lists filled below are never
    // empty, as a state's own rate is put in first.
    std::vector<std::vector<int>> rates(model.vectors.states());
    std::vector<bool> named(rates.size());
    std::vector<int> forces;
    using Others = std::initializer_list<const Real*>;
    // Changes its own rate and these.
    const auto quiet = [&](const Real& state, const Others& others = {}) {
        const int i = model.vectors.stateIndex(state);
        // Replaces the list, so a second call for the same state would drop the first one's rates.
        rates[i] = {i};
        for (const Real* other : others) rates[i].push_back(model.vectors.stateIndex(*other));
        // Rates get named, not just states. The clutch position appears only as an effect of the
        // clutch speed: its rate counts as named, but its own list stays empty.
        for (const int rate : rates[i]) named[rate] = true;
        return i;
    };
    // Changes the rates that nobody names here, too.
    const auto force = [&](const Real& state, const Others& others = {}) {
        // Just noted for now, since later calls go on naming rates.
        forces.push_back(quiet(state, others));
    };

    Vehicle& vehicle = model.car.vehicle;
    // The index picks the wheel, linkage and brake of one corner. Six states per corner make 24,
    // of which the 8 slip states are forces.
    for (int i = 0; i < 4; i++) {
        const SlipCalculation& slip = vehicle.wheels[i]->tyreForces.slipForces.slipCalculation;
        force(slip.u);
        force(slip.v);
        quiet(vehicle.wheels[i]->rim.mass.phi);
        quiet(vehicle.linkages[i]->upright.upright.hubBearing_2.phi);
        quiet(vehicle.brakes.all[i]->brake.friction.z);
        quiet(vehicle.brakes.all[i]->phi_b);
    }

    const Engine& engine = vehicle.engine;
    const Gearset& gearset = vehicle.transmission.gearset;
    const EngineController& control = vehicle.engineController;
    const Real& throttle = control.throttleDemand.throttleFilter.firstOrder.y;
    for (const Real* torque :
         Others{&throttle, &engine.starterMotor.filters.firstOrder.y, &gearset.gearLosses.tauLoss,
                &gearset.variator.ratio_s, &vehicle.transmission.clutch.clutchPlates.z})
        force(*torque);
    // These angles alter no other rate. A state whose angle entered a torque could not stand here.
    for (const Real* angle :
         Others{&engine.flywheel.rotatingBody.phi, &engine.starterMotor.mounting1D.phi,
                &engine.friction.mounting1D.phi, &engine.engineMaps.mounting1D.phi, &gearset.mounting1D.phi,
                &gearset.inputShaft.phi, &gearset.kinematicClutch_ZeroGearDisconnect.phi_rel})
        quiet(*angle);

    const IdleSpeedControl& idle = control.idleSpeedControl;
    quiet(idle.PID_IdleThrottleDemand.I.y, {&throttle});
    // The derivative part reaches the integral too, while the integral reaches only the throttle.
    quiet(idle.PID_IdleThrottleDemand.D.x, {&throttle, &idle.PID_IdleThrottleDemand.I.y});
    for (const Timer* timer :
         {&idle.timer_AccelTime, &idle.toggle_IdleSpeed.timer, &idle.toggle_IdleSpeed.timer1,
          &control.revLimiter.toggle_fuelCut.timer, &control.revLimiter.toggle_fuelCut.timer1,
          &control.fuelling.timer_FuelCutTime}) {
        // The baseline's rate depends on the absolute time, but not the other way round.
        quiet(timer->absolute, {&timer->baseline});
        quiet(timer->baseline);
    }

    const DriverEnvironment& demands = vehicle.driverEnvironment;
    const PositionFilter &brake = demands.brakePedalConverter.position,
                         &clutch = demands.clutchPedalConverter.position;
    // The position presses the brakes and so reaches the car; the speed stays within the filter.
    force(brake.position, {&brake.speed});
    quiet(brake.speed, {&brake.position});
    quiet(clutch.speed, {&clutch.position});

    const Driver& driver = model.car.driver;
    // Both pedals are listed, whichever of them the driver uses at the moment.
    const Others pedals = {&throttle, &brake.speed};
    const SpeedController& speed = driver.longitudinalControl.controller;
    for (const SpeedPID* pid : std::initializer_list<const SpeedPID*>{
             &speed.LookAheadPID[0], &speed.LookAheadPID[1], &speed.currentPID}) {
        quiet(pid->integral.uInt, pedals);
        quiet(pid->integral.latchOut, pedals);
        quiet(pid->integral.filtered);
    }
    quiet(speed.currentPID.derivative.x, pedals);
    quiet(driver.longitudinalControl.accelBrakeDistribution.limIntegrator.y_int, pedals);
    for (int i = 0; i < 4; i++)
        quiet(driver.lateralControl.headingPID[i].derivative.x, {&demands.steeringConverter.position.speed});

    // Must stay behind the last naming, or rates named later would be added as well. With five
    // states, of which 0 is a force and 1 is quiet, the unnamed rates are 2, 3 and 4: list 0
    // becomes 0, 2, 3, 4 and list 1 stays 1.
    for (const int state : forces)
        for (int i = 0; i < int(rates.size()); i++)
            if (!named[i]) rates[state].push_back(i);
    return rates;
}
