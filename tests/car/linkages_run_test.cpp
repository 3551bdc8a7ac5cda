#include "state_of.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "values.h"

// The linkages in calls of the whole model.
class LinkagesInTheModel : public testing::Test {
protected:
    ModelWithVectors model{carModel};
    Vehicle& vehicle = theCar().car.vehicle;
    SuspensionLinkage& corner = vehicle.frontAxle.leftLinkage;
    const Frame& carrier = corner.upright.upright.hubBearing_2.wheelCarrier;

    double& armAngle = stateOf(model, corner.lowerControlArmMounts.joint_1.motion.phi);

    void SetUp() override { ASSERT_EQ(model.evaluate(Demand::initialization), 0); }
};

TEST_F(LinkagesInTheModel, StartAtTheirStartAngles) {
    EXPECT_EQ(armAngle, corner.lowerControlArmMounts.joint_1.phi_start);
    expectNear(carrier.r_0 - vehicle.chassisFrame.r_0, {-0.0065126407, 0.6250050836, 0.0114249624}, 1e-10,
               "wheel carrier");
    EXPECT_NEAR(corner.upright.upright.hubBearing_2.phi, 0.0355215943, 1e-10);
    for (Axle* axle : std::initializer_list<Axle*>{&vehicle.frontAxle, &vehicle.rearAxle}) {
        EXPECT_NEAR(axle->leftLinkage.rockerPushrod.pushrod.revolute.phi, 0, 2e-7);
        EXPECT_NEAR(axle->rightLinkage.rockerPushrod.pushrod.revolute.phi, 0, 2e-7);
    }
}

TEST_F(LinkagesInTheModel, FollowTheirStates) {
    const Vector start = carrier.r_0;
    EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
    expectNear(carrier.r_0, start, 1e-15, "again");
    armAngle -= 0.1;
    EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
    EXPECT_NEAR(carrier.r_0.z - start.z, 0.031434, 5e-7);
}

TEST_F(LinkagesInTheModel, ReportOpenLoopsAtEventsOnly) {
    const RevoluteWithLengthConstraint& upperArm = corner.upperControlArmMounts.upperControlArmMount;
    armAngle = 1.5;
    EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
    EXPECT_LT(upperArm.k1a, 0);
    EXPECT_EQ(upperArm.k2, 0);
    EXPECT_EQ(model.evaluateAnew(Demand::event), Status::modelError);
}

TEST_F(LinkagesInTheModel, GoOnFromKnownValues) {
    // The file that they come from does not say which solutions the loops had.
    const std::vector<double> known = model.X;
    model = ModelWithVectors{carModel};
    model.X = known;
    model.IUSER[Iuser::knownValues] = 1;
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    ASSERT_EQ(model.evaluateAnew(Demand::outputs), 0);
    EXPECT_EQ(model.X, known);
    const std::pair<const SuspensionLinkage&, double> upperArms[] = {
        {vehicle.frontAxle.leftLinkage, 0.0272569002},
        {vehicle.frontAxle.rightLinkage, -0.0287670525},
        {vehicle.rearAxle.leftLinkage, 0.0377584101},
        {vehicle.rearAxle.rightLinkage, -0.0377585795}};
    for (const auto& [linkage, angle] : upperArms)
        EXPECT_NEAR(linkage.upperControlArmMounts.upperControlArmMount.phi, angle, 1e-10);
}
