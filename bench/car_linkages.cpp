/*
 * Times one corner of a moving car piece by piece, then the steering and a brake, and last the
 * equations of the corner's mechanics. The car is moved once at the start, and all later
 * measurements work on that state. The mechanics run through one template, with plain numbers and
 * with columns, so the two times can be compared.
 */
#include "car/corners_in_motion.h"
#include "driver/driver_environment.h"
#include "stopwatch.h"
#include <cstdio>

// How long it takes to place and move the linkages, the steering and a brake.
static constexpr int runs = 200'000;

// Accelerations and loads of a corner: once for the values, and for two columns of the matrix.
template <class T> static T mechanics(CornerMechanics& corner, const T& unknown) {
    // The loads are formed from the accelerations just found. A few of them are added up, so that
    // one returned number depends on both steps.
    const CornerAccelerations<T> a = corner.accelerate<T>({{0, 0, unknown}, {}}, {0, 0, unknown}, unknown);
    const CornerLoads<T> loads = corner.load(a, unknown);
    return loads.rod + loads.joint + loads.lowerArm.f.x + loads.upperArm.t.y + loads.rocker.f.z;
}

int main() {
    CornersInMotion model;
    model.moveCar();
    SuspensionLinkage& corner = *model.corners[0];
    printf("one corner %.2f us, of this its rocker %.2f us\n", microseconds(runs, [&] { corner.move(); }),
           microseconds(runs, [&] { corner.rockerPushrod.place(), corner.rockerPushrod.move(); }));
    printf("forces inside a corner, its shown joints %.2f us\n",
           microseconds(runs, [&] { corner.showForces(); }));
    const double second = microseconds(runs, [&] { corner.rates.accelerate({0.1, 0.2, 0.3}); });
    printf("second derivatives of a corner %.2f us, chassis %.2f us\n", second,
           microseconds(runs, [&] { model.car.vehicle.motion.place(), model.car.vehicle.motion.move(); }));

    Vehicle& vehicle = model.car.vehicle;
    Steering& steering = vehicle.frontAxle.steering;
    const PositionFilter& hands = vehicle.driverEnvironment.steeringConverter.position;
    // Done once outside the timing, so that steering.move and applyForces alone are measured.
    steering.findTurns();
    vehicle.brakes.press(0.05);
    printf("steering %.2f us; one brake %.2f us\n", microseconds(runs, [&] { steering.move(hands); }),
           microseconds(runs, [&] { vehicle.brakes.brake_1.applyForces(corner, vehicle.wheel_1); }));
    double sum = 0;
    // Each result feeds the next argument. The factor 1e-9 hardly changes the unknown, but ties
    // every call to the one before, so calls cannot be merged.
    const double values = microseconds(runs, [&] { sum += mechanics(model.mechanics[0], sum * 1e-9); });
    // The same tie for columns: 1 + sum * 1e-20 rounds to exactly 1 while the sum stays below
    // about 11,000.
    const double columns = microseconds(
        runs, [&] { sum += mechanics(model.mechanics[0], Columns::unknown(0) * (1 + sum * 1e-20))[0]; });
    printf("mechanics of a corner: values %.2f us, two columns %.2f us (%g)\n", values, columns, sum);
}
