/*
 * Checks how the diagnostics tell that an expression nearly crossed zero or that a time event was
 * close. Searches sets up a pendulum run and hands pairs of values to diagSearched(); the verdict
 * is then read from the event log of its instance, where a mark is 1 for a near miss, -1 for a
 * crossing and 0 for neither. The last test turns the diagnostics on in the middle of real runs.
 */
#include "diagnostics/crossing_diagnostics.h"
#include "matrixfile/fixtures.h"
#include "models/models.h"
#include "simulation/run_of_model.h"
#include <gtest/gtest.h>

namespace {

// Searches for events in a run from 0 to 1: what is near lies less than 0.025 ahead.
struct Searches : RunOfModel {
    EventLog& log = instance.eventLog;

    explicit Searches(int method) : RunOfModel(pendulumModel()) {
        run.DT = 0.1;
        run.core.method = method;
        run.core.NG = 1;
    }
    void search(double T0, double G0, double T1, double G1, bool found) {
        const int mark = G0 * G1 < 0;
        diagSearched(T0, &G0, T1, &G1, &mark, found);
    }
};

}    // namespace

TEST(CrossingDiagnostics, MarkNearMisses) {
    // Rows one, four and six end with the same 0.05 and just the first is marked: a small last
    // value alone makes no near miss.
    const struct {
        double first, second, last;    // values at 0, 0.1 and 0.11
        int mark;
    } cases[] = {{1, 0.1, 0.05, 1}, {-1, -0.1, -0.05, 1}, {1, 0.1, -0.05, -1}, {1, 0.5, 0.05, 0},
                 {1, 0.1, 0.2, 0},  {0.1, 0.1, 0.05, 0},  {1, 0.15, 0.12, 0},  {-1, -0.5, -0.05, 0}};
    for (const auto& [first, second, last, mark] : cases) {
        Searches run(8);
        run.search(0, first, 0.1, second, false);
        EXPECT_TRUE(run.log.marks.empty());
        run.search(0.1, second, 0.11, last, true);
        ASSERT_EQ(run.log.marks.size(), 1u);
        EXPECT_EQ(run.log.marks[0], mark) << first << ' ' << second << ' ' << last;
        EXPECT_EQ(run.log.nearValues[0], mark == 1 ? last : 0);
        EXPECT_EQ(run.log.nearFound, mark == 1);
    }
}

// With fixed steps the line goes through the ends of the last one.
TEST(CrossingDiagnostics, KnowFixedSteps) {
    Searches run(11);
    // The line falls by 0.95 in 0.1, so from 0.05 it would reach zero 0.0053 later, within 0.025.
    // In the last search it would take another 0.9.
    run.search(0, 1, 0.1, 0.05, true);
    EXPECT_EQ(run.log.marks[0], 1);
    run.search(0, 1, 0.01, 0.08, true);
    EXPECT_EQ(run.log.marks[0], 1);
    run.search(0.1, 1, 0.2, 0.9, true);
    EXPECT_EQ(run.log.marks[0], 0);
}

TEST(CrossingDiagnostics, MeasureTheWayToTimeEvents) {
    Searches run(8);
    run.run.timeEventPending = run.run.inputEventPending = true;
    run.run.nextTimeEvent = 0.51;
    run.run.nextInputEvent = 0.6;
    EXPECT_TRUE(diagNearEvent(0.5));
    // 0.51 - 0.5 = 0.01 is near; the input event is 0.1 ahead, too far, and gets -1.
    EXPECT_NEAR(run.log.timeEventDistance, 0.01, 1e-15);
    EXPECT_EQ(run.log.inputEventDistance, -1);
    run.log.nearFound = false;
    run.experiment.StopTime = -1;    // nothing is near in a run that cannot begin
    EXPECT_FALSE(diagNearEvent(0.5));
}

// Switched on while the run goes on, as from its menu.
TEST(CrossingDiagnostics, FollowARun) {
    for (const int method : {4, 8, 11}) {
        RunOfModel ball(ballModel);
        ball.experiment.Algorithm = method;
        ball.experiment.MaxFixedStep = 0.01;
        ASSERT_TRUE(ball.prepare());
        ball.run.callbacks.keepStepValues = {};
        bool isOn = false;
        blockCallbacks().interruptGate = [&] {
            if (isOn || ball.run.core.T < 0.2) return;
            isOn = true;
            simIUSER().trace |= Trace::events;
            diagWatchRun();
        };
        ASSERT_EQ(ball.goOn(), RunStatus::ended);
        std::fflush(ball.instance.eventLog.file.get());
        EXPECT_NE(content("eventlog.txt").find(";;;;;;;h < 0;"), std::string::npos)
            << method << content("eventlog.txt");
        // The callback refers to ball and isOn, which end with this pass, so it must go before
        // them.
        blockCallbacks().interruptGate = {};
    }
}
