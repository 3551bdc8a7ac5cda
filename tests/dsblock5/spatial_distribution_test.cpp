/*
 * Sends jumps and waves through a distribution of length 1, kept in a single delay buffer, and
 * checks what leaves it. The fixture has to fill the buffer before the first step. A step then
 * offers the same value at both ends and moves the position x, downwards with positive set and
 * upwards without.
 */
#include "dsblock5/delay.h"
#include "dsblock5/spatial_distribution.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {

struct Pipe : testing::Test {
    std::vector<DelayBuffer> buffers{1};
    double out0 = 0, out1 = 0;

    void fill(int size, double value) {
        delayAllocate(buffers, size);
        spatialDistributionInit(buffers, 0, size, 0, value);
    }
    double leaves(double x, double in, bool positive = true) {
        spatialDistributionStep(buffers, in, in, x, positive, 0, out0, out1, 1);
        return out0;
    }
};

TEST_F(Pipe, AJumpArrivesAtTheOtherEnd) {
    fill(1000, 0);
    for (double x : {0., -0.1, -0.2, -0.3}) EXPECT_EQ(leaves(x, 0), 0);
    EXPECT_EQ(leaves(-0.3, 1), 0);    // an event
    EXPECT_EQ(out1, 1);
    // The jump came in at -0.3 and has a length of 1 to travel, so it is due at -1.3.
    for (double x : {-0.5, -0.9, -1.2, -1.2999}) EXPECT_EQ(leaves(x, 1), 0) << x;
    EXPECT_EQ(leaves(-1.3001, 1), 1);
}

TEST_F(Pipe, SmallStepsSpreadAJump) {
    const int size = 1000;
    fill(size, 0);
    for (int i = 0; i <= 200'000; i++) {
        const double x = -1e-5 * i;
        if (i == 30'000) leaves(x, 0);    // an event
        const double value = leaves(x, i >= 30'000), late = -1.3 - x;
        if (late < 0) {
            ASSERT_EQ(value, 0) << x;
        }
        if (late > 2.8 / size + 1e-5) {
            ASSERT_EQ(value, 1) << x;
        }
    }
}

TEST_F(Pipe, ATransportedWaveBothWays) {
    fill(1000, 0);
    const auto wave = [](double x) { return std::sin(5 * x); };
    for (int i = 0; i <= 3000; i++) {
        const double x = -1e-3 * i;
        // It goes half a step too far with a value of 99, which would spoil the wave if it stayed
        // in the buffer.
        leaves(x - 5e-4, 99);    // a step that is taken back
        const double value = leaves(x, wave(x));
        if (i > 1010) {
            ASSERT_NEAR(value, wave(x + 1), 2e-3) << x;
        }
    }
    // The flow turns: what came in last leaves first.
    for (int i = 3000; i > 2000; i--) {
        const double x = -1e-3 * i;
        ASSERT_NEAR(leaves(x, 7, false), wave(x), 2e-3) << x;
    }
    // The flow turned at -3. After a rise of 1 the old wave has left, and the 7 follows it.
    for (int i = 2000; i > 1990; i--) leaves(-1e-3 * i, 7, false);
    EXPECT_EQ(out0, 7);
}

TEST_F(Pipe, MoreEventsThanPoints) {
    fill(100, 0);
    for (int i = 0; i < 10'000; i++) {
        leaves(-1e-4 * i, 1);
        leaves(-1e-4 * i, 0);
        ASSERT_TRUE(out0 >= 0 && out0 <= 1) << i;
    }
}

}    // namespace
