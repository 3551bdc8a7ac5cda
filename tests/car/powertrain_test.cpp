/*
 * Runs single steps of the powertrain and compares what they leave in the car with known numbers.
 * A test writes speeds, pedals, torques or tables straight into the car, calls a step such as
 * slipClutch, burnFuel, startSpeeds or showPowertrain, and reads the results from the same
 * structures. The fixture has run start() by then; tests that change the gears' tables or the
 * initial gear call it again and set their states afterwards. The key travels over controlBus, so
 * readKey comes before the steps that depend on it.
 */
#include "control_bus.h"
#include "controllers/engine_controller.h"
#include "controllers/engine_supplies.h"
#include "driveline/driveline.h"
#include "driver/driver_environment.h"
#include "engine/engine.h"
#include "powertrain.h"
#include "system/total_mass.h"
#include "transmission/engine_mounts.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"
#include "whole_car.h"

// Steps of the powertrain, on a level chassis at rest.
struct Powertrain : WholeCar, testing::Test {
    Vehicle& vehicle = car.vehicle;
    Engine& engine = vehicle.engine;
    Transmission& transmission = vehicle.transmission;
    Gearset& gearset = transmission.gearset;
    SpinningBody& flywheel = engine.flywheel.rotatingBody;

    Powertrain() { start(); }
    void start() {
        parameters();
        car.totalMass.T = Matrix{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
        car.totalMass.rates.der = Matrix{};
        vehicle.driveline.mountTorque = 0;
    }
};

// The twist changes at the same rate for the three pedals, so it follows from the slip of 300 -
// 302 = -2 and not from the pressure. The lining's torque is cut to the highest that the pressure
// allows: 158.7 passes whole under 202.5, becomes 141.75 with the pedal at 0.03, and vanishes at
// 0.1.
TEST_F(Powertrain, ClutchHoldsUntilItSlips) {
    Clutch::Plates& plates = transmission.clutch.clutchPlates;
    flywheel.w = 302;
    gearset.inputShaft.w = 300;
    plates.z = -0.1;
    for (const auto& [pedal, highest, torque] :
         {std::tuple{0.03, 141.75, -141.75}, {0.0, 202.5, -158.708856806}, {0.1, 0.0, 0.0}}) {
        vehicle.driverEnvironment.clutchPedalConverter.position.position = pedal;
        slipClutch(car);
        EXPECT_NEAR(plates.tau_max, highest, 1e-12);
        EXPECT_NEAR(plates.z.der, -1.541633764, 5e-10);
        EXPECT_NEAR(transmission.summary.tauClutch, torque, 5e-10) << pedal;
        EXPECT_EQ(car.controlBus.engineBus.torque, -transmission.summary.tauClutch);
    }
}

TEST_F(Powertrain, ClutchStartsWithATwistedLiningWhereItSlips) {
    Clutch::Plates& plates = transmission.clutch.clutchPlates;
    const double highest = plates.z_max;
    // With pressure and a slip of 1 the lining starts fully twisted, in the direction of the slip.
    // A slip of 0.1 is too small for that and starts without twist, as does a clutch without
    // pressure.
    for (const auto& [force, slip, twist] :
         {std::tuple{100.0, 1.0, highest}, {100.0, -1.0, -highest}, {100.0, 0.1, 0.0}, {0.0, 1.0, 0.0}}) {
        transmission.clutch.slip(force, 100 + slip, 100);
        transmission.clutch.startLining();
        EXPECT_EQ(plates.z, twist) << force << ", " << slip;
    }
}

TEST_F(Powertrain, EngineBurnsByItsMaps) {
    flywheel.w = 350;
    EngineControlBus& bus = car.controlBus.engineControlBus;
    engine.starterMotor.filters.firstOrder.y = 3;
    engine.friction.mounting1D.phi.der = 0;
    engine.burn(0.75, 0, 0);
    EXPECT_NEAR(engine.engineMaps.torque, 48.711269025, 5e-10);
    EXPECT_NEAR(engine.friction.bearingFrictionVariableInput.tau0, 7.842253805, 5e-10);
    // The shaft gets 30 more than the maps give, ten times the 3 in the starter's filter: 48.711 +
    // 30 = 78.711. The friction of 7.842 is not part of it.
    EXPECT_NEAR(engine.friction.torqueOnShaft, 78.711269025, 5e-10);

    // no fuel by the controller, by the key, and from the tank
    FirstOrderFilter& throttle = vehicle.engineController.throttleDemand.throttleFilter;
    throttle.firstOrder.y = 0.75;
    // Three cases have one reason each to cut the fuel. The last has none and burns again, so a
    // cut does not outlast its reason.
    for (const auto& [overrun, key, noFuel] : {std::tuple{1, 2, 0}, {0, 1, 0}, {0, 2, 1}, {0, 2, 0}}) {
        vehicle.engineController.fuelling.timer_FuelCutTime.absolute = overrun;
        vehicle.engineController.revLimiter.toggle_fuelCut.True.newActive = false;
        vehicle.fuelTank.noFuel = noFuel;
        // The key reaches burnFuel over the bus, so it is read first.
        vehicle.engineController.readKey(key, bus);
        burnFuel(car);
        const bool burns = !overrun && key == 2 && !noFuel;
        EXPECT_NEAR(engine.engineMaps.torque, burns ? 48.711269025 : 0, 5e-10);
        EXPECT_EQ(engine.fuelCutOff, burns ? 0 : 1);
    }
}

TEST_F(Powertrain, EngineUsesFuelWhenItDrives) {
    flywheel.w = 400;
    // At 400 rad/s a torque of 40 is 16 kW of work, which takes fuel. At -40 the car drives the
    // engine, and the flow is 0 rather than negative.
    for (const auto& [torque, flow] : {std::pair{40.0, 0.001419017220}, {-40.0, 0.0}})
        EXPECT_NEAR(engine.fuelFlow(torque), flow, 5e-13);
}

TEST_F(Powertrain, GearsLoseAShareOfTheTorque) {
    for (GearLossData& gear : gearset.lossData) {
        // The table is a matrix written row by row: speeds in the first row, torques in the first
        // column, efficiencies in the rest, here 0.9 throughout.
        gear.efficiencyDriving = {0, 0, 1, 0, 0.9, 0.9, 1, 0.9, 0.9};
        gear.efficiencyDriven = gear.efficiencyDriving;
    }
    // Derives the losses from the new tables. tauLoss is set to 0 after it, so its rate is the
    // whole loss over the time constant of 0.01.
    start();
    gearset.gearLosses.tauLoss = 0;
    // Where speed and torque have the same sign the gears drive and lose a tenth: 0.1 * 30 / 0.01
    // = 300. Otherwise they are driven and lose 1 / 0.9 - 1 of the torque: 6 * 0.1111 / 0.01 =
    // 66.67. The loss has the sign of the speed, hence -333.33 at -100.
    for (const auto& [speed, torque, rate] :
         {std::tuple{100.0, 30.0, 300.0}, {100.0, -6.0, 66.6666667}, {-100.0, 30.0, -333.3333333}}) {
        gearset.inputShaft.w = speed;
        gearset.kinematicClutch_ZeroGearDisconnect.w_rel = 0;
        gearset.kinematicClutch_ZeroGearDisconnect.tau = torque;
        gearset.changeStates();
        EXPECT_NEAR(gearset.gearLosses.tauLoss.der, rate, 5e-8) << speed << ", " << torque;
    }
}

// At half of the highest torque a quarter is lost.
TEST_F(Powertrain, GearsLoseMoreUnderALoadWhereTheirTablesSaySo) {
    // Efficiency falls from 1 without torque to 0.5 at 80, whatever the speed. At 40 it is
    // interpolated to 0.75, so a loss of 10 is approached at 1000 a second.
    for (GearLossData& gear : gearset.lossData) gear.efficiencyDriving = {0, 0, 100, 0, 1, 1, 80, 0.5, 0.5};
    gearset.gearLosses.tauMax = 80;
    gearset.gearLosses.wMax = 100;
    start();
    gearset.gearLosses.tauLoss = 0;
    gearset.inputShaft.w = 100;
    gearset.kinematicClutch_ZeroGearDisconnect.w_rel = 0;
    gearset.kinematicClutch_ZeroGearDisconnect.tau = 40;
    gearset.changeStates();
    EXPECT_NEAR(gearset.gearLosses.tauLoss.der, 0.25 * 40 / 0.01, 1e-6);
}

TEST_F(Powertrain, StartsWithWheelsAndRatio) {
    // Wheels at 38.955 rad/s give the input shaft three times as much, 116.866, and in first gear
    // three times that, 350.597. With gear 0 the engine starts at 78.54 rad/s, which is 750
    // revolutions a minute. With the key at 1 it rests, though the input shaft turns with the
    // wheels.
    for (const auto& [gear, key, engineSpeed] :
         {std::tuple{1, 2, 350.596715610}, {0, 2, 78.53981633974483}, {1, 1, 0.0}}) {
        vehicle.initialGear = gear;
        start();
        // Wheel speeds and key are set after start(), so that it cannot overwrite them.
        vehicle.wheel_3.rim.mass.w = vehicle.wheel_4.rim.mass.w = 10 / 0.2567052;
        vehicle.engineController.readKey(key, car.controlBus.engineControlBus);
        startSpeeds(car);
        EXPECT_NEAR(flywheel.w, engineSpeed, 5e-10);
        EXPECT_NEAR(gearset.inputShaft.w, (gear ? 3 : 1) * 116.865571870, 5e-9);
    }
}

// Angles and speeds that are shown fit together.
TEST_F(Powertrain, ShowsAnglesThatFollowTheSpeeds) {
    const double w3 = 30, w4 = 36, w = 300, w_in = 290, slip = 5;
    ZeroGearClutch& zeroGear = gearset.kinematicClutch_ZeroGearDisconnect;
    Driveline& driveline = vehicle.driveline;
    // A bias of 2 makes wheel_3 count twice: (2 * 30 + 36) / 3 = 32, and the final drive of 3
    // gives the 96 expected below.
    driveline.rearDifferential.differentialTorqueBias = 2;
    vehicle.wheel_3.rim.mass.w = w3;
    vehicle.wheel_4.rim.mass.w = w4;
    gearset.inputShaft.w = w_in;
    gearset.mounting1D.phi = engine.friction.mounting1D.phi = 0.1;
    zeroGear.w_rel = slip;
    turnShafts(vehicle);
    gearset.gearLosses.phi_a.der = w_in + slip;

    // The speeds are constant, so the angles at t = 0 and t = 1 differ by just the speeds, and
    // fixed offsets such as the mountings' 0.1 drop out.
    const auto angles = [&](double t) {
        vehicle.wheel_3.rim.mass.phi = w3 * t;
        vehicle.wheel_4.rim.mass.phi = w4 * t;
        flywheel.phi = w * t;
        gearset.inputShaft.phi = w_in * t;
        zeroGear.phi_rel = slip * t;
        showPowertrain(car, {});
        return std::array<double, 5>{driveline.rearPropshaft.phi, gearset.variator.phi_a,
                                     gearset.variator.phi_b, transmission.clutch.clutchPlates.phi_rel,
                                     engine.friction.bearingFrictionVariableInput.phi};
    };
    const std::array<double, 5> first = angles(0), second = angles(1);
    // In the order of the array that angles returns. The clutch's entry is 290 - 300 = -10.
    const double speeds[] = {driveline.rearPropshaft.w, gearset.variator.w_a, gearset.variator.w_b, w_in - w,
                             w};
    for (int i = 0; i < 5; i++) EXPECT_NEAR(second[i] - first[i], speeds[i], 1e-12) << i;
    EXPECT_NEAR(driveline.rearPropshaft.w, 96, 1e-12);
}

TEST_F(Powertrain, MovesWithTheChassis) {
    vehicle.chassisFrame.r_0 = Vector{0, 0, 0};
    vehicle.chassisFrame.r_0.der = {10, 0, 0};
    vehicle.chassisFrame.R.w = {0, 0, 2};
    transmission.watch(vehicle.chassisFrame, engine.crankEndOnChassis());
    showPowertrain(car, {});
    // Turning at 2 about z adds (-2y, 2x) to the 10 m/s forward. The housing at x = -1.2, y = 0.2
    // gets 10 - 0.4 = 9.6 and -2.4; the other points have the same x and another y.
    expectNear(transmission.housing.body.v_0, {9.6, -2.4, 0}, 1e-14, "housing");
    expectNear(engine.engineBlock.body.v_0, {10.1, -2.4, 0}, 1e-14, "engine block");
    expectNear(engine.flywheel.v_0, {9.7, -2.4, 0}, 1e-14, "flywheel");
    expectNear(vehicle.mounts.jointF.velocity, {10.1, -2.4, 0}, 1e-14, "mounts");

    // About the chassis' z axis the shafts resist with a torque about its x axis.
    gearset.inputShaft.w = 300;
    gearset.outputShaft.w = 100;
    resistTurning(vehicle);
    // The shafts carry 0.9 + 0.2 = 1.1 along the crank, and turning that at 2 takes 2.2.
    EXPECT_NEAR(engine.gearsetTorque.x, 2 * (0.003 * 300 + 0.002 * 100), 1e-14);
    EXPECT_EQ(engine.gearsetTorque.z, 0);
}

// What the fuel has in energy drives the crank or warms the coolant.
TEST_F(Powertrain, HeatsItsCoolant) {
    engine.flywheel.torqueOfInertia = 0;
    engine.bearingForce = {-4, 3, -4};
    flywheel.w = 400;
    vehicle.engineCoolantSystem.T = 363.15;
    engine.friction.prescribedHeatFlow.alpha = 0.01;
    // Friction takes 8.18 * 400 = 3272 W, and 0.01 more for a kelvin above 293.15 K: at 70 K it is
    // 1.7 times as much.
    const double friction = 8.18, lost = friction * 400 * (1 + 0.01 * 70);
    // The fuel brings 66.6 kW and the shaft takes 40 * 400 = 16 kW, which leaves 50.6 kW of heat.
    // Fuel for 13.3 kW is less than the work, so the heat is held at 0. With a torque of -40 no
    // work is taken off, and the 4.44 kW become heat as a whole.
    for (const auto& [torque, fuel, burning] :
         {std::tuple{40.0, 0.0015, 44.4e6 * 0.0015 - 16000}, {40.0, 0.0003, 0.0}, {-40.0, 0.0001, 4440.0}}) {
        engine.friction.bearingFrictionVariableInput.slidingTorque(friction);
        engine.engineMaps.torque = torque;
        car.controlBus.fuelFlow = fuel;
        showPowertrain(car, {});
        EXPECT_NEAR(engine.engineBlock.heatOfBurning, burning, 1e-10);
        EXPECT_NEAR(vehicle.engineCoolantSystem.heatFlow, lost + burning, 1e-10);
    }
    EXPECT_EQ(engine.engineMaps.bearing.summary.f_axial, 4);
    EXPECT_EQ(engine.engineMaps.bearing.summary.f_normal, 5);
}

TEST_F(Powertrain, LiesAcrossTheCar) {
    showPowertrain(car, {});
    EXPECT_NEAR(transmission.transform_2.bendAngle, engine.transform_1.angle, 1e-15);
    vehicle.chassisFrame.r_0 = {1, 2, 3};
    flywheel.phi = 0.2;
    showPowertrain(car, {});
    // The engine lies at (-1.2, -0.05, 0.02) on the chassis and the starter at (-0.3, 0, 0.55)
    // from there; a level chassis lets the offsets add up. The starter's shaft turns ten times as
    // far as the flywheel, 2 for 0.2.
    expectNear(engine.starterMotor.r_0, {1 - 1.2 - 0.3, 2 - 0.05, 3 + 0.02 + 0.55}, 1e-15, "starter");
    EXPECT_EQ(engine.starterMotor.shaftAngle, 2);
}

TEST_F(Powertrain, ReportsWhatCannotBe) {
    const std::string gears = "vehicle.transmission.gearset.", control = "vehicle.engineController.";
    Real& bias = vehicle.driveline.rearDifferential.differentialTorqueBias;
    FirstOrderFilter& throttle = vehicle.engineController.throttleDemand.throttleFilter;
    Timer& timer = vehicle.engineController.fuelling.timer_FuelCutTime;
    IdleSpeedControl& idle = vehicle.engineController.idleSpeedControl;
    idle.PID_IdleThrottleDemand.output = 0.4;
    // These values make a divisor 0; the bias of -1 does so through 1 + bias. The text is the
    // divisor in brackets as the report has to name it. The tuples hold references, so a write to
    // variable changes the car and has to be undone for the next case.
    const std::tuple<Real&, double, std::function<void()>, std::string> cases[] = {
        {gearset.variator.T, 0, [&] { gearset.variator.shift(); }, "(" + gears + "variator.T)"},
        {bias, -1, [&] { turnShafts(vehicle); },
         "(1+vehicle.driveline.rearDifferential.differential.torqueBias)"},
        {throttle.firstOrder.T, 0, [&] { throttle.changeStates(1); },
         "(" + control + "throttleDemand.throttleFilter.firstOrder.T)"},
        {timer.T, 0, [&] { timer.changeStates(false); }, "(" + control + "fuelling.timer_FuelCutTime.T)"}};
    for (const auto& [variable, value, step, text] : cases) {
        const double before = variable;
        variable = value;
        EXPECT_NE(reportOf(step).find(text), std::string::npos) << text;
        variable = before;
    }
}
