/*
 * Runs the driver in three settings: in the whole car at its start, as single blocks fed by hand,
 * and in a small substitute car that is simulated over time. The first group evaluates the
 * initialization and compares results or error reports. The second calls changeStates and its
 * relatives directly and compares their rates with exact values. The last replaces the mechanics
 * by a few equations but keeps the real driver, so that his control loop closes without the full
 * vehicle.
 */
#include "control_bus.h"
#include "drive_bench.h"
#include "driver/driver_environment.h"
#include "driving.h"
#include "dsmodel/section_end.h"
#include "road/road.h"
#include "simulation/method_registry.h"
#include "state_of.h"
#include "whole_car.h"
#include <numbers>

// ---- The start of the whole car ----

class DriverAtTheStart : public testing::Test {
protected:
    // The model comes first so that theCar() is asked for its parts after the model has been set
    // up. The references stay valid while the tests change parameters and evaluate again.
    ModelWithVectors model{carModel()};
    Car& car = theCar().car;
    Driver& driver = car.driver;
    DriverEnvironment& environment = car.vehicle.driverEnvironment;
    std::string messages;

    DriverAtTheStart() {
        // The callback is set before the first evaluation so that its messages are caught as well.
        // It holds a pointer to this fixture, which is why the destructor has to take it away
        // before messages is gone.
        simInstance().log.messageCallback = [this](int, const std::string& text) {
            messages += text;
            return 0;
        };
        EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    }
    ~DriverAtTheStart() { simInstance().log.messageCallback = {}; }

    // Gives the messages of a failed start, or "none" if it succeeds. Since messages is emptied
    // first, old text cannot satisfy a search. After a successful start it still holds the
    // warnings, and a test can read them there.
    std::string reportOfStart() {
        messages = "";
        return model.evaluate(Demand::initialization) ? messages : "none";
    }
};

TEST_F(DriverAtTheStart, SteersLeftAndBrakes) {
    // The heading errors grow evenly from point to point: the second is twice the first, the
    // fourth four times, 4 * 0.19672 = 0.78689.
    const double headingErrors[] = {0.196721311, 0.393442623, 0.590163934, 0.786885246};
    for (int i = 0; i < 4; i++) EXPECT_NEAR(driver.summary.headingError[i], headingErrors[i], 5e-10);
    EXPECT_NEAR(driver.summary.lateralError[0], 0.147065786, 5e-10);
    EXPECT_NEAR(driver.summary.steering, -0.378355886, 5e-10);
    // The converter multiplies the driver's output by its gain of 7: 7 * -0.378356 = -2.648491.
    // The brake below goes through a gain of 0.1, so 0.21 becomes 0.021.
    EXPECT_NEAR(environment.steeringConverter.position.position, -2.648491205, 5e-10);

    EXPECT_NEAR(driver.summary.brake, 0.21, 1e-15);
    EXPECT_NEAR(environment.brakePedalConverter.position.position, 0.021, 1e-15);
    EXPECT_EQ(driver.summary.accelerator, 0);
    const auto& throttle = driver.longitudinalControl.accelBrakeDistribution.limIntegrator;
    ASSERT_EQ(model.evaluate(Demand::derivatives), 0);
    // The integrator stands at its upper limit of 1, and its rate is 0 because it may not be
    // pushed beyond it.
    EXPECT_EQ(throttle.y_int, 1);
    EXPECT_EQ(throttle.y_int.der, 0);
}

TEST_F(DriverAtTheStart, KnowsWhereHeIs) {
    car.vehicle.s_start = 5;
    car.vehicle.w_start = 0.2;
    car.vehicle.motion.yaw_start = 0.3;
    // Place, offset, height and speed are expected to be the same on a flat and on a banked road,
    // so the driver's values have to be relative to the road's surface and not to the world.
    for (const double banking : {0.0, 0.1}) {
        car.road.banking = banking;
        ASSERT_EQ(model.evaluate(Demand::initialization), 0);
        EXPECT_NEAR(driver.summary.sDriver, 5, 1e-9) << banking;
        EXPECT_NEAR(driver.gearClutchControl.sensedState.w, 0.2, 1e-9) << banking;
        EXPECT_NEAR(driver.senses.groundCoordinates.z, 0.25, 1e-9) << banking;
        EXPECT_NEAR(driver.gearClutchControl.sensedState.v_x, 10, 1e-12) << banking;
    }
}

TEST_F(DriverAtTheStart, ShowsHowFastHeWantsToDrive) {
    driver.driverProfile.speeds.speedAddMod = 0.8;
    auto& pedals = driver.longitudinalControl.accelBrakeDistribution;
    pedals.targetSpeedShares[1] = 0.5;
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    // The road asks for 5 and the driver takes 0.8 of it, 4 per target. With shares of 1, 0.5 and
    // 1 the weighted sum is 4 * 2.5 = 10, while the summary shows the speed without the factor
    // 0.8.
    EXPECT_NEAR(driver.summary.targetVelocity, 5, 1e-14);    // the road's own
    EXPECT_NEAR(pedals.sumOfTargetSpeeds, 0.8 * 5 * 2.5, 1e-14);
}

TEST_F(DriverAtTheStart, IsInAnyGearThatItStartsIn) {
    // A gear of 0 and a negative one count as engaged too: inGear tells that the gear asked for is
    // in, not that it drives the car forward.
    for (const int gear : {3, -1, 0}) {
        car.vehicle.initialGear = gear;
        ASSERT_EQ(model.evaluate(Demand::initialization), 0);
        EXPECT_TRUE(environment.inGear) << gear;
        EXPECT_EQ(driver.senses.gearEngagedRouting.output, 1) << gear;
    }
}

// Whatever name a result is read by.
TEST_F(DriverAtTheStart, NamesWhatItsPartsHandToEachOther) {
    std::map<std::string, double> values;
    // Records and declared values share their index, so the name of record i belongs to value i.
    // The map is a copy of the state after the start that the constructor evaluated.
    for (size_t i = 0; i < theCar().records.size(); i++)
        values[std::string(theCar().records[i].name)] = theCar().declarations.value(i);
    const auto expectSum = [&](const std::string& block, int inputs) {
        double sum = 0;
        for (int i = 1; i <= inputs; i++) {
            // A block without gains has no name ending in .k1 or .k2, and its inputs then count
            // with a factor of 1. at() is used for the rest, so a name that is missing throws
            // instead of passing as 0.
            const std::string k = block + ".k" + std::to_string(i);
            sum += (values.contains(k) ? values[k] : 1) * values.at(block + ".u" + std::to_string(i));
        }
        EXPECT_NEAR(values.at(block + ".y"), sum, 1e-14) << block;
    };
    const std::string control = "driver.longitudinalControl.controller.";
    for (const std::string i : {"[1]", "[2]", "[3]"}) {
        const std::string error = control + "speedError" + i, product = control + "product_Weighting" + i;
        EXPECT_EQ(values.at(error + ".y"), values.at(error + ".u1") - values.at(error + ".u2"));
        EXPECT_EQ(values.at(product + ".y"), values.at(product + ".u1") * values.at(product + ".u2"));
        expectSum("driver.planning.lateralPlanning.pathDistance" + i, 2);
        expectSum("driver.planning.longitudinalPlanning.followRoadProfile.pathDistance" + i, 2);
    }
    expectSum(control + "currentPID.add_PID", 3);
    expectSum(control + "LookAheadPID[2].add_PID", 2);
    expectSum(control + "addLookAheadCurrent", 2);
    expectSum("driver.lateralControl.add3", 3);
    EXPECT_EQ(values.at("driver.planning.sensedState.v_x"), 10);
    EXPECT_EQ(values.at("vehicle.brakes.controlBus.wheel_3.hubData.w"), car.vehicle.wheel_3.rim.mass.w);
    // Names count from 1, so r_0[3] is the z of the vector, just as wheel_3 is the third wheel.
    EXPECT_EQ(values.at("driver.controlBus.chassisBus.r_0[3]"), car.vehicle.chassisFrame.r_0.z);
}

TEST_F(DriverAtTheStart, RefusesWhatCannotBeDriven) {
    struct Case {
        const char* variable;
        Real& value;
        double wrong;
        const char* report;
    };
    DriverProfile& profile = driver.driverProfile;
    // One value at a time is made wrong and put back afterwards, so that a report can come from
    // that value alone. The lower limit of a pedal is -s_max: with s_max = -1 it becomes 1 and
    // lies above the upper limit of -1.
    for (const Case& c : {
             Case{"brake pedal", environment.brakePedalConverter.s_max, -1, "uMax (=-1) < uMin (=1)"},
             Case{"clutch pedal", environment.clutchPedalConverter.s_max, -1, "uMax (=-1) < uMin (=1)"},
             Case{"accelerator", driver.longitudinalControl.accelBrakeDistribution.accelerator.uMax, -1,
                  "uMax (=-1) < uMin (=0)"},
             Case{"point ahead", profile.lateral.upperLimits[2], 0.5,
                  "Limits must be consistent. However, uMax (=0.5) < uMin (=0.9)"},
             Case{"time of integral", profile.speed.tIntegralCur, -1,
                  "Delay time 1 exceeded maximum delay time -1"},
             Case{"share of the road's speed", profile.speeds.speedAddMod, 0,
                  "division by zero: (1.0) / (driver.driverProfile.speedAddMod)"},
         }) {
        const double right = c.value;
        c.value = c.wrong;
        EXPECT_NE(reportOfStart().find(c.report), std::string::npos) << c.variable << ": " << messages;
        c.value = right;
    }
    // A derivative time of 0 is a divisor only while the derivative has a gain. With the gain back
    // at 0 the same time is accepted.
    profile.steering.headingDerivativeGain = 0.1;
    profile.steering.headingDerivativeTime = 0;
    EXPECT_NE(reportOfStart().find("division by zero: (driver.lateralControl.headingPID[1]"),
              std::string::npos);
    profile.steering.headingDerivativeGain = 0;
    EXPECT_EQ(reportOfStart(), "none");
}

TEST_F(DriverAtTheStart, MayNotLeaveATableThatEnds) {
    driver.driverProfile.longWeights.extrapolation = Lookup1D::noExtrapolation;
    EXPECT_EQ(reportOfStart(), "none");
    // At the usual start speed the lookup stays within the table; at 31 it lies beyond the last
    // row, and without extrapolation the start has to fail.
    car.vehicle.v_start = 31;
    EXPECT_NE(reportOfStart().find("Table outside of limits with extrapolation==NoExtrapolation"),
              std::string::npos)
        << messages;
}

TEST_F(DriverAtTheStart, WarnsOnceOfATableWithoutPeriod) {
    // Counts the places where the phrase stands in the collected messages. The search goes on one
    // character behind each hit; without that step it would find the same place for ever.
    const auto warnings = [&] {
        int count = 0;
        for (size_t at = 0; (at = messages.find("is not periodic", at)) != std::string::npos; at++) count++;
        return count;
    };
    driver.driverProfile.longWeights.extrapolation = Lookup1D::periodic;
    EXPECT_EQ(reportOfStart(), "none");
    EXPECT_EQ(warnings(), 0);
    driver.driverProfile.longWeights.data(2, 1) = 2;    // another slope too
    // The first round expects two warnings, the second none. In both, the start is evaluated twice
    // but messages is emptied once, so a count that stays at 2 shows that the repeated evaluation
    // did not warn again.
    for (const int expected : {2, 0}) {
        reportOfStart();
        const bool namesEnd = messages.find("table_SpeedWeighting.xMax, ") != std::string::npos;
        EXPECT_EQ(namesEnd, expected > 0) << messages;
        model.evaluate(Demand::initialization);
        EXPECT_EQ(warnings(), expected) << messages;
    }
}

// ---- Hands, feet and memory ----

TEST(PositionFilter, FollowsAStep) {
    Declarations declarations;
    PositionFilter hand("hand", PositionFilter::rotation), pedal("pedal", PositionFilter::translation);
    Values values(declarations);
    const auto after = [](PositionFilter& filter, double frequency, double time) {
        filter.dependentParameters(frequency);
        filter.demand = 1;
        constexpr int steps = 20'000;
        // The first changeStates gives the rates at the start of the step, the second those in its
        // middle. The full step then goes from the saved start values with the middle rates. With
        // 20,000 steps h is 1 microsecond for the hand, and the error of the method, which shrinks
        // with h squared, stays far below the tolerance.
        for (int i = 0; i < steps; i++) {    // the midpoint of each step
            const double position = filter.position, speed = filter.speed, h = time / steps;
            filter.changeStates();
            filter.position = position + h / 2 * filter.position.der;
            filter.speed = speed + h / 2 * filter.speed.der;
            filter.changeStates();
            filter.position = position + h * filter.position.der;
            filter.speed = speed + h * filter.speed.der;
        }
        return double(filter.position);
    };
    EXPECT_NEAR(after(hand, 10, 0.02), 0.514330, 5e-7);
    EXPECT_NEAR(after(pedal, 50, 0.01), 0.963493, 5e-7);
}

// The integral covers a sliding window of one second. With u = 1 it grows by 0.05 per second until
// the window is full and then stays at 0.05: at 2.1 the total is 0.105, the total one second
// earlier was 0.055, and the difference is 0.05.
TEST(SpeedPID, RemembersTheLastSecond) {
    WholeCar model;
    model.parameters();
    // Ends the initialization by hand, since the history has to be kept as in an ordinary run.
    model.instance.initCallWord = 0;
    SpeedPID& pid = model.car.driver.longitudinalControl.controller.currentPID;
    pid.startIntegral();
    pid.u = 1;
    pid.changeStates();
    ModelCallArguments call = model.arguments();
    call.computedLevel = 1;
    const auto at = [&](double time) {
        model.instance.modelTime = time;
        pid.integral.uInt = time * pid.integral.uInt.der;
        pid.rememberIntegral(call);
        return double(pid.recentIntegral);
    };
    for (int i = 0; i < 40; i++) at(i * 0.01);
    // Asking twice at the same time must give the same answer; a second entry for one moment may
    // not disturb the history.
    EXPECT_NEAR(at(0.4), 0.02, 1e-15);
    EXPECT_NEAR(at(0.4), 0.02, 1e-15);
    // An integrator with step control may try 0.7, reject it and go on from 0.45. What was
    // remembered for 0.7 must then not spoil the later values.
    at(0.7);    // a step that is taken back
    for (const double time : {0.45, 0.9, 1.0, 1.3, 2.1})
        EXPECT_NEAR(at(time), 0.05 * std::min(time, 1.0), 1e-15) << time;
}

TEST(LimitedIntegrator, RestsAtItsLimits) {
    WholeCar model;
    auto& integrator = model.car.driver.longitudinalControl.accelBrakeDistribution.limIntegrator;
    integrator.outMin = 0.2;
    struct Case {
        double y, u, rate;
    };
    // The rate is stopped at or beyond a limit only when the input pushes further out: at 1.1 an
    // input of 2 gives 0. An input that leads back passes unchanged, so 0.1 with 2 gives 2 and the
    // state can return into its range.
    for (const Case& c : {Case{0.5, -2, -2}, Case{1, 2, 0}, Case{1.1, 2, 0}, Case{1, -2, -2},
                          Case{0.2, -2, 0}, Case{0.1, -2, 0}, Case{0.1, 2, 2}}) {
        integrator.y_int = c.y;
        integrator.u = c.u;
        integrator.changeStates();
        EXPECT_EQ(integrator.y_int.der, c.rate) << c.y << ' ' << c.u;
    }
}

// Where the road wants to be driven faster and faster.
TEST(SpeedPlanning, KnowsHowTheTargetsChange) {
    WholeCar model;
    Road& road = model.car.road;
    road.constantVelocity = false;
    road.startAccelerationAfter = 2;
    model.parameters();
    LongitudinalPlanning& planning = model.car.driver.planning.longitudinalPlanning;
    auto& targets = planning.followRoadProfile.targets;
    planning.followRoadProfile.distanceAhead.lookupTable.yK = 1.5;
    RealWithDer& v_x = model.car.driver.gearClutchControl.sensedState.v_x;
    v_x = 8;
    v_x.der = 1.5;
    const double h = 1e-5;
    // Moves the car along its path near time 0: place 4 + 8t and speed 8 + 1.5t. The three targets
    // are returned as copies, so the order in which the two calls of the difference run does not
    // matter.
    const auto at = [&](double time) {
        planning.look(road, 4 + 8 * time, v_x + v_x.der * time);
        return Vector{targets[0].u, targets[1].u, targets[2].u};
    };
    const Vector difference = (at(h) - at(-h)) / (2 * h);
    // The differences have left the targets at a shifted time. Looking once more at time 0
    // restores the state for which follow then computes the rates by formula.
    at(0);
    planning.follow(road, 8, v_x);
    EXPECT_GT(difference.z, difference.x);
    expectNear({targets[0].u.der, targets[1].u.der, targets[2].u.der}, difference, 1e-9, "rates");
}

// ---- Round the circle ----

namespace {

// A small car without slip. Its rear wheels run with the speed that stands in prismatic_x.v.
struct SmallCar {
    static constexpr double wheelbase = 1.547, mass = 230;
    static inline double w_start = 0, v_start = 10;

    static void move(Car& car) {
        VehicleMotion& motion = car.vehicle.motion;
        motion.place();
        const double v = motion.prismatic_x.v;
        const double sideways =
            v * std::tan(-0.07 * car.vehicle.driverEnvironment.steeringConverter.position.position);
        Frame& chassis = car.vehicle.chassisFrame;
        // R.T leads from the world to the car, so its transpose turns the velocity of the car's
        // axes into the world's.
        chassis.r_0.der = transpose(Matrix(chassis.R.T)) * Vector{v, sideways, 0};
        chassis.R.w = {0, 0, sideways / wheelbase};
        // This model computes no acceleration of the frame, so the sensor gets zeros before it
        // measures the motion set above.
        car.vehicle.driverEnvironment.absoluteSensor.a_0 = {0, 0, 0};
        car.vehicle.driverEnvironment.absoluteSensor.measure(chassis);
    }
    static void accelerate(Car& car) {
        VehicleMotion& motion = car.vehicle.motion;
        const Frame& chassis = car.vehicle.chassisFrame;
        // These rates are taken from the chassis frame, so move has to run first at the same
        // state. The accelerator comes from drive for the same reason.
        motion.prismatic_x.s.der = chassis.r_0.der.x;
        motion.prismatic_y.s.der = chassis.r_0.der.y;
        motion.revolute_z.phi.der = chassis.R.w.z;
        const double v = motion.prismatic_x.v;
        const double brake = car.vehicle.driverEnvironment.brakePedalConverter.position.position;
        // Drive minus brake minus air drag. With no accelerator, a brake position of 0.021 and v =
        // 10 this is (-420 - 36) / 230 = -1.98.
        motion.prismatic_x.v.der =
            (2000 * car.driver.summary.accelerator - 20'000 * brake - 0.36 * v * v) / mass;
    }
    static void start(Car& car, ModelCallArguments& call) {
        // move reads the steering position, so it needs a value before the frame can be placed and
        // the driver can be started from it.
        car.vehicle.driverEnvironment.steeringConverter.position.position = 0;
        move(car);
        startDriving(car, call);
        car.driver.longitudinalControl.accelBrakeDistribution.limIntegrator.start(call);
    }
    static void equations(ModelCallArguments& call) {
        Car& car = theCar().car;
        car.vehicle.w_start = w_start;
        car.vehicle.v_start = v_start;
        sections(call, [&] {
            takeParameters(car, call);
            takeStartValues(car, call);
            if (openInitialEquations(call)) start(car, call);
            if (openInitialPass(call)) modelPreUpdate(call, SectionEnd::initialization);
            // The levels build on each other: motion and the driver's outputs first, the rates
            // from them next, and what has to be watched for events last.
            if (openLevel(call, 1)) {
                move(car);
                drive(car, call);
            }
            if (openLevel(call, 2)) {
                car.vehicle.driverEnvironment.changeStates();
                car.driver.changeStates();
                accelerate(car);
            }
            if (openLevel(call, 3))
                car.driver.watch(call, car.road, car.vehicle.chassisFrame,
                                 car.vehicle.driverEnvironment.absoluteSensor.v.der.x);
            car.driver.longitudinalControl.controller.checkContinuity(call);
            modelPreUpdate(call, SectionEnd::simulation);
        });
    }
};

ModelDescription smallCar() {
    return carWith(
        [](ModelCallArguments& call) { theCar().vectors.runPart(call, [&] { SmallCar::equations(call); }); });
}

const char *const across = "driver.gearClutchControl.sensedState.w", *const steering =
                                                                         "driver.summary.steering";

}    // namespace

TEST(SmallCar, IsDrivenRoundTheCircle) {
    // The start values are static and outlive a test, so both tests set the two of them.
    SmallCar::w_start = 0;
    SmallCar::v_start = 10;
    BenchRun run(smallCar(), 15, 300);
    run.experiment.Algorithm = Method::DASSL;
    ASSERT_EQ(run.simulate(), RunStatus::ended) << run.messages;
    EXPECT_NEAR(run.lowest(across), -0.358, 0.0005);
    const std::vector<double> laps = run.changes("driver.senses.lap.nLap");
    // Without a lap laps[0] would not exist, so the test stops here in that case.
    ASSERT_FALSE(laps.empty());
    EXPECT_NEAR(laps[0], 7.4129, 0.00005);
    // The speed has come down from 10 to the 5 that the road asks for.
    EXPECT_NEAR(run.at(15, "vehicle.motion.prismatic_x.v"), 4.998422, 5e-7);
    EXPECT_NEAR(run.at(15, across), 0.006660, 5e-7);
    EXPECT_NEAR(run.at(15, steering), -0.416577, 5e-7);
}

TEST(SmallCar, ComesBackToTheLine) {
    SmallCar::w_start = 0.5;
    SmallCar::v_start = 5;
    BenchRun run(smallCar(), 8, 100);
    ASSERT_EQ(run.simulate(), RunStatus::ended) << run.messages;
    // Started 0.5 beside the line, the car may not swing further out on that side. At the end it
    // keeps about the same small offset as in the run above.
    EXPECT_LE(run.highest(across), 0.5 + 1e-9);
    EXPECT_NEAR(run.at(8, across), 0.0067, 0.01);
}
