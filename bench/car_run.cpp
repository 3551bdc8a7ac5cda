/*
 * Measures the car model in two ways. First its equations are evaluated directly, on a model with
 * its own vectors, for several demands. Then complete runs go through the integrator, one for each
 * algorithm, and their wall time is set against the simulated time.
 */
#include "body/vehicle_motion.h"
#include "car_model.h"
#include "dsmodel/model_with_vectors.h"
#include "instance/sim_instance.h"
#include "simulation/run_driver.h"
#include "simulation/run_setup.h"
#include "stopwatch.h"
#include <cstdio>

// What an evaluation of the car costs, and how fast it drives.

static void evaluations() {
    ModelWithVectors model(carModel());
    const auto measure = [&](const char* name, int calls, auto evaluate) {
        const double time = seconds([&] {
            for (int i = 0; i < calls; i++) evaluate();
        });
        std::printf("%-44s %7.1f us\n", name, 1e6 * time / calls);
    };
    measure("initialization", 100, [&] { model.evaluate(Demand::initialization); });
    // Any other angle of the chassis takes another matrix of the mechanics.
    const double angle = theCar().car.vehicle.motion.revolute_x.phi;
    // The name must match a record exactly, because tilt writes through this pointer.
    double* tilted = nullptr;
    for (const ModelVariableRecord& r : carModel().variables())
        if (r.name == "vehicle.motion.revolute_x.phi") tilted = &model.X[r.index];
    // Switches between angle and angle + 1e-6, so each call sees another angle than the one
    // before.
    const auto tilt = [&] { *tilted = angle + (*tilted == angle ? 1e-6 : 0); };
    measure("outputs and derivatives", 10'000, [&] { model.evaluateAnew(Demand::derivatives); });
    measure("the same with a new matrix", 10'000, [&] {
        tilt();
        model.evaluateAnew(Demand::derivatives);
    });
    measure("all levels", 5'000, [&] { model.evaluateAnew(Demand::auxiliaries); });
    measure("crossing functions", 5'000, [&] { model.evaluateAnew(Demand::crossings); });
}

static void drive(const char* name, int algorithm) {
    // The reset keeps the second run free of the first one's state. The settings follow integInit
    // and come before integModelStart, which begins the run with them.
    simInstanceReset();
    useModel(carModel);
    integInit();
    SimInstance& instance = simInstance();
    instance.experiment = {.StopTime = 15, .nInterval = 500, .Tolerance = 1e-4, .Algorithm = algorithm};
    // The low three bits of the flags hold the kind. States with a nominal value are scaled by it,
    // and the others keep the scale they have.
    for (const ModelVariableRecord& r : carModel().variables())
        if ((r.flags & 7) == int(Kind::state) && r.nominal != 0) instance.run.xScale[r.index] = r.nominal;
    integModelStart();
    integPrepare();
    const double time = seconds([] {
        // Any status other than an output point ends the loop, a failure too, so the printed end
        // time shows how far the run came.
        while (aadsbs() == RunStatus::outputPoint) {
        }
    });
    // The 15 here and below is the StopTime from above and must change with it. A run that takes
    // 0.5 s prints as 30.0 times real time.
    const auto perSecond = [](double count) { return count / 15; };
    std::printf("%s: %.0f evaluations and %.0f steps a second, %.1f times real time, ends at %g s\n", name,
                perSecond(instance.run.counters.nAllFEvals),
                perSecond(instance.run.counters.nAccepted + instance.run.core.intControl.steps), 15 / time,
                instance.run.core.T);
}

int main() {
    evaluations();
    drive("LSODAR", 4);
    drive("DASSL", 8);
}
