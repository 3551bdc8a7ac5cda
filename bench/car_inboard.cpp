/*
 * Times the left strut and the anti-roll bar of the rear axle, once the linkages have been brought
 * to a ride position. For each, the step that forms the forces runs before the accelerations are
 * timed.
 */
#include "car/moving_linkages.h"
#include "stopwatch.h"
#include <cstdio>

// How long dampers, springs and the anti-roll bar take to move and to form their forces.
static constexpr int runs = 500'000;

int main() {
    MovingLinkages model;
    model.rideTo(0.5);
    RearInboardSuspension& suspension = model.car.vehicle.rearAxle.inboardSuspension;
    Strut& strut = suspension.leftStrut;
    AntiRollBar& bar = suspension.antiRoll;
    const FrameAcceleration<double> chassis{{0.1, 0.2, 0.3}, {0.1, 0.2, 0.3}};
    // Timed in a statement of its own, because C++ leaves the order open in which the arguments of
    // printf are evaluated.
    const double ofStrut = microseconds(runs, [&] { strut.push(0); });
    printf("one damper with its spring %.2f us, its accelerations %.2f us\n", ofStrut,
           microseconds(runs, [&] { strut.accelerate(chassis); }));
    const double ofBar = microseconds(runs, [&] { bar.twist(0); });
    printf("anti-roll bar %.2f us, its accelerations %.2f us\n", ofBar,
           microseconds(runs, [&] { bar.accelerate(chassis); }));
}
