/*
 * Times the solution of the car's accelerations with the system for the start and with the one for
 * later, then the evaluation of the equations' remainders alone. The solving comes first, since
 * its solution is the motion at which the values are evaluated.
 */
#include "car/accelerating_car.h"
#include "stopwatch.h"
#include <cstdio>

// How long the accelerations and forces of the whole car take, the largest share of an evaluation.
static constexpr int runs = 20'000;

int main() {
    AcceleratingCar model;
    model.instance.initCallWord = 0;
    const double start = microseconds(runs, [&] { model.solve(*model.car.systemAtStart); });
    const double later = microseconds(runs, [&] { model.solve(); });
    printf("solve and store: %.1f us with 24 unknowns, %.1f us with 36\n", start, later);

    CarMechanics mechanics(model.car, false);
    const CarMotion<double> motion = model.solution();
    // The results are thrown away, so default columns serve as well as real ones.
    const CarMotion<Columns> columns{};
    printf(
        "of this all values %.1f us; two columns for all corners %.1f us, for one %.1f us, for none %.1f us\n",
        microseconds(runs, [&] { mechanics.leftOver(motion, 0); }),
        microseconds(runs, [&] { mechanics.leftOver(columns, 0); }),
        microseconds(runs,
                     [&] {
                         // One flag for each corner: here the first alone takes part, and the
                         // empty braces further down switch all four off.
                         mechanics.leftOver(columns, 0, {true, false, false, false});
                     }),
        microseconds(runs, [&] { mechanics.leftOver(columns, 0, {}); }));
}
