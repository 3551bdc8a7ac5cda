/*
 * Checks the solved accelerations against mechanics that can be worked out by hand: a power
 * balance, the neutral clutch while it closes and opens, and the bearing at its limit of sticking.
 * The fixture sets the speeds, torques and modes directly, because no simulation runs here to
 * provide them. Each test then changes a few of these values, calls solve and reads what it has
 * stored in the car.
 */
#include "control_bus.h"
#include "drive_mechanics.h"
#include "dsmodel/instance.h"
#include "whole_car.h"

// The powertrain at given speeds, with the engine at work and the clutch slipping.
struct DriveMechanicsTest : WholeCar, testing::Test {
    Vehicle& vehicle = car.vehicle;
    Gearset& gearset = vehicle.transmission.gearset;
    ZeroGearClutch& zeroGear = gearset.kinematicClutch_ZeroGearDisconnect;
    BearingFriction& bearing = vehicle.engine.friction.bearingFrictionVariableInput;
    DriveMechanics mechanics{vehicle, car.controlBus.engineBus.torque};

    DriveMechanicsTest() {
        parameters();
        zeroGear.free = false;
        zeroGear.startTime = -1;
        bearing.mode = BearingFriction::forward;
        bearing.startForward = bearing.startBackward = bearing.locked = false;
        // The friction torque of 7 is the loss in the power balance and also the limit up to which
        // the stuck bearing holds.
        bearing.slidingTorque(7);
        bearing.w = 300;
        vehicle.engine.friction.torqueOnShaft = 50;
        clutch(-40);
        // Without gear losses, and with a constant ratio, the power balance needs no further
        // terms.
        gearset.gearLosses.tauLoss = 0;
        gearset.variator.ratio_i = 2.3;
        gearset.variator.ratio_i.der = 0;
        gearset.variator.w_b = 200;
    }
    // The bus carries the opposite of the clutch torque, so both have to change together or the
    // engine and the gearset would feel different clutches.
    void clutch(double torque) {
        vehicle.transmission.clutch.torque = torque;
        car.controlBus.engineBus.torque = -torque;
    }
};

TEST_F(DriveMechanicsTest, KeepsThePower) {
    // These speeds aren't written to the car. They only weight the accelerations, and the balance
    // holds because they fit the gear ratios.
    const double w3 = 30, w4 = 36, w = 300;
    const Driveline& driveline = vehicle.driveline;
    for (const double bias : {1.0, 2.0}) {
        vehicle.driveline.rearDifferential.differentialTorqueBias = bias;
        mechanics.solve();
        // Equal bias gives 3 * (30 + 36) / 2 = 99 for the output shaft and 2.3 * 99 = 227.7 for
        // the input; a bias of 2 gives 96 and 220.8.
        const double w_out = 3 * (bias * w3 + w4) / (1 + bias), w_in = 2.3 * w_out;
        const std::tuple<double, double, double> parts[] = {
            {0.06, w, vehicle.engine.flywheel.rotatingBody.w.der},
            {gearset.J_I, w_in, gearset.inputShaft.w.der},
            {gearset.J_O + driveline.rearPropshaft.J, w_out, gearset.outputShaft.w.der},
            {mechanics.inertia + driveline.rearLeftShaft.J, w3, vehicle.wheel_3.rim.mass.w.der},
            {mechanics.inertia + driveline.rearRightShaft.J, w4, vehicle.wheel_4.rim.mass.w.der}};
        double power = 0;
        for (const auto& [inertia, speed, acceleration] : parts) power += inertia * speed * acceleration;
        // The engine gives 50 less 7 of friction, and the slipping clutch takes 40 times the speed
        // difference. With equal bias that is 43 * 300 + 40 * (227.7 - 300) = 10008.
        const double given = (50 - 7) * w + 40 * (w_in - w);
        EXPECT_NEAR(power, given, 1e-9 * given) << bias;
        EXPECT_LT(driveline.summary.driveShaftTorque, 0);
    }
}

TEST_F(DriveMechanicsTest, ClosesAndOpensInNeutral) {
    zeroGear.free = false;
    zeroGear.aClose = 1700;
    zeroGear.startTime = 0;
    // While the clutch closes, the slip changes at the rate aClose; at 0.15 s it is closed and the
    // rate has to be zero.
    for (const auto& [time, slip] : {std::pair{0.05, 1700.0}, std::pair{0.15, 0.0}}) {
        modelInstance().modelTime = time;
        mechanics.solve();
        EXPECT_NEAR(zeroGear.w_rel.der, slip, 1e-9);
    }
    zeroGear.free = true;
    zeroGear.tauHold = 32;
    // While it opens, the held torque fades: at 0.05 s half of 32 is left, at 0.15 s nothing.
    for (const auto& [time, torque] : {std::pair{0.05, 16.0}, std::pair{0.15, 0.0}}) {
        modelInstance().modelTime = time;
        mechanics.solve();
        EXPECT_NEAR(zeroGear.tau, torque, 1e-9);
    }
    modelInstance().modelTime = 0;
    // A shift time of zero has to be reported, with the name of the parameter in the message.
    zeroGear.shiftTime = 0;
    EXPECT_NE(reportOf([&] { zeroGear.demand(); }).find("kinematicClutch_ZeroGearDisconnect.shiftTime"),
              std::string::npos);
}

TEST_F(DriveMechanicsTest, SticksUntilTheTorqueIsTooHigh) {
    // At rest sa is the torque that the bearing has to hold.
    bearing.mode = BearingFriction::stuck;
    bearing.w = 0;
    bearing.locked = true;
    // Without clutch torque, only the torque on the shaft and the bearing act on the flywheel.
    clutch(0);
    for (const auto& [torque, direction] : {std::pair{6.9, 0}, {7.1, 1}, {-6.9, 0}, {-7.1, -1}}) {
        vehicle.engine.friction.torqueOnShaft = torque;
        // The previous pair may have left the bearing starting in one direction, so each pair
        // begins stuck again.
        bearing.startForward = bearing.startBackward = false;
        bearing.locked = true;
        mechanics.solve();
        EXPECT_NEAR(bearing.sa, torque, 1e-12);
        EXPECT_EQ(vehicle.engine.flywheel.rotatingBody.w.der, 0);

        // True means that the mode has changed and the accelerations must be solved again, which
        // the next solve does.
        EXPECT_EQ(bearing.change(false), direction != 0) << torque;
        EXPECT_EQ(bearing.startForward, direction > 0);
        EXPECT_EQ(bearing.startBackward, direction < 0);
        mechanics.solve();
        // Once it slides, friction takes 7 of the 7.1, and the remaining 0.1 on an inertia of 0.06
        // gives 1.667 rad/s2. Below the limit the result stays zero.
        EXPECT_NEAR(vehicle.engine.flywheel.rotatingBody.w.der, direction * 0.1 / 0.06, 1e-9);
    }
}
