/*
 * Checks what the driver says about a run: warnings about frequent events, the list of states
 * after a failure, the refusal of a solver setup, and the result file left by a failed start. The
 * cases build a RunOfModel, change its counters or settings, call the reporting function and
 * search the messages it collected.
 */
#include "driver/report.h"
#include "matrixfile/fixtures.h"
#include "models/models.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>

// What a run says that took 100 steps.
static std::string reportWith(int RunCounters::*events, int count, int steps = 100) {
    RunOfModel run(pendulumModel());
    // The steps are spread over two counters: 90 accepted here and the 10 below make the 100 that
    // the report has to add up.
    run.run.counters = {.nAccepted = steps - 10};
    run.run.core.intControl.steps = 10;    // since the last start of the integrator
    run.run.counters.*events = count;
    simReport(Report::success);
    return run.messages;
}
static bool warns(const std::string& report) { return report.find("WARNING") != std::string::npos; }

TEST(Report, WarnsOfManyEvents) {
    const struct {
        int RunCounters::*events;
        int usual;
        const char* warning;
    } cases[] = {{&RunCounters::nStateEvents, 10, "many state events"},
                 {&RunCounters::nTimeEvents, 9, "many time events"},
                 {&RunCounters::nInputEvents, 9, "many input events"}};
    for (const auto& [events, usual, warning] : cases) {
        // The limit is sharp: for 100 steps 10 state events pass and 11 warn, while for the other
        // two kinds 9 pass and 10 warn.
        EXPECT_FALSE(warns(reportWith(events, usual))) << warning;
        EXPECT_NE(reportWith(events, usual + 1).find(warning), std::string::npos) << warning;
        EXPECT_FALSE(warns(reportWith(events, 20, 20))) << "so few steps say nothing";
    }
}

TEST(Report, ListsTheStatesAfterAFailure) {
    RunOfModel run(pendulumModel());
    ASSERT_EQ(run.simulate(), RunStatus::ended);
    const std::string list = "States and derivatives:\nrod.phi=";
    simReport(Report::probe);
    EXPECT_FALSE(run.says(list));
    simReport(Report::failure);
    EXPECT_TRUE(run.says("Integration terminated before reaching \"StopTime\" at T = 1\n" + list));

    // The list from the first failure is still in the messages and would be found again.
    run.messages.clear();
    simIUSER().trace |= Trace::quiet;
    simReport(Report::failure);
    EXPECT_FALSE(run.says(list));
}

TEST(Report, NoDaeWithAnalyticJacobian) {
    RunOfModel run(stiffModel);
    EXPECT_EQ(simSolverSetup(), 0);
    EXPECT_EQ(run.messages, "");
    run.run.modelType = 1;
    EXPECT_EQ(simSolverSetup(), 1);
    EXPECT_TRUE(run.says("Analytic Jacobians are not supported"));
}

TEST(Report, AFailedStartLeavesItsValues) {
    RunOfModel run(pendulumModel());
    EXPECT_EQ(simFailurePoint("dsres.mat", false), 0);
    // The file holds a single point, at time 0, with the pendulum's start angle 1.5 in it.
    EXPECT_EQ(python("data = scipy.io.loadmat('dsres.mat', variable_names=['data_2'])['data_2']\n"
                     "print(data.shape[1], data[0, 0], 1.5 in data)"),
              "1 0.0 True\n");
}
