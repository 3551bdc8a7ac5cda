/*
 * Feeds delays with known signals and compares what comes out later, for continuous values, for
 * discrete ones that report a crossing, and for discrete ones that announce a time event. A call
 * both stores the present value and returns the delayed one, so the order of calls in a test is
 * its history, and going back in time overwrites what was stored after that time. Errors arrive as
 * ModelError, whose text errorOf returns.
 */
#include "dsblock5/delay.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/model_error.h"
#include <array>
#include <cmath>
#include <cstdlib>
#include <gtest/gtest.h>

namespace {

struct Delays : testing::Test {
    // Two buffers: the continuous and timed delays here use number 1, DiscreteDelay uses number 0.
    std::vector<DelayBuffer> buffers{2};
    void allocate(int size) { ASSERT_EQ(delayAllocate(buffers, size), 0); }
    double delayed(double time, double value, double delayTime) {
        return delayContinuous(buffers, 1, delayTime, 2, time, value, "delay(u, T, 2)");
    }
};

// Gives an empty text if the action runs through; exceptions of other types are passed on.
std::string errorOf(auto action) {
    try {
        action();
    } catch (const ModelError& error) {
        return error.text;
    }
    return "";
}

TEST_F(Delays, ParabolaAndAStepTakenBack) {
    allocate(100);
    // Values between stored points are interpolated linearly: at t = 2 the time 0.5 lies between 0
    // and 1, which gives 0.5 and not 0.25. At t = 4 the time 2.5 lies between 4 and 9, which gives
    // 6.5. Before the first point its value 0 holds.
    const double expected[] = {0, 0, 0.5, 2.5, 6.5};
    for (int t = 0; t < 5; t++) EXPECT_EQ(delayed(t, t * t, 1.5), expected[t]) << t;
    EXPECT_EQ(delayed(3.5, 3.5 * 3.5, 1.5), 4);
    EXPECT_EQ(delayed(3.5, 7, 0), 7);
    // The time 3.75 lies halfway between 7 at 3.5 and 9 at 4. The 8 shows that the second call at
    // 3.5 has replaced 12.25, and that the earlier 16 at 4 is gone.
    EXPECT_EQ(delayed(4, 9, 0.25), 8);
}

// However many steps the delay spans, also when steps are taken back.
TEST_F(Delays, AFullRingStaysPrecise) {
    // The smallest step with the longest delay spans 200000 steps, far more than the 200 places of
    // the buffer, so it cannot keep every point.
    for (const double step : {0.01, 1e-3, 1e-4, 1e-5})
        for (const double delayTime : {0.3, 1., 2.})
            for (const int ahead : {0, 2, 40}) {
                allocate(200);
                double worst = 0;
                for (int i = 0; i < 6 / step; i++) {
                    const double t = i * step;
                    // Every 50 steps the run goes ahead with the wrong value 99 and then returns
                    // to t. A 99 that stayed in the buffer would exceed the tolerance by far.
                    for (int k = 1; k <= ahead && i % 50 == 0; k++) delayed(t + k * step, 99, delayTime);
                    const double value = delayed(t, std::sin(t), delayTime);
                    worst = std::max(worst, std::fabs(value - std::sin(std::max(t - delayTime, 0.))));
                }
                EXPECT_LT(worst, 2e-4) << step << " " << delayTime << " " << ahead;
            }
}

// Whoever makes a delay longer during a run gets the oldest value that is left, and the run goes on.
TEST_F(Delays, ALongerDelayThanBefore) {
    allocate(200);
    // The value equals the time, so a result reads directly as the time it was taken from.
    const auto ramp = [&](int i, double delayTime) {
        return delayContinuous(buffers, 1, delayTime, delayTime, i * 0.01, i * 0.01, "");
    };
    for (int i = 0; i < 1000; i++) ramp(i, 0.5);
    // A delay of 5 asks for time 5, but the buffer was filled for a delay of 0.5, and its oldest
    // point lies somewhere from 8 to 9.
    EXPECT_NEAR(ramp(1000, 5), 8.5, 0.5);
    for (int i = 1001; i < 2000; i++) ramp(i, 5);
    // By now the history reaches back far enough again: 20 - 5 = 15.
    EXPECT_NEAR(ramp(2000, 5), 15, 1e-9);
}

TEST_F(Delays, AHistoryThatIsKnown) {
    allocate(10);
    for (const double start : {3.0, -2.0}) {
        // The three values are spread evenly over the 2 s before start: 4 at start - 2, 5 at start
        // - 1 and 7 at start. A call at start + 0.5 with delay 2 therefore gives 4.5. The second
        // start lies before the first, so the old history has to be dropped here.
        delayInit(buffers, 1, 2, start, std::array{4.0, 5.0, 7.0});
        EXPECT_EQ(delayed(start, 7, 2), 4);
        EXPECT_EQ(delayed(start + 0.5, 100, 2), 4.5);
        EXPECT_EQ(delayed(start + 1.5, 200, 2), 6);
        EXPECT_EQ(delayed(start + 0.25, 8, 1), 5.5);    // a step taken back
        EXPECT_EQ(delayed(start + 2, 9, 2), 7);
    }
}

TEST_F(Delays, Refusals) {
    allocate(10);
    // A delay slightly above the maximum of 2 is tolerated; 2.1 is not.
    EXPECT_EQ(delayed(0, 5, 2.00002), 5);
    EXPECT_EQ(errorOf([&] { delayed(1, 5, 2.1); }),
              "Delay time 2.1 exceeded maximum delay time 2 in \"delay(u, T, 2)\"\n");
    EXPECT_EQ(errorOf([&] { delayed(-2e6, 5, 1); }),
              "Extrapolation to past occured in Delay-Block No. 1: \n"
              "Buffersize(=10) too small or DelayTime(=1 sec) too big\nfor chosen simulation settings\n"
              "You might increase the double Buffersize=... in qarela/source/dsblock5");
    EXPECT_EQ(delayed(0, 6, 0), 6);    // goes on after an error
}

struct DiscreteDelay : Delays {
    double crossing = 0, pair[2] = {};
    int changed = 0;
    double event(double time, double value, int store = 1) {
        changed = 0;
        return delayDiscreteEvent(buffers, value, 0.5, 0, time, store, crossing, pair, changed);
    }
};

TEST_F(DiscreteDelay, ChangesArriveAsEvents) {
    allocate(20);
    EXPECT_EQ(event(0, 1), 1);
    EXPECT_EQ(pair[0], -1e6);
    EXPECT_EQ(pair[1], 1);

    // The change at time 2 is due at 2.5, and pair[1] holds the time left: 2.5 - 2 = 0.5, later
    // 2.5 - 2.625 = -0.125. The call with store 0 still returns the old value although the change
    // is overdue.
    EXPECT_EQ(event(2, 3), 1);
    EXPECT_DOUBLE_EQ(pair[1], 0.5);
    EXPECT_EQ(changed, 0);
    EXPECT_EQ(event(2.625, 3, 0), 1);    // no event yet
    EXPECT_NEAR(pair[1], -0.125, 1e-15);

    EXPECT_EQ(event(2.5, 3), 3);
    EXPECT_EQ(changed, 1);
    EXPECT_EQ(crossing, 0);
    EXPECT_EQ(event(2.25, 3), 1);    // back again
    EXPECT_EQ(changed, 1);
}

TEST_F(DiscreteDelay, TooManyChanges) {
    allocate(10);
    for (int i = 0; i < 100; i++) event(i, 7);    // equal values take no room
    EXPECT_EQ(event(100, 7), 7);
    std::string error;
    // Counts the calls that succeed, since a throw skips the increment. The values 0 to 8 go
    // through and 9 fails. They lie within 0.1 s, less than the delay of 0.5, so none of them has
    // been delivered yet.
    int changes = 0;
    while (error.empty()) error = errorOf([&] { event(100 + 0.01 * changes, changes), changes++; });
    EXPECT_EQ(changes, 9);
    EXPECT_EQ(error, "Extrapolation to past occured in Delay-Block No. 0: \n"
                     "Buffersize(=10) too small or too many changes for discrete variable\n"
                     "for chosen simulation settings\n"
                     "You might increase the double Buffersize=... in qarela/source/dsblock5");
}

// A call of the model with the words that delays use.
struct Call {
    // The order of the members matters: call refers to the three above it, and running is made
    // from call.
    ModelInstance instance;
    Duser DUSER{.nextTimeEvent = 1e100};
    Iuser IUSER;
    ModelCallArguments call{.DUSER = &DUSER, .IUSER = &IUSER, .instance = instance};
    RunningCall running{call};
};

TEST_F(Delays, ATimeEventAtEachChange) {
    allocate(20);
    Call call;
    const double delayTime = 0.1;
    const auto event = [&](double time, double value, int& hasNext) {
        call.instance.modelTime = time;
        // Put back before the call, so that an event announced earlier cannot pass for a new one.
        call.DUSER.nextTimeEvent = 1e100;
        hasNext = 0;
        return delayDiscreteTimed(buffers, value, delayTime, 1, time, 1, hasNext);
    };
    int hasNext;
    EXPECT_EQ(event(0, 1, hasNext), 1);
    EXPECT_EQ(hasNext, 0);
    // Changes at times whose sums with the delay are rounded.
    double previous = 1;
    for (double time = 0.3; time < 10; time += 0.3) {
        EXPECT_EQ(event(time, time, hasNext), previous);
        EXPECT_EQ(hasNext, 1);
        const double next = call.DUSER.nextTimeEvent;
        EXPECT_DOUBLE_EQ(next, time + delayTime);
        // Uses the announced time itself: the change must be due at exactly that number, even
        // where next - delayTime is rounded to slightly less than time. For the change at 0.3, the
        // call at about 0.4 returns 0.3.
        EXPECT_EQ(event(next, time, hasNext), time);
        EXPECT_EQ(hasNext, 0);
        previous = time;
    }
}

TEST_F(Delays, NoLinearizationUnlessSomebodyInsists) {
    allocate(20);
    Call call;
    call.IUSER.perturbed = 2;
    const std::string error = errorOf([&] { delayed(0, 1, 1); });
    EXPECT_TRUE(error.starts_with("A model using delay is linearized; the results would not be correct.\n"));
    // The refusal above is not remembered, so the variable still takes effect when set after it.
    setenv("ZYR_ENABLE_DELAY_LIN", "1", 1);
    EXPECT_EQ(delayed(0, 1, 1), 1);
    unsetenv("ZYR_ENABLE_DELAY_LIN");
    EXPECT_EQ(delayed(0, 1, 1), 1);    // asked once
}

TEST_F(Delays, NoMemory) {
    // A failed allocation leaves both buffers empty.
    EXPECT_EQ(delayAllocate(buffers, -1), 1);
    for (const DelayBuffer& buffer : buffers) EXPECT_EQ(buffer.size(), 0);
}

}    // namespace
