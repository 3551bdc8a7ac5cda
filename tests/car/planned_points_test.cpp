/*
 * Checks the points that the driver plans along a banked circular road, and what the sensor on the
 * chassis makes of speed and acceleration in a bend.
 */
#include "driver/driver.h"
#include "driver/driver_environment.h"
#include "road/road.h"
#include "whole_car.h"
#include <numbers>

TEST(PlannedPoints, LieAheadOnTheRoad) {
    WholeCar model;
    model.parameters();
    model.car.road.banking = 0.1;
    Planning& planning = model.car.driver.planning;
    LateralPlanning& path = planning.lateralPlanning;
    auto& profile = planning.longitudinalPlanning.followRoadProfile;
    // A quarter of the circle with radius 7.625, so the points fall on the axes and their places
    // are plain to see.
    const double quarter = 7.625 * std::numbers::pi / 2;
    for (int i = 0; i < 4; i++) path.pathDistance[i].y = i * quarter;
    for (int i = 0; i < 3; i++) profile.pathDistance[i].y = i * quarter;
    path.pathDeviation[1].k = 0.5;
    planning.showPoints(model.car.road);

    const double up = std::sin(0.1), in = std::cos(0.1);
    expectNear(path.positions[0].r0, {0, -7.625, 0}, 1e-14, "here");
    expectNear(path.positions[0].e_w_0, {0, in, -up}, 1e-15, "across here");
    // The deviation of 0.5 leads outwards, 7.625 + 0.5 = 8.125, and up the banking by 0.5 *
    // sin(0.1), about 0.05.
    expectNear(path.positions[1].r0, {8.125, 0, 0.5 * up}, 1e-14, "after a quarter");
    expectNear(path.positions[1].e_w_0, {-in, 0, -up}, 1e-15, "across there");
    expectNear(profile.drivingLineCoordinates[2].r0, {0, 7.625, 0}, 1e-14, "after a half");

    const std::string heading = "driver.planning.lateralPlanning.headingErrorCalc[4].pathHeading";
    // The fourth arrow has index 3 here but 4 in the report, which counts from one.
    const std::string report = reportOf([&] { path.arrow[3].point({NAN, 0, 0}); });
    EXPECT_NE(report.find("sqrt (" + heading + "[1]*" + heading + "[1]+"), std::string::npos) << report;
    path.pathDistance[2].y = NAN;
    EXPECT_NE(reportOf([&] { planning.showPoints(model.car.road); }).find("sqrt"), std::string::npos);
}

// A chassis that turns about its z axis feels the middle of its curve.
TEST(AbsoluteSensor, KnowsHowTheSpeedAlongTheCarChanges) {
    WholeCar model;
    Frame& chassis = model.car.vehicle.chassisFrame;
    chassis.R = Orientation{planarRotation({0, 0, 1}, std::numbers::pi / 2).T, {0, 0, 0.5}};
    chassis.r_0.der = {0, 4, 0};
    AbsoluteSensor& sensor = model.car.vehicle.driverEnvironment.absoluteSensor;
    // The -2 is the centripetal part, 0.5 * 4, and points across the car, whose x axis lies along
    // the world's y. What remains along the car is 0.3.
    sensor.a_0 = {-2, 0.3, 0};
    sensor.measure(chassis);
    expectNear(sensor.v, {4, 0, 0}, 1e-15, "v");
    expectNear(sensor.v.der, {0.3, 0, 0}, 1e-15, "der(v)");
}
