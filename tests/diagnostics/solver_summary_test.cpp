/*
 * Checks three reports on the cost of a run: the table of nonlinear solvers, the names given to
 * iteration variables and the profile of blocks. The tests put counters straight into the model
 * instance or the solver summary, call the report and compare its text.
 */
#include "diagnostics/solver_summary.h"
#include "dsmodel/instance.h"
#include "models/models.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>

namespace {

struct Systems : RunOfModel {
    Systems() : RunOfModel(pendulumModel()) {
        simIUSER().trace = Trace::solverSummary;
        ModelInstance& model = modelInstance();
        model.nonlinearSolves = {56, 7, 1};
        model.nonlinearResiduals = {1234, 10, 1};
        // A negative count is taken from the residues to give the iterations, 1234 - 200 = 1034,
        // and shows as 0 Jacobians. With the 3 of the second system the iterations equal the
        // residues.
        model.nonlinearJacobians = {-200, 3, 0};
    }
};

}    // namespace

TEST(SolverSummary, ListsTheSystemsThatWereSolved) {
    Systems run;
    simNonlinearSummary();
    EXPECT_EQ(run.messages, "") << "nothing was solved";
    // The first tag of a system stays. Another capacity, a number outside 1 to 3 and an empty or
    // null tag change nothing, so the third system is left out of the table.
    const std::tuple<int, int, const char*> tags[] = {{3, 1, "Tag: simulation.nonlinear[13]"},
                                                      {3, 1, "Tag: another"},
                                                      {3, 2, "Tag: b"},
                                                      {4, 3, "Tag: c"},
                                                      {3, 4, "Tag: d"},
                                                      {3, -99, "Tag: e"},
                                                      {3, 3, "Tag:"},
                                                      {3, 3, nullptr}};
    for (const auto& [capacity, system, tag] : tags) simSetNonlinearTag(capacity, system, tag);
    simNonlinearSummary();
    EXPECT_EQ(run.messages, "\nNonlinear solver summary, accumulated amounts:\n"
                            " Tag                     , Calls, Residues, Iterations, Jacobians\n"
                            " simulation.nonlinear[13]:    56,     1234,       1034,         0\n"
                            " b                       :     7,       10,         10,         3\n"
                            "To also log used CPU-times enable Advanced.GenerateBlockTimers.\n\n");
}

TEST(SolverSummary, GrowsWithItsNumbers) {
    Systems run;
    modelInstance().nonlinearResiduals[0] = 1234567890;
    simSetNonlinearTag(3, 1, "Tag: a");
    simNonlinearSummary();
    EXPECT_TRUE(
        run.says(" Tag , Calls,   Residues, Iterations, Jacobians\n a   :    56, 1234567890, 1234567690,"))
        << run.messages;
}

TEST(SolverSummary, KnowsTheNamesOfComponents) {
    RunOfModel run(pendulumModel());
    EXPECT_EQ(simComponentName(1), "rod.w");
    // Two states come before three iteration variables, components 2 to 4. A position of -1 is
    // ignored, d and e fill 3 and 4, f no longer fits, and the last call does not replace d.
    // Component 2 keeps the nominal 1.
    simSetIterationNames(2, 3, -1, {"a", "b", "c"}, {5, 6, 7});
    simSetIterationNames(2, 3, 3, {"d", "e", "f"}, {8, 9, 10});
    simSetIterationNames(2, 3, 3, {"again"}, {0});
    const char* const names[] = {"rod.phi", "rod.w", "Iteration variable", "d", "e", "Iteration variable"};
    for (int i = 0; i < 6; i++) EXPECT_EQ(simComponentName(i), names[i]);
    EXPECT_EQ(run.instance.solverSummary.iterationNominals, (std::vector<double>{1, 8, 9}));
}

TEST(BlockProfiling, SubtractsItsOwnTime) {
    RunOfModel run(pendulumModel());
    run.instance.solverSummary.blockTimers = {{0, 9, 9, 9, "never"}};
    simBlockProfiling();
    EXPECT_EQ(run.messages, "");
    // The fields are calls, longest, shortest and total time. The shortest, 1 ms, comes out as the
    // overhead of a call: 10 ms - 4 * 1 ms leaves 6 ms, a mean of 1500 us, and the longest falls
    // to 4 ms.
    run.instance.solverSummary.blockTimers.push_back({4, 5e-3, 1e-3, 1e-2, "parameters"});
    simBlockProfiling();
    EXPECT_EQ(run.messages,
              "\nProfiling information for the blocks.\n"
              "Estimated overhead per call     1000.00[us] total        0.004[s]\n"
              "the estimated overhead has been subtracted below.\n"
              "Name of block , Block, Total CPU[s], Mean[us]    ( Min[us]    to Max[us]    ),   Called\n"
              "parameters    :     1,        0.006,     1500.00 (       0.00 to     4000.00),        4\n");
}
