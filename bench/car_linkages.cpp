#include "car/moving_linkages.h"
#include <chrono>
#include <cstdio>

// How long it takes to place and move the linkages.
static double microseconds(auto work) {
    const int runs = 200'000;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < runs; i++) work();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count() / runs;
}

int main() {
    MovingLinkages model;
    model.moveCar();
    SuspensionLinkage& corner = *model.corners[0];
    printf("one corner: arms, upright and trackrod %.2f us, rocker %.2f us, pushrod and levers %.2f us\n",
           microseconds([&] { corner.place(), corner.move(); }),
           microseconds([&] { corner.rockerPushrod.place(), corner.rockerPushrod.move(); }),
           microseconds([&] { corner.rods(); }));
    printf("second derivatives of a corner %.2f us, chassis %.2f us\n",
           microseconds([&] { corner.rates.accelerate({0.1, 0.2, 0.3}); }),
           microseconds([&] { model.car.vehicle.motion.place(), model.car.vehicle.motion.move(); }));
}
