/*
 * Drives the car, takes the final values as a SimInput and starts new runs from them. The fixture
 * does the drive and offers two ways to the state derivatives: start() applies an input and solves
 * the initial problem, while derivatives() evaluates the model as it stands. The tests compare
 * these after a change of parameters and after different kinds of reset, and the last one compares
 * the end of a run in pieces with that of an uncut run.
 */
#include "car_drive.h"
#include "driver/driver.h"
#include "driver/final_step.h"
#include "initial/initial_problem.h"
#include "initial/initial_values.h"
#include "simulation/run_input.h"
#include "simulation/run_of_model.h"

// A run goes on from the final values of another one. One of the springs has a force curve.
class GoingOn : public testing::Test {
protected:
    static constexpr const char* spring = "vehicle.frontAxle.inboardSuspension.leftSpring.springModel.";
    CarDrive drive{{.algorithm = 8,
                    .stopTime = 0.2,
                    .interval = 0.2,
                    .parameters = {{spring + std::string("characteristic"), 3},
                                   {spring + std::string("forceTable[1, 2]"), -70'000},
                                   {spring + std::string("forceTable[3, 2]"), 70'000}}}};
    RunState& run = simInstance().run;
    // Declared after drive, because it is built from the instance that drive has set up. SetUp()
    // replaces its values with those at 0.2 s.
    SimInput final = simInputFromInstance();

    void SetUp() override {
        while (drive.time() < 0.2) ASSERT_TRUE(drive.next());
        simInputFinalValues(final);
    }
    std::vector<double> derivatives() {
        CallInfo info;
        // Evaluates at the present time and state without solving the initial problem, and writes
        // the result to run.xd0.
        EXPECT_EQ(blockF(info, {run.core.T, run.x0.data(), run.zeroXD.data(), run.row.U()}, run.xd0.data()),
                  0);
        return run.xd0;
    }
    std::vector<double> start(SimInput input) {
        simInputApply(input);
        EXPECT_EQ(ivpCompute(input, false), 0);
        return run.xd0;
    }
};

TEST_F(GoingOn, AChangedParameterCountsAsIfItWereSetOnTheWay) {
    const std::pair<std::string, double> parameters[] = {
        {"vehicle.rearAxle.inboardSuspension.leftSpring.springModel.c", 50'000},
        {"vehicle.frontAxle.setup.left.springPreload", 600},
        {"vehicle.frontAxle.setup.left.shim_3", 0.005},
        {"vehicle.rearAxle.leftLinkage.r0LCAFJ[2]", 0.21},
        {"vehicle.body.mass.m", 200},
        {"vehicle.wheel_1.tyreForces.data.PCX1", 1.2},
        {"vehicle.transmission.gearset.ratios[3]", 3.5},
        {"vehicle.initialGear", 0},
        {"vehicle.engineController.idleSpeedControl.looku1Ds_IdleSpeed.yK", 4},
        {"driver.driverProfile.latGain", 0.5},
        {"road.mue", 0.8},
    };
    // The reference for two checks below: a changed parameter must alter it, and a start without
    // changes must reproduce it exactly.
    const std::vector<double> unchanged = start(final);
    for (const auto& [name, value] : parameters) {
        SimInput changed = final;
        find(changed, name.c_str()).value = value;
        const std::vector<double> found = start(changed);
        // A parameter without influence would make the comparison below pass without testing
        // anything.
        EXPECT_NE(found, unchanged) << name;

        // Also takes the changed parameter back, so that the value is now set on a model running
        // with the old one.
        EXPECT_EQ(start(final), unchanged);
        const auto isIt = [&](const ModelVariableRecord& r) { return r.name == name; };
        // The name must be among the model's variables, since the record found is used at once.
        blockVectors().DP[std::ranges::find_if(carModel().variables(), isIt)->index] = value;
        // The counted restart and the event come between writing the parameter and evaluating, so
        // that the model can take up the new value.
        simIUSER().restartCounter++;
        ivpPassEvent();
        const std::vector<double> expected = derivatives();
        for (size_t i = 0; i < found.size(); i++)
            EXPECT_NEAR(found[i], expected[i], 1e-9 * (1 + std::abs(expected[i]))) << name << ' ' << i;
    }
}

// As the rows of a series do. Steps that DASSL has reported would move the starts of searches, which the last
// digits show.
TEST_F(GoingOn, StartsAfterAnotherRunAsAlone) {
    // One millimetre on each linkage makes this start differ from the drive before it, so that
    // leftovers of the drive would show.
    for (const std::string linkage : {"frontAxle.left", "frontAxle.right", "rearAxle.left", "rearAxle.right"})
        find(final, ("vehicle." + linkage + "Linkage.r0TIJ[2]").c_str()).value += 0.001;
    simResetModel();
    // The model has only been reset here, while the start below follows a complete new setup. Both
    // must agree to the last bit.
    const std::vector<double> found = start(final);
    simInstanceReset();
    useModel(carModel);
    integInit();
    EXPECT_EQ(found, start(final));
}

// The driver remembers his last second, also when a run goes on twice in it.
TEST(GoingOnTwice, EndsLikeAWholeRun) {
    // Read again after later resets, so it relies on the car object staying in place through them.
    const Real& speed = theCar().car.driver.gearClutchControl.sensedState.v_x;
    // The margin of 1e-9 absorbs rounding in the time, which could otherwise ask for one output
    // point too many.
    const auto finish = [](double stopTime) {
        while (simInstance().run.core.T < stopTime - 1e-9) ASSERT_EQ(aadsbs(), RunStatus::outputPoint);
    };
    const CarDrive::Settings settings{.algorithm = 8, .stopTime = 1.5, .tolerance = 1e-6, .interval = 0.1};
    CarDrive whole(settings);
    finish(1.5);
    const double expected = speed;

    // The runs go 0.4, 0.9, 1.5 and 1.0, 1.05, 1.5, so both cuts of a run lie less than a second
    // apart.
    for (const auto& [firstCut, secondCut] : {std::pair{0.4, 0.9}, {1.0, 1.05}}) {
        CarDrive first(settings);
        finish(firstCut);
        for (const double end : {secondCut, 1.5}) {
            // The final values and the time have to be taken before the reset below discards the
            // run.
            SimInput final = simInputFromInstance();
            simInputFinalValues(final);
            const double now = simInstance().run.core.T;
            simInstanceReset();
            useModel(carModel);
            integInit();
            final.experiment.StartTime = now;
            final.experiment.StopTime = end;
            final.experiment.nInterval = 5;
            simInputApply(final);
            ASSERT_EQ(ivpCompute(final, false), 0);
            ASSERT_EQ(integPrepare(), 0);
            finish(end);
        }
        // Each piece has five intervals of its own, 0.1 s long from 0.4 to 0.9 but 0.01 s from 1.0
        // to 1.05, so the integrator's path differs and the speeds agree only within a tolerance.
        EXPECT_NEAR(speed, expected, 5e-4) << firstCut;
    }
}
