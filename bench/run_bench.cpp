/*
 * Compares a step of the bare integrator with the same step taken through the run driver, and
 * counts memory allocations. Both measurements prepare the instance anew in the same way, so the
 * difference of their times is the driver's share.
 */
#include "instance/sim_instance.h"
#include "models/models.h"
#include "simulation/run_driver.h"
#include "simulation/run_setup.h"
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <new>

static long allocations = 0;
// Replaces the operator for the whole program, so allocations inside other modules count too. The
// memory comes from malloc, which is why both forms of delete below must call free.
void* operator new(size_t size) {
    allocations++;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

static const int steps = 1'000'000;

static void prepare() {
    simInstanceReset();
    useModel(edgeModel);
    integInit();
    SimInstance& instance = simInstance();
    instance.experiment = {.StopTime = 1, .nInterval = steps, .Algorithm = 11};
    blockVectors().DP[0] = 2;
    integModelStart();
    integPrepare();
}

static double nanosecondsPerStep(auto work) {
    prepare();
    // Cleared after the preparation, so only the measured work counts. The second measurement
    // clears it again, and the printed number is therefore that of the driver.
    allocations = 0;
    const auto start = std::chrono::steady_clock::now();
    work(simInstance().run);
    return std::chrono::duration<double, std::nano>(std::chrono::steady_clock::now() - start).count() / steps;
}

// A model with one state, EULER, and every step an output point that nobody stores.
int main() {
    const double inCore = nanosecondsPerStep([](RunState& run) {
        for (int i = 1; i <= steps; i++) {
            // Multiplied and not added up, so that rounding errors do not gather over a million
            // steps.
            run.core.TOUT = run.DT * i;
            callCore(run.core, run.callbacks);
        }
    });
    const double inDriver = nanosecondsPerStep([](RunState&) {
        while (aadsbs() == RunStatus::outputPoint) {
        }
    });
    printf("step of the integrator %.0f ns, of the run %.0f ns: the driver takes %.0f ns; allocations: %ld\n",
           inCore, inDriver, inDriver - inCore, allocations);
}
