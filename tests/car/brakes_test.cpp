/*
 * Checks which dimensions, masses and friction limits the four brakes get from their data. A test
 * changes data, calls model.parameters() and compares the results for the left and right side,
 * which mirror each other along the axle. The list brakes.all runs from front left to rear right,
 * so an even index means a left wheel and an index below 2 the front axle.
 */
#include "brakes/brakes.h"
#include "whole_car.h"

class CarBrakes : public testing::Test {
protected:
    WholeCar model;
    Brakes& brakes = model.car.vehicle.brakes;
};

TEST_F(CarBrakes, HaveDeclaredValues) {
    model.parameters();
    for (int i = 0; i < 4; i++) {
        const Brake& brake = *brakes.all[i];
        const double side = i % 2 == 0 ? 1 : -1;
        EXPECT_EQ(brake.brake.tau_max, i < 2 ? 1000 : 500);
        // The largest stretch is the largest torque over the same stiffness on both axles: 1000 /
        // 1e5 = 0.01 and 500 / 1e5 = 0.005.
        EXPECT_DOUBLE_EQ(brake.brake.friction.z_max, i < 2 ? 0.01 : 0.005);
        // The length has a sign that tells the side, whereas the shaft's own translation below
        // stays positive. The centre of mass lies halfway, at 0.006.
        EXPECT_EQ(brake.disc.length, side * 0.012);
        EXPECT_EQ(brake.disc.shaftLength.fixedTranslation.length, 0.012);
        EXPECT_EQ(brake.disc.body.r_CM.x, side * 0.006);
        expectNear(Matrix(brake.disc.body.internal.I).e_x, {0.1, 0, 0}, 0, "I.e_x");
        expectNear(Matrix(brake.disc.body.internal.I).e_y, {0, 0.05, 0}, 0, "I.e_y");

        expectNear(brake.caliper.r_shape, {side * 0.0066, 0.1375, 0}, 1e-15, "caliper's place");
        expectNear({brake.caliper.length, brake.caliper.width, brake.caliper.height}, {0.075, 0.018, 0.225},
                   1e-15, "caliper's size");
        // On the right the caliper is turned by half a turn about y, which reverses x and z but
        // keeps y.
        const Matrix axes = brake.caliper.body.R.T;
        expectNear(axes.e_x, {side, 0, 0}, 0, "e_x");
        expectNear(axes.e_y, {0, 1, 0}, 0, "e_y");
        expectNear(axes.e_z, {0, 0, side}, 0, "e_z");

        // The discs get 0, 2, 4 and 6 and the calipers the odd numbers between, so no two bodies
        // share one.
        EXPECT_EQ(brake.disc.body.ID, 2 * i);
        EXPECT_EQ(brake.caliper.body.ID, 2 * i + 1);
    }
}

TEST_F(CarBrakes, AreGivenFromTheHubOutwards) {
    for (Brake* brake : brakes.all) {
        brake->rCaliper = {0.1, 0.2, 0.3};
        brake->rCM = 0.001;
        brake->IDisc_yyShare = 0.6;
        brake->heightCaliper = 0.8;
    }
    model.parameters();
    for (const Brake* brake : brakes.all) {
        // Places along the axle count outwards from the hub, so the same data change their sign on
        // the right.
        const double x = brake->leftWheel ? 0.1 : -0.1;
        expectNear(brake->caliper.frameTranslation.r, {x, 0.2, 0.3}, 0, "place");
        expectNear(brake->caliper.body.r_CM_a, {x, 0.2, 0.3}, 0, "centre of mass");
        // 0.001 is added to the middle of the disc: 0.006 + 0.001 = 0.007.
        EXPECT_DOUBLE_EQ(brake->disc.body.r_CM.x, brake->leftWheel ? 0.007 : -0.007);
        EXPECT_DOUBLE_EQ(brake->disc.body.internal.I.e_z.z, 0.06);
        // Height and inertia are given as shares: 0.8 of the diameter 0.25 is 0.2, and 0.6 of the
        // inertia 0.1 is 0.06.
        EXPECT_DOUBLE_EQ(brake->caliper.frameTranslation.shape.size.z, 0.2);
    }
}

TEST_F(CarBrakes, TurnTheirInertiaWithItsAxes) {
    Brake& brake = brakes.brake_1;
    // A quarter turn about z lays the disc's own x axis along y, so 0.1 and 0.05 change places
    // there and z keeps its 0.05.
    brake.disc.body.n_x = {0, 1, 0};
    brake.disc.body.n_y = {-1, 0, 0};
    model.parameters();
    const Matrix I = brake.disc.body.internal.I;
    expectNear(I.e_x, {0.05, 0, 0}, 1e-15, "I.e_x");
    expectNear(I.e_y, {0, 0.1, 0}, 1e-15, "I.e_y");
    expectNear(I.e_z, {0, 0, 0.05}, 1e-15, "I.e_z");
}

TEST_F(CarBrakes, ShareTheGainOfTheirAxle) {
    // Each gain is set through one brake of the axle and read from the other.
    brakes.forceToBrake1 = 1200;
    brakes.forceToBrake3 = 700;
    model.parameters();
    EXPECT_EQ(brakes.brake_2.brake.tau_max, 1200);
    EXPECT_EQ(brakes.brake_4.brake.tau_max, 700);
}

TEST_F(CarBrakes, ReportWhatMustNotBeZero) {
    brakes.brake_3.brake.c = 0;
    brakes.brake_2.outerDiameter = 0;
    const auto report = [&] { return reportOf([&] { model.parameters(); }); };
    EXPECT_NE(report().find("(1.0) / (vehicle.brakes.brake_2.disc.outerDiameter) = (1) / (0)"),
              std::string::npos);
    // Both zeros are present at first and brake_2 is the one looked for. It is mended before
    // brake_3 is looked for.
    brakes.brake_2.outerDiameter = 0.25;
    EXPECT_NE(report().find("(1.0) / (vehicle.brakes.brake_3.brake.c) = (1) / (0)"), std::string::npos);
}
