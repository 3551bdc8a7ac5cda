/*
 * Times whole processes from start to exit by launching this same executable again. Without words
 * main is the bench; with words it acts as the console program. The bench moves into a new
 * temporary folder, where the files of all calls gather until it deletes them.
 */
#include "driver/sim_main.h"
#include "large_model.h"
#include "models/models.h"
#include "platform/paths.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

// Seconds from start to exit, the best of some calls.
static double measure(const std::string& words) {
    double best = 1e9;
    for (int i = 0; i < 5; i++) {
        const auto start = std::chrono::steady_clock::now();
        if (std::system((executablePath() + ' ' + words + " >calls.txt").c_str())) std::exit(1);
        const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
        best = std::min(best, seconds.count());
    }
    return best;
}

static void writeTable(int runs) {
    // One row for each run, with lengths from 1 to just below 2: for 2000 runs 1, 1.0005, 1.001
    // and so on. Both files are closed on return, so processes started later find them complete.
    std::ofstream parameters("multIn.csv");
    parameters << "rod.length\n";
    for (int i = 0; i < runs; i++) parameters << 1 + double(i) / runs << '\n';
    std::ofstream("multOutHeader.csv") << "time rod.phi\n";
}

// With words it is the program itself, for the model that the first one names.
int main(int argc, char** argv) {
    if (argc > 1) {
        useModel(argv[1] == std::string("large") ? largeModel : pendulumModel());
        // Shifted by one word: the model's name takes the place of the program's name, and the
        // options follow it.
        return simMainEntry(argc - 1, argv + 1);
    }

    std::string folder = (std::filesystem::temp_directory_path() / "console_bench.XXXXXX").string();
    // mkdtemp replaces the X letters inside the string itself, so folder holds the real name for
    // the removal.
    std::filesystem::current_path(mkdtemp(folder.data()));
    printf("usage text %.1f ms", measure("large -h") * 1e3);
    printf(", experiment of a large model %.0f ms\n", measure("large -i") * 1e3);

    const int runs = 2000;
    writeTable(runs);
    measure("pendulum -i");
    printf("series of runs of the pendulum: %.0f runs a second\n", runs / measure("pendulum -m"));
    // Leaves the folder before it is deleted.
    std::filesystem::current_path("/");
    std::filesystem::remove_all(folder);
}
