/*
 * Checks what the car's body derives from its data: masses, air areas, sensors and the drawn
 * coordinate axes. Each test changes data of the body in a whole car and has model.parameters()
 * calculate the rest, then compares the results with numbers worked out by hand. The fixture's
 * reference points into its own model, so changes in one test do not reach another.
 */
#include "body/body.h"
#include "whole_car.h"

class BodyOfTheCar : public testing::Test {
protected:
    WholeCar model;
    Body& body = model.car.vehicle.body;
};

TEST_F(BodyOfTheCar, TakesItsMassFromTwoSetsOfData) {
    body.mass.body.mass.r_CM = {0.1, 0, 0};
    body.mass.body.mass.n_x = {0, 1, 0};
    body.mass.body.mass.n_y = {-1, 0, 0};
    body.mass.body.mass.inertia.I_21 = 0.5;
    model.parameters();

    const RigidBody& mass = body.mass.body.body;
    EXPECT_EQ(mass.mass.m, 63.4);
    expectNear(mass.I.e_x, {5, 0.5, 0}, 0, "I.e_x");
    expectNear(mass.r_CM_a, {0, 0.1, 0}, 1e-15, "r_CM_a");
    EXPECT_EQ(mass.g_0.z, -9.80665);
    EXPECT_NEAR(body.mass.bodyPosition.length, 0.8623393, 1e-7);

    const RigidBody& driver = body.mass.driver;
    EXPECT_EQ(driver.mass.m, 68);
    EXPECT_EQ(driver.I.e_z.z, 5);
    EXPECT_NEAR(driver.cylinderDiameter, 0.1 / 3, 1e-15);
    EXPECT_NEAR(body.mass.driverPosition.length, 0.8215230, 1e-7);

    EXPECT_EQ(body.systemMass.systemID, 4);
    EXPECT_EQ(mass.ID, 0);
    EXPECT_EQ(driver.ID, 1);
}

TEST_F(BodyOfTheCar, MeetsTheAirWithOneArea) {
    // The other two areas are not set here and must follow Ad.
    body.aerodynamics.Ad = 0.7;
    model.parameters();
    EXPECT_EQ(body.aerodynamics.Ay, 0.7);
    EXPECT_EQ(body.aerodynamics.Al, 0.7);
    EXPECT_EQ(body.aerodynamics.aeroForceXYZ.scale, 1000);
}

TEST_F(BodyOfTheCar, CarriesItsSensors) {
    BodySensors& sensors = body.sensors;
    sensors.velocitySensor.angle = 0.1;
    // With the type sequence the rotation comes from the three angles in degrees: 90 about z turns
    // the x axis onto {0, 1, 0}. The velocity sensor takes its angle in radians instead, and 0.1
    // rad are 5.7296 degrees.
    sensors.accelerationSensor.fixedRotation.rotationType = FixedRotationInDegrees::RotationTypes::sequence;
    sensors.accelerationSensor.anglesSensor = {0, 0, 90};
    sensors.rideHeight2.includeRoughness = true;
    sensors.yawRate.wheelIdentifier = 5;
    model.parameters();

    EXPECT_NEAR(sensors.velocitySensor.fixedRotation.angle, 5.729577951308233, 1e-15);
    EXPECT_NEAR(sensors.velocitySensor.fixedRotation.R_rel.T.e_y.z, std::sin(0.1), 1e-15);
    expectNear(sensors.accelerationSensor.fixedRotation.R_rel.T.e_x, {0, 1, 0}, 1e-15, "x axis");
    EXPECT_EQ(sensors.accelerationSensor.rotationHeight, 0.025);
    EXPECT_EQ(sensors.rideHeight1.k1, 0);
    // Roughness was switched on for this sensor alone, so k1 is 1 here and 0 for rideHeight1.
    EXPECT_EQ(sensors.rideHeight2.k1, 1);
    EXPECT_NEAR(sensors.fixedTranslation_RH4.length, std::sqrt(5.54), 1e-15);
    EXPECT_EQ(sensors.fixedTranslation_Body.length, 0);
    EXPECT_EQ(sensors.bodyAngles.wheelID, -1);
    EXPECT_EQ(sensors.yawRate.wheelID, 5);
}

TEST_F(BodyOfTheCar, ReportsSensorsWithoutAxis) {
    const auto failsAt = [&](const std::string& sensor) {
        // The searched message does not say which sensor it is about. The NaN in that sensor's
        // rotation ties the report to it.
        const std::string report = reportOf([&] { model.parameters(); });
        return report.find("Provide a non-zero vector!") != std::string::npos &&
               std::isnan(sensor == "velocity" ? body.sensors.velocitySensor.fixedRotation.R_rel.T.e_x.x
                                               : body.sensors.accelerationSensor.fixedRotation.R_rel.T.e_x.x);
    };
    body.sensors.velocitySensor.fixedRotation.n = {0, 0, 0};
    EXPECT_TRUE(failsAt("velocity"));
    // The first axis is made valid again, so that the next report can only stem from the
    // acceleration sensor.
    body.sensors.velocitySensor.fixedRotation.n = {0, 0, 1};
    body.sensors.accelerationSensor.fixedRotation.n = {0, 0, 0};
    EXPECT_TRUE(failsAt("acceleration"));
}

TEST_F(BodyOfTheCar, ShowsItsAxesWithLetters) {
    model.parameters();
    const LetteredFrame& axes = body.visualiser.carLineCoordinate;
    EXPECT_NEAR(axes.diameter, 0.0125, 1e-15);
    EXPECT_NEAR(axes.lineLength, 0.4375, 1e-15);
    // The strokes of the letters are sides and diagonals measured in h, which is three times the
    // diameter 0.0125. A stroke over h by h is sqrt(2) h long, one over h by 1.5 h is sqrt(1 +
    // 2.25) h = sqrt(3.25) h, and y_2 is half as long as y_1, as sqrt(0.8125) is half of
    // sqrt(3.25).
    const double h = 0.0375;
    EXPECT_NEAR(axes.x_2.shape.length, h * std::sqrt(2), 1e-15);
    EXPECT_NEAR(axes.y_1.shape.length, h * std::sqrt(3.25), 1e-15);
    EXPECT_NEAR(axes.y_2.shape.length, h * std::sqrt(0.8125), 1e-15);
    EXPECT_NEAR(axes.z_1.shape.length, h, 1e-15);
    EXPECT_NEAR(axes.z_3.shape.length, h * std::sqrt(2), 1e-15);
}
