#pragma once
#include "car.h"

// The powertrain, where several of its parts work together.

// Initialization: the key, speeds of the shafts, then what follows from them and from the pedals.
void startPowertrain(Car& car);
void startSpeeds(Car& car);
void startControls(Car& car);

// From the key and the speeds to the torques, in these steps.
void runPowertrain(Car& car);
void turnKey(Car& car);
void turnShafts(Car& car);    // as the wheels do, up to the gearset's input
void slipClutch(Car& car);
void useFuel(Car& car);
void resistTurning(Car& car);
void burnFuel(Car& car);

void changePowertrain(Car& car);    // derivatives that the accelerations of the car do not give
void publishPowertrain(Car& car);

// What is only shown, behind the places of the housings: engine, gearbox with its shafts, and tank.
void placeHousings(Car& car);
void showPowertrain(Car& car);
void showDriveAngles(Car& car);
void showHeatAndBearings(Car& car);
