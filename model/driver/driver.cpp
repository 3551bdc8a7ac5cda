#include "driver/driver.h"
#include "dsmodel/time_events.h"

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

void Driver::curvatureDemand() {
    headingErrorDemand = lateralControl.curvatureGain * planning.lateralPlanning.noCurvature;
}

void Driver::startValues() {
    longitudinalControl.startValues();
    lateralControl.startValues();
}

int Driver::Ignition::turn() {
    int reached = isTurned != 0;
    isTurned = modelTimeEvent(startTime, reached);
    return offset + (isTurned != 0 ? int(height) : 0);
}
