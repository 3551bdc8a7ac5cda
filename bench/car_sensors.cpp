#include "body/body.h"
#include "car/whole_car.h"
#include "road/road.h"
#include <chrono>
#include <cstdio>

// How long it takes to find the road under a point of the car that moves on by 1 mm each time.
int main() {
    WholeCar model;
    model.parameters();
    VehicleMotion& motion = model.car.vehicle.motion;
    motion.placeStart(model.car.road);
    motion.prismatic_y.s = 0;
    motion.prismatic_z.s = 0.25;
    motion.revolute_x.phi = 0.01;
    motion.groundCoordinates.start(model.car.road);
    ModelCallArguments call = model.arguments();
    call.computedLevel = 1;

    const int runs = 100'000;
    std::chrono::duration<double, std::micro> time{};
    for (int i = 0; i < runs; i++) {
        motion.prismatic_x.s = 1e-3 * (i % 5000);
        motion.place();
        const auto start = std::chrono::steady_clock::now();
        if (!motion.findOnRoad(call, model.car.road)) return 1;
        time += std::chrono::steady_clock::now() - start;
    }
    printf("road under a point of the car: %.2f us\n", time.count() / runs);
}
