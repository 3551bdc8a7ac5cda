/*
 * Checks the solver for small linear systems: eliminate factorises a matrix stored column by
 * column, solveEliminated then turns the right side into the solution.
 */
#include "elimination.h"
#include <cmath>
#include <gtest/gtest.h>
#include <vector>

// 4x + z = 11, -y + z = 1 and 2x + 3y + z = 13.
TEST(Elimination, SolvesInTheGivenOrder) {
    std::vector<double> matrix{4, 0, 2, 0, -1, 3, 1, 1, 1}, b{11, 1, 13};
    ASSERT_TRUE(eliminate(matrix, 3));
    solveEliminated(matrix, b);
    EXPECT_DOUBLE_EQ(b[0], 2);
    EXPECT_DOUBLE_EQ(b[1], 2);
    EXPECT_DOUBLE_EQ(b[2], 3);
}

TEST(Elimination, RefusesPivotsThatAreTooSmall) {
    const std::vector<double> refused[] = {{4, 0, 2, 0, -1, 3, 1, 1, -2.5},    // singular
                                           {4, 0, 2, 0, 0, 3, 1, 1, 1},        // regular in another order
                                           {4, 0, 2, 0, NAN, 3, 1, 1, 1}};
    // Each matrix is copied since eliminate works in place. The first ends with a pivot of -2.5 -
    // 0.5 + 3 = 0.
    for (std::vector<double> matrix : refused) EXPECT_FALSE(eliminate(matrix, 3));
}
