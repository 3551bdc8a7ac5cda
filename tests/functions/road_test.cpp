/*
 * Checks the geometry of a circular road, the folding of a position into a lap, the target
 * velocity and the drawn surface. Positions are arc lengths that start at (0, -radius) and run
 * counterclockwise about the origin. The velocity test fills a table slot before it reads the
 * profile, and tests that allocate arrays call ResetMarks at their end.
 */
#include "functions/road.h"
#include "functions/tables.h"
#include "functions/values.h"
#include "matrixop/integer_arrays.h"
#include "matrixop/real_arrays.h"

static constexpr double radius = 7.625, width = 3, wheel = -1;

TEST(Road, RunsInACircle) {
    const double quarter = radius * M_PI / 2;
    expectNear(roads::middlePointOfCircularRoad(0, radius), {0, -radius, 0}, 0);
    expectNear(roads::middlePointOfCircularRoad(quarter, radius), {radius, 0, 0}, 1e-14);
    expectNear(roads::headingDirection(quarter, 0, wheel, radius), {0, 1, 0}, 1e-15);
    // The offset 1 points outwards and is added to the radius in full; the height is 1 * sin(0.1).
    expectNear(roads::position(quarter, 1, wheel, radius, width, 0.1), {radius + 1, 0, std::sin(0.1)}, 1e-14);
    expectNear(roads::normal(quarter, 0, wheel, radius, 0), {0, 0, 1}, 1e-15);
    EXPECT_EQ(reportOf([] { roads::position(1, 0, wheel, 0, width, 0); }),
              "\nModel error - division by zero: (s) / (radius) = (1) / (0)\nThe stack of functions is:\n"
              "TeKoLa.Roads.Functions.middlePointOfCircularRoad\nroad.position_Unique'\"road\"'\n");
}

TEST(Road, FoldsPositionsIntoALap) {
    const struct {
        // The result counts from sMin: 12 in the lap from 5 to 15 gives 7. Negative positions fold
        // upwards, -3 to 7, and without a lap the value stays as it is.
        double s, sMin, sMax;
        bool lap;
        double position;
    } cases[] = {
        {12, 0, 10, true, 2},   {-3, 0, 10, true, 7},       {12, 5, 15, true, 7},
        {12, 0, 10, false, 12}, {1e12 + 3, 0, 10, true, 3},
    };
    for (const auto& c : cases)
        EXPECT_EQ(roads::positionInLap(c.s, c.sMin, c.sMax, c.lap), c.position) << c.s;
}

TEST(Road, KnowsTheTargetVelocity) {
    const RealArray data = RealVectorConstruct({0, 5, 10, 25});
    ExternalCombiTable1D("NoName", "NoName", RealView(data.data, {2, 2}), IntegerVectorConstruct({2}), 1, 2,
                         true, 1, true);
    const roads::VelocityProfile laps{1, 1, 0, 10, true, true, 3}, line{1, 1, 0, 1e60, false, true, 3},
        steady{1, 1, 0, 1e60, false, false, 3};
    // The lap folds 12 to 2, hence 5 + 2 * 2 = 9. Without a lap the table is extrapolated to 5 + 2
    // * 12 = 29.
    EXPECT_EQ(roads::velocity(12, laps), 9);
    EXPECT_EQ(roads::velocity(12, line), 29);
    EXPECT_EQ(roads::velocity(12, steady), 3);
    // The slope 2 times the speed 4. The steady profile does not read the table, so its derivative
    // is 0.
    EXPECT_EQ(roads::velocityFromTable_der(12, line, 4), 8);
    EXPECT_EQ(roads::velocityFromTable_der(12, steady, 4), 0);
    ResetMarks();
}

TEST(Road, IsDrawnAsARing) {
    const auto surface = roads::surfaceCharacteristic(33, 2, false, radius, width, 0.1);
    // Indices start at 1. With 33 points around the ring there are 32 steps, so point 9 is a
    // quarter turn on and point 33 meets point 1.
    const auto point = [&](int i, int j) -> Vector {
        return {RealElement(surface.X, {i, j}), RealElement(surface.Y, {i, j}),
                RealElement(surface.Z, {i, j})};
    };
    const double lift = width / 2 * std::sin(0.1);
    // The inner edge lies at 7.625 - 3 / 2 = 6.125.
    expectNear(point(1, 1), {0, -6.125, -lift}, 1e-14);
    expectNear(point(9, 2), {9.125, 0, lift}, 1e-14);
    expectNear(point(33, 2), point(1, 2), 1e-13, "closed");
    EXPECT_EQ(RealNrElements(surface.C), 0);
    // Colours are filled only on request: 3 * 2 points with three values each.
    EXPECT_EQ(RealNrElements(roads::surfaceCharacteristic(3, 2, true, radius, width, 0).C), 18);
    ResetMarks();
}
