#include "car/whole_car.h"
#include "suspension/front_axle.h"
#include <chrono>
#include <cstdio>

// The three steps that all shapes of the car run through.
static void measure(const char* step, int times, auto work) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < times; i++) work();
    const std::chrono::duration<double, std::micro> taken = std::chrono::steady_clock::now() - start;
    std::printf("%-6s %8.1f us\n", step, taken.count() / times);
}

int main() {
    WholeCar model;
    model.parameters();
    ShapeList& shapes = model.car.shapes;
    measure("axes", 2000, [&] { shapes.findAxes(); });
    measure("paint", 2000, [&] { shapes.paint(); });
    measure("place", 20000, [&] { shapes.place(); });
}
