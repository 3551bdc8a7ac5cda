#include "dsblock/model_under_test.h"
#include <gtest/gtest.h>

using Values = std::vector<double>;

TEST(BlockCalls, Ball) {
    ModelUnderTest ball(ballModel);
    ASSERT_EQ(ball.setUp(), 0);
    ASSERT_EQ(ball.start(), 0);
    EXPECT_EQ(ball.runs, 2);
    EXPECT_EQ(ball.TEVENT, 1e100);
    EXPECT_EQ(ball.HCROSS, (std::vector{1, -1}));
    EXPECT_EQ(ball.values(blockP), (Values{2.4525, 0.25, 0}));

    // What was computed at a point is not computed again.
    ball.runs = 0;
    ball.X = {0.5, -2};
    blockVectors().F = {7, 7};
    EXPECT_EQ(ball.values(blockG), Values{0.5});
    EXPECT_EQ(blockVectors().F, (Values{7, 7}));
    EXPECT_EQ(ball.values(blockF, 0, false), (Values{-2, -9.81}));
    EXPECT_EQ(ball.values(blockG, 0, false), Values{0.5});
    EXPECT_EQ(ball.values(blockF, 0, false), (Values{-2, -9.81}));
    EXPECT_EQ(ball.runs, 2);

    // Crossing functions show an event; it happens in blockV.
    const auto expectCrossings = [&](const Values& Z, double expected) {
        ASSERT_EQ(Z.size(), 2);
        for (const double z : Z) EXPECT_DOUBLE_EQ(z, expected);
    };
    ball.X = {-1e-9, -3};
    expectCrossings(ball.values(blockH), -9.999999e-10);
    EXPECT_EQ(ball.X[1], -3);
    EXPECT_EQ(ball.event(), EventOutcome::restart);
    EXPECT_DOUBLE_EQ(ball.X[1], 2.4);
    EXPECT_EQ(blockVectors().W[2], 1);
    expectCrossings(blockVectors().Z, -1.1e-9);
    EXPECT_EQ(ball.event(), EventOutcome::noRestart);
    EXPECT_DOUBLE_EQ(ball.X[1], 2.4);

    ball.X[0] = 1e-9;
    expectCrossings(ball.values(blockH), 9e-10);
    EXPECT_EQ(ball.event(), EventOutcome::restart);
    EXPECT_DOUBLE_EQ(ball.X[1], 2.4);
    expectCrossings(blockVectors().Z, 1.1e-9);
}
