#include "car/accelerating_car.h"
#include <chrono>
#include <cstdio>

// How long the accelerations and forces of the whole car take, the largest share of an evaluation.
static double microseconds(auto work) {
    const int runs = 20'000;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < runs; i++) work();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count() / runs;
}

int main() {
    AcceleratingCar model;
    model.instance.initCallWord = 0;
    const double start = microseconds([&] { model.solve(*model.car.systemAtStart); });
    const double later = microseconds([&] { model.solve(); });
    printf("solve and store: %.1f us with 24 unknowns, %.1f us with 36\n", start, later);

    CarMechanics mechanics(model.car, false);
    const CarMotion<double> motion = model.solution();
    const CarMotion<Columns> columns{};
    printf("of this all values %.1f us; two columns for all corners %.1f us, for one %.1f us, for none %.1f us\n",
           microseconds([&] { mechanics.leftOver(motion, 0); }),
           microseconds([&] { mechanics.leftOver(columns, 0); }),
           microseconds([&] { mechanics.leftOver(columns, 0, {true, false, false, false}); }),
           microseconds([&] { mechanics.leftOver(columns, 0, {}); }));
}
