/*
 * Declares a driver as one component that owns its settings, its computed signals and its parts
 * for senses, planning, steering, speed and gears. The parts are held by value, so they live
 * exactly as long as the driver. Road and chassis come in as arguments, and this struct declares
 * no reference to them. Sensing, steering, pedals and state rates are separate methods, so their
 * order is up to the caller. The tables get their numbers from designDriver, while single settings
 * such as wLow keep their defaults.
 */
#pragma once
#include "driver/gear_clutch_control.h"
#include "driver/lateral_control.h"
#include "driver/longitudinal_control.h"
#include "driver/planning.h"
#include "driver/senses.h"

// nameSignals takes only a reference, so this declaration is enough and the header of the whole
// car stays out.
struct Vehicle;

// Keeps the car on the road and at its speed.
struct Driver : Component {
    explicit Driver(const Name& name);

    // given
    DriverProfile driverProfile{"driverProfile"};
    Real initialClutch{"initialClutch", "Initial clutch pedal, 1 pressed [1]", parameter(0)};
    Boolean wDriverHighAccuracy{"wDriverHighAccuracy", "=true to find the place on the road exactly",
                                parameter(true)};
    // Each row is time, speed and gear. designDriver writes the rows 0, 5, 1 and 1000, 5, 1, which
    // is 5 m/s in first gear at both ends.
    TableValues<2, 3> driveCycle{"driveCycle", {parameter(), parameter(1), parameter(1)}};
    PlanningLooks looks{"", parameter()};
    SpeedPointLooks speedPointLooks{"", "longSphereDiameter", "longSphereColour", parameter()};
    struct Ignition : Component {
        using Component::Component;
        Real startTime{"startTime", "Time at which the key is turned [s]", parameter(0)};
        Integer height{"height", "How far the key is turned", parameter(-1)};
        // By these defaults the key stands at 3 before startTime and at 3 - 1 = 2 after it.
        Integer offset{"offset", "Position of the key before", parameter(3)};
        Kept isTurned;

        int key();    // its position, which changes at its time
    } ignition{"ignition"};
    Real gearboxModeOff{"gearboxModeToRefrence.deactivationY", "Mode of a gearbox that has none",
                        parameter(0)};

    // computed
    Integer initialGear{"initialGear", "Initial gear"};
    Real gearboxModeSubstitute{"gearboxModeToRefrence.uSubstitute.k", "Mode of a gearbox that has none"};
    struct Summary : Component {
        using Component::Component;
        RealWithDer sDriver{"sDriver",
                            "Driving line s component approximating distance along driving line [m]"};
        Reals<4> headingError{"headingError",
                              "Angles from the car to the road ahead, positive to the left [rad|deg]"};
        // Mind the signs: a car to the right of its line has a positive error here but must steer
        // left, which is negative in steering. A road that bends left also gives positive angles
        // and needs negative steering.
        Reals<1> lateralError{"lateralError", "Distance to the line, positive to the right of it [m]"};
        // Trust the texts: the names of these three are mixed up.
        Real headingErrorDemand{"headingErrorDemand", "Steering demand by the curvature [1]"};
        Real lateralErrorDemand{"lateralErrorDemand", "Steering demand by the heading [1]"};
        Real curvatureDemand{"curvatureDemand", "Steering demand by the place on the road [1]"};
        Real steering{"steering", "Steering demand, -1 to the left, 1 to the right [1]"};
        Real accelerator{"accelerator", "Accelerator demand, 0 to 1 [1]"};
        Real brake{"brake", "Brake demand, 0 to 1 [1]"};
        Real targetVelocity{"targetVelocity", "Speed that the road asks for [m/s]"};
    } summary{"summary"};

    // components
    LongitudinalControl longitudinalControl{"longitudinalControl"};
    LateralControl lateralControl{"lateralControl"};
    GearClutchControl gearClutchControl{"gearClutchControl"};
    Planning planning{"planning"};
    Senses senses{"senses"};

    void dependentParameters(int gear, const Road& road);
    void check();    // once, that his settings fit together
    void startValues(const Road& road);

    // The car is known by the motion of its chassis.
    void sense(ModelCallArguments& call, const Road& road, Frame& chassis);
    void steer(const Road& road, const Frame& chassis);
    void comparePlannedSpeeds(const Road& road);
    void accelerateAndBrake();
    void changeStates();
    // Like sense, this takes the chassis frame without const and may write to it, while steer and
    // show can only read it.
    void watch(ModelCallArguments& call, const Road& road, Frame& chassis, double der_v_x);
    void show(const Road& road, const Frame& chassis, double engineTurns);

    // Names its signals where they come in, once the car is complete.
    void nameSignals(const Vehicle& vehicle) const;
};
void designDriver(Driver& driver);
