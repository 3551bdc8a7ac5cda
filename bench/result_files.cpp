/*
 * Times how long a result file with very many names takes to open, and how fast rows are stored in
 * it, in single and in double precision. No simulation runs: main sets up the instance and fills
 * one row by hand, which is then stored again and again.
 */
#include "instance/sim_instance.h"
#include "stopwatch.h"
#include "text_memory.h"
#include <cstdio>

// 20,000 signals with 130,000 other names, as long as those of the car
static std::span<const ModelVariableRecord> variables() {
    static TextMemory texts;
    static const std::vector<ModelVariableRecord> records = [] {
        const int signals = 20'000, names = 150'000, auxiliary = 6, alias = 7 | 5 << 3;
        std::vector<ModelVariableRecord> records;
        for (int i = 0; i < names; i++) {
            const std::string name = "vehicle.frontSuspension.linkage.rocker_" + std::to_string(i / 9) +
                                     ".shape.frame_a.R.T[" + std::to_string(i % 3) + ", " +
                                     std::to_string(i / 3 % 3) + "]";
            // The first 20,000 records are the signals, and each later one shares the index of a
            // signal: record 20,003 is another name for signal 3.
            records.push_back(
                {i < signals ? auxiliary : alias, texts.keep(name), "Orientation", 1, 0, 0, 0, i % signals});
        }
        return records;
    }();
    return records;
}

int main() {
    useModel({.variables = variables, .equations = [](ModelCallArguments&) {}});
    ModelSetup setup;
    if (dsblockSetup(setup)) return 1;
    RunState& run = simInstance().run;
    // The row takes its sizes from the setup, so dsblockSetup has to come first.
    run.row = {setup.NX, setup.NU, setup.NY, setup.NZ, setup.NW};
    run.resultState = ResultState::row;
    // The distance from the start of the row is the value's position, which gives 1/3, 1/4, 1/5
    // and so on.
    for (double& value : run.row.values) value = 1.0 / double(&value - run.row.values.data() + 3);

    const int rows = 5'000;
    for (const int lprec : {0, 1}) {
        simInstance().output.lprec = lprec;
        const double open = seconds([] { resOpen("bench.mat", false); });
        const double store = seconds([&] {
            for (int i = 0; i < rows; i++) resStoreRow();
        });
        // Closing is not timed, so the rate leaves out anything written only at this point.
        resClose();
        printf("%s precision: %zu names opened in %.3f s, %.0f rows a second with %d signals\n",
               lprec ? "double" : "single", variables().size(), open, rows / store, setup.NW);
    }
    std::remove("bench.mat");
}
