/*
 * Checks reading curves and surfaces from numbered table slots, and the search for the input that
 * belongs to a value. Each test first creates its table and then refers to it by slot number
 * alone, so a slot keeps its table from one test to the next unless it is recreated. Expected
 * values follow from linear interpolation or from holding the last point.
 */
#include "functions/tables.h"
#include "functions/values.h"
#include "matrixop/integer_arrays.h"
#include "matrixop/real_arrays.h"
#include "solvers/captured_messages.h"

static constexpr int linear = 1, constant = 3;                  // smoothness
static constexpr int lastTwoPoints = 2, noExtrapolation = 4;    // extrapolation

class TableFunctions : public testing::Test {
protected:
    static constexpr int table = 3, surface = 4;    // their slots

    // The points are pairs of input and value, row by row, so half their number is the number of
    // rows. By default an earlier table in the slot is replaced.
    static void createCurve(std::initializer_list<double> points, int smoothness = linear,
                            int extrapolation = lastTwoPoints, bool recreate = true) {
        const RealArray data = RealVectorConstruct(points);
        ExternalCombiTable1D("NoName", "NoName", RealView(data.data, {int(points.size()) / 2, 2}),
                             IntegerVectorConstruct({2}), smoothness, extrapolation, true, table, recreate);
    }
    void TearDown() override { ResetMarks(); }
};

TEST_F(TableFunctions, ReadCurves) {
    createCurve({1, 10, 2, 20, 4, 80});
    // Halfway between (2, 20) and (4, 80).
    EXPECT_EQ(interpolateTable1D(table, 1, 3, linear), 50);
    // The slope (80 - 20) / (4 - 2) = 30 times the input's speed 2.
    EXPECT_EQ(interpolateTable1D_der(table, 1, 3, linear, 1, 2), 60);
    EXPECT_EQ(PartialDerivatives::interpolateTable1D(table, 1, 3, linear), 30);
    EXPECT_EQ(getTableLimits1D(table).min, 1);
    EXPECT_EQ(getTableLimits1D(table).max, 4);

    createCurve({1, 10, 2, 20, 4, 80}, constant);
    // The value of the point at 2 holds until the next point at 4, so both derivatives are 0.
    EXPECT_EQ(interpolateTable1D(table, 1, 3, constant), 20);
    EXPECT_EQ(interpolateTable1D_der(table, 1, 3, constant, 1, 2), 0);
    EXPECT_EQ(PartialDerivatives::interpolateTable1D(table, 1, 3, constant), 0);
}

TEST_F(TableFunctions, ReadSurfaces) {
    // The first row holds the u2 values 5 and 7 after an unused corner, and each further row
    // starts with its u1. At (1.5, 6) the result is the mean of 10, 20, 30 and 40.
    const RealArray data = RealVectorConstruct({0, 5, 7, 1, 10, 20, 2, 30, 40, 3, 50, 60});
    ExternalCombiTable2D("NoName", "NoName", RealView(data.data, {4, 3}), linear, lastTwoPoints, true,
                         surface, true);
    EXPECT_EQ(interpolateTable2D(surface, 1.5, 6, linear), 25);
    const TableLimits2D limits = getTableLimits2D(surface);
    EXPECT_EQ(std::vector({limits.u1Min, limits.u1Max, limits.u2Min, limits.u2Max}),
              std::vector({1., 3., 5., 7.}));
}

TEST_F(TableFunctions, KeepTheirObjectUnlessItIsRecreated) {
    createCurve({0, 0, 1, 1});
    createCurve({0, 0, 1, 5}, linear, lastTwoPoints, false);
    // The second call did not recreate the table, so the first curve still answers with 1 and not
    // 5.
    EXPECT_EQ(interpolateTable1D(table, 1, 1, linear), 1);
    createCurve({0, 0, 1, 5});
    EXPECT_EQ(interpolateTable1D(table, 1, 1, linear), 5);
}

TEST_F(TableFunctions, AppearInReports) {
    createCurve({0, 0, 1, 1}, linear, noExtrapolation);
    // The input 2 lies outside the curve's range 0 to 1, which is an error without extrapolation.
    // Only the end of the report is compared, from the stack onwards.
    const std::string report = reportOf([] { interpolateTable1D(table, 1, 2, linear); });
    EXPECT_TRUE(
        report.ends_with("The stack of functions is:\nModelica.Blocks.Tables.Internal.getTable1DValue\n"
                         "Brakmor.Blocks.Tables.Functions.interpolateTable1D\n"))
        << report;
}

TEST_F(TableFunctions, SearchForValues) {
    createCurve({1, 10, 2, 20, 4, 80});
    // The search also leaves the range given to it: 110 continues the last slope, 4 + 30 / 30 = 5,
    // and 0 the first one, 1 - 10 / 10 = 0.
    const std::pair<double, double> offsets[] = {{35, 2.5}, {10, 1}, {20, 2}, {80, 4}, {110, 5}, {0, 0}};
    for (const auto& [y, u] : offsets) EXPECT_NEAR(searchForOffset(table, y, 1, 4, linear), u, 1e-12) << y;

    createCurve({1, 7, 4, 7});
    // A flat curve has no slope to follow, so the result is 0 even for 7, which the curve does
    // take.
    for (const double y : {5, 7, 9}) EXPECT_EQ(searchForOffset(table, y, 1, 4, linear), 0) << y;
}

TEST_F(TableFunctions, WarnOfASearchWithoutEnd) {
    createCurve({0, 0, 1, 10, 2, 20}, constant);    // jumps over the value
    // This has to exist before the search starts in order to catch its warning.
    const CapturedMessages messages;
    // No input yields 15, yet the search ends with a number and a warning instead of an error.
    EXPECT_EQ(searchForOffset(table, 15, 0, 2, constant), 1.5);
    EXPECT_TRUE(messages.contain("Could not find the appropriate offset for the table after 100 iterations"));
}
