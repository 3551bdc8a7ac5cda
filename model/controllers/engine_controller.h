#pragma once
#include "control_bus.h"
#include "controllers/idle_speed_control.h"

// Cuts the fuel at the highest speed, which depends on the coolant's temperature.
struct RevLimiter : Component {
    using Component::Component;

    // given
    Real lowerThreshold{"lowerThreshold", "Speed per highest speed at which the fuel comes back [1]",
                        parameter(0.97)};
    Real minimumTime{"minimumTime", "Shortest time between two changes [s]", parameter(0.05)};
    TableRecord<3, 2> speedLimiterTable{"speedLimiterTable", givenTable};

    // computed
    Real redLine{"redLine", "Red line speed [rev/min]"};
    Real redLineSource{"redLineSource.k", "Red line speed [rev/min]"};
    Real fuelReturnsBelow{"gain_MaxSpeedLowerLimit.k", "Speed per highest speed, lower limit [1]"};
    LookupTable<3, 2> table_TempMaxSpeed{"table_TempMaxSpeed", 59};
    Toggle toggle_fuelCut{"toggle_fuelCut", computed(), {92, 95, 4}};
    Real lowerLimit{"gain_MaxSpeedLowerLimit.y", "Speed at which the fuel comes back [rev/min]"};

    // The object of the table comes after the first step.
    void highestSpeed();
    void thresholds();
    void lookUp(double coolant);
    void change(double speed) {
        toggle_fuelCut.change(speed >= table_TempMaxSpeed.y[0], speed <= lowerLimit);
    }
};

// Cuts the fuel when the engine turns fast and nobody presses the pedal.
struct Fuelling : Component {
    using Component::Component;

    // given
    Real FuelCutThreshold{"FuelCutThreshold", "Time until the fuel is cut [s]", parameter(0.5)};
    Boolean useFuelCutOff{"useFuelCutOff", "=true to cut the fuel on overrun", parameter(false)};
    TableRecord<3, 2> overHeatLimitTable{"overHeatLimitTable", givenTable};

    // computed
    LookupTable<3, 2> lookup1Ds_OverHeatFuelOffMap{"lookup1Ds_OverHeatFuelOffMap", 60};
    Timer timer_FuelCutTime{"timer_FuelCutTime", 0.1};
    Boolean activateFuelCut{"booleanConstant_ActivateFuelCut.k", "=true to cut the fuel on overrun"};
    Real mayCut{"and_FuelCut.u[3]", "=1 to cut the fuel on overrun [1]"};
    Real timeThreshold{"greaterThreshold_FuelCutTimeThreshold.threshold", "Time until the fuel is cut [s]"};

    // The object of the table comes between the first two steps.
    void takeTable() { lookup1Ds_OverHeatFuelOffMap.take(overHeatLimitTable); }
    void thresholds();
    void allowFuelCut() { mayCut = activateFuelCut; }
    void count(double speed, double pedal);
};

// Chooses between the pedal and the idle speed control.
struct ThrottleDemand : Component {
    using Component::Component;

    Real pedalGain{"RealToNormal_AccelToNormal.gain", "Demand per way of the pedal [1/m]", parameter(10)};
    Real pedalGainApplication{"RealToNormal_AccelToNormal.gainApplication.k",
                              "Demand per way of the pedal [1/m]"};
    BlendingSwitch switch_IdleControl{"switch_IdleControl", 0};
    FirstOrderFilter throttleFilter{"throttleFilter"};

    void gains();
    // Of pedal and idle control, which counts once the engine has started.
    double choose(double pedal, double idleDemand, double enableIdleControl, bool started);
};

struct EngineController : Component {
    using Component::Component;

    IdleSpeedControl idleSpeedControl{"idleSpeedControl"};
    RevLimiter revLimiter{"revLimiter"};
    Fuelling fuelling{"fuelling"};
    ThrottleDemand throttleDemand{"throttleDemand"};
    Real speed{"to_rpm.y", "Speed of engine [rev/min]"};
    Boolean started{"ignition.started", "=true while the ignition is on and the starter is off"};

    void checkWaitTimes() const;
    void startValues();

    // Speeds by the coolant, which keeps its temperature.
    void lookUpSpeeds(double coolant);
    // With the engine's speed w. At the start the throttle goes to its demand.
    void start(const ControlBus& bus, double w);
    void startIdleControl();

    void readKey(int key, EngineControlBus& bus);
    void throttleAndFuelCut(EngineControlBus& bus);
    void control(const ControlBus& bus, double w);
    void countTimes();
    void decide();
    void restartIdleIntegral();
};
void designEngineController(EngineController& controller);
