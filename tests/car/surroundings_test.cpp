/*
 * Tests what the car finds around it: the road with its texture, drawing, friction and target
 * velocity, the air and the defaults of the world. Each test sets parameters and calls
 * parameters(), which derives the values and fills the tables. The last test provokes the
 * divisions by zero one after another.
 */
#include "functions/tables.h"
#include "mechanics/world.h"
#include "road/road.h"
#include "system/atmosphere.h"
#include "whole_car.h"

class Surroundings : public testing::Test {
protected:
    WholeCar model;
    Road& road = model.car.road;

    // These take no model, so they read whatever the last parameters() has put into the tables.
    static double friction(double s, double w) { return interpolateTable2D(0, s, w, 1); }
    static double targetVelocity(double s) { return interpolateTable1D(1, 1, s, 1); }
};

TEST_F(Surroundings, HaveDeclaredValues) {
    model.car.vehicle.s_start = 12;
    model.parameters();
    // The circumference for a radius of 7.625: 2 * pi * 7.625.
    EXPECT_DOUBLE_EQ(road.length, 47.909287967244346);
    EXPECT_EQ(road.s_start, 12);
    EXPECT_EQ(road.nu, 32);
    EXPECT_EQ(road.nv, 2);
    EXPECT_EQ(road.road.nu, 32);
    EXPECT_EQ(road.road.roadColour.z, 95);
    // Pressure over gas constant and temperature, 101300 / (287.05 * 293.15).
    EXPECT_DOUBLE_EQ(model.car.atmosphere.rho, 1.2038160861318499);
}

TEST_F(Surroundings, LoopTheTextureOfTheRoad) {
    const struct {
        bool repeatY;
        double width, radius;
        int nu, nv;
    } cases[] = {
        {false, 3, 0.1, 2, 2}, {true, 3, 7.625, 32, 2}, {true, 100, 7.625, 5, 6}, {true, 3, 0.1, 2, 16}};
    for (const auto& c : cases) {
        road.roadType.repeatY = c.repeatY;
        road.width = c.width;
        road.radius = c.radius;
        model.parameters();
        EXPECT_EQ(road.nu, c.nu) << c.width << ' ' << c.radius;
        EXPECT_EQ(road.nv, c.nv) << c.width << ' ' << c.radius;
    }
}

TEST_F(Surroundings, DrawTheRoadAsABankedRing) {
    road.banking = 0.1;
    model.parameters();
    const RoadVisualiser::Drawing& surface = road.road.drawing;
    for (int i = 0; i < 32; i++) {
        // The edges lie 1.5, half the width, to each side of 7.625. Banking leaves these radii
        // alone and only lifts the outer edge and lowers the inner one, by 1.5 * sin(0.1) =
        // 0.1498.
        EXPECT_NEAR(std::hypot(surface.x(i, 0), surface.y(i, 0)), 6.125, 1e-12);
        EXPECT_NEAR(std::hypot(surface.x(i, 1), surface.y(i, 1)), 9.125, 1e-12);
        EXPECT_NEAR(surface.z(i, 0), -1.5 * std::sin(0.1), 1e-12);
        EXPECT_NEAR(surface.z(i, 1), 1.5 * std::sin(0.1), 1e-12);
    }
    EXPECT_EQ(surface.y(0, 1), -9.125);
    // The last of 32 points repeats the first, so they make 31 segments.
    EXPECT_NEAR(surface.x(31, 1), 0, 1e-12);    // closed
    EXPECT_GT(surface.x(1, 1), 0);              // and driven to the left
    EXPECT_EQ(surface.material, 9999990);
}

TEST_F(Surroundings, TellFrictionAndVelocityByTheirTables) {
    road.mue = 0.8;
    road.v_start = 6;
    model.parameters();
    EXPECT_EQ(friction(0.5, 0), 0.8);
    EXPECT_EQ(friction(40, -2), 0.8);
    EXPECT_EQ(targetVelocity(10), 6);
    EXPECT_EQ(targetVelocity(80), 6);

    // 0.25 m/s faster after each second, 6 m further on.
    road.constantVelocity = false;
    model.parameters();
    EXPECT_EQ(targetVelocity(50), 6);
    EXPECT_DOUBLE_EQ(targetVelocity(56), 6.25);
    // Both steps are 6 m long, as 62 = 50 + 2 * 6, although the car is faster in the second.
    EXPECT_DOUBLE_EQ(targetVelocity(62), 6.5);
}

TEST_F(Surroundings, ReportWhatMustNotBeZero) {
    World& world = model.car.world;
    const std::pair<Real&, const char*> parts[] = {
        {road.width, "(1.0) / (road.width) = (1) / (0)"},
        {road.roadType.length, "(1.0) / (road.roadType.length) = (1) / (0)"},
        {model.car.atmosphere.T,
         "(atmosphere.ambientPressure) / (287.0512249529787*atmosphere.T) = (101300) / (0)"},
        {world.defaultFrameDiameterFraction, "(1.0) / (world.defaultFrameDiameterFraction) = (1) / (0)"},
        {world.defaultWidthFraction, "(1.0) / (world.defaultWidthFraction) = (1) / (0)"}};
    // All are zero at first. The list must follow the order in which parameters() divides, because
    // each round expects the report of the first one that is still zero and then repairs it.
    for (const auto& [part, text] : parts) part = 0;
    for (const auto& [part, text] : parts) {
        EXPECT_EQ(reportOf([&] { model.parameters(); }),
                  std::string("\nModel error - division by zero: ") + text + "\n");
        part = 1;
    }
    EXPECT_EQ(reportOf([&] { model.parameters(); }), "none");
}
