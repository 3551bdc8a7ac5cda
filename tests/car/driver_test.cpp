/*
 * Checks how the driver's profile reaches the controllers, the planning and the lookup tables. The
 * tests write to the profile or to the parts themselves, run model.parameters(), and read the
 * derived gains, limits and table slots. Nothing is simulated here, so what is expected follows
 * from the parameters and the state at rest. A value written after model.parameters() would have
 * no effect on these results.
 */
#include "driver/driver.h"
#include "functions/tables.h"
#include "road/road.h"
#include "whole_car.h"

class DriverOfTheCar : public testing::Test {
protected:
    // The references below lead into model, so it has to be declared before them: members are
    // initialised in the order of their declaration.
    WholeCar model;
    Driver& driver = model.car.driver;
    DriverProfile& profile = driver.driverProfile;
};

TEST_F(DriverOfTheCar, SteersAndPedalsByHisProfile) {
    profile.latGain = 1.5;
    profile.steering.headingDerivativeGain = 0.2;
    profile.speed.kDerivativeCur = 1e-16;
    profile.speed.tIntegralLA = 3;
    model.parameters();

    const LateralControl& steering = driver.lateralControl;
    // latGain comes in twice with opposite signs, so that add3 weighs a difference: 1.5 * (u1 -
    // u3) plus its second input.
    EXPECT_EQ(steering.add3.k1, 1.5);
    EXPECT_EQ(steering.add3.k3, -1.5);
    EXPECT_EQ(steering.headingPID[3].proportionalGain, 0.7);
    EXPECT_EQ(steering.headingPID[3].derivative.k, 0.2);
    EXPECT_FALSE(steering.headingPID[3].derivative.zeroGain);
    EXPECT_EQ(steering.lateralPID[0].kProportional, 0.7);

    const SpeedController& speed = driver.longitudinalControl.controller;
    // A gain of 1e-16 counts as zero although it is not exactly 0, while the 0.2 above keeps its
    // derivative at work.
    EXPECT_TRUE(speed.currentPID.derivative.zeroGain);
    EXPECT_EQ(speed.currentPID.integral.k, 0.05);
    EXPECT_EQ(speed.LookAheadPID[1].delay_Integral.ofRate, 3);
    EXPECT_EQ(speed.LookAheadPID[1].proportionalGain, 0.02);

    const AccelBrakeDistribution& pedals = driver.longitudinalControl.accelBrakeDistribution;
    EXPECT_EQ(pedals.brakeGain, -0.3);
    EXPECT_EQ(pedals.limIntegrator.u, 1);
    EXPECT_EQ(pedals.PullAwaySwitch.u, 0);
}

// A switch whose threshold lies below 0 is on from the start.
TEST_F(DriverOfTheCar, TakesTheThrottleBack) {
    AccelBrakeDistribution& pedals = driver.longitudinalControl.accelBrakeDistribution;
    pedals.throttleDownSwitch.threshold = -0.25;
    pedals.throttleDownSwitch.scale = 2;
    profile.pedals.throttleDownFallRate = -3;
    profile.pedals.throttleDownRiseRate = 1;
    model.parameters();
    // With an input of 0 the switch gives (0 + 0.25) * 2 = 0.5. That blends the two rates half and
    // half: 0.5 * -3 + 0.5 * 1 = -1.
    EXPECT_EQ(pedals.throttleDownSwitch.u, 0.5);
    EXPECT_EQ(pedals.limIntegrator.u, -1);
}

TEST_F(DriverOfTheCar, LooksAhead) {
    profile.lateral.upperLimits[2] = 21;
    profile.longitudinal.distance.data(1, 2) = 6;
    profile.speeds.speedAddMod = 0.9;
    driver.looks.headArrowDiameter = 0.07;
    model.parameters();

    const LateralPlanning& line = driver.planning.lateralPlanning;
    EXPECT_EQ(line.distanceAhead.distanceAhead[3].k, 0.6);
    EXPECT_EQ(line.distanceAhead.distanceLimiter[2].uMax, 21);
    EXPECT_EQ(line.distanceAhead.distanceLimiter[2].uMin, 0.9);
    EXPECT_EQ(line.arrow[3].diameter, 0.07);
    EXPECT_EQ(line.arrow[3].colour.y, 255);

    const auto& road = driver.planning.longitudinalPlanning.followRoadProfile;
    EXPECT_EQ(road.speedModificationGain[2].k, 0.9);
    EXPECT_EQ(road.looks.colour.y, 128);
    EXPECT_EQ(road.distanceAhead.lookupTable.tableID, 63);
    EXPECT_EQ(interpolateTable1D(63, 2, 5, 1), 3.5);
}

TEST_F(DriverOfTheCar, WeighsThePointsBySpeed) {
    profile.longWeights.data = {0, 1, 2, 3, 10, 2, 3, 4, 30, 2, 3, 4};
    model.parameters();
    // Halfway between the rows for 0 and 10 the last column gives (3 + 4) / 2 = 3.5. Slot 62 holds
    // another table, as 0.4 and 0.1 cannot come from values between 1 and 4.
    EXPECT_EQ(interpolateTable1D(61, 3, 5, 1), 3.5);
    EXPECT_EQ(interpolateTable1D(62, 1, 5, 1), 0.4);
    EXPECT_EQ(interpolateTable1D(62, 4, 5, 1), 0.1);
}

// Columns come from files as any numbers.
TEST_F(DriverOfTheCar, ReadsWholeColumns) {
    profile.longWeights.columns.data()[0] = 2.7;
    profile.lateral.distance.columns.data()[0] = 2.7;
    profile.longitudinal.distance.columns.data()[0] = 2.7;
    model.parameters();
    const auto first = [](const auto& table) { return *placeOf(table.columns[0]); };
    // Two of the readers take over 2.7 as it is, the other two hold 2. The fraction is cut off
    // there; rounding would give 3.
    EXPECT_EQ(first(driver.gearClutchControl.weights), 2.7);
    EXPECT_EQ(first(driver.longitudinalControl.weights), 2);
    EXPECT_EQ(first(driver.planning.lateralPlanning.lookAhead.distance), 2.7);
    EXPECT_EQ(first(driver.planning.longitudinalPlanning.lookAhead.distance), 2);
}

TEST_F(DriverOfTheCar, SeesTheRoad) {
    Road& road = model.car.road;
    road.banking = 0.1;
    road.road.surface.transparency = 0.25;
    driver.planning.lateralPlanning.pathDeviation[0].k = 2;
    driver.planning.lateralPlanning.pathDeviation[3].k = -1;
    model.parameters();
    // A point k to the side of the line is lifted by k * sin(banking): 2 * 0.0998 = 0.1997 on one
    // side, -0.0998 on the other.
    EXPECT_NEAR(driver.planning.lateralPlanning.positions[0].r0.z, 2 * std::sin(0.1), 1e-16);
    EXPECT_NEAR(driver.planning.lateralPlanning.positions[3].r0.z, -std::sin(0.1), 1e-16);
    EXPECT_EQ(road.road.drawing.alpha, 0.75);
    EXPECT_EQ(road.road.drawing.nu, 32);
    EXPECT_EQ(road.road.drawing.extra_, 1111);    // texture 11, repeated along the road only
    EXPECT_EQ(road.road.drawing.material, 9999990);
}
