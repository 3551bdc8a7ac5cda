#include "tables/table_2d.h"
#include "tables/table_queries.h"
#include "tables/table_values.h"
#include <cmath>

namespace {

enum { linear = 1, akima, constant, fritschButland, steffen };
enum { hold = 1, lastTwoPoints, periodic, none };

auto table2D(RealArray data, int smoothness, int extrapolation) {
    return owned(table2DInit("NoName", "NoName", data, smoothness, extrapolation, 0), table2DClose);
}

// The values of a function on a grid.
RealArray grid(std::vector<double> u1, std::vector<double> u2, auto function) {
    const RealArray data = RealAllocateMatrix(int(u1.size()) + 1, int(u2.size()) + 1);
    double* value = data.data;
    *value++ = NAN;    // nobody reads the corner
    for (double v : u2) *value++ = v;
    for (double u : u1) {
        *value++ = u;
        for (double v : u2) *value++ = function(u, v);
    }
    return data;
}
const std::vector<double> uneven1{-1, 0, 0.5, 3}, uneven2{0, 1, 3, 4, 7};

// Values and derivatives inside, beyond each edge and beyond a corner.
TEST(Table2D, ReproducesBilinearFunctions) {
    const auto plane = [](double u1, double u2) { return 2 + 3 * u1 - u2; };
    const auto product = [](double u1, double u2) { return u1 * u2; };
    for (int smoothness : {linear, akima}) {
        const auto flat = table2D(grid(uneven1, uneven2, plane), smoothness, lastTwoPoints);
        const auto twisted = table2D(grid(uneven1, uneven2, product), smoothness, lastTwoPoints);
        for (double u1 : {-2.5, -1., -0.3, 0.2, 2.9, 3., 5.})
            for (double u2 : {-1., 0., 0.4, 2.2, 6.5, 7., 9.}) {
                EXPECT_NEAR(table2DValue(flat.get(), u1, u2), plane(u1, u2), 1e-12);
                EXPECT_NEAR(table2DValue(twisted.get(), u1, u2), product(u1, u2), 1e-12);
                EXPECT_NEAR(table2DDerValue(twisted.get(), u1, u2, 2, 3), 2 * u2 + 3 * u1, 1e-12);
            }
    }
}

TEST(Table2D, AkimaSurface) {
    const std::vector<double> x{0, 1, 2, 4, 5, 6}, y{0, 0, 1, 5, 5, 2};
    const auto value = [&](double u) { return y[std::find(x.begin(), x.end(), u) - x.begin()] + 1; };
    const auto table = table2D(grid(x, x, [&](double u1, double u2) { return value(u1) * value(u2); }), akima,
                               lastTwoPoints);
    EXPECT_NEAR(table2DValue(table.get(), 1.25, 2.5), 3.3284912109375, 1e-12);
    for (double u1 : {-0.7, 0.3, 1.25, 3.3, 5.8, 6.4})
        for (double u2 : {-0.7, 0.6, 2.5, 4.4, 6.4}) {
            const auto at = [&](double h1, double h2) { return table2DValue(table.get(), u1 + h1, u2 + h2); };
            EXPECT_NEAR(table2DSlopeU1(table.get(), u1, u2), (at(1e-5, 0) - at(-1e-5, 0)) / 2e-5, 1e-7);
            EXPECT_NEAR(table2DSlopeU2(table.get(), u1, u2), (at(0, 1e-5) - at(0, -1e-5)) / 2e-5, 1e-7);
            const Partials partials = table2DPartials(*table, u1, u2);
            EXPECT_NEAR(partials.u11, (at(1e-3, 0) - 2 * at(0, 0) + at(-1e-3, 0)) / 1e-6, 1e-6);
            EXPECT_NEAR(partials.u22, (at(0, 1e-3) - 2 * at(0, 0) + at(0, -1e-3)) / 1e-6, 1e-6);
            EXPECT_NEAR(partials.u12,
                        (at(1e-3, 1e-3) - at(1e-3, -1e-3) - at(-1e-3, 1e-3) + at(-1e-3, -1e-3)) / 4e-6, 1e-4);
        }
}

TEST(Table2D, SmoothnessAndExtrapolation) {
    const RealArray data = matrix(3, {0, 1, 2, 0, 0, 10, 1, 20, 30});
    const struct {
        int smoothness, extrapolation;
        double u1, u2, value, slope1, slope2;
    } cases[] = {
        {linear, hold, 0.5, 1.5, 15, 20, 10},
        {linear, hold, 2, 1.5, 25, 0, 10},
        {linear, hold, 2, 3, 30, 0, 0},
        {linear, lastTwoPoints, 2, 1.5, 45, 20, 10},
        {akima, hold, 0.5, 1.5, 15, 20, 10},
        {constant, hold, 0.9, 1.9, 0, 0, 0},
        {constant, hold, 1, 1.9, 20, 0, 0},
        {constant, hold, 5, 7, 30, 0, 0},
        {constant, lastTwoPoints, 2, 1.5, 45, 20, 10},
        {linear, periodic, 1.5, 0.5, 15, 20, 10},
        {linear, periodic, -1e9, 1e9, 10, 20, 10},
    };
    for (const auto& c : cases) {
        const auto table = table2D(data, c.smoothness, c.extrapolation);
        const std::string which =
            std::to_string(c.smoothness) + " " + std::to_string(c.extrapolation) + " " + std::to_string(c.u1);
        EXPECT_NEAR(table2DValue(table.get(), c.u1, c.u2), c.value, 1e-12) << which;
        EXPECT_NEAR(table2DSlopeU1(table.get(), c.u1, c.u2), c.slope1, 1e-12) << which;
        EXPECT_NEAR(table2DSlopeU2(table.get(), c.u1, c.u2), c.slope2, 1e-12) << which;
    }
    const auto unfinished = table2D(data, steffen, hold);
    EXPECT_EQ(errorOf([&] { table2DValue(unfinished.get(), 0.5, 1.5); }),
              "Bivariate monotone C1 interpolation is not implemented\n");

    const auto limited = table2D(data, linear, none);
    const std::string tooLarge =
        "Extrapolation error: The value u1 (=2.000000) must be less or equal\n"
        "than the maximum abscissa value u_max[1] (=1.000000) defined in the table.\n";
    const std::string tooSmall =
        "Extrapolation error: The value u2 (=0.500000) must be greater or equal\n"
        "than the minimum abscissa value u_min[2] (=1.000000) defined in the table.\n";
    EXPECT_EQ(errorOf([&] { table2DValue(limited.get(), 2, 1.5); }), tooLarge);
    EXPECT_EQ(errorOf([&] { table2DSlopeU1(limited.get(), 0.5, 0.5); }), tooSmall);
    EXPECT_EQ(errorOf([&] { table2DValue(limited.get(), 2, 0.5); }), tooLarge + tooSmall);
}

// One abscissa in a direction: a curve over the other input.
TEST(Table2D, Curves) {
    const auto over2 = table2D(matrix(7, {0, 0, 1, 2, 4, 5, 6, 3, 0, 0, 1, 5, 5, 2}), akima, lastTwoPoints);
    const auto over1 = table2D(matrix(2, {0, 3, 0, 0, 1, 0, 2, 1, 4, 5, 5, 5, 6, 2}), akima, lastTwoPoints);
    for (const auto& [u, value] :
         {std::pair{1.5, 19 / 48.}, std::pair{3., 71 / 24.}, std::pair{7., -5 / 2.}}) {
        EXPECT_NEAR(table2DValue(over2.get(), 99, u), value, 1e-12);
        EXPECT_NEAR(table2DValue(over1.get(), u, 99), value, 1e-12);
    }
    EXPECT_NEAR(table2DDerValue(over2.get(), 0, 1.5, 7, 1), 25 / 24., 1e-12);
    EXPECT_NEAR(table2DDerValue(over1.get(), 1.5, 0, 1, 7), 25 / 24., 1e-12);

    const auto limited = table2D(matrix(3, {0, 1, 2, 5, 8, 9}), fritschButland, none);
    EXPECT_EQ(errorOf([&] { table2DValue(limited.get(), 0, 1.5); }),
              "Bivariate monotone C1 interpolation is not implemented\n");
    const auto single = table2D(matrix(2, {0, 1, 2, 5}), fritschButland, none);
    EXPECT_EQ(table2DValue(single.get(), 99, 99), 5);
    EXPECT_EQ(table2DSlopeU1(single.get(), 99, 99), 0);

    double limits[2];
    table2DMaxAbscissa(over2.get(), limits);
    EXPECT_EQ(limits[0], 3);
    EXPECT_EQ(limits[1], 6);
}

TEST(Table2D, TablesThatCannotBeUsed) {
    const struct {
        RealArray data;
        const char* error;
    } cases[] = {
        {matrix(3, {0, 1, 2}),
         "Table matrix \"NoName(1,3)\" does not have appropriate dimensions for 2D-interpolation.\n"},
        {matrix(2, {0, 1, 5, 0, 4, 0}),
         "The values of the first column of table \"NoName(3,2)\" are not strictly increasing because "
         "NoName(2,1) (=5.000000) >= NoName(3,1) (=4.000000).\n"},
        {matrix(3, {0, 1, 1, 5, 0, 4}),
         "The values of the first row of table \"NoName(2,3)\" are not strictly increasing because "
         "NoName(1,2) (=1.000000) >= NoName(1,3) (=1.000000).\n"},
    };
    for (const auto& c : cases) EXPECT_EQ(errorOf([&] { table2D(c.data, linear, hold); }), c.error);
}

}    // namespace
