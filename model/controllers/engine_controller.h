/*
 * Splits the engine's control into four parts that EngineController owns and calls in turn.
 * RevLimiter and Fuelling decide on the fuel: the limiter's toggle is one of three reasons that
 * Fuelling joins. The idle speed control and ThrottleDemand decide on the throttle, where the
 * larger demand wins once the engine counts as started. What lasts from one call to the next lies
 * in toggles, timer, filter and PID. Many signals have several names, which the constructors
 * attach to a single variable instead of keeping copies.
 */
#pragma once
#include "control_bus.h"
#include "controllers/idle_speed_control.h"

// Cuts the fuel at the highest speed, which depends on the coolant's temperature.
struct RevLimiter : Component {
    // The names go to members by reference, which works in the body because all members are
    // constructed by then. Both comparisons share one speed, so a new value shows under each of
    // its names.
    explicit RevLimiter(const Name& name) : Component(name) {
        alsoNamed("fuelCut", toggle_fuelCut.y);
        alsoNamed("greaterEqual_CutOff.u1", speed);
        alsoNamed("greaterEqual_CutOff.u2", table_TempMaxSpeed.y[0]);
        alsoNamed("greaterEqual_CutOff.y", toggle_fuelCut.u1);
        alsoNamed("lessEqual_CutOff.u1", speed);
        alsoNamed("lessEqual_CutOff.u2", lowerLimit);
        alsoNamed("lessEqual_CutOff.y", toggle_fuelCut.u2);
        alsoNamed("gain_MaxSpeedLowerLimit.u", table_TempMaxSpeed.y[0]);
    }

    // given
    Real lowerThreshold{"lowerThreshold", "Speed per highest speed at which the fuel comes back [1]",
                        parameter(0.97)};
    // Keeps the fuel from going on and off in quick succession; dependentParameters passes it to
    // the toggle.
    Real minimumTime{"minimumTime", "Shortest time between two changes [s]", parameter(0.05)};
    Real redLineShare{"redLineShare", "Red line speed per highest speed of the hot engine [1]",
                      parameter(0.9)};
    TableRecord<3, 2> speedLimiterTable{"speedLimiterTable", tableWithEnds};

    // computed
    Real redLine{"redLine", "Red line speed [rev/min]"};
    // The same value as redLine, stored a second time for its own name.
    Real redLineSource{"redLineSource.k", "Red line speed [rev/min]"};
    // A copy of lowerThreshold, which lookUp multiplies by the highest speed. Changing the given
    // value has no effect until dependentParameters runs again.
    Real fuelReturnsBelow{"gain_MaxSpeedLowerLimit.k", "Speed per highest speed, lower limit [1]"};
    LookupTable<3, 2> table_TempMaxSpeed{"table_TempMaxSpeed", 59};
    Toggle toggle_fuelCut{"toggle_fuelCut", computed(), {92, 95}};
    Real speed{"engineSpeed", "Speed of engine [rev/min]"};
    // Follows the coolant's temperature along with the highest speed, so both limits move
    // together.
    Real lowerLimit{"gain_MaxSpeedLowerLimit.y", "Speed at which the fuel comes back [rev/min]"};

    void dependentParameters();
    void lookUp(double coolant);
    // Between the two limits neither condition holds. With 6000 and 5820 rev/min, a speed of 5900
    // neither cuts the fuel nor brings it back, which prevents chattering at the limit. lookUp
    // must have run, or there are no limits to compare with.
    void change(double engineSpeed) {
        speed = engineSpeed;
        toggle_fuelCut.change(speed >= table_TempMaxSpeed.y[0], speed <= lowerLimit);
    }
};

// Cuts the fuel when the engine turns fast and nobody presses the pedal.
struct Fuelling : Component {
    // The limit is the first operand of lessEqual_OverHeat, so limit <= speed is the same test as
    // speed >= limit in changeStates.
    explicit Fuelling(const Name& name) : Component(name) {
        alsoNamed("lessEqual_OverHeat.u1", lookup1Ds_OverHeatFuelOffMap.y[0]);
        alsoNamed("lessEqual_OverHeat.u2", speed);
        alsoNamed("lessThreshold_NoAccelerator.u", pedal);
        alsoNamed("and_FuelCut.u[1]", fastEnough);
        alsoNamed("and_FuelCut.u[2]", released);
        alsoNamed("booleanConstant_ActivateFuelCut.y", activateFuelCut);
        alsoNamed("greaterThreshold_FuelCutTimeThreshold.u", timer_FuelCutTime.y);
        alsoNamed("greaterThreshold_FuelCutTimeThreshold.y", cuts[0]);
    }

    // given
    Real FuelCutThreshold{"FuelCutThreshold", "Time until the fuel is cut [s]", parameter(0.5)};
    // Compared with the pedal's position as it comes, before any gain; a pedal exactly at the
    // threshold counts as pressed.
    Real noAccelerator{"lessThreshold_NoAccelerator.threshold",
                       "Accelerator pedal position below which nobody presses it [1]", parameter(0.001)};
    // Off by default. Then mayCut and overrun remain 0, and only the highest speed and the missing
    // ignition cut the fuel.
    Boolean useFuelCutOff{"useFuelCutOff", "=true to cut the fuel on overrun", parameter(false)};
    TableRecord<3, 2> overHeatLimitTable{"overHeatLimitTable", tableWithEnds};

    // computed
    LookupTable<3, 2> lookup1Ds_OverHeatFuelOffMap{"lookup1Ds_OverHeatFuelOffMap", 60};
    // Measures the overrun, and its reading is compared with timeThreshold in cut.
    Timer timer_FuelCutTime{"timer_FuelCutTime", 0.1};
    Boolean activateFuelCut{"booleanConstant_ActivateFuelCut.k", "=true to cut the fuel on overrun"};
    // A number, because it is the third input beside fastEnough and released, which are numbers as
    // well.
    Real mayCut{"and_FuelCut.u[3]", "=1 to cut the fuel on overrun [1]"};
    Real speed{"engineSpeed", "Speed of engine [rev/min]"};
    Real pedal{"acceleratorPedalPosition", "Accelerator pedal position [m]"};
    Real fastEnough{"lessEqual_OverHeat.y", "=1 if the engine turns fast enough to do without fuel [1]"};
    Real released{"lessThreshold_NoAccelerator.y", "=1 if nobody presses the pedal [1]"};
    Real overrun{"and_FuelCut.y", "=1 while the car drives the engine [1]"};
    // Any one of them is enough. They are separate so that the reason for a cut can be seen.
    Reals<3> cuts{"Or_FuelOff.u",
                  "=1 to cut the fuel: on overrun, at the highest speed, without ignition [1]"};
    Real timeThreshold{"greaterThreshold_FuelCutTimeThreshold.threshold", "Time until the fuel is cut [s]"};

    void dependentParameters();
    // Feeds the timer but doesn't decide on the cut; that is done by cut from the timer's reading.
    void changeStates(double engineSpeed, double pedalPosition);
    // The caller supplies the other two reasons: the rev limiter's toggle and the ignition. The
    // result is true if at least one of the three holds.
    bool cut(bool tooFast, bool ignitionOff);
};

// Chooses between the pedal and the idle speed control.
struct ThrottleDemand : Component {
    // throttleFilter.u is the switch's output, so the value that choose returns must go into the
    // filter for that name to be right.
    explicit ThrottleDemand(const Name& name) : Component(name) {
        alsoNamed("RealToNormal_AccelToNormal.u", pedal);
        alsoNamed("RealToNormal_AccelToNormal.y", demand);
        alsoNamed("RealToNormal_AccelToNormal.gainApplication.u", pedal);
        alsoNamed("RealToNormal_AccelToNormal.gainApplication.y", demand);
        alsoNamed("switch_IdleControl.u3", demand);
        alsoNamed("switch_IdleControl.y", throttleFilter.u);
        alsoNamed("switch_Started.y", withIdleControl);
        alsoNamed("switch_Started.u1", highest);
    }

    // Full demand, 1, is at a pedal position of 0.1 m with this default. A pedal with a longer way
    // needs a smaller gain.
    Real pedalGain{"RealToNormal_AccelToNormal.gain", "Demand per way of the pedal [1/m]", parameter(10)};
    Real pedalGainApplication{"RealToNormal_AccelToNormal.gainApplication.k",
                              "Demand per way of the pedal [1/m]"};
    BlendingSwitch switch_IdleControl{"switch_IdleControl", 0};
    FirstOrderFilter throttleFilter{"throttleFilter"};
    // Kept only under its names; choose overwrites it with the position from the bus at each call.
    Real pedal{"acceleratorPedalPosition", "Accelerator pedal position [m]"};
    Real demand{"max_Demand.u2", "Demand of the pedal [1]"};
    Real highest{"max_Demand.y", "Larger demand of pedal and idle control [1]"};
    // Stands in for the larger demand while the ignition is off or the starter runs.
    Real beforeStart{"switch_Started.u3", "Demand until the engine has started [1]", parameter(0)};
    Real withIdleControl{"switch_IdleControl.u1", "The same once the engine has started [1]"};

    void dependentParameters();
    // Of pedal and idle control, which counts once the engine has started.
    double choose(double pedalPosition, double idleDemand, double enableIdleControl, bool started);
};

struct EngineController : Component {
    // Connects the parts by name only. The values themselves are handed over as arguments, for
    // instance in changeStates.
    explicit EngineController(const Name& name) : Component(name) {
        alsoNamed("throttleDemand.max_Demand.u1", idleSpeedControl.idleThrottleDemand);
        alsoNamed("throttleDemand.switch_IdleControl.u2", idleSpeedControl.enableIdleControl);
        alsoNamed("throttleDemand.idleThrottleDemand", idleSpeedControl.idleThrottleDemand);
        alsoNamed("throttleDemand.enableIdleControl", idleSpeedControl.enableIdleControl);
        alsoNamed("fuelling.fuelCut", revLimiter.toggle_fuelCut.y);
        alsoNamed("ignition.not_Start.u", starter);
    }

    IdleSpeedControl idleSpeedControl{"idleSpeedControl"};
    RevLimiter revLimiter{"revLimiter"};
    Fuelling fuelling{"fuelling"};
    ThrottleDemand throttleDemand{"throttleDemand"};
    Real speed{"to_rpm.y", "Speed of engine [rev/min]"};
    // readKey tests key >= keyOn and key >= keyStart. keyStart must not be below keyOn, or the
    // starter would run with the ignition off.
    Integer keyOn{"ignition.keyOn", "Position of the key from which on the ignition is on", parameter(2)};
    Integer keyStart{"ignition.keyStart", "Position of the key that starts the engine", parameter(3)};
    Boolean ignitionOff{"ignition.off", "=true while the ignition is off"};
    Boolean starter{"ignition.engineStart", "=true while the key is in its start position"};
    Boolean notStarting{"ignition.not_Start.y", "=true while it is not"};
    // Decides in choose whether the idle control's demand may count; set by readKey only.
    Boolean started{"ignition.started", "=true while the ignition is on and the starter is off"};
    // Compares enableIdleControl with 0.5 in watch; the clause below then fires on the signal that
    // results.
    const OwnRelation idleControlIsOn = 112;
    const OwnClause idleControlComesIn;

    void dependentParameters();
    // The coolant keeps its temperature, and so do speeds that follow from it.
    void coolantTemperature(double T);
    // Belongs before start, which sets the throttle filter's state to the actual demand.
    void startValues();
    // With the engine's speed w. At the start the throttle goes to its demand.
    void start(const ControlBus& bus, double w);

    // Before the other calls at a point, since they take the ignition from the bus and started
    // from here.
    void readKey(int key, EngineControlBus& bus);
    // Needs no engine speed: it reads the filter, the timer and the toggle as they stand.
    void throttleAndFuelCut(EngineControlBus& bus);
    // Also stores the speed in rev/min that watch compares later; w is in rad/s.
    void changeStates(const ControlBus& bus, double w);
    void watch();
    // To be called after watch, and does nothing unless the idle control has just come in.
    void restartIdleIntegral();
};
void designEngineController(EngineController& controller);
