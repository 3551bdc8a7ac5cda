#include "car/moving_linkages.h"
#include <chrono>
#include <cstdio>

// How long dampers, springs and the anti-roll bar take to move and to form their forces.
static double microseconds(auto work) {
    const int runs = 500'000;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < runs; i++) work();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count() / runs;
}

int main() {
    MovingLinkages model;
    model.rideTo(0.5);
    RearInboardSuspension& suspension = model.car.vehicle.rearAxle.inboardSuspension;
    Strut& strut = suspension.leftStrut;
    AntiRollBar& bar = suspension.antiRoll;
    const FrameAcceleration<double> chassis{{0.1, 0.2, 0.3}, {0.1, 0.2, 0.3}};
    const double ofStrut = microseconds([&] { strut.move(), strut.push(0); });
    printf("one damper with its spring %.2f us, its accelerations %.2f us\n", ofStrut,
           microseconds([&] { strut.accelerate(chassis); }));
    const double ofBar = microseconds([&] {
        bar.placeRight(), bar.placeLeft(), bar.move();
        bar.twist(0), bar.push();
    });
    printf("anti-roll bar %.2f us, its accelerations %.2f us\n", ofBar,
           microseconds([&] { bar.accelerate(chassis); }));
}
