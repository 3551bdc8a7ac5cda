/*
 * Runs the linkages inside the whole model, through the same evaluate calls that a solver makes. A
 * test writes states, evaluates anew for some demand, and then reads the results from the car's
 * own objects. Every test starts after a successful initialization. Besides positions and angles,
 * the tests check that one pass suffices, that loops which cannot close are reported at events,
 * and that a run can go on from known states.
 */
#include "brakes/brakes.h"
#include "driver/driver_environment.h"
#include "state_of.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "values.h"
#include <map>

// The linkages in calls of the whole model.
class LinkagesInTheModel : public testing::Test {
protected:
    ModelWithVectors model{carModel()};
    // The car is reached through theCar() and not through the model object, so these references
    // still hold after a test has replaced the model.
    Vehicle& vehicle = theCar().car.vehicle;
    SuspensionLinkage& corner = vehicle.frontAxle.leftLinkage;
    const Frame& carrier = corner.upright.upright.hubBearing_2.wheelCarrier;

    double& armAngle = state(corner.lowerControlArmMounts.joint_1.motion.phi);

    // Gives access to the state behind a variable of the car. Writing to it has no effect on the
    // linkages until the model is evaluated again.
    double& state(const Real& variable) { return stateOf(model, variable); }
    void SetUp() override {
        letGoOfTheWheel(model);
        // A failure here ends the test before its body runs.
        ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    }
};

TEST_F(LinkagesInTheModel, StartAtTheirStartAngles) {
    EXPECT_EQ(armAngle, corner.lowerControlArmMounts.joint_1.phi_start);
    expectNear(carrier.r_0 - vehicle.chassisFrame.r_0, {-0.0065126407, 0.6250050836, 0.0114249624}, 1e-10,
               "wheel carrier");
    EXPECT_NEAR(corner.upright.upright.hubBearing_2.phi, 0.0355215943, 1e-10);
    // The loop of the pushrod is solved for this angle, so at the start it is zero only within a
    // small tolerance.
    for (SuspensionLinkage* linkage : vehicle.linkages)
        EXPECT_NEAR(linkage->rockerPushrod.pushrod.revolute.phi, 0, 2e-7);
}

TEST_F(LinkagesInTheModel, FollowTheirStates) {
    const Vector start = carrier.r_0;
    // Evaluating again with the same states must leave the carrier where it is. Only then can the
    // movement below be put down to the arm's angle.
    EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
    expectNear(carrier.r_0, start, 1e-15, "again");
    armAngle -= 0.1;
    EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
    EXPECT_NEAR(carrier.r_0.z - start.z, 0.031434, 5e-7);
}

// The rack lies behind the axle, so a turn to the right moves it to the left.
TEST_F(LinkagesInTheModel, FollowTheSteeringWheel) {
    const Frame& right = vehicle.frontAxle.rightLinkage.upright.upright.hubBearing_2.wheelCarrier;
    double& angle = state(vehicle.driverEnvironment.steeringConverter.position.position);
    angle = 0;
    EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
    // Copies, since the next evaluation overwrites the frames.
    const Vector axles[] = {carrier.R.T.e_x, right.R.T.e_x};
    angle = 1;
    EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
    // One unit at the steering wheel shifts the rack by 0.005.
    EXPECT_DOUBLE_EQ(vehicle.frontAxle.steering.steeringLinkage.s, 0.005);
    // Both axles tilt by about 0.07 with the same sign, so the wheels turn the same way. The
    // tolerance leaves room for a difference between the inner and the outer wheel.
    EXPECT_NEAR(carrier.R.T.e_x.x - axles[0].x, 0.07, 0.002);
    EXPECT_NEAR(right.R.T.e_x.x - axles[1].x, 0.07, 0.002);
}

// No step reads what a later one computes: a second evaluation changes nothing.
TEST_F(LinkagesInTheModel, SteerAndBrakeInOnePass) {
    DriverEnvironment& driver = vehicle.driverEnvironment;
    state(driver.steeringConverter.position.position) = 2;
    state(driver.steeringConverter.position.speed) = 3;
    state(driver.brakePedalConverter.position.position) = 0.05;
    armAngle -= 0.05;
    model.IUSER.hasStepped = 1;    // every search starts where the last step ended
    // Evaluates and then copies the values of brakes and steering under their names, so the two
    // maps compare two evaluations.
    const auto values = [&] {
        EXPECT_EQ(model.evaluateAnew(Demand::auxiliaries), 0);
        std::map<std::string, double> values;
        const Declarations& declarations = theCar().declarations;
        for (size_t i = 0; i < declarations.variables.size(); i++) {
            const std::string name(declarations.record(i).name);
            if (name.starts_with("vehicle.brakes.") || name.starts_with("vehicle.frontAxle.steering."))
                values[name] = declarations.value(i);
        }
        return values;
    };
    const std::map<std::string, double> once = values();
    // The comparison is exact: a value that lagged one pass behind would differ here.
    EXPECT_EQ(once, values());
    EXPECT_NEAR(once.at("vehicle.brakes.summary.brakeTorque1"), 200, 1e-9);
    EXPECT_NEAR(once.at("vehicle.brakes.summary.brakeTorque4"), 100, 1e-9);
}

// Each brake has its own relations, which say whether it is pressed and slips.
TEST_F(LinkagesInTheModel, StartWithTheirBrakesPressed) {
    state(vehicle.driverEnvironment.brakePedalConverter.position.position) = 0.05;
    // SetUp has initialized with the pedal released, so the model has to be initialized again with
    // it pressed.
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    const Brakes& brakes = vehicle.brakes;
    // The numbers do not follow the order of the brakes. They are three apart because each brake
    // takes three relations in a row.
    const std::pair<int, const Brake&> relations[] = {
        {25, brakes.brake_1}, {22, brakes.brake_2}, {28, brakes.brake_3}, {31, brakes.brake_4}};
    for (const auto& [number, brake] : relations) {
        const BrakeFriction::Element& friction = brake.brake.friction;
        EXPECT_GT(brake.connection.force, 1);
        // The friction starts at its limit, opposite to the positive direction of turning.
        EXPECT_EQ(friction.z, -friction.z_max);
        // The values of the relations lie two places apart in Z. For number 25 they are Z[48],
        // Z[50] and Z[52], and number 28 goes on at Z[54].
        EXPECT_NEAR(model.Z[2 * number - 2], brake.connection.force, 1e-6);
        EXPECT_NEAR(model.Z[2 * number], friction.w_rel - friction.z_max, 1e-6);
        EXPECT_NEAR(model.Z[2 * number + 2], friction.w_rel + friction.z_max, 1e-6);
    }
}

TEST_F(LinkagesInTheModel, ReportOpenLoopsAtEventsOnly) {
    const RevoluteWithLengthConstraint& upperArm = corner.upperControlArmMounts.upperControlArmMount;
    // At this angle the upper arm cannot reach its joint: k1a turns negative and k2 is 0. An
    // evaluation for outputs still succeeds, while the same states at an event give a model error.
    armAngle = 1.5;
    EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
    EXPECT_LT(upperArm.k1a, 0);
    EXPECT_EQ(upperArm.k2, 0);
    EXPECT_EQ(model.evaluateAnew(Demand::event), Status::modelError);
}

TEST_F(LinkagesInTheModel, GoOnFromKnownValues) {
    // The file that they come from does not say which solutions the loops had.
    const std::vector<double> known = model.X;
    model = ModelWithVectors{carModel()};
    model.X = known;
    // Has to be set before the initialization, which must then keep the given states.
    model.IUSER.knownValues = 1;
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    ASSERT_EQ(model.evaluateAnew(Demand::outputs), 0);
    // Neither the initialization nor the evaluation may change a state, not even by rounding.
    EXPECT_EQ(model.X, known);
    // A loop that closed with its other solution would give another angle, so these numbers show
    // that each corner found the right one without being told.
    const std::pair<const SuspensionLinkage&, double> upperArms[] = {
        {vehicle.frontAxle.leftLinkage, 0.0272569002},
        {vehicle.frontAxle.rightLinkage, -0.0287670525},
        {vehicle.rearAxle.leftLinkage, 0.0377584101},
        {vehicle.rearAxle.rightLinkage, -0.0377585795}};
    for (const auto& [linkage, angle] : upperArms)
        EXPECT_NEAR(linkage.upperControlArmMounts.upperControlArmMount.phi, angle, 1e-10);
}
