/*
 * Checks how a running simulation is steered through small files in the working directory. Polling
 * looks for "stop." and "request.", hands request lines to the command interpreter or a callback,
 * and writes "status."; the end of a run leaves "success." or "failure.". The tests share
 * ControlledRun, which gives direct access to the control state and to the arrays that commands
 * change.
 */
#include "driver/run_control.h"
#include "matrixfile/fixtures.h"
#include "models/models.h"
#include "simulation/run_of_model.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace {

struct ControlledRun : RunOfModel {
    RunControl& control = instance.runControl;
    double time = 0, *X = run.row.X(), *DP = blockVectors().DP.data(), *W = run.row.W();

    ControlledRun() : RunOfModel(pendulumModel()) { instance.results.resultStarted = true; }
    int poll(int times) {
        int result = 0;
        while (times--) result = runctlPoll(0.5);
        return result;
    }
    // Moves the time of the last look into the past, so that a test need not wait.
    void letASecondPass() { control.lastPoll -= 1000; }
    void apply(const std::string& commands) { runctlApplyCommands(commands, &time, X, DP, W); }
};

}    // namespace

TEST(RunControl, LooksAtFilesOnceASecondAtATenthPoint) {
    ControlledRun run;
    store("stop.", "");
    EXPECT_EQ(run.poll(10), 0);    // in the first second
    run.letASecondPass();
    // Both conditions must hold. The first ten polls fail for time; after that nine more pass
    // without a look, and only the next, the twentieth in all, finds "stop." and removes it.
    EXPECT_EQ(run.poll(9), 0);
    EXPECT_FALSE(std::filesystem::exists("status."));
    EXPECT_EQ(run.poll(1), 1);
    EXPECT_FALSE(std::filesystem::exists("stop."));
    EXPECT_EQ(content("status."), "Simulating: Time= 0.5       \n\n");
}

TEST(RunControl, LeavesASeriesOfRunsAndRunsInStepWithAClockAlone) {
    for (const bool multiRun : {true, false}) {
        ControlledRun run;
        run.control.multiRun = multiRun;
        // Just one of the two reasons holds in each round, so each must be enough by itself to
        // leave "stop." alone.
        simIUSER().fixedStep = !multiRun;
        run.run.fixedStepRate = 100;
        store("stop.", "");
        run.poll(1);
        run.letASecondPass();
        // With the poll above these are 21, enough to pass a tenth point after the second is over.
        EXPECT_EQ(run.poll(20), 0);
        EXPECT_TRUE(std::filesystem::exists("stop."));
    }
}

TEST(RunControl, ObeysTheWholeWordStopOnly) {
    // A request stops the run when one of its lines is exactly "Stop", with or without a line end;
    // a trailing blank or a small letter spoils it.
    const std::pair<const char*, int> requests[] = {
        {"Stop", 1}, {"a line\nStop\n", 1}, {"Stop \n", 0}, {"stop", 0}, {"", 0}};
    for (const auto& [text, stops] : requests) {
        ControlledRun run;
        // With this set the very first poll looks at the files, without waiting for a second or a
        // tenth point.
        run.control.continuous = true;
        store("request.", text);
        EXPECT_EQ(run.poll(1), stops) << text;
        EXPECT_TRUE(std::filesystem::is_empty(".") || std::filesystem::exists("status."));
        EXPECT_FALSE(std::filesystem::exists("request."));
        EXPECT_FALSE(std::filesystem::exists("request.bak"));
    }
}

TEST(RunControl, HandsLinesOn) {
    ControlledRun run;
    std::vector<std::string> lines;
    runctlSetLineCallback([&](const std::string& line, const double* time, double*, double* DP, double*) {
        lines.push_back(line);
        EXPECT_EQ(time, &run.time);
        EXPECT_EQ(DP, run.DP);
    });
    store("request.", "one\n\ntwo");
    EXPECT_FALSE(runctlCheckRequest(&run.time, run.X, run.DP, run.W));
    // The callback refers to variables of this test and must be gone before they are.
    runctlSetLineCallback({});
    EXPECT_EQ(lines, (std::vector<std::string>{"one", "", "two"}));
}

TEST(RunControl, SetsValuesByName) {
    ControlledRun run;
    // Only numbers followed by l count, so "set 8 g 3" leaves g at 1.62. The commands numbered 99l
    // fail for an unknown name, a value that is no number, and Time, which cannot be set. The
    // status then shows 7l, the highest number that succeeded, although 6l came later.
    run.apply("set 7l g 1.62;set 8 g 3; set 6l rod.phi 0.25 ;set 99l rod.no 1;set 99l g x;"
              "set 99l Time 3");
    EXPECT_EQ(run.run.row.time(), 0);
    EXPECT_EQ(run.DP[0], 1.62);
    EXPECT_EQ(run.X[0], 0.25);
    EXPECT_EQ(simIUSER().restartCounter, 1);
    run.poll(1);
    EXPECT_EQ(content("status."), "7l Simulating: Time= 0.5       \n\n");
}

TEST(RunControl, OnlyCommandsMakeItWatchful) {
    // A well-formed set command counts even if its name is unknown, as "set 1l no 1" shows; a
    // missing l or a bad number does not.
    const std::pair<const char*, bool> texts[] = {{"tscale_=2", true},   {"realtime_=1", true},
                                                  {"set 1l no 1", true}, {"tscale_=x", false},
                                                  {"set 1 g 1", false},  {"", false}};
    for (const auto& [text, watches] : texts) {
        ControlledRun run;
        run.apply(text);
        EXPECT_EQ(run.control.continuous, watches) << text;
        EXPECT_EQ(run.DP[0], 9.81);
    }
}

TEST(RunControl, TellsHowTheRunEnded) {
    ControlledRun run;
    runctlFinalStatus(true);
    EXPECT_EQ(content("success."), "Finished\n\n");
    // The later verdict replaces the earlier one: "success." has to vanish, or both files would
    // stand side by side.
    runctlFinalStatus(false);
    EXPECT_EQ(content("failure."), "Failed\n\n");
    EXPECT_EQ(content("status."), "Failed\n\n");
    EXPECT_FALSE(std::filesystem::exists("success."));
    runctlBegin();
    EXPECT_EQ(content("status."), "");
    EXPECT_FALSE(std::filesystem::exists("success.") || std::filesystem::exists("failure."));
}
