/*
 * Checks twist, torque and forces of the anti-roll bar without solving the car: turn() places both
 * rockers by hand and then has the bar computed from them. The first test compares several
 * positions with fixed numbers, the second shows that three spring laws agree and what preload and
 * damping add.
 */
#include "inboard/inboard_suspension.h"
#include "suspension/rear_axle.h"
#include "whole_car.h"

// The bar on a chassis at rest, between rockers that stand at an angle.
class AntiRollBarBetweenRockers : public testing::Test {
protected:
    WholeCar model;
    RearAxle& axle = model.car.vehicle.rearAxle;
    AntiRollBar& bar = axle.inboardSuspension.antiRoll;
    // Unit vectors that mirror each other in the second component.
    static constexpr Vector leftAxis{0.263502068, -0.623806951, -0.735820323},
        rightAxis{0.263502068, 0.623806951, -0.735820323};

    AntiRollBarBetweenRockers() {
        model.parameters();
        axle.leftLinkage.chassisFrame.r_0 = Vector{0, 0, 0};
        axle.leftLinkage.chassisFrame.r_0.der = Vector{0, 0, 0};
        axle.leftLinkage.chassisFrame.R = nullRotation();
    }
    void turn(double left, double right, double time = 0, double w = 0) {
        const std::tuple<SuspensionLinkage&, Vector, double> rockers[] = {
            {axle.leftLinkage, leftAxis, left}, {axle.rightLinkage, rightAxis, right}};
        for (const auto& [linkage, e, phi] : rockers) {
            Frame& rocker = linkage.rockerPushrod.rockerBody.frame_a;
            rocker.r_0 = Vector(linkage.rockerPushrod.r0RP);
            rocker.r_0.der = Vector{0, 0, 0};
            rocker.R = planarRotation(e, phi, w);
        }
        // Comes last, as it works from the rocker frames just set.
        bar.twist(time);
    }
};

TEST_F(AntiRollBarBetweenRockers, ResistsRollOnly) {
    struct Case {
        double left, right, twist, torque, f_L, f_R, moment_L, moment_R;
    };
    // As the axes mirror each other, opposite angles leave the bar untwisted and equal ones twist
    // it. The torque is 100 times the twist: 0.078323893 gives 7.832.
    const Case cases[] = {
        {0.05, -0.05, 0, 0, 0, 0, 0, 0},
        {0.05, 0.05, 0.078323893, 7.832389287, 166.900761, -163.646453, -6.386840, -5.889459},
        {0.05, 0, 0.039955118, 3.995511764, 85.140553, -84.232784, -3.258098, -3.128545},
        {-0.08, -0.03, -0.084432490, -8.443248992, -175.597004, 179.108142, 6.195827, 6.773923}};
    for (const Case& c : cases) {
        turn(c.left, c.right);
        EXPECT_NEAR(bar.jointUPSPR.revolute.phi, c.twist, 5e-10) << c.left;
        EXPECT_NEAR(bar.arbTorque, c.torque, 6e-8) << c.left;    // the axes have nine digits
        EXPECT_NEAR(bar.jointUPSPR.rod1.f_rod, c.f_L, 1e-6) << c.left;
        EXPECT_NEAR(bar.jointUPSPR1.rod1.f_rod, c.f_R, 1e-6) << c.left;
        // The axis has length 1, so the product is the part of the torque about the rocker's own
        // axis.
        EXPECT_NEAR(-dot(leftAxis, bar.leftRockerFrame.t), c.moment_L, 5e-7) << c.left;
        EXPECT_NEAR(-dot(rightAxis, bar.rightRockerFrame.t), c.moment_R, 5e-7) << c.left;
    }
    EXPECT_EQ(axle.barSummary.arbTau, bar.arbTorque);
    EXPECT_EQ(axle.barSummary.arbAngle, -bar.jointUPSPR.revolute.phi);
}

TEST_F(AntiRollBarBetweenRockers, HasThreeLawsAndDampsTheStart) {
    TorsionSpring& spring = bar.spring;
    // Stiffness 100 at every angle, and the torque curve in the loop has slope 100, so each law
    // has to give the same 7.832.
    spring.stiffnessTable = {-1, 100, 0, 100, 1, 100};
    const auto torque = [&](double time) {
        // Runs again before each turn, so that the fields changed by the test count.
        model.parameters();
        turn(0.05, 0.05, time, 2);
        return double(bar.arbTorque);
    };
    for (const int law : {1, 2, 3}) {
        spring.characteristic = law;
        spring.torqueTable = {-1, -100, 0, 0, 1, 100};
        EXPECT_NEAR(torque(0), 7.832389287, 1e-7) << law;
        spring.tau0 = 5;
        EXPECT_NEAR(torque(0), 12.832389287, 1e-4) << law;
        spring.tau0 = 0;
    }
    // A curve that resists one way only keeps its preload.
    spring.torqueTable = {-1, -100, 0, 0, 1, 0};
    spring.derivativeMethod = 1;
    spring.tau0 = 5;
    // The twist is on the side where the curve still has slope 100, which gives 7.832 + 5.
    EXPECT_NEAR(torque(0), 12.832389287, 1e-4);

    bar.damper.tau0 = 1;
    bar.damper.damping_start = 3;
    bar.damper.initialDamping = true;
    const double damped = torque(0.5);
    // At time 0.5, half of the starting damping of 3 acts; at 2 none is left, and 13.832 = 7.832 +
    // 5 + 1 is the spring, its preload and the damper's tau0.
    EXPECT_NEAR(damped - torque(2), 3 * 0.5 * bar.jointUPSPR.revolute.w, 1e-9);
    EXPECT_NEAR(torque(2), 13.832389287, 1e-4);
}
