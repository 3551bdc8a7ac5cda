/*
 * Checks what is told about the steps of the integrator: a block for each step in diagnostics.txt,
 * a summary of the components behind the error, and a hint when the corrector does not converge.
 * Steps names three components and feeds made-up steps through log(); blocks() returns the file
 * without its header. The summary counts what was logged before, so it is asked for last. One test
 * watches a real run instead.
 */
#include "diagnostics/step_diagnostics.h"
#include "matrixfile/fixtures.h"
#include "models/models.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>
#include <regex>

namespace {

// Steps of a solution with three components, unless its run has only begun.
struct Steps : RunOfModel {
    Steps() : RunOfModel(pendulumModel()) {
        simIUSER().trace = Trace::steps;
        simSetIterationNames(0, 3, 0, {"a", "b", "c"}, {1, 1, 1});
    }
    void log(double time, std::array<double, 3> errors, double error, int rejected = 0, int divide = 1) {
        const double weights[] = {1, 1, 1};
        diagLogStep(time, 0.1, 2, rejected, 3, weights, errors.data(), error, 1, divide);
    }
    std::string blocks() {
        if (instance.stepDiagnostics.file) std::fflush(instance.stepDiagnostics.file.get());
        const std::string all = content("diagnostics.txt");
        return all.substr(std::min(all.size(), header.size()));
    }
    const std::string header =
        "Time;Step size;Order;Rejected;Error;Component;Number;% of error;Limits stepsize\n\n";
};

}    // namespace

TEST(StepDiagnostics, HaveABlockForEachStep) {
    // Shares are magnitudes relative to the error: 2 / 2.1 = 95.24 % and 0.5 / 2.1 = 23.81 %,
    // largest first. Components below 10 % are left out, which is why the third step has no rows
    // for them. The step rejected with 2 shows neither error nor components.
    const struct {
        std::array<double, 3> errors;
        double error;
        int rejected;
        const char* block;
    } steps[] = {{{0.5, 2, 0.01}, 2.1, 0, ";0;2.1;\"b\";2;95.23809523809524;1\n;;;;;\"a\";1;23.8095;0\n\n"},
                 {{0.5, 0.1, -0.5}, 1, 1, ";1;1;\"a\";1;50;0\n;;;;;\"c\";3;50;0\n\n"},
                 {{0.01, 0.01, 0.01}, 0.9, 0, ";0;0.9\n\n"},
                 {{9, 9, 9}, 0, 2, ";2\n\n"}};
    Steps run;
    std::string expected;
    for (const auto& [errors, error, rejected, block] : steps) {
        run.log(0.5, errors, error, rejected);
        expected += std::string("0.5;0.1;2") + block;
    }
    EXPECT_EQ(run.blocks(), expected);

    diagStepSummary(0.75);
    // a appears in two blocks and leads one, b leads the one whose step size it limits, c appears
    // once.
    EXPECT_TRUE(run.says("  Limit stepsize, Dominate error, Exceeds 10% of error, Component (#number)\n"
                         "  0 1 2 a (#  1)   1 1 1 b (#  2)   0 0 1 c (#  3) "))
        << run.messages;
    EXPECT_EQ(content("diagnostics_summary.txt"),
              "Component;Number;Limit stepsize;Dominate error;Exceeds 10% of error;Simulation time;"
              "Simulation terminated\n\"a\";1;0;1;2\n\"b\";2;1;1;1\n\"c\";3;0;0;1\n;;;;;0.75;1\n");
}

TEST(StepDiagnostics, AreSilentWithoutAReason) {
    Steps run;
    diagStepSummary(1);
    EXPECT_FALSE(std::ifstream("diagnostics_summary.txt"));
    // With tracing off even a logged step creates no file.
    simIUSER().trace = 0;
    run.log(0, {1, 1, 1}, 1);
    EXPECT_FALSE(std::ifstream("diagnostics.txt"));
    EXPECT_EQ(run.messages.find("Limit"), std::string::npos);
}

TEST(StepDiagnostics, FollowARun) {
    Steps run;
    run.experiment.Algorithm = 8;
    // Drops the names a, b, c of the constructor, so that components go by those of the model.
    run.instance.solverSummary = {};
    ASSERT_TRUE(run.prepare());
    simIUSER().trace = Trace::steps;
    diagWatchRun();
    ASSERT_EQ(run.goOn(), RunStatus::ended);
    // The line break in front lets the pattern below match the first block as well.
    const std::string blocks = '\n' + run.blocks();
    EXPECT_NE(blocks.find(";\"rod.w\";2;"), std::string::npos) << blocks;
    // Matches the first row of an accepted step; rows of components begin with an empty column and
    // do not match. There must be one for each step the integrator counts.
    const std::regex accepted("\n[^;\n]+;[^;]+;[0-9]+;0;");
    EXPECT_EQ(std::distance(std::sregex_iterator(blocks.begin(), blocks.end(), accepted), {}),
              run.run.core.intControl.steps);
}

TEST(StepDiagnostics, ExplainTheCorrector) {
    const struct {
        // In the first case p and q stand far above the rest. A change of 1e-2 in r or of 1e-3 in
        // a state is enough to withhold the message.
        std::vector<double> changes;    // of two states and four iteration variables
        const char* message;            // none: nothing stands out
    } cases[] = {{{1e-6, 1e-6, 5, 4, 1e-5, 0}, "iteration:pqThe convergence problems may"},
                 {{1e-6, 1e-6, 5, 4, 1e-2, 0}, nullptr},
                 {{1e-3, 1e-6, 5, 4, 1e-5, 0}, nullptr}};
    for (const auto& [changes, message] : cases) {
        RunOfModel run(pendulumModel());
        const std::vector<double> weights(6, 1);
        diagCorrectorReport(0.5, 6, weights.data(), changes.data(), 1, 1);
        EXPECT_EQ(run.messages.find("DAE solver"), std::string::npos) << "there are states only";
        simSetIterationNames(2, 4, 2, {"p", "q", "r", "s"}, {1, 1, 1, 1});
        diagCorrectorReport(0.5, 6, weights.data(), changes.data(), 1, 1);
        EXPECT_EQ(run.says("could not converge at time = 0.5."), message != nullptr);
        EXPECT_TRUE(run.says(message ? message : "")) << run.messages;
    }
}
