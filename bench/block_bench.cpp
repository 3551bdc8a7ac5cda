#include "dsblock/block_calls.h"
#include "instance/sim_instance.h"
#include "signals/signal_queries.h"
#include "simulation/run_input.h"
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <malloc.h>

static double milliseconds(auto work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// As many variables as the car has, with names as long as there.
static std::span<const ModelVariableRecord> variables() {
    static const std::vector<ModelVariableRecord> records = [] {
        std::vector<ModelVariableRecord> records;
        records.push_back({2, "vehicle.x", "Position [m]", 1, 0, 0, 0, 0});
        records.push_back({3, "vehicle.der(x)", "der(Position) [m/s]", 0, 0, 0, 0, 0});
        for (int i = 2; i < 149'362; i++) {
            const std::string name = "vehicle.frontSuspension.linkage.rocker_" + std::to_string(i / 9) +
                                     ".shape.frame_a.R.T[" + std::to_string(i % 3) + ", " +
                                     std::to_string(i / 3 % 3) + "]";
            const bool isAlias = i % 5 < 2;
            records.push_back({isAlias ? 7 | 1 << 3 : 6 | 0x100 << 6, name, "Orientation", 1, 0, 0, 0, 0});
        }
        return records;
    }();
    return records;
}

int main() {
    const ModelDescription model{.variables = variables, .equations = [](ModelCallArguments&) {}};
    useModel(model);
    variables();

    ModelSetup setup;
    const size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    const double declare = milliseconds([&] { dsblockSetup(1, setup); });
    int group, index;
    const double indexing = milliseconds([&] { sigFindExact("vehicle.x", group, index); });
    const double find = milliseconds([&] {
        for (const ModelVariableRecord& record : variables()) sigFindExact(record.name, group, index);
    });
    const size_t memory = mallinfo2().uordblks + mallinfo2().hblkhd - before;
    printf("%zu variables: declare %.1f ms, index names %.1f ms, find each %.1f ms, %.1f MB\n",
           variables().size(), declare, indexing, find, double(memory) / 1e6);

    SimInput input = simInputFromInstance();
    const double write = milliseconds([&] { dsinWrite("dsin.txt", false, input, ""); });
    const double read = milliseconds([&] { aqarvionRead("dsin.txt", input); });
    printf("experiment file with %zu of them: write %.0f ms, read %.0f ms, %.1f MB\n", input.entries.size(),
           write, read, double(std::filesystem::file_size("dsin.txt")) / 1e6);
    std::filesystem::remove("dsin.txt");

    double TEVENT, F;
    runSettings().trace = 0;
    blockS(1, 0, setup.X.data(), setup.XD.data(), nullptr, TEVENT, nullptr);
    const int calls = 10'000'000;
    const double call = milliseconds([&] {
        for (int i = 0; i < calls; i++) {
            CallInfo info;
            blockF(1, info, i, setup.X.data(), setup.XD.data(), nullptr, &F);
        }
    });
    printf("call without equations: %.1f ns\n", call * 1e6 / calls);
}
