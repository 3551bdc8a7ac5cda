/*
 * Simulates the car up to 0.2 s and then times five snapshot operations in the order in which they
 * need each other. The slot filled by the first serves restoring, sizing and writing, and the
 * written image is read back into a second slot.
 */
#include "car_model.h"
#include "instance/sim_instance.h"
#include "instance/snapshot_image.h"
#include "simulation/run_driver.h"
#include "simulation/run_setup.h"
#include <chrono>
#include <cstdio>

// What the snapshots of a running car cost: the first use of a slot, which takes the memory, and later ones.

static void measure(const char* name, auto operation) {
    // The first time is printed alone, and the best of the other five stands for repeated use.
    double times[6];
    for (double& time : times) {
        const auto start = std::chrono::steady_clock::now();
        if (operation() != 0) std::puts("failed");
        time = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    }
    std::printf("%-10s %6.2f ms, then %6.2f ms\n", name, times[0], *std::min_element(times + 1, times + 6));
}

int main() {
    simInstanceReset();
    useModel(carModel);
    integInit();
    SimInstance& car = simInstance();
    car.experiment = {.StopTime = 1, .nInterval = 10, .Tolerance = 1e-4, .Algorithm = 4};
    // The test stops at the first nonzero result, so integPrepare runs only after a successful
    // start.
    if (integModelStart() || integPrepare()) return 1;
    while (car.run.core.T < 0.2) aadsbs();

    FmuStateSlot slot, copy;
    size_t size = 0;
    measure("take", [&] { return getFMUState(&car, slot); });
    measure("restore", [&] { return setFMUState(&car, slot.get()); });
    measure("size", [&] { return SerializedFMUstateSize(&car, slot.get(), &size); });
    // The length comes from the size measurement just before, so this line has to stay behind it.
    std::vector<char> image(size);
    measure("write", [&] { return SerializeFMUstate(&car, slot.get(), image.data(), size); });
    measure("read", [&] { return DeSerializeFMUstate(&car, image.data(), size, &copy); });
    std::printf("%.1f MB\n", size / 1e6);
}
