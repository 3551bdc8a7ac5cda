#include "transmission/transmission.h"

void Transmission::housingAndClutch(int gear, const World& world) {
    systemMass.assignSystem();
    localOffset = offset;
    initialGear = gear;
    housing.dependentParameters(systemMass, world);

    gearRatios = gearset.ratios;
    clutch.lining();
    clutch.shapes(world);
    gearset.losses();
}

void Transmission::shaftsAndShifting(const World& world) {
    gearset.shafts(systemMass, world);
    shiftActuation.dependentParameters();
    clutchActuator.takeTable();
}

void Transmission::startValues() {
    housing.body.startMotion();
    gearset.startValues();
}
