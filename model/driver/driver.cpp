#include "driver/driver.h"
#include "dsmodel/time_events.h"

Driver::Driver(const Name& name) : Component(name) {
    connect(senses.groundCoordinates.s, sDriver);
    for (auto& error : planning.lateralPlanning.headingErrorCalc)
        connect(error.groundNormal, senses.groundNormal);
}

void Driver::gearsAndSpeed(int gear) {
    initialGear = gear;
    gearClutchControl.initialGear = initialGear;
    gearClutchControl.initialClutch = initialClutch;
    gearClutchControl.takeProfile(driverProfile);
    longitudinalControl.weighting(driverProfile);
}

void Driver::pedalsAndPlanning() {
    longitudinalControl.pedalGains(driverProfile);
    planning.initialGear = initialGear;
    planning.takeProfile(driverProfile);
    planning.driveCycle = driveCycle;
    planning.looks = looks;
    planning.speedPointLooks = speedPointLooks;
    planning.handDown();
    senses.accuracy(wDriverHighAccuracy);
    lateralControl.weighting(driverProfile);
}

void Driver::steeringControllers() {
    lateralControl.controllers();
    gearboxModeSubstitute = gearboxModeOff;
}

void Driver::controllers() {
    gearClutchControl.constants();
    longitudinalControl.controller.controllers();
    planning.lateralPlanning.points();
    planning.longitudinalPlanning.followRoad();
}

void Driver::planFirstPoint(const Road& road) {
    LateralPlanning& lateral = planning.lateralPlanning;
    headingErrorDemand = lateralControl.curvatureGain * lateral.noCurvature;
    lateral.positions[0].r0.z = lateral.pathDeviation[0].k * std::sin(road.banking);
}

void Driver::startValues(const Road& road) {
    senses.start(road);
    longitudinalControl.startValues();
    lateralControl.startValues();
}

int Driver::Ignition::turn() {
    int reached = isTurned != 0;
    isTurned = modelTimeEvent(startTime, reached);
    return offset + (isTurned != 0 ? int(height) : 0);
}
