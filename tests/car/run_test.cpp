/*
 * Runs the whole car through initializations, steps and events and checks its values, its errors,
 * and that results do not depend on earlier calls. The fixture initializes the model; tests then
 * write states into model.X or fields of the car, evaluate for some Demand and read F, Y, W, Z or
 * the car itself. Fields of theCar() last beyond an evaluation, so several tests end by restoring
 * what they changed. Flags such as perturbed and unseen tell an evaluation what kind of call it
 * is, and are switched back before ordinary calls.
 */
#include "body/vehicle_motion.h"
#include "car_model.h"
#include "control_bus.h"
#include "controllers/engine_supplies.h"
#include "driver/driver_environment.h"
#include "dsmodel/model_with_vectors.h"
#include "engine/engine.h"
#include "instance/sim_instance.h"
#include "mechanics/world.h"
#include "state_of.h"
#include "suspension/front_axle.h"
#include "system/total_mass.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"
#include "whole_car.h"
#include <algorithm>
#include <cstring>
#include <functional>
#include <numbers>
#include <random>

class CarRun : public testing::Test {
protected:
    ModelWithVectors model{carModel()};
    Car& car = theCar().car;

    void SetUp() override {
        // Comes before the initialization, so that the car starts this way already.
        letGoOfTheWheel(model);
        ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    }
};

TEST_F(CarRun, SetsTheTextsOfItsVariables) {
    const std::pair<int, const char*> expected[] = {
        {0, "modelica://TeKoLa/Images/11.png"},
        {3, "NoName"},
        {4, "circular"},
        {13, ""},
        {285, "beam"},
        {837, "Constant_Radius.vehicle.wheel_1.contact.frictionCoefficient"},
        {1016, " RelativeRotationalSensor"},
        {1019, "NoName"},
        {1050, "Manual Transmission, Gearset"},
        {1242, "sphere"},
        {1251, "NoName"}};
    for (const auto& [slot, text] : expected) EXPECT_STREQ(modelGetString(slot), text) << slot;
}

TEST_F(CarRun, ShowsValuesInTheirUnitsAndDirections) {
    ColumnJoint& joint = car.vehicle.frontAxle.steering.lowerColumn.joint_a;
    RealWithDer& slip = car.vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect.w_rel;
    // Parameters and states go into the model's arrays, from which the initialization takes them.
    valueIn(model.DP, joint.compliance.tau0) = 3.78;
    stateOf(model, slip) = 5;
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    EXPECT_EQ(slip, 0);    // whatever the experiment says
    ASSERT_EQ(model.evaluateAnew(Demand::auxiliaries), 0);

    EXPECT_EQ(joint.compliance.tau, 3.78 - joint.compliance.tau_c);
    // Speeds are in radians a second inside and in revolutions a minute for the driver: 350.6
    // becomes about 3348.
    const double turns = car.vehicle.engine.flywheel.rotatingBody.w / (2 * std::numbers::pi);
    EXPECT_NEAR(car.driver.senses.engineSpeed, 60 * turns, 1e-9);
    Wheel& wheel = car.vehicle.wheel_1;
    EXPECT_NEAR(wheel.forceApplication.resolveForcesAndTorques.r.z, 0.26, 0.005);
    // A metre forward has to take the contact's reference point along with the wheel exactly,
    // hence the tolerance of 0.
    stateOf(model, car.vehicle.motion.prismatic_x.s) = 1;
    ASSERT_EQ(model.evaluateAnew(Demand::auxiliaries), 0);
    expectNear(wheel.contact.findContactPoint.r0, wheel.carrier.r_0, 0, "follows the wheel");
}

TEST_F(CarRun, StatesGoInAndDerivativesComeOut) {
    const auto& height = car.vehicle.motion.prismatic_z;
    // Refers to the slot in F and so shows what later calls write. A call for outputs leaves it at
    // 0, though the speed is 0.2 by then; the call for derivatives brings it up to date.
    const double& climbing = valueIn(model.F, height.s.der);
    stateOf(model, height.v) = 0.2;
    EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
    EXPECT_EQ(climbing, 0);
    EXPECT_EQ(model.evaluate(Demand::derivatives), 0);
    EXPECT_EQ(climbing, 0.2);
}

TEST_F(CarRun, ComputesParametersAtInitializationsOnly) {
    World& world = car.world;
    // axisLength is half of nominalLength. A step keeps the old 0.5, and the next initialization
    // makes it 1.
    world.nominalLength = 2;
    EXPECT_EQ(model.evaluateAnew(Demand::auxiliaries), 0);
    EXPECT_EQ(world.axisLength, 0.5);
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    EXPECT_EQ(world.axisLength, 1);
    world.nominalLength = 1;
}

TEST_F(CarRun, FailsWithTheFirstOfItsErrors) {
    Integer& mounts = car.vehicle.frontAxle.leftLinkage.upperControlArmMounts.n;
    // Either of the two errors is enough: the start still fails when the first is gone and
    // succeeds when both are. After that a direction n without length makes it fail again.
    mounts = 0;
    car.world.defaultWidthFraction = 0;
    EXPECT_EQ(model.evaluate(Demand::initialization), Status::modelError);
    mounts = 1;
    EXPECT_EQ(model.evaluate(Demand::initialization), Status::modelError);
    car.world.defaultWidthFraction = 20;
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    car.world.n = {0, 0, 0};
    EXPECT_EQ(model.evaluate(Demand::initialization), Status::modelError);
    car.world.n = {0, 0, -1};
}

TEST_F(CarRun, StartsWithGivenSpeedsUnlessItsStatesAreKnown) {
    // Gives the place in X of a state named without its "vehicle." The name has to exist, as the
    // record found is used at once.
    const auto state = [&](const std::string& name) -> double& {
        const auto isIt = [&](const ModelVariableRecord& r) { return r.name == "vehicle." + name; };
        return model.X[std::ranges::find_if(carModel().variables(), isIt)->index];
    };
    double &forward = state("motion.prismatic_x.v"), &sideways = state("motion.prismatic_y.v"),
           &height = state("motion.prismatic_z.s"), &spin = state("wheel_3.rim.mass.w");
    EXPECT_EQ(forward, 10);
    EXPECT_EQ(sideways, 0);
    EXPECT_EQ(height, 0.25);
    // That is 10 m/s over a rolling radius of 0.2567052 m.
    EXPECT_NEAR(spin, 38.95519062332979, 1e-12);

    forward = 7;
    spin = 3;
    // With knownValues set, the initialization keeps the states it finds. Without it, below, the
    // start speeds are written over them.
    model.IUSER.knownValues = 1;
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    EXPECT_EQ(forward, 7);
    EXPECT_EQ(spin, 3);

    car.vehicle.motion.yaw_start = 0.1;
    model.IUSER.knownValues = 0;
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    // The start speed points where the car does: a yaw of 0.1 splits 10 m/s into 9.95 and 0.998.
    EXPECT_NEAR(forward, 10 * std::cos(0.1), 1e-14);
    EXPECT_NEAR(sideways, 10 * std::sin(0.1), 1e-14);
    car.vehicle.motion.yaw_start = 0;
}

TEST_F(CarRun, StartsItsEngineWithTheWheels) {
    const Vehicle& vehicle = car.vehicle;
    const Gearset& gearset = vehicle.transmission.gearset;
    // Nine times the wheels' 38.955: three by the final drive and three by first gear. The engine
    // and the input shaft are equally fast, so the lining has no twist.
    EXPECT_NEAR(vehicle.engine.flywheel.rotatingBody.w, 350.596715610, 5e-10);
    EXPECT_NEAR(gearset.inputShaft.w, 350.596715610, 5e-10);
    EXPECT_EQ(gearset.kinematicClutch_ZeroGearDisconnect.w_rel, 0);
    EXPECT_EQ(vehicle.transmission.clutch.clutchPlates.z, 0);
    EXPECT_EQ(car.controlBus.driverBus.ignition, 2);
    EXPECT_TRUE(car.controlBus.engineControlBus.ignitionOn);
    EXPECT_FALSE(car.controlBus.engineControlBus.engineStart);
}

TEST_F(CarRun, NamesTheIntegerThatLeadsNowhere) {
    std::string messages;
    // The callback refers to a local string, so it has to be cleared before the test ends.
    simInstance().log.messageCallback = [&](int, const std::string& text) {
        messages += text;
        return 0;
    };
    // Puts a value in for one initialization and restores the old one whatever the status, so that
    // the cases stay independent.
    const auto start = [&](const std::string& name, double value) {
        const auto isIt = [&](const ModelVariableRecord& r) { return r.name == name; };
        const ModelVariableRecord r = *std::ranges::find_if(carModel().variables(), isIt);
        double& place = (r.flags & 7) == int(Kind::parameter) ? model.DP[r.index] : model.W[r.index];
        const double before = std::exchange(place, value);
        const int status = model.evaluate(Demand::initialization);
        place = before;
        return status;
    };
    // NAN is no integer, 1e300 does not fit into one, and the rest lie outside what the variable
    // allows. For the offset even -2147483648 is refused, though it is the lowest 32-bit integer.
    // The message has to name the variable.
    const std::pair<std::string, std::vector<double>> cases[] = {
        {"vehicle.initialGear", {NAN, 1e300, -7, -2, 7}},
        {"vehicle.transmission.gearset.gearLosses.numberOfGears", {-1, 0, 1e300}},
        {"driver.ignition.offset", {NAN, 1e300, -2147483648.}},
        {"vehicle.frontAxle.leftLinkage.rockerPushrod.rockerBody.sequence_start[2]", {NAN, 1e300}}};
    for (const auto& [name, values] : cases) {
        for (const double value : values) {
            // Emptied for a case, or the name could be found in the message of an earlier one.
            messages.clear();
            EXPECT_EQ(start(name, value), Status::modelError) << name << ' ' << value;
            EXPECT_NE(messages.find(name), std::string::npos) << value << messages;
        }
    }
    // The gears from -1 to 6 are allowed, so -2 and 7 above are the nearest wrong ones.
    for (int gear = -1; gear <= 6; gear++) EXPECT_EQ(start("vehicle.initialGear", gear), 0) << gear;
    simInstance().log.messageCallback = {};
}

TEST_F(CarRun, WarnsOnceWhenTheEngineBecomesTooHot) {
    int warnings = 0;
    simInstance().log.messageCallback = [&](int, const std::string& text) {
        // The comparison adds 1 for a message with this text and 0 for another.
        warnings += text.find("exeeded 120 degrees celcius or 248 farenheit") != std::string::npos;
        return 0;
    };
    // Not at the start, though it may be hot then.
    Real &temperature = car.vehicle.engineCoolantSystem.T,
         &threshold = car.vehicle.engine.engineBlock.warningThreshold;
    // With 200 K as threshold the engine is too hot during this initialization. The second one, at
    // 393.15 K or 120 degrees Celsius, has to begin afresh and be silent as well.
    threshold = 200;
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    threshold = 393.15;
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    EXPECT_EQ(warnings, 0);
    // 400 K is above the threshold. The first event warns, and the second finds it still passed
    // and adds nothing.
    temperature = 400;
    for (int i = 0; i < 2; i++) model.evaluateAnew(Demand::event);
    EXPECT_EQ(warnings, 1);
    simInstance().log.messageCallback = {};
}

// Together 18 N more than the car weighs: it starts a little too low.
TEST_F(CarRun, StandsOnItsTyres) {
    const WheelBus* const wheels[] = {&car.controlBus.wheel_1, &car.controlBus.wheel_2,
                                      &car.controlBus.wheel_3, &car.controlBus.wheel_4};
    // These add up to 2257 N.
    const double expected[] = {527, 442, 644, 644};
    for (int i = 0; i < 4; i++) {
        EXPECT_NEAR(wheels[i]->tyreForces.fz, expected[i], 1) << i;
        EXPECT_TRUE(wheels[i]->contactPoint.contact) << i;
    }
}

// One search for each wheel, and differences between perturbed states leave no trace.
TEST_F(CarRun, FindsItsContactPointsOnceAnEvaluation) {
    const auto solves = [&] {
        // The flag is added to the trace before the counters are read. They run on from call to
        // call, so a difference is taken; numbers 7 to 10 are those of the four wheels.
        model.IUSER.trace |= Trace::solverSummary;
        const std::vector<int> before = modelInstance().nonlinearSolves;
        EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
        std::array<int, 4> counts;
        for (int i = 0; i < 4; i++) counts[i] = modelInstance().nonlinearSolves[7 + i] - before[7 + i];
        return counts;
    };
    const std::array<int, 4> once{1, 1, 1, 1};
    const auto places = [&] {
        std::vector<double> places;
        for (const Wheel* wheel : {&car.vehicle.wheel_1, &car.vehicle.wheel_4}) {
            const FindContactPoint& point = wheel->contact.findContactPoint;
            places.insert(places.end(), {point.s, point.w, point.z});
        }
        return places;
    };
    EXPECT_EQ(solves(), once);
    const std::vector<double> ordinary = places();

    model.IUSER.perturbed = 1;
    const std::vector<double> states = model.X;
    // A state stays shifted when the next one is, so after the loop the whole vector is 1e-6 away.
    for (double& state : model.X) {
        state += 1e-6;
        EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
    }
    // Shows that the contact points did move, without which the equality at the end would prove
    // little.
    EXPECT_NE(places(), ordinary);
    model.X = states;
    model.IUSER.perturbed = 0;
    EXPECT_EQ(solves(), once);
    EXPECT_EQ(places(), ordinary);
}

// Solutions from those between the varied states must not spoil the small differences that Jacobians are
// made of.
TEST_F(CarRun, VariesItsStatesExactly) {
    model.IUSER.hasStepped = 1;    // searches start from the last accepted step
    constexpr double step = 1e-6;
    const std::vector<double> states = model.X;
    // perturbed is set for one call and cleared, so the next call is an ordinary one unless it
    // asks otherwise. The result is a copy of F.
    const auto derivativesAt = [&](const std::vector<double>& X, bool perturbed) {
        model.X = X;
        model.IUSER.perturbed = perturbed;
        EXPECT_EQ(model.evaluateAnew(Demand::derivatives), 0);
        model.IUSER.perturbed = 0;
        return model.F;
    };
    const std::vector<double> between = derivativesAt(states, false);
    for (size_t j = 0; j < states.size(); j++) {
        std::vector<double> varied = states;
        varied[j] += step;
        // exact comes from an ordinary evaluation at the varied state, found from a perturbed one.
        // The call between them goes back to the unvaried states; without it, found would start
        // from the solution it is compared with.
        const std::vector<double> exact = derivativesAt(varied, false);
        derivativesAt(states, false);
        const std::vector<double> found = derivativesAt(varied, true);
        for (size_t i = 0; i < exact.size(); i++) {
            // Errors are judged on the quotient, as a Jacobian holds it. The limit grows with the
            // entry: one of 500 may be off by 1e-3 * 501, about 0.5.
            const double size = std::abs(exact[i] - between[i]) / step;
            EXPECT_NEAR(found[i] / step, exact[i] / step, 1e-3 * (1 + size)) << i << " by " << j;
        }
    }
}

// Whatever a call leaves out, nothing of another point gets into what it gives.
TEST_F(CarRun, LeavesOutOnlyWhatNobodyReads) {
    model.IUSER.hasStepped = 1;    // searches start from the last accepted step
    // A fixed seed gives the same states in every run.
    std::mt19937 random{3};
    const std::vector<double> start = model.X;
    const auto shaken = [&](double share) {
        std::vector<double> X = start;
        // The 0.1 moves states that are 0 too: with a share of 1e-2 by up to 0.001.
        for (double& x : X) x += std::uniform_real_distribution(-share, share)(random) * (std::abs(x) + 0.1);
        return X;
    };
    const auto evaluate = [&](const std::vector<double>& X, int demand, bool unseen = false) {
        model.X = X;
        model.unseen = unseen;
        ASSERT_EQ(model.evaluateAnew(demand), 0);
    };
    for (int i = 0; i < 10; i++) {
        // here is the point under test, elsewhere fills the car with foreign values, and beside,
        // 1e-8 away, is the ordinary point from which a perturbed call sets out.
        const std::vector<double> here = shaken(1e-2), elsewhere = shaken(1e-2);
        std::vector<double> beside = here;
        for (double& x : beside) x += 1e-8;
        evaluate(here, Demand::auxiliaries);
        const std::vector<double> F = model.F, Y = model.Y;
        evaluate(here, Demand::crossings);
        const std::vector<double> Z = model.Z;

        const auto expect = [&](int demand, bool unseen, bool perturbed, const std::vector<double>& values,
                                const std::vector<double>& expected) {
            // Begins at the other point. A value that the call under test leaves out and yet uses
            // would come from there and show as a difference.
            evaluate(elsewhere, Demand::auxiliaries);
            if (perturbed) evaluate(beside, Demand::derivatives);
            model.IUSER.perturbed = perturbed;
            evaluate(here, demand, unseen);
            model.IUSER.perturbed = 0;
            // values refers to the model's own vector, so by now it holds what the last call
            // wrote. The limit is relative for big numbers and 1e-8 near 0.
            for (size_t k = 0; k < expected.size(); k++)
                EXPECT_NEAR(values[k], expected[k], 1e-8 * (1 + std::abs(expected[k])))
                    << "demand " << demand << ", value " << k << (unseen ? ", unseen" : "")
                    << (perturbed ? ", perturbed" : "");
        };
        // Crossings and derivatives have to agree with unseen on and off; outputs, below, are
        // compared with it off.
        for (const bool unseen : {false, true}) {
            expect(Demand::crossings, unseen, false, model.Z, Z);
            for (const bool perturbed : {false, true})
                expect(Demand::derivatives, unseen, perturbed, model.F, F);
        }
        for (const bool perturbed : {false, true}) expect(Demand::outputs, false, perturbed, model.Y, Y);
    }
}

// Jacobians, crossing functions and results ask for other parts of the car, at other states.
TEST_F(CarRun, ComputesTheSameWhateverCameBefore) {
    model.IUSER.hasStepped = 1;    // searches start from the last accepted step
    std::mt19937 random{7};
    // Five copies of the start, shaken below, while first is still empty and gets their
    // derivatives.
    std::vector<std::vector<double>> states(5, model.X), first;
    for (std::vector<double>& state : states)
        for (double& x : state)
            x += std::uniform_real_distribution(-1e-3, 1e-3)(random) * (std::abs(x) + 0.1);

    const auto derivativesAt = [&](size_t state, bool unseen) {
        model.X = states[state];
        model.unseen = unseen;
        EXPECT_EQ(model.evaluateAnew(Demand::derivatives), 0);
        model.unseen = false;
        return model.F;
    };
    for (size_t i = 0; i < states.size(); i++) first.push_back(derivativesAt(i, false));

    // Varies the states one at a time by 1e-6 and puts them back. X ends as it began, but the car
    // is left with the values of the last variation.
    const auto jacobian = [&] {
        model.IUSER.perturbed = 1;
        for (double& x : model.X) {
            const double before = std::exchange(x, x + 1e-6);
            model.unseen = true;
            model.evaluateAnew(Demand::derivatives);
            x = before;
        }
        model.IUSER.perturbed = 0;
        model.unseen = false;
    };
    // What may happen between two evaluations, from nothing at all to a complete Jacobian.
    const std::function<void()> between[] = {[] {}, jacobian, [&] { model.evaluateAnew(Demand::crossings); },
                                             [&] { model.evaluate(Demand::auxiliaries); },
                                             [&] { model.evaluateAnew(Demand::outputs); }};
    // Compares without a tolerance: a state has to give the same derivatives as the first time,
    // whichever call came between. unseen changes from round to round.
    for (int i = 0; i < 100; i++) {
        const size_t state = random() % states.size();
        EXPECT_EQ(derivativesAt(state, i % 2), first[state]) << i;
        between[random() % std::size(between)]();
    }
}

// A solver makes its step shorter only if it hears of the failure.
TEST_F(CarRun, FailsWhereAccelerationsAreNoNumbers) {
    model.IUSER.hasStepped = 1;    // searches start from the last accepted step
    ASSERT_EQ(model.evaluateAnew(Demand::derivatives), 0);
    const std::vector<double> derivatives = model.F;
    Real& weight = car.vehicle.engine.engineBlock.body.g_0.z;
    const double before = weight;
    // The NAN spreads from the weight to the accelerations, and the status has to tell. The exact
    // comparison at the end shows that nothing of it stays behind once the weight is back.
    weight = NAN;
    EXPECT_EQ(model.evaluateAnew(Demand::derivatives), Status::modelError);
    weight = before;
    EXPECT_EQ(model.evaluateAnew(Demand::derivatives), 0);
    EXPECT_EQ(model.F, derivatives);
}

// Sizes of what is only drawn belong to its shapes.
static bool isDrawn(const std::string& name) {
    // Parts of names: "ompliance" fits with a capital and with a small first letter.
    return std::ranges::any_of(std::array{"shape", "ompliance", "cylinder", "toJoint_", "Vis."},
                               [&](const char* part) { return name.find(part) != std::string::npos; });
}

TEST_F(CarRun, ComputesAllItsVariablesAtTheStart) {
    // work gets the stored value itself, so one walk can fill the results with NAN and another can
    // read them. Constants and discrete variables are passed over.
    const auto eachComputed = [&](auto work) {
        constexpr int discrete = 64;
        for (const Declaration& d : theCar().declarations.variables) {
            if (d.isConstant || d.code & discrete) continue;
            if (d.kind == Kind::auxiliary) work(d, model.W[d.index]);
            if (d.kind == Kind::output) work(d, model.Y[d.index]);
            if (d.kind == Kind::derivative) work(d, model.F[d.index]);
        }
    };
    // What is still NAN after the initialization was not computed by it, which is accepted for
    // drawn things.
    eachComputed([](const Declaration&, double& value) { value = NAN; });
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    eachComputed([](const Declaration& d, double value) {
        if (!std::isnan(value)) return;
        const std::string name = nameOf(*d.variable);
        EXPECT_TRUE(isDrawn(name)) << name;
    });
}

// Whatever the last run has left.
TEST_F(CarRun, StartsTheSameWayAgain) {
    const auto values = [&] { return std::array{model.X, model.F, model.Y, model.W}; };
    // Compares bytes and not numbers, so 0 differs from -0 and a NaN matches the same NaN.
    const auto same = [](const std::vector<double>& a, const std::vector<double>& b) {
        return a.size() == b.size() && std::memcmp(a.data(), b.data(), a.size() * sizeof(double)) == 0;
    };
    const auto first = values();
    // Turns the discrete values round, 0 into 1 and others into 0, as another run might have left
    // them. The initialization has to overwrite this.
    for (const Declaration& d : theCar().declarations.variables) {
        constexpr int discrete = 64;
        if (d.kind == Kind::auxiliary && d.code & discrete && !d.isConstant) {
            double& value = model.W[d.index];
            value = value == 0;
        }
    }
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    const auto second = values();
    for (int i = 0; i < 4; i++) EXPECT_TRUE(same(second[i], first[i])) << i;
}

TEST(CarParameters, RestDuringAHomotopy) {
    WholeCar model;
    World& world = model.car.world;
    const auto axisLength = [&](double nominalLength, double lambda) {
        world.nominalLength = nominalLength;
        model.instance.homotopyLambda = lambda;
        model.parameters();
        return double(world.axisLength);
    };
    model.instance.homotopyActive = 1;
    // While a homotopy is active, parameters are computed at lambda = 0 and rest after that: a
    // length of 2 leaves 0.5 at lambda = 0.5 and gives 1 at 0. Without one lambda does not matter,
    // and 3 gives 1.5.
    EXPECT_EQ(axisLength(1, 0), 0.5);
    EXPECT_EQ(axisLength(2, 0.5), 0.5);
    EXPECT_EQ(axisLength(2, 0), 1);
    model.instance.homotopyActive = 0;
    EXPECT_EQ(axisLength(3, 0.5), 1.5);
}

// Tyres and springs carry the car from its start on, whatever its driver does with the pedals.
TEST_F(CarRun, StandsOnItsWheels) {
    // Takes the chassis' acceleration to the centre of mass, where its vertical part is near 0 if
    // the tyres carry the weight. The force in the front pushrods shows that the springs carry
    // their share.
    const auto expectBalance = [&] {
        const Vehicle& vehicle = car.vehicle;
        const FrameAcceleration<double> chassis{vehicle.driverEnvironment.absoluteSensor.a_0,
                                                vehicle.motion.z_a};
        EXPECT_NEAR(acceleration(vehicle.chassisFrame, chassis, car.totalMass.r_cm).z, 0, 0.3);
        for (const SuspensionLinkage* linkage :
             {&vehicle.frontAxle.leftLinkage, &vehicle.frontAxle.rightLinkage})
            EXPECT_NEAR(linkage->rockerPushrod.pushrod.rod1.f_rod, -490, 90);
    };
    // Once with the values that the initialization left, and once with those of a step at the same
    // states.
    expectBalance();
    EXPECT_EQ(model.evaluateAnew(Demand::derivatives), 0);
    expectBalance();
}
