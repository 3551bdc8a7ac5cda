/*
 * Models the mechanical side between the driver's demands and the car: pedals, steering wheel,
 * shift lever and a sensor on the chassis. Pedals and steering wheel share one filter of second
 * order, so their positions follow a demand smoothly instead of jumping. By-wire pedals have only
 * a gain and no states. The shift lever follows the chosen gear directly, while a delay decides
 * when that gear is engaged. Computed values are copies of settings, so dependentParameters must
 * run again after a setting has changed.
 */
#pragma once
#include "mechanics/connector.h"
#include "model_call.h"

// How a position follows what the driver asks for: a filter of second order.
struct PositionFilter : Component {
    // The filter serves both a sliding pedal and a turning wheel. Only the names and texts of its
    // signals differ, so they are passed in as a set and the equations stay the same.
    struct Words {
        const char *position, *positionText, *speed, *speedText, *demand, *demandText;
    };
    static constexpr Words translation{
        "s",     "Distance between flange and support (= flange.s - support.s) [m]",
        "v",     "Relative velocity of flange and support [m/s]",
        "s_ref", "Position that the driver asks for [m]"};
    static constexpr Words rotation{"phi",     "Rotation angle between flange and support [rad|deg]",
                                    "w",       "Relative angular velocity of flange and support [rad/s]",
                                    "phi_ref", "Angle that the driver asks for [rad|deg]"};

    PositionFilter(const Name& name, const Words& words, const Settings& ofSpeed = {})
        : Component(name),
          position(words.position, words.positionText, state()),
          speed(words.speed, words.speedText, state(0, ofSpeed)),
          demand(words.demand, words.demandText) {}

    // With the defaults the damping ratio is a_1 / (2 * sqrt(b_1)) = 1.3617 / 1.572, about 0.87.
    // That is just below 1, so the position overshoots a sudden demand only slightly.
    Real a_1{"a_1", "Coefficient of the speed in the filter [1]", parameter(1.3617)};
    Real b_1{"b_1", "Coefficient of the acceleration in the filter [1]", parameter(0.618)};
    Real f_crit{"f_crit", "Critical frequency of the filter [Hz]"};
    // The same frequency times 2 pi: 50 Hz give about 314 rad/s. The equations use this value
    // only, so a change of f_crit alone has no effect on them.
    Real w_crit{"w_crit", "Critical frequency of the filter [rad/s]"};
    RealWithDer position;
    RealWithDer speed;
    Real demand;

    void dependentParameters(double frequency);
    // The demand must be set before this call. The position then starts on it, and with a speed of
    // 0 the filter is at rest, so the run begins without a swing of the pedal or wheel.
    void start() { position = demand; }
    void changeStates();
};

// From the driver's demand, 0 to 1, to the position of a pedal.
struct PedalConverter : Component {
    using Component::Component;

    Real demand{"u", "Demand of the driver, 0 to 1 [1]"};
    Real gain{"gain", "Position for a demand of 1 [m]", parameter(0.1)};
    Real f_crit{"f_crit", "Critical frequency of the position filter [Hz]", parameter(50)};
    // So large by default that it limits nothing in practice. The lower limit is always derived as
    // its negative, so one setting moves both ends.
    Real s_max{"s_max", "Maximum position [m]", parameter(1e60)};
    Real s_min{"s_min", "Minimum position [m]"};
    // press multiplies by this copy, not by gain, so dependentParameters has to run before the
    // first demand.
    Real gainApplication{"gainApplication.k", "Position for a demand of 1 [m]"};
    Real gainOutput{"gainApplication.y", "Position before its limits [m]"};
    Real uMax{"limiterNoEvent.uMax", "Upper limit of the position [m]", known(1)};
    Real uMin{"limiterNoEvent.uMin", "Lower limit of the position [m]"};
    PositionFilter position{"position", PositionFilter::translation};

    // Derives the limits and the copied gain and passes the critical frequency on to the filter.
    void dependentParameters();
    void press(double byDriver);
};

// From the driver's demand, -1 to 1, to the angle of the steering wheel.
struct SteeringConverter : Component {
    using Component::Component;

    Real gain{"gain", "Angle for a demand of 1 [rad|deg]", parameter(7)};
    Real f_crit{"f_crit", "Critical frequency of the position filter [Hz]", parameter(10)};
    Real gainApplication{"gainApplication.k", "Angle for a demand of 1 [rad|deg]"};
    // The driver steers by the place of the car. Its smallest errors shake this speed, and should not count.
    PositionFilter position{"position", PositionFilter::rotation, {.nominal = 100}};

    void dependentParameters();
    // Unlike a pedal, the wheel has no limits here: a demand of 0.5 with the default gain of 7
    // asks for 3.5 rad, and a demand beyond 1 asks for more than 7.
    void steer(double demand) { position.demand = gainApplication * demand; }
};

// A pedal without a mechanical link.
struct ByWireConverter : Component {
    using Component::Component;

    Real gain{"gain", "Position for a demand of 1 [m]", parameter(0.1)};
    Real gainApplication{"gainApplication.k", "Position for a demand of 1 [m]"};

    void dependentParameters() { gainApplication = gain; }
};

// From the selected gear to the place of the shift lever.
struct ShiftActuation : Component {
    using Component::Component;

    Integer initialGear{"initialGear", "Initial gear"};
    Real crossGateDisplacement{"crossGateDisplacement", "Distance between two gates [m]", parameter(0.05)};
    Real intoGearDisplacement{"intoGearDisplacement", "Way of the lever into a gear [m]", parameter(0.05)};
    Boolean reverseOnLeft{"reverseOnLeft", "=true if reverse gear is on the left", parameter(true)};
    // Applies to the engagement only. The lever itself is placed at once, so for this time lever
    // and engaged gear can differ.
    Real delayTime{"fixedDelay.delayTime", "Time until a gear counts as engaged [s]", parameter(0.5)};
    // Picks out the history of the selected gear among the delays of the model instance.
    const OwnDelay ofGear;
    struct ShiftInput : Component {
        using Component::Component;
        Real crossGateDisplacement{"crossGateDisplacement", "Distance between two gates [m]"};
        Real intoGearDisplacement{"intoGearDisplacement", "Way of the lever into a gear [m]"};
        Boolean reverseOnLeft{"reverseOnLeft", "=true if reverse gear is on the left"};
        Integer gear{"gear", "Gear that the driver selects"};
        // Reverse on the right becomes 7 so that the rule for odd and even gears also finds its
        // gate and direction. All other gears keep their number.
        Integer gear2{"gear2", "Gear as the lever has it, 7 for reverse on the right"};
    } shiftInput{"shiftInput"};
    Real delayedGear{"fixedDelay.y", "Gear that was selected some time ago"};
    // The delayed gear as a whole number, which selectGear compares with the selected gear to set
    // inGear.
    Integer engagedGear{"isEqualInteger.u1", "Gear that was selected some time ago"};

    void dependentParameters(int gear);
};

// Place of the shift lever.
struct ShiftConnector : Component {
    using Component::Component;

    // Forward for odd gears, backward for even ones and 0 in neutral. Neutral also puts the other
    // way to 0, whatever gate was used before.
    Real intoGear{"intoGear.s", "Way of the lever into a gear, odd ones forward [m]"};
    Real crossGate{"crossGate.s", "Way of the lever across the gates [m]"};
};

// Velocity of the chassis along its own axes.
struct AbsoluteSensor : Component {
    using Component::Component;
    // An input of this sensor: it must hold the current acceleration before measure is called,
    // since both a and the derivative of v are computed from it.
    RealVector a_0{"transformVector_a.basicTransformVector.r_in",
                   "Acceleration of the chassis, resolved in world frame [m/s2]"};
    RealVector a{"a", "Acceleration of the chassis, resolved in its frame [m/s2]"};
    VectorWithDer v{"v", "Velocity of the chassis, resolved in its frame [m/s]"};

    void measure(const Frame& chassis) {
        a = chassis.R.T * a_0;
        v = chassis.R.T * chassis.r_0.der;
        // This is not the same as a, because the axes turn with the chassis. On a steady circle
        // the velocity along these axes is constant and its derivative 0, while a still points to
        // the centre.
        v.der = relativeVelocity(chassis, chassis.r_0.der, Vector(a_0));
    }
};

// Both appear only as references in nameJoints, so their headers are not needed here.
struct Driver;
struct DriverBus;

// Pedals, steering wheel and shift lever, between the driver and the car.
struct DriverEnvironment : Component {
    using Component::Component;

    Integer initialGear{"initialGear", "Initial gear", parameter(0)};
    PedalConverter brakePedalConverter{"brakePedalConverter"};
    SteeringConverter steeringConverter{"steeringConverter"};
    ByWireConverter BrakeByWireConverter{"BrakeByWireConverter"};
    ByWireConverter AcceleratorByWireConverter{"AcceleratorByWireConverter"};
    ShiftActuation shiftActuation{"shiftActuation"};
    ShiftConnector shiftConnector{"shiftConnector"};
    PedalConverter clutchPedalConverter{"clutchPedalConverter"};
    AbsoluteSensor absoluteSensor{"absoluteSensor"};
    // False from the choice of a new gear until the delayed gear has caught up with it.
    Boolean inGear{"summary.inGear", "=true if the selected gear is engaged"};

    void dependentParameters();
    void selectGear(ModelCallArguments& call, int gear);    // reverse -1, neutral 0
    void changeStates();                                    // of both pedals
    void nameJoints(const Joint& chassis, const Joint& steeringWheel, const Driver& driver,
                    const DriverBus& bus) const;

private:
    void placeLever(int gear);
    void nameSensors(const Joint& chassis) const;
    void nameLever() const;
};
