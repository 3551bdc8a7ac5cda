#include "car/corners_in_motion.h"
#include "driver/driver_environment.h"
#include <chrono>
#include <cstdio>

// How long it takes to place and move the linkages, the steering and a brake.
static double microseconds(auto work) {
    const int runs = 200'000;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < runs; i++) work();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count() / runs;
}

// Accelerations and loads of a corner: once for the values, and for two columns of the matrix.
template <class T> static T mechanics(CornerMechanics& corner, const T& unknown) {
    const CornerAccelerations<T> a = corner.accelerate<T>({{0, 0, unknown}, {}}, {0, 0, unknown}, unknown);
    const CornerLoads<T> loads = corner.load(a, unknown);
    return loads.rod + loads.joint + loads.lowerArm.f.x + loads.upperArm.t.y + loads.rocker.f.z;
}

int main() {
    CornersInMotion model;
    model.moveCar();
    SuspensionLinkage& corner = *model.corners[0];
    printf("one corner: arms, upright and trackrod %.2f us, rocker %.2f us, pushrod and levers %.2f us\n",
           microseconds([&] { corner.place(), corner.move(); }),
           microseconds([&] { corner.rockerPushrod.place(), corner.rockerPushrod.move(); }),
           microseconds([&] { corner.rods(); }));
    printf("forces inside a corner, its shown joints %.2f us\n", microseconds([&] { corner.outputs(); }));
    printf("second derivatives of a corner %.2f us, chassis %.2f us\n", microseconds([&] {
               corner.rates.accelerate({0.1, 0.2, 0.3});
           }),
           microseconds([&] { model.car.vehicle.motion.place(), model.car.vehicle.motion.move(); }));

    Vehicle& vehicle = model.car.vehicle;
    Steering& steering = vehicle.frontAxle.steering;
    const PositionFilter& hands = vehicle.driverEnvironment.steeringConverter.position;
    steering.findTurns();
    vehicle.brakes.press(0.05);
    printf("steering: rack %.2f us, column %.2f us; one brake %.2f us\n",
           microseconds([&] { steering.turn(hands), steering.move(hands); }),
           microseconds([&] { steering.placeColumn(), steering.moveColumn(); }),
           microseconds([&] { vehicle.brakes.brake_1.grip(corner, vehicle.wheel_1); }));
    double sum = 0;
    printf("mechanics of a corner: values %.2f us",
           microseconds([&] { sum += mechanics(model.mechanics[0], sum * 1e-9); }));
    printf(", two columns %.2f us (%g)\n", microseconds([&] {
               sum += mechanics(model.mechanics[0], Columns::unknown(0) * (1 + sum * 1e-20))[0];
           }),
           sum);
}
