#include "transmission/transmission.h"

void designTransmission(Transmission& transmission) {
    Inertia& inertia = transmission.housing.inertia;
    inertia.I_11 = 0.08;
    inertia.I_22 = 0.1;
    inertia.I_33 = 0.1;

    BearingLooks& bearing = transmission.gearset.bearing.looks;
    bearing.bearingInnerDiameter = 0.06;
    bearing.bearingOuterDiameter = 0.08;
    bearing.housingDiameter = 0.1;

    // N over the pedal's way: the released pedal holds 200 N.m, three times the torque of the engine.
    transmission.clutchActuator.table.data = {0, 1500, 0.1, 0};
}
