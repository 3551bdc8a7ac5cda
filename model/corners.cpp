/*
 * Passes each step on to the linkage, wheel and brake of one corner. Corners count from 1 and the
 * arrays from 0, so corner 4 is entry 3 and corner must lie in 1 to 4.
 */
#include "corners.h"
#include "brakes/brakes.h"
#include "suspension/suspension_linkage.h"
#include "wheels/wheel.h"

void placeOnRoad(Car& car, int corner) {
    // Names the branch to take; moveLinkage later calls place without one.
    car.vehicle.linkages[corner - 1]->place(Branch::nearestToGuess);
    car.vehicle.wheels[corner - 1]->contact.enterRoad();
}

void moveLinkage(Car& car, int corner) {
    SuspensionLinkage& linkage = *car.vehicle.linkages[corner - 1];
    linkage.place();
    linkage.move();
}

void startBrake(Car& car, int corner) {
    const Vehicle& vehicle = car.vehicle;
    vehicle.brakes.all[corner - 1]->start(*vehicle.linkages[corner - 1], *vehicle.wheels[corner - 1]);
}

void loadCarrier(Car& car, int corner) {
    // The const ends at the pointers, so the wheel behind them can still be changed.
    const Vehicle& vehicle = car.vehicle;
    Wheel& wheel = *vehicle.wheels[corner - 1];
    wheel.applyForces();
    wheel.air(car.atmosphere);
    vehicle.brakes.all[corner - 1]->grip(*vehicle.linkages[corner - 1], wheel);
}

void showForces(Car& car, int corner) {
    SuspensionLinkage& linkage = *car.vehicle.linkages[corner - 1];
    linkage.outputs();
    linkage.upright.upright.hubBearing_2.roll(car.vehicle.wheels[corner - 1]->rim.mass);
}
