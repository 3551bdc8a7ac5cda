#pragma once
#include "car.h"
#include "mechanics/kinematics.h"

// The powertrain, where several of its parts work together.

// Initialization: the key, speeds of the shafts, then what follows from them and from the pedals.
void startPowertrain(Car& car);
void startSpeeds(Car& car);
void startControls(Car& car);

// From the key and the speeds to the torques, in these steps.
void runPowertrain(Car& car);
void turnKey(Car& car);
void turnShafts(Vehicle& vehicle);    // as the wheels do, up to the gearset's input, in mounts on the chassis
void slipClutch(Car& car);
void resistTurning(Vehicle& vehicle);
void burnFuel(Car& car);

void changePowertrain(Car& car);    // derivatives that the accelerations of the car do not give
void publishPowertrain(Car& car);
void showPowertrain(Car& car, const FrameAcceleration<double>& ofChassis);
