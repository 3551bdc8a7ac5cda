#include "transmission/transmission.h"

void Transmission::housingAndClutch(int gear, const World& world) {
    systemMass.assignSystem();
    localOffset = offset;
    initialGear = gear;
    housing.dependentParameters(systemMass, world);

    summary.gearRatios = gearset.ratios;
    clutch.lining();
    clutch.shapes(world);
    gearset.losses();
}

void Transmission::shaftsAndShifting(const World& world) {
    gearset.shafts(systemMass, world);
    shiftActuation.dependentParameters();
    clutchActuator.takeTable();
}

void Transmission::slip(double pedal, double engine) {
    clutchActuator.clutchForceTable.lookUp(pedal);
    summary.fClutch = -clutchActuator.clutchForceTable.y[0];
    clutch.slip(summary.fClutch, gearset.inputShaft.w, engine);
    summary.tauClutch = clutch.torque;
}

void Transmission::startValues() {
    housing.body.startMotion();
    gearset.startValues();
}
