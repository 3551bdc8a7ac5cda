/*
 * Initializes the car model once and then times three groups of powertrain steps on it. The steps
 * are called directly and not through the model's equations, so main first builds the surroundings
 * that they expect of a running call.
 */
#include "car_model.h"
#include "controllers/engine_controller.h"
#include "dsmodel/model_with_vectors.h"
#include "engine/engine.h"
#include "powertrain.h"
#include "stopwatch.h"
#include "transmission/transmission.h"
#include <cstdio>

// How long the powertrain's steps take in an evaluation between events, without the accelerations.
static constexpr int runs = 500'000;

int main() {
    ModelWithVectors model(carModel());
    if (model.evaluate(Demand::initialization)) return 1;
    ModelCallArguments call = model.arguments(Demand::auxiliaries, 0);
    call.model = &model.model;
    // Cleared after the initialization, so that the steps run as they do between events.
    call.instance.eventModeWord = call.instance.initCallWord = 0;
    // Made after the words are set, and kept alive until the last measurement.
    const RunningCall now(call);

    Car& car = theCar().car;
    EngineController& controller = car.vehicle.engineController;
    const double torques = microseconds(runs, [&] { runPowertrain(car); });
    const double rates = microseconds(runs, [&] { changePowertrain(car); });
    const double decisions = microseconds(runs, [&] {
        controller.watch();
        car.vehicle.engine.friction.bearingFrictionVariableInput.watch();
    });
    printf("powertrain: torques %.2f us, engine control and gear losses %.2f us, decisions %.2f us\n",
           torques, rates, decisions);
}
