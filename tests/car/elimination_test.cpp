#include "elimination.h"
#include <cmath>
#include <gtest/gtest.h>
#include <vector>

// Each equation gives another unknown: -y + z = 1, 4x = 8 and 2x + 3y + z = 12.
static const std::vector<Pivot> order{{1, 0}, {0, 1}, {2, 2}};

TEST(Elimination, SolvesInTheGivenOrder) {
    const std::vector<double> columns{0, 4, 2, -1, 0, 3, 1, 0, 1};
    std::vector<double> factors(9), b{1, 8, 12}, x(3);
    ASSERT_TRUE(eliminate(order, columns, factors));
    solveEliminated(order, factors, b, x);
    EXPECT_DOUBLE_EQ(x[0], 2);
    EXPECT_DOUBLE_EQ(x[1], 1.75);
    EXPECT_DOUBLE_EQ(x[2], 2.75);
}

TEST(Elimination, RefusesPivotsThatAreTooSmall) {
    std::vector<double> factors(9);
    EXPECT_FALSE(eliminate(order, std::vector<double>{0, 4, 2, -1, 0, 3, 1, 0, -3}, factors));    // singular
    EXPECT_FALSE(eliminate(order, std::vector<double>{0, 0, 2, -1, 0, 3, 1, 0, 1}, factors));
    EXPECT_FALSE(eliminate(order, std::vector<double>{0, NAN, 2, -1, 0, 3, 1, 0, 1}, factors));
}
