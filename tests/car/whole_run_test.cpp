/*
 * Drives the complete car through runs and compares speed, wheel loads, yaw rate and steering at
 * chosen times with expected numbers. The fixture holds references into the one car that theCar()
 * returns, so a test steps a CarDrive to a time with reach() and then reads the results straight
 * from them. Parameter maps from neutral() and handsOff() set gains of the driver to zero for the
 * shorter runs. The last test needs no drive: it linearizes the car at steering angles on both
 * sides of a limit.
 */
#include "car_drive.h"
#include "control_bus.h"
#include "driver/driver.h"
#include "engine/engine.h"
#include "initial/linearize.h"
#include "simulation/run_input.h"
#include "simulation/run_of_model.h"

// The car as a whole, in runs of their own.
class WholeRun : public testing::Test {
protected:
    Car& car = theCar().car;
    const Real& speed = car.driver.gearClutchControl.sensedState.v_x;
    const Real& deviation = car.driver.gearClutchControl.sensedState.w;
    const Real& yawRate = car.controlBus.chassisBus.yawRate;

    // Copies the four loads in the order wheel_1 to wheel_4, so what a test has taken stays as it
    // was when the run goes on.
    std::array<double, 4> loads() const {
        const ControlBus& bus = car.controlBus;
        return {bus.wheel_1.tyreForces.fz, bus.wheel_2.tyreForces.fz, bus.wheel_3.tyreForces.fz,
                bus.wheel_4.tyreForces.fz};
    }
    void expectLoads(const std::array<double, 4>& expected, double tolerance) {
        for (int i = 0; i < 4; i++) EXPECT_NEAR(loads()[i], expected[i], tolerance) << "wheel " << i + 1;
    }
    // Steps until the time is reached; a run that is already there takes no step. The slack of
    // 1e-9 keeps rounding from costing one more step: a time of 0.9999999995 counts as 1. The
    // result is false if the run stops before.
    static bool reach(CarDrive& drive, double time) {
        while (drive.time() < time - 1e-9)
            if (!drive.next()) return false;
        return true;
    }
    static std::map<std::string, double> neutral(double v_start) {
        return {{"vehicle.v_start", v_start},
                {"vehicle.initialGear", 0},
                {"driver.driverProfile.acceleratorGain", 0},
                {"driver.driverProfile.brakeGain", 0}};
    }
    static std::map<std::string, double> handsOff(double v_start) {
        auto parameters = neutral(v_start);
        parameters["driver.driverProfile.latGain"] = 0;
        return parameters;
    }
};

TEST_F(WholeRun, StandsStill) {
    CarDrive drive({.stopTime = 5, .parameters = handsOff(0)});
    ASSERT_TRUE(reach(drive, 1));
    EXPECT_NEAR(speed, 0, 0.005);
    expectLoads({518, 434, 643, 643}, 1);
    const auto [a, b, c, d] = loads();
    // Each load may be off by 1, so together by 4; the sum is held to 0.5.
    EXPECT_NEAR(a + b + c + d, 2238.9, 0.5);
    ASSERT_TRUE(reach(drive, 5));
    EXPECT_NEAR(speed, 0, 1e-4);
}

TEST_F(WholeRun, RollsOnSlowly) {
    CarDrive drive({.stopTime = 5, .parameters = handsOff(5)});
    ASSERT_TRUE(reach(drive, 1));
    EXPECT_NEAR(speed, 4.922, 0.005);
    EXPECT_NEAR(yawRate, 0.0035, 5e-5);
    expectLoads({518, 435, 642, 644}, 1);
    ASSERT_TRUE(reach(drive, 5));
    EXPECT_NEAR(speed, 4.432, 0.005);
}

TEST_F(WholeRun, FollowsTheLineWithoutItsEngine) {
    CarDrive drive({.stopTime = 3, .parameters = neutral(5)});
    ASSERT_TRUE(reach(drive, 1));
    EXPECT_NEAR(speed, 4.881, 0.005);
    ASSERT_TRUE(reach(drive, 3));
    EXPECT_NEAR(speed, 4.618, 0.005);
    EXPECT_NEAR(deviation, 0.066, 0.002);
    expectLoads({364, 602, 554, 719}, 1);
}

TEST_F(WholeRun, DrivesRoundTheCircle) {
    struct Row {
        double time, speed, deviation, steering, engine, yawRate;
        std::array<double, 4> loads;
    };
    const Row rows[] = {{0, 10, 0, -0.3784, 350.6, 0, {712, 292, 644, 644}},
                        {0.5, 8.665, -0.129, -0.4431, 294.6, 1.020, {216, 942, 160, 924}},
                        {1, 7.377, -0.103, -0.4488, 251.3, 0.945, {279, 848, 271, 841}},
                        {2, 5.720, -0.018, -0.4363, 195.3, 0.759, {343, 699, 444, 754}},
                        {3, 4.908, 0.036, -0.4272, 167.7, 0.654, {365, 633, 519, 721}},
                        {15, 4.963, 0.0495, -0.4293, 170.5, 0.659, {342, 618, 534, 745}}};
    std::array<double, 2> lastSpeeds;
    for (const int algorithm : {4, 8}) {
        SCOPED_TRACE(algorithm);
        CarDrive drive({.algorithm = algorithm, .stopTime = 15});
        // reach() takes no step for the row at time 0, so this call provides the values that row
        // is compared with.
        ASSERT_TRUE(drive.next());
        for (const Row& row : rows) {
            SCOPED_TRACE(row.time);
            ASSERT_TRUE(reach(drive, row.time));
            EXPECT_NEAR(speed, row.speed, 0.005);
            EXPECT_NEAR(deviation, row.deviation, 0.002);
            EXPECT_NEAR(car.driver.summary.steering, row.steering, 0.002);
            EXPECT_NEAR(car.vehicle.engine.flywheel.rotatingBody.w, row.engine, 0.2);
            EXPECT_NEAR(yawRate, row.yawRate, 0.005);
            expectLoads(row.loads, 2);
        }
        // At 15 s speed times yaw rate gives the same: 4.963 * 0.659 = 3.27.
        EXPECT_NEAR(std::abs(car.controlBus.chassisBus.lateralAcceleration), 3.27, 0.02);
        EXPECT_NEAR(car.controlBus.engineControlBus.throttleAngle_1, 0.105, 0.002);
        EXPECT_EQ(car.driver.senses.lap.nLap, 2);
        EXPECT_EQ(drive.stateEvents(), 2);    // the gearset at 0.1 s and the end of the first lap
        // algorithm / 8 turns 4 into 0 and 8 into 1.
        lastSpeeds[algorithm / 8] = speed;
    }
    EXPECT_NEAR(lastSpeeds[0], lastSpeeds[1], 0.001);
}

// At 11.8123 rad of the steering wheel the right front trackrod would lose its hold.
TEST_F(WholeRun, HasNoLinearModelNearASingularPosition) {
    setenv("ZYR_ENABLE_DELAY_LIN", "1", 1);
    RunOfModel run(carModel());
    ASSERT_TRUE(run.prepare()) << run.messages;
    SimInput input = simInputFromInstance();
    AlinearSystem system;
    // Goes over the limit and back: the third pass shows that a refused call leaves nothing in
    // input or system that spoils the next.
    for (const auto& [steering, refused] : {std::pair{11.81, 0}, {11.812, 1}, {11.81, 0}}) {
        find(input, "vehicle.driverEnvironment.steeringConverter.position.phi").value = steering;
        // Emptied in each pass, or the third would still find the message of the second.
        run.messages = "";
        EXPECT_EQ(linLinearize(input, system), refused) << run.messages;
        EXPECT_EQ(run.says("rightLinkage.upright.outerJoints.steeringPivot.k1a > 1E-4*"), refused);
    }
    unsetenv("ZYR_ENABLE_DELAY_LIN");
}
