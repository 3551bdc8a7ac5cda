#include "car/whole_car.h"
#include "control_bus.h"
#include "road/road.h"
#include "wheels/wheel.h"
#include <chrono>
#include <cstdio>

// How long it takes to find the forces of a rolling tyre.
int main() {
    WholeCar model;
    model.parameters();
    Wheel& wheel = model.car.vehicle.wheel_1;
    SlipForces& tyre = wheel.tyreForces.slipForces;
    wheel.forceApplication.resolveForcesAndTorques.f_1.z = 500;
    tyre.gamma = 0.03;
    wheel.bus.contactPoint.v_y = 0.3;
    for (const auto& [velocity, what] : {std::pair(10.0, "at 10 m/s"), {1.0, "at 1 m/s"}}) {
        wheel.bus.contactPoint.v_x = velocity;
        wheel.rim.mass.w = 4 * velocity;
        const int runs = 500'000;
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < runs; i++) {
            tyre.slipCalculation.u = 1e-8 * i;
            tyre.slipCalculation.v = 2e-8 * i;
            tyre.forces(model.car.road.mue);
        }
        const std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - start;
        printf("slip forces of a tyre %s: %.2f us\n", what, time.count() / runs);
    }
}
