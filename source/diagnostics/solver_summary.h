#pragma once
#include <string>
#include <vector>

// What the model's nonlinear systems and timed blocks have cost, and the names for it.
struct SolverSummary {
    std::vector<std::string> nonlinearTags;    // by system; empty until it was solved
    int iterationBase = -1;                    // the component with the first of these names
    std::vector<std::string> iterationNames;
    std::vector<double> iterationNominals;

    // Of models that measure themselves, in seconds.
    struct BlockTimer {
        int calls = 0;
        double longest = 0, shortest = 0, total = 0;
        std::string name;
    };
    std::vector<BlockTimer> blockTimers;
};

// Both print nothing when there is nothing to tell.
void simNonlinearSummary();
void simBlockProfiling();

void simSetNonlinearTag(int capacity, int system, const char* tag);    // after a solve
// Unknowns of the model's nonlinear systems, which the integrator sees as components behind the states.
void simSetIterationNames(int base, int capacity, int first, const std::vector<std::string>& names,
                          const std::vector<double>& nominals);
std::string simComponentName(int index);    // of the integrator's solution, from 0
