/*
 * Checks the idle speed control, the rev limiter and the fuelling of the engine controller. One
 * group of tests sets parameters, runs model.parameters() and reads the derived gains and tables.
 * Another then drives the idle controller by hand: its inputs are set, start() prepares the
 * integral, and control() gives the throttle. Faulty settings are caught with reportOf, which
 * gives the text of the error or "none".
 */
#include "controllers/engine_controller.h"
#include "dsmodel/evaluate.h"
#include "functions/tables.h"
#include "whole_car.h"

class EngineControl : public testing::Test {
protected:
    WholeCar model;
    EngineController& controller = model.car.vehicle.engineController;
    IdleSpeedControl& idle = controller.idleSpeedControl;
    IdleSpeedPID& pid = idle.PID_IdleThrottleDemand;
};

TEST_F(EngineControl, KeepsTheIdleSpeed) {
    model.parameters();
    // The integral gain is 1 / Ti, so 2 stands for a Ti of 0.5. The tracking gain is 1 / (k * Ni),
    // here 1 / 0.009 = 111.1.
    EXPECT_EQ(pid.I.k, 2);
    EXPECT_EQ(pid.D.T, 0.01);
    EXPECT_NEAR(pid.trackingGain, 111.1111111111111, 1e-13);
    EXPECT_FALSE(pid.D.zeroGain);
    EXPECT_EQ(idle.comesOnBelow, 1.1);
    EXPECT_EQ(idle.toggle_IdleSpeed.dwellTime, 0.05);

    pid.Td = 0;
    model.parameters();
    // Td / Nd would be 0 here. The time is kept at 1e-14 instead, and zeroGain marks the
    // derivative as switched off.
    EXPECT_EQ(pid.D.T, 1e-14);
    EXPECT_TRUE(pid.D.zeroGain);
}

TEST_F(EngineControl, CutsTheFuelAtTheHighestSpeed) {
    controller.revLimiter.minimumTime = 0.2;
    controller.fuelling.useFuelCutOff = true;
    model.parameters();
    EXPECT_EQ(controller.revLimiter.redLineSource, 5850);
    EXPECT_EQ(controller.revLimiter.fuelReturnsBelow, 0.97);
    EXPECT_EQ(controller.revLimiter.toggle_fuelCut.dwellTime, 0.2);
    EXPECT_EQ(controller.fuelling.mayCut, 1);
}

TEST_F(EngineControl, LooksUpSpeedsOverTheCoolantsTemperature) {
    idle.idleSpeedTable.data = {233.15, 1300, 393.15, 900};
    idle.highAccelBoostTable.data(5, 1) = 250;
    model.parameters();
    struct Case {
        Lookup1D& table;
        int slot;
        double u, value;
    };
    // The first case lies in the middle of its table: 313.15 is 80 from either end, so the speed
    // is (1300 + 900) / 2 = 1100. The slots must stay distinct, as interpolateTable1D finds a
    // table by its number alone.
    for (const Case& c : {Case{idle.looku1Ds_IdleSpeed, 57, 313.15, 1100},
                          {idle.lookup1Ds_HighAccel, 58, 4.5, 125},
                          {controller.revLimiter.table_TempMaxSpeed, 59, 300, 6500},
                          {controller.fuelling.lookup1Ds_OverHeatFuelOffMap, 60, 283.15, 2250}}) {
        EXPECT_EQ(c.table.tableID, c.slot);
        EXPECT_NEAR(interpolateTable1D(c.table.tableID, 1, c.u, 1), c.value, 1e-9) << c.slot;
    }
}

// By itself a table keeps its last value.
TEST_F(EngineControl, LooksBeyondTheEndsOfATable) {
    idle.idleSpeedTable.data = {233.15, 1300, 393.15, 900};
    for (const auto& [extrapolation, speed] : {std::pair{Lookup1D::holdLastPoint, 900.0},
                                               {Lookup1D::lastTwoPoints, 800.0},
                                               {Lookup1D::periodic, 1200.0}}) {
        idle.idleSpeedTable.extrapolation = extrapolation;
        model.parameters();
        idle.looku1Ds_IdleSpeed.lookUp(433.15);
        EXPECT_NEAR(idle.looku1Ds_IdleSpeed.y[0], speed, 1e-9) << extrapolation;
    }
}

TEST_F(EngineControl, KeepsTheThrottleWithinOtherLimits) {
    pid.yMin = 0.05;
    pid.yMax = 0.4;
    pid.y_start = 0.1;
    model.parameters();
    // With equal set and measured speeds and an empty derivative the integral alone makes the
    // throttle, so the cases below can steer it through I.y.
    pid.D.x = pid.u_s = pid.u_m = idle.timer_AccelTime.absolute = idle.timer_AccelTime.baseline = 0;
    pid.start();
    idle.control(0, true);
    EXPECT_NEAR(idle.idleThrottleDemand, 0.1, 1e-15);
    // The integral counts with a factor of 0.01: 35 gives 0.35, 45 would give 0.45 and is cut to
    // 0.4, and 1 would give 0.01 and is raised to 0.05.
    for (const auto& [integral, throttle] : {std::pair{35, 0.35}, {45, 0.4}, {1, 0.05}}) {
        pid.I.y = integral;
        EXPECT_EQ(reportOf([&] { idle.control(0, true); }), "none") << integral;
        EXPECT_NEAR(idle.idleThrottleDemand, throttle, 1e-15);
    }
}

// During the initialization the limits are off, and then checked.
TEST_F(EngineControl, ReportsAThrottleBeyondItsLimits) {
    pid.yMin = 0.1;
    pid.yMax = 0.2;
    model.parameters();
    Duser DUSER;
    Iuser IUSER;
    std::vector<double> Z(2 * model.instance.relations.size());
    ModelCallArguments call{.Z = Z.data(), .DUSER = &DUSER, .IUSER = &IUSER, .instance = model.instance};
    model.instance.eventModeWord = 1;
    // Has to live until the end of the test, since the control below works within this call.
    const RunningCall now(call);
    pid.u_s = idle.timer_AccelTime.absolute = idle.timer_AccelTime.baseline = 0;
    pid.u_m = 800;
    const std::string beyond = " is outside of the limits of yMin (=0.1) and yMax (=0.2)";
    // The limits themselves are allowed, and so is a value one rounding step above 0.2. A value
    // that is 1e-7 too low is already reported, so the margin is there for rounding alone.
    const std::tuple<double, double, std::string> cases[] = {{0.015, 0.1, "none"},
                                                             {0.015, 0.2, "none"},
                                                             {0.01, std::nextafter(0.2, 1), "none"},
                                                             {0.015, 0.0999999, "y (=0.0999999)" + beyond},
                                                             {0.01, 0.35, "y (=0.35)" + beyond}};
    for (const auto& [k, y_start, text] : cases) {
        // gain and k are set together because model.parameters() is not run again to derive one
        // from the other. start() then chooses the integral so that the output begins at y_start.
        pid.gain = pid.k = k;
        pid.y_start = y_start;
        pid.start();
        // Relations remember their last result. Without clearing them a case could be judged by
        // the one before it.
        for (Relation& relation : model.instance.relations) relation = {};    // another call
        const std::string report = reportOf([&] {
            idle.control(0, true);
            pid.checkLimits();
        });
        EXPECT_NE(report.find(text), std::string::npos) << k << " " << y_start << ": " << report;
    }
    EXPECT_NE(reportOf([&] { pid.checkLimits(); }).find("u = 0.35, uMin = 0.1, uMax = 0.2"),
              std::string::npos);

    // From here on it is an ordinary call, and the limits work: the same state that gave 0.35 now
    // gives 0.2, and a very low integral gives 0.1. With the output cut there is nothing left to
    // report.
    model.instance.initCallWord = 0;
    EXPECT_EQ(pid.control(), 0.2);
    pid.I.y = -35;
    EXPECT_EQ(pid.control(), 0.1);
    EXPECT_EQ(reportOf([&] { pid.checkLimits(); }), "none");
}

TEST_F(EngineControl, ReportsGainsThatCannotBe) {
    const std::string name = "vehicle.engineController.idleSpeedControl.";
    const std::string p = name + "PID_IdleThrottleDemand.";
    const std::tuple<Real&, double, std::string> cases[] = {
        {pid.Ti, 0, "(1.0) / (" + p + "Ti)"},
        {pid.Nd, 0, "(" + p + "Td) / (" + p + "Nd)"},
        {pid.Ni, 0, "(1.0) / (" + p + "k*" + p + "Ni)"},
        {idle.toggle_IdleSpeed.T2.waitTime, 0,
         "  Parameter waitTime >= 1e-8 required, but waitTime = 0\n  Failed condition: " + name +
             "toggle_IdleSpeed.T2.waitTime >= 1E-08\n"}};
    for (const auto& [gain, value, text] : cases) {
        // The old value is put back after each case, so that a report names the gain under test
        // and not an earlier one.
        const double before = gain;
        gain = value;
        const std::string report = reportOf([&] { model.parameters(); });
        EXPECT_NE(report.find(text), std::string::npos) << text << ": " << report;
        gain = before;
    }
}
