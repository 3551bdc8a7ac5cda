/*
 * Measures what the program spends on a model with very many variables and no equations: declaring
 * them, looking up names, writing and reading the experiment file, and a bare call. The steps
 * build on each other: the model is chosen before dsblockSetup, and the vectors in the setup serve
 * the calls at the end.
 */
#include "dsblock/block_calls.h"
#include "instance/sim_instance.h"
#include "large_model.h"
#include "signals/signal_queries.h"
#include "simulation/run_input.h"
#include "stopwatch.h"
#include <cstdio>
#include <filesystem>
#include <malloc.h>

int main() {
    useModel(largeModel);
    const auto variables = largeModel.variables;
    // The records are built on the first call. Made here, that work stays out of the time and
    // memory of the declaration.
    variables();

    ModelSetup setup;
    // hblkhd adds the large blocks that malloc maps directly, which uordblks leaves out.
    const size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    const double declare = milliseconds([&] { dsblockSetup(setup); });
    int group, index;
    // The first lookup is timed apart and printed as the indexing of the names, so the loop after
    // it shows lookups alone.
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
    blockS({0, setup.X.data(), setup.XD.data(), nullptr}, TEVENT, nullptr);
    const int calls = 10'000'000;
    const double call = milliseconds([&] {
        for (int i = 0; i < calls; i++) {
            CallInfo info;
            blockF(info, {double(i), setup.X.data(), setup.XD.data(), nullptr}, &F);
        }
    });
    // The factor 1e6 turns milliseconds into nanoseconds: 100 ms for ten million calls print as 10
    // ns.
    printf("call without equations: %.1f ns\n", call * 1e6 / calls);
}
