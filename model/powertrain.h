#pragma once
#include "car.h"

// Steps of the powertrain that take several of its parts, for the blocks of both sections.

void powertrainTables(Car& car);    // their limits, and speeds by the coolant

// Initialization: speeds of the shafts, then states that follow from them.
void startSpeeds(Car& car);
void startThrottle(Car& car);
void startClutch(Car& car);
void startMountsAndIdleControl(Car& car);

// From the key and the speeds to the torques.
void turnKey(Car& car);
void slipClutch(Car& car);
void useFuel(Car& car);
void shiftAndTurn(Car& car);
void resistTurning(Car& car);
void burnFuel(Car& car);

// Derivatives that the accelerations of the car do not give.
void controlEngine(Car& car);
void driveAnglesAndLosses(Car& car);
void turnMounts(Car& car);

// What is only shown.
void powertrainOutputs(Car& car);
void placeHousings(Car& car);    // engine, gearbox with its shafts, and tank
void showShaftTorques(Car& car);
void showDriveAngles(Car& car);
void showHeatAndBearings(Car& car);
