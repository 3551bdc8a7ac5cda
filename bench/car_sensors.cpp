#include "body/body.h"
#include "car/whole_car.h"
#include "driver/driver.h"
#include "driving.h"
#include "road/road.h"
#include <chrono>
#include <cstdio>

// How long it takes, in a car that moves on by 1 mm each time, to find the road under one of its points, and
// how long the driver needs to steer and to press the pedals.

static void measure(const char* what, WholeCar& model, ModelCallArguments& call, const auto& step) {
    VehicleMotion& motion = model.car.vehicle.motion;
    const int runs = 100'000;
    std::chrono::duration<double, std::micro> time{};
    for (int i = 0; i < runs; i++) {
        motion.prismatic_x.s = 1e-3 * (i % 5000);
        motion.place();
        call.instance.modelTime = 1e-4 * i;
        const auto start = std::chrono::steady_clock::now();
        step();
        time += std::chrono::steady_clock::now() - start;
    }
    printf("%s: %.2f us\n", what, time.count() / runs);
}

int main() {
    WholeCar model;
    Car& car = model.car;
    model.parameters();
    VehicleMotion& motion = car.vehicle.motion;
    motion.prismatic_y.s = 0;
    motion.prismatic_z.s = 0.25;
    motion.revolute_x.phi = 0.01;
    motion.groundCoordinates.startValues(car.road);
    car.driver.startValues(car.road);
    car.driver.longitudinalControl.controller.startIntegrals();
    ModelCallArguments call = model.arguments();
    call.computedLevel = 1;
    model.instance.initCallWord = 0;

    measure("road under a point of the car", model, call, [&] { motion.watch(call, car.road); });
    measure("driver", model, call, [&] { drive(car, call); });
}
