/*
 * Times the search for a wheel's contact point on the road, and then the slip forces of its tyre.
 * Both functions write their inputs straight into the wheel instead of evaluating the whole car,
 * and the second starts from the wheel as the first left it.
 */
#include "car/whole_car.h"
#include "control_bus.h"
#include "road/road.h"
#include "stopwatch.h"
#include "wheels/wheel.h"
#include <cstdio>

// The wheel rolls on by a centimetre each time, so each search starts from a solution nearby.
static void contact(WholeCar& model, Wheel& wheel) {
    ModelCallArguments call = model.arguments();
    call.computedLevel = 1;
    wheel.contact.startValues(model.car.road);
    // A rotation matrix rounded to three digits: the first row has the squared length 0.01 + 0.988
    // + 0.0025, about 1.
    wheel.carrier.R = {{{0.1, 0.994, 0.05}, {-0.995, 0.1, 0}, {0, -0.05, 0.999}}, {0, 0, 1}};
    wheel.carrier.r_0.der = {5, 0, 0};
    const double find = microseconds(200'000, [&](int i) {
        // After 0.99 the position goes back to 0, so one search in a hundred has a longer way.
        wheel.carrier.r_0 = {0.01 * (i % 100), -7, 0.26};
        wheel.contact.place(call, model.car.road);
    });
    const double follow = microseconds(200'000, [&](int) { wheel.contact.move(call, model.car.road); });
    printf("contact point of a wheel: found in %.2f us, followed in %.2f us\n", find, follow);
}

static void slipForces(WholeCar& model, Wheel& wheel) {
    SlipForces& tyre = wheel.tyreForces.slipForces;
    wheel.forceApplication.resolveForcesAndTorques.f_1.z = 500;
    tyre.gamma = 0.03;
    wheel.bus.contactPoint.v_y = 0.3;
    for (const auto& [velocity, what] : {std::pair(10.0, "at 10 m/s"), {1.0, "at 1 m/s"}}) {
        wheel.bus.contactPoint.v_x = velocity;
        // Spin keeps the same ratio to speed in both cases: 40 at 10 m/s and 4 at 1 m/s.
        wheel.rim.mass.w = 4 * velocity;
        const double time = microseconds(500'000, [&](int i) {
            // The inputs creep up to about 0.005 and 0.01, so no two calls are the same.
            tyre.slipCalculation.u = 1e-8 * i;
            tyre.slipCalculation.v = 2e-8 * i;
            tyre.forces(model.car.road.mue);
        });
        printf("slip forces of a tyre %s: %.2f us\n", what, time);
    }
}

int main() {
    WholeCar model;
    model.parameters();
    contact(model, model.car.vehicle.wheel_1);
    slipForces(model, model.car.vehicle.wheel_1);
}
