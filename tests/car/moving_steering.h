#pragma once
#include "driver/driver_environment.h"
#include "moving_linkages.h"

// The steering of a car whose chassis swings. The hands turn the wheel as the test says.
class MovingSteering : public testing::Test {
protected:
    MovingLinkages model;
    FrontAxle& axle = model.car.vehicle.frontAxle;
    Steering& steering = axle.steering;
    LowerColumn& column = steering.lowerColumn;
    const Rack& rack = steering.steeringLinkage;
    PositionFilter& hands = model.car.vehicle.driverEnvironment.steeringConverter.position;

    MovingSteering() {
        model.moveCar(Branch::nearestToGuess);
        steering.findTurns();
    }
    void at(double t) {
        model.rideTo(t);
        hands.position = 3 * std::sin(2 * t);
        hands.speed = 6 * std::cos(2 * t);
        hands.speed.der = -12 * std::sin(2 * t);
        steering.move(hands);
        steering.accelerate(hands);
        steering.show(hands);
    }
};
