#include "tables/table_1d.h"
#include "tables/table_queries.h"
#include "tables/table_values.h"
#include <cmath>

namespace {

enum { linear = 1, akima, constant, fritschButland, steffen };
enum { hold = 1, lastTwoPoints, periodic, none };

auto table1D(RealArray data, IntegerArray columns, int smoothness, int extrapolation) {
    return owned(table1DInit("NoName", "NoName", data, columns, smoothness, extrapolation, 0), table1DClose);
}
auto table1D(RealArray data, int smoothness, int extrapolation) {
    return table1D(data, IntegerVectorConstruct({2}), smoothness, extrapolation);
}
RealArray points() { return matrix(2, {0, 0, 1, 0, 2, 1, 4, 5, 5, 5, 6, 2}); }

TEST(Table1D, Smoothness) {
    const struct {
        int smoothness;
        double at1_5, at3, at5_5, slopeAt1_5, at7;
    } cases[] = {
        {linear, 1 / 2., 3, 7 / 2., 1, -1},
        {constant, 0, 1, 5, 0, -1},
        {akima, 19 / 48., 71 / 24., 313 / 80., 25 / 24., -5 / 2.},
        {fritschButland, 19 / 56., 93 / 28., 31 / 8., 33 / 28., -1},
        {steffen, 1 / 3., 10 / 3., 31 / 8., 7 / 6., -1},
    };
    for (const auto& c : cases) {
        const auto table = table1D(points(), c.smoothness, lastTwoPoints);
        const auto value = [&](double u) { return table1DValue(table.get(), 1, u); };
        EXPECT_NEAR(value(1.5), c.at1_5, 1e-12) << c.smoothness;
        EXPECT_NEAR(value(3), c.at3, 1e-12) << c.smoothness;
        EXPECT_NEAR(value(5.5), c.at5_5, 1e-12) << c.smoothness;
        EXPECT_NEAR(table1DDerValue(table.get(), 1, 1.5, 2), c.slopeAt1_5 * 2, 1e-12) << c.smoothness;
        EXPECT_NEAR(value(7), c.at7, 1e-12) << c.smoothness;
        EXPECT_EQ(value(6), 2) << c.smoothness;
        for (double u : {-1.3, 0.4, 1.7, 4.2, 5.1, 8.}) {
            if (c.smoothness == constant && u > 0 && u < 6) continue;
            const double difference = (value(u + 1e-5) - value(u - 1e-5)) / 2e-5;
            EXPECT_NEAR(table1DSlope(table.get(), 1, u), difference, 1e-8) << c.smoothness << " " << u;
        }
    }
}

TEST(Table1D, Extrapolation) {
    const struct {
        int extrapolation;
        double u, value, slope;
    } cases[] = {
        {hold, 7, 2, 0},           {hold, -1, 0, 0},
        {hold, INFINITY, 2, 0},    {lastTwoPoints, 8, -4, -3},
        {periodic, 7, 0, 1},       {periodic, 6, 2, -3},
        {periodic, 12, 2, -3},     {periodic, -6, 0, 0},
        {periodic, -0.5, 3.5, -3}, {periodic, 1e12 + 0.5, 5, 0},    // 4.5 in the table
    };
    for (const auto& c : cases) {
        const auto table = table1D(points(), linear, c.extrapolation);
        EXPECT_NEAR(table1DValue(table.get(), 1, c.u), c.value, 1e-12) << c.extrapolation << " " << c.u;
        EXPECT_NEAR(table1DSlope(table.get(), 1, c.u), c.slope, 1e-12) << c.extrapolation << " " << c.u;
    }
    const auto turning = table1D(points(), constant, periodic);
    EXPECT_TRUE(std::isnan(table1DValue(turning.get(), 1, INFINITY)));
    EXPECT_TRUE(std::isnan(table1DValue(turning.get(), 1, NAN)));

    const auto limited = table1D(points(), linear, none);
    EXPECT_EQ(errorOf([&] { table1DValue(limited.get(), 1, 7); }),
              "Extrapolation error: The value u (=7.000000) must be less or equal\n"
              "than the maximum abscissa value u_max (=6.000000) defined in the table.\n");
    EXPECT_EQ(errorOf([&] { table1DSlope(limited.get(), 1, -1); }),
              "Extrapolation error: The value u (=-1.000000) must be greater or equal\n"
              "than the minimum abscissa value u_min (=0.000000) defined in the table.\n");
    const auto strange = table1D(points(), 6, 5);
    EXPECT_EQ(errorOf([&] { table1DValue(strange.get(), 1, 7); }), "Unknown extrapolation kind\n");
    EXPECT_EQ(errorOf([&] { table1DValue(strange.get(), 1, 3); }), "Unknown smoothness kind\n");
}

TEST(Table1D, FewRowsAndSeveralColumns) {
    const auto two = table1D(matrix(2, {0, 0, 2, 1}), akima, hold);
    EXPECT_EQ(table1DValue(two.get(), 1, 0.5), 0.25);
    const auto one = table1D(matrix(2, {3, 7}), steffen, none);
    EXPECT_EQ(table1DValue(one.get(), 1, 99), 7);
    EXPECT_EQ(table1DSlope(one.get(), 1, 99), 0);

    // The columns of each other's table, and one of them twice
    const RealArray data = matrix(3, {0, 0, 5, 1, 1, 5, 2, 8, 6, 3, 27, 9});
    const auto several = table1D(data, IntegerVectorConstruct({3, 2, 3}), akima, hold);
    for (int output : {1, 2, 3}) {
        const auto single = table1D(data, IntegerVectorConstruct({output == 2 ? 2 : 3}), akima, hold);
        for (double u : {0.3, 1.6, 2.9})
            EXPECT_EQ(table1DValue(several.get(), output, u), table1DValue(single.get(), 1, u));
    }
    EXPECT_EQ(errorOf([&] { table1DValue(several.get(), 4, 1); }),
              "The column index 4 is out of range for table matrix \"NoName(4,3)\".\n");

    const auto noOutputs = table1D(data, IntegerAllocate({0}), linear, hold);
    EXPECT_EQ(table1DValue(noOutputs.get(), 1, 1), 0);
    EXPECT_EQ(table1DValue(nullptr, 1, 1), 0);
    EXPECT_EQ(table1DMaxAbscissa(several.get()), 3);
}

TEST(Table1D, TablesThatCannotBeUsed) {
    const struct {
        RealArray data;
        int column;
        const char *fileName, *tableName, *error;
    } cases[] = {
        {matrix(1, {0, 1}), 1, "", "",
         "Table matrix \"NoName(2,1)\" does not have appropriate dimensions for 1D-interpolation.\n"},
        {points(), 3, "", "", "The column index 3 is out of range for table matrix \"NoName(6,2)\".\n"},
        {points(), 0, "", " ", "The column index 0 is out of range for table matrix \" (6,2)\".\n"},
        {matrix(2, {0, 0, 1, 0, 1, 3}), 2, "", "",
         "The values of the first column of table \"NoName(3,2)\" are not strictly increasing because "
         "NoName(2,1) (=1.000000) >= NoName(3,1) (=1.000000).\n"},
        {points(), 2, "a.txt", "NoName",
         "The file name for a table (= \"a.txt\") is defined, but not the corresponding table name.\n"},
        {points(), 2, "NoName", "mine",
         "The table matrix \"mine\" was not found in the user\nsupplied function \"usertab\" on file "
         "\"usertab.c\".\n"},
        {points(), 2, "NoName", "TestTable_3", "1D-interpolation required for 2D-table \"TestTable_3\"\n"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(errorOf([&] {
                      table1DInit(c.fileName, c.tableName, c.data, IntegerVectorConstruct({c.column}), 1, 1,
                                  0);
                  }),
                  c.error);
    const auto own =
        owned(table1DInit(" ", "TestTable_2", {}, IntegerVectorConstruct({2, 3}), 1, 1, 0), table1DClose);
    EXPECT_EQ(table1DValue(own.get(), 2, 1.5), 0.75);
}

TEST(Table1D, HigherDerivatives) {
    const auto table = table1D(points(), akima, lastTwoPoints);
    const auto slope = [&](double u) { return table1DSlope(table.get(), 1, u); };
    for (double u : {0.5, 1.5, 3., 4.5, 5.5}) {
        EXPECT_NEAR(table1DSecondDerivative(table.get(), 1, u), (slope(u + 1e-4) - slope(u - 1e-4)) / 2e-4,
                    1e-8);
        EXPECT_NEAR(table1DThirdDerivative(table.get(), 1, u),
                    (slope(u + 0.1) - 2 * slope(u) + slope(u - 0.1)) / 0.01, 1e-8);
    }
    EXPECT_EQ(table1DSecondDerivative(table.get(), 1, -1), 0);
    EXPECT_EQ(table1DSecondDerivative(table.get(), 1, 7), table1DSecondDerivative(table.get(), 1, 6));
    EXPECT_EQ(table1DThirdDerivative(table.get(), 1, 7), table1DThirdDerivative(table.get(), 1, 5.5));
    EXPECT_EQ(table1DSecondDerivative(table1D(points(), linear, hold).get(), 1, 3), 0);

    int sizes[2];
    table1DSizes(table.get(), sizes);
    EXPECT_EQ(sizes[0] * 10 + sizes[1], 62);
    EXPECT_EQ(table1DAbscissaAt(table.get(), 4), 4);
    EXPECT_THROW(table1DAbscissaAt(table.get(), 7), ModelError);
}

}    // namespace
