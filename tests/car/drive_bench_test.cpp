/*
 * Simulates the bench in typical situations and compares speeds, event times and modes with known
 * figures. The fixture keeps one run per test: simulate builds it from the settings and carries it
 * to the end, and the checks then read its rows. One further test evaluates the initialization
 * twice without a simulation, to see that a start from known values works out the same modes.
 */
#include "drive_bench.h"
#include "dsmodel/model_with_vectors.h"
#include <gtest/gtest.h>
#include <optional>

static const std::string engineSpeed = "vehicle.engine.flywheel.rotatingBody.w",
                         throttle = "controlBus.engineControlBus.throttleAngle_1",
                         fuelCut = "controlBus.engineControlBus.fuelCutOffReal",
                         idleControl = "vehicle.engineController.idleSpeedControl.enableIdleControl",
                         bearing = "vehicle.engine.friction.bearingFrictionVariableInput.";
// Turns rad/s into rev/min when multiplied.
static constexpr double rpm = 9.549296585513721;

class DriveBench : public testing::Test {
protected:
    // A run needs its settings when it is constructed, so it can't exist before simulate is
    // called. It stays alive until the test ends, as the checks read its rows.
    std::optional<BenchRun> run;
    void simulate(const BenchSettings& settings, double stopTime, int intervals) {
        // An earlier run is destroyed first, and its destructor resets the simulation instance
        // before the new one is built.
        run.emplace(settings, stopTime, intervals);
        ASSERT_EQ(run->simulate(), RunStatus::ended) << run->messages;
    }
    double speed(double time) { return DriveMechanics::radius * run->at(time, "vehicle.wheel_3.rim.mass.w"); }
};

TEST_F(DriveBench, DrivesOffInFirstGear) {
    simulate({.speed = 5, .pedal = 1}, 2, 2);
    EXPECT_NEAR(speed(1), 9.844, 0.002);
    EXPECT_NEAR(speed(2), 15.740, 0.002);
    // The bearing slides from the very start, since the engine already turns with the wheels.
    EXPECT_EQ(run->at(0, bearing + "mode"), 1);
    EXPECT_EQ(run->at(0, bearing + "locked"), 0);
}

TEST_F(DriveBench, CoastsAgainstTheEngine) {
    simulate({.speed = 10}, 2, 2);
    EXPECT_NEAR(speed(1), 9.124, 0.002);
    EXPECT_NEAR(speed(2), 8.280, 0.002);
    EXPECT_EQ(run->run.counters.nStateEvents, 1);    // the zero-gear clutch has closed
    // Output points are 1 s apart, so a row at 0.1 s can only come from the event.
    EXPECT_NEAR(run->rows[1].time(), 0.1, 1e-9);
}

TEST_F(DriveBench, Idles) {
    // The 600 intervals put rows 0.01 s apart, close enough for lowest to catch the dip below 900
    // rev/min before the speed settles.
    simulate({.gear = 0, .engine = 1600}, 6, 600);
    const std::vector<double> in = run->changes(idleControl);
    ASSERT_EQ(in.size(), 1);
    EXPECT_NEAR(in[0], 0.6951, 0.0005);
    EXPECT_NEAR(run->lowest(engineSpeed) * rpm, 887.1, 0.5);
    EXPECT_NEAR(run->at(6, engineSpeed) * rpm, 900, 0.5);
    EXPECT_NEAR(run->at(6, throttle), 0.09206, 5e-6);
}

TEST_F(DriveBench, CutsTheFuelAtTheHighestSpeed) {
    simulate({.gear = 0, .engine = 3000, .pedal = 1}, 1.3, 13);
    // After the second change the gaps alternate between about 0.157 and 0.051 s, as the cut-off
    // goes on and off in a steady rhythm.
    const double expected[] = {0.4702, 0.5724, 0.6234, 0.7801, 0.8311, 0.9878, 1.0388, 1.1955, 1.2465};
    const std::vector<double> changes = run->changes(fuelCut);
    // The loop below indexes expected by the number of changes, so the sizes have to agree first.
    ASSERT_EQ(changes.size(), std::size(expected));
    for (size_t i = 0; i < changes.size(); i++) EXPECT_NEAR(changes[i], expected[i], 0.0005);
    EXPECT_NEAR(run->highest(engineSpeed) * rpm, 6615.4, 0.5);
}

TEST_F(DriveBench, ComesToRestWithoutIgnition) {
    // The key goes from 2 to 0 after 1 s, and the engine runs down until the bearing sticks.
    simulate({.gear = 0, .engine = 1600, .keyAfter = 0, .keyTime = 1}, 3, 3);
    const std::vector<double> stops = run->changes(bearing + "mode");
    ASSERT_EQ(stops.size(), 1);
    EXPECT_NEAR(stops[0], 2.1266, 0.0005);
    EXPECT_EQ(run->at(3, bearing + "mode"), 0);
    EXPECT_NEAR(run->at(3, engineSpeed), 0, 1e-9);
    EXPECT_NEAR(run->rows[run->rows.size() - 2].time(), stops[0], 1e-9);    // nothing happens until the end
}

// Without a mode from before the bearing would lock at full speed, and without the first pass neutral would
// stay connected.
TEST(DriveBenchStart, GoesOnFromKnownValues) {
    setBench({.gear = 0, .engine = 1600});
    ModelWithVectors first(driveBench());
    ASSERT_EQ(first.evaluate(Demand::initialization), 0);
    ModelWithVectors second(driveBench());
    // Only the states are handed over; the modes have to be found anew from them.
    second.X = first.X;
    second.IUSER.knownValues = 1;
    ASSERT_EQ(second.evaluate(Demand::initialization), 0);
    const Vehicle& vehicle = theCar().car.vehicle;
    EXPECT_EQ(vehicle.engine.friction.bearingFrictionVariableInput.mode, 1);
    EXPECT_FALSE(vehicle.engine.friction.bearingFrictionVariableInput.locked);
    EXPECT_TRUE(vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect.free);
    EXPECT_LT(vehicle.engine.flywheel.rotatingBody.w.der, 0);
}

TEST_F(DriveBench, StartsTheEngineWithTheKey) {
    // The key stays at 3 for the first second and then goes back to 2. By 8 s the engine has to
    // idle on its own.
    simulate({.gear = 0, .engine = 300, .key = 3, .keyAfter = 2, .keyTime = 1}, 8, 8);
    EXPECT_NEAR(run->at(8, engineSpeed) * rpm, 900, 1);
}
