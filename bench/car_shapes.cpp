/*
 * Times three passes over the car's list of shapes, each by itself. An initialization and one
 * evaluation for the auxiliaries come first, so the passes work on a model that has been computed.
 */
#include "car_model.h"
#include "dsmodel/model_with_vectors.h"
#include "mechanics/shape.h"
#include "stopwatch.h"
#include <cstdio>

// The three steps that all shapes of the car run through.
static void measure(const char* step, int times, auto work) {
    std::printf("%-6s %8.1f us\n", step, microseconds(times, work));
}

int main() {
    ModelWithVectors model(carModel());
    model.evaluate(Demand::initialization);
    model.evaluateAnew(Demand::auxiliaries);
    ShapeList& shapes = theCar().car.shapes;
    measure("axes", 2000, [&] { shapes.findAxes(); });
    measure("paint", 2000, [&] { shapes.paint(); });
    measure("place", 20000, [&] { shapes.place(); });
}
