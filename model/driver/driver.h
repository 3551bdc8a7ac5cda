#pragma once
#include "driver/gear_clutch_control.h"
#include "driver/lateral_control.h"
#include "driver/longitudinal_control.h"
#include "driver/planning.h"
#include "driver/senses.h"

// Keeps the car on the road and at its speed.
struct Driver : Component {
    explicit Driver(const Name& name);

    // given
    DriverProfile driverProfile{"driverProfile"};
    Real initialClutch{"initialClutch", "Initial clutch pedal, 1 pressed [1]", parameter(0)};
    Boolean wDriverHighAccuracy{"wDriverHighAccuracy", "=true to find the place on the road exactly",
                                parameter(true)};
    TableValues<2, 3> driveCycle{"driveCycle", {parameter(), parameter(1), parameter(1)}};
    PlanningLooks looks{"", parameter()};
    SpeedPointLooks speedPointLooks{"", "longSphereDiameter", "longSphereColour", parameter()};
    struct Ignition : Component {
        using Component::Component;
        Real startTime{"startTime", "Time at which the key is turned [s]", parameter(0)};
        Integer height{"height", "How far the key is turned", parameter(-1)};
        Integer offset{"offset", "Position of the key before", parameter(3)};
        Kept isTurned;

        int turn();    // at its time; returns the position
    } ignition{"ignition"};
    Real gearboxModeOff{"gearboxModeToRefrence.deactivationY", "Mode of a gearbox that has none",
                        parameter(0)};

    // computed
    Integer initialGear{"initialGear", "Initial gear"};
    Real gearboxModeSubstitute{"gearboxModeToRefrence.uSubstitute.k", "Mode of a gearbox that has none"};
    Real sDriver{"summary.sDriver", "Place of the driver along the road [m]"};
    Real headingErrorDemand{"summary.headingErrorDemand", "Steering demand by the curvature [1]"};

    // components
    LongitudinalControl longitudinalControl{"longitudinalControl"};
    LateralControl lateralControl{"lateralControl"};
    GearClutchControl gearClutchControl{"gearClutchControl"};
    Planning planning{"planning"};
    Senses senses{"senses"};

    // Objects of tables come after the first three steps.
    void gearsAndSpeed(int gear);
    void pedalsAndPlanning();
    void controllers();
    void steeringControllers();
    void planFirstPoint(const Road& road);
    void startValues(const Road& road);
};
void designDriver(Driver& driver);
