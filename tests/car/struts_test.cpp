/*
 * Tests the struts, each a spring and a damper between chassis and rocker, without solving for the
 * rest of the car. The tests place the rocker's frame themselves, usually by turn(), and push()
 * then finds length, speed, forces and the load on the rocker. Changed parameters need
 * parameters() first, which springForce() and damperForce() call. Further tests compare the laws
 * of springs and dampers, a strut on a swinging car, the mirrored sides and the reports for struts
 * without length.
 */
#include "dsmodel/guards.h"
#include "inboard/inboard_suspension.h"
#include "suspension/front_axle.h"
#include "swing.h"
#include "whole_car.h"

// Dampers with their springs at the front, on a chassis at rest and rockers that the tests turn.
class Struts : public testing::Test {
protected:
    WholeCar model;
    FrontAxle& axle = model.car.vehicle.frontAxle;
    InboardSuspension& suspension = axle.inboardSuspension;
    Strut &left = suspension.leftStrut, &right = suspension.rightStrut;
    SpringModel& spring = left.spring.springModel;
    DamperModel& damper = left.damper.damperModel;
    Frame& leftRocker = left.linkage.rockerPushrod.rockerBody.frame_a;
    double time = 0;

    Struts() {
        // With a stiffness of 70,000 these give the spring forces at rest: 0.010374 * 70,000 =
        // 726.19 on the left and 0.0082675 * 70,000 = 578.73 on the right.
        axle.setup.left.preload_9 = 0.0103741521015763;
        axle.setup.right.preload_9 = 0.0082675451412797;
        model.parameters();
        atRest(axle.leftLinkage.chassisFrame, {0, 0, 0});
    }
    // Speed and rotation are reset too, since a frame may still hold those of an earlier turn.
    static void atRest(Frame& frame, const Vector& place) {
        frame.r_0 = place;
        frame.r_0.der = Vector{0, 0, 0};
        frame.R = nullRotation();
    }
    void turn(Strut& strut, double phi, double w = 1) {
        const RockerPushrod& its = strut.linkage.rockerPushrod;
        atRest(strut.linkage.rockerPushrod.rockerBody.frame_a, its.r0RP);
        // phi and w turn about the rocker's own axis. With w = 1 the speed of the strut equals its
        // change of length per radian, which is its lever arm.
        strut.linkage.rockerPushrod.rockerBody.frame_a.R = planarRotation(its.pushrod.revolute.e, phi, w);
        strut.push(time);
    }
    double springForce() {
        model.parameters();
        turn(left, 0.1);
        return left.summary.springForce;
    }
    // This is the damper's own force, with the opposite sign to the one in the summary.
    double damperForce() {
        model.parameters();
        turn(left, 0.1);
        return damper.f;
    }
};

TEST_F(Struts, PushTheRocker) {
    struct Case {
        Strut& strut;
        double phi, length, speed, spring, damper, moment;
    };
    // At 0.1 on the left the spring is 0.0084028 shorter than at 0, which adds 588.20 to 726.19,
    // and the damper gives 7000 * -0.0859389 = -601.57. The moment is the spring's force less the
    // damper's, times the speed: at 0 that is (726.19 + 574.40) * -0.082057 = -106.72.
    const Case cases[] = {
        {left, -0.1, 0.217211618075, -0.077832025781, 166.389347132, -544.824180465, -55.355189615},
        {left, 0, 0.209214456647, -0.082057131852, 726.190647110, -574.399922962, -106.722731894},
        {left, 0.1, 0.200811630712, -0.085938866301, 1314.388462514, -601.572064105, -164.655475535},
        {right, 0, 0.209214456647, 0.082057131852, 578.728159890, 574.399922962, 0.355162708}};
    for (const Case& c : cases) {
        turn(c.strut, c.phi);
        const SuspensionLinkage& linkage = c.strut.linkage;
        EXPECT_NEAR(c.strut.summary.damperLength, c.length, 5e-13) << c.phi;
        EXPECT_NEAR(c.strut.summary.springLength, c.length, 5e-13) << c.phi;
        EXPECT_NEAR(c.strut.damper.damperModel.v_rel, c.speed, 5e-13) << c.phi;
        EXPECT_NEAR(c.strut.spring.springModel.v_rel, c.speed, 5e-13) << c.phi;
        EXPECT_NEAR(c.strut.summary.springForce, c.spring, 5e-10) << c.phi;
        EXPECT_NEAR(c.strut.damper.damperModel.f, c.damper, 5e-10) << c.phi;
        EXPECT_NEAR(c.strut.summary.damperForce, -c.damper, 5e-10) << c.phi;
        EXPECT_NEAR(dot(linkage.rockerPushrod.pushrod.revolute.e, linkage.rockerFrame.t), c.moment, 5e-10)
            << c.phi;
    }
}

TEST_F(Struts, FollowTheSwingingCar) {
    const Swing chassis{{0, 0, 0}, {0.01, 0.02, -0.01}, {0.6, 0, 0.8}};
    const Swing hub{{0, 0.617064, 0}, {0.01, 0.005, 0.03}, {0, 0.8, -0.6}};
    RockerPushrod& rockerPushrod = axle.leftLinkage.rockerPushrod;
    chassis.set(axle.leftLinkage.chassisFrame, 0.3);
    hub.set(axle.leftLinkage.upright.frameHub, 0.3);
    // The rocker gets its place and speed before push() reads them, and its acceleration before
    // the strut's own.
    rockerPushrod.place();
    rockerPushrod.move();
    left.push(time);
    rockerPushrod.accelerate(chassis.acceleration(0.3), hub.acceleration(0.3));
    left.accelerate(chassis.acceleration(0.3));
    EXPECT_NEAR(left.summary.damperLength, 0.206427500852, 5e-13);
    EXPECT_NEAR(damper.v_rel, -0.018695186814, 5e-13);
    // This is known only after accelerate(), unlike the lengths and forces, which push() has
    // already found.
    EXPECT_NEAR(damper.v_rel.der, 0.114410092, 5e-10);
    EXPECT_NEAR(left.summary.springForce, 921.277552749, 5e-10);
    EXPECT_NEAR(damper.f, -130.866307695, 5e-10);
    expectNear(axle.leftLinkage.rockerFrame.f, {-12.758304, 581.235316, -876.931831}, 5e-7, "rockerFrame.f");
}

TEST_F(Struts, MirrorEachOther) {
    // The fixture gives the sides different preloads, which would spoil the symmetry.
    axle.setup.right.preload_9 = axle.setup.left.preload_9;
    model.parameters();
    turn(left, 0.07, 0.5);
    turn(right, -0.07, -0.5);
    const Load<double> l = left.linkage.rockerFrame, r = right.linkage.rockerFrame;
    // Without this, two struts that give no force would pass as mirrored.
    EXPECT_GT(norm(left.linkage.rockerFrame.f), 500);
    expectNear(r.f, {l.f.x, -l.f.y, l.f.z}, 1e-9, "force");
    // Mirrored left to right, a force changes the sign of y, but a torque those of x and z.
    expectNear(r.t, {-l.t.x, l.t.y, -l.t.z}, 1e-9, "torque");
}

TEST_F(Struts, HaveSpringsOfThreeLaws) {
    // Pairs of deflection and value. Both tables describe the same constant 70,000, so all three
    // laws must give the same force.
    spring.stiffnessTable = {-1, 70'000, 0, 70'000, 1, 70'000};
    spring.forceTable = {-1, -70'000, 0, 0, 1, 70'000};
    const double force = 1314.388462514;
    for (const int law : {1, 2, 3}) {
        spring.characteristic = law;
        EXPECT_NEAR(springForce(), force, 1e-8) << law;
        left.show();
        EXPECT_NEAR(spring.forceCurveSpring.c, law == 3 ? 70'000 : 0, 1e-6);
        axle.setup.left.springPreload = 500;
        EXPECT_NEAR(springForce(), force + 500, 1e-4) << law;
        spring.forceCurveSpring.length.f0 = 0;
        spring.length.useNaturalLength = true;
        // A natural length 0.01 longer adds 700. The spring preload of 500, still set, no longer
        // counts, while preload_9 does: 588.20 + 726.19 + 700 = 2014.39.
        spring.length.s0 = 0.209214456647 + 0.01;
        EXPECT_NEAR(springForce(), force + 700, 1e-7) << law;
        // Undone so that the next law starts from the same state.
        spring.length.useNaturalLength = false;
        axle.setup.left.springPreload = 0;
    }
    spring.characteristic = 4;
    // With a law other than these three the spring gives no force, not even its preload.
    EXPECT_EQ(springForce(), 0);
}

TEST_F(Struts, KeepThePreloadOfSpringsThatOnlyPush) {
    axle.setup.left.preload_9 = 0;
    axle.setup.left.springPreload = 500;
    spring.characteristic = 3;
    spring.derivativeMethod = 1;
    // The table gives force only on the side where the spring is shortened, and none when it is
    // longer.
    spring.forceTable = {-0.1, -9000, 0, 0, 0.1, 0};
    // Called for its parameters() only, as the force is read at an angle of 0 afterwards.
    springForce();
    turn(left, 0);
    EXPECT_NEAR(left.summary.springForce, 500, 1e-4);
    spring.ignoreF0 = true;
    springForce();
    turn(left, 0);
    EXPECT_NEAR(left.summary.springForce, 0, 1e-9);
}

TEST_F(Struts, HaveDampersOfThreeLawsAndDampTheStart) {
    damper.dampingTable = {0, 7000, 1, 7000};
    damper.forceTable = {-1, -7000, 0, 0, 1, 7000};
    damper.damping_start = 1000;
    for (const int law : {1, 2, 3}) {
        damper.characteristic = law;
        time = 0.25;
        damper.initialDamping = false;
        EXPECT_NEAR(damperForce(), -601.572064105, 1e-9) << law;
        damper.initialDamping = true;
        // The extra damping fades with time: 1000 * 0.0859389 * (1 - 0.25) = 64.45 more at 0.25,
        // and nothing is left of it at 1.5.
        EXPECT_NEAR(damperForce(), -666.026213831, 1e-9) << law;
        EXPECT_NEAR(damper.forceCurveDamper.startForce, -64.454149726, 1e-9) << law;
        time = 1.5;
        EXPECT_NEAR(damperForce(), -601.572064105, 1e-9) << law;
        left.show();
        // The loss is force times speed, about 51.70. The sum is compared, so it holds whichever
        // of the three laws is in use.
        EXPECT_NEAR(damper.linearLoss + damper.tableLoss + damper.curveLoss, 601.572064105 * 0.085938866301,
                    1e-9);
    }
    damper.includeStiffness = true;
    damper.f0 = 100;
    damper.stiffness = 2000;
    // The damper is 0.0084028 shorter than at rest, so its gas force is 100 + 16.81 = 116.81, and
    // it adds to the damping for a total of -718.38.
    const double gas = 100 - 2000 * (0.200811630712 - 0.209214456647);
    EXPECT_NEAR(damperForce(), -601.572064105 - gas, 1e-8);
}

// The damper stands upright, and the seat at its base reaches up to the top.
TEST_F(Struts, MayProtectSpringsWithoutLength) {
    suspension.r0DT_L = {0.25, 0.25, 0.25};
    suspension.r0DB_L = {0.25, 0.25, 0};
    const auto compress = [&] {
        model.parameters();
        // Set after parameters(), so that push() sees these vectors and not derived ones. The seat
        // lifts the spring's lower end to its top, which leaves it no length.
        left.spring.fixedTranslation_SpringBase.r = {0, 0, 0.25};
        left.damper.fixedTranslation_DamperBase.r = {0.25, 0.25, 0};
        atRest(leftRocker, {0, 0, 0});
        // The rocker rises at 0.1 and shortens the upright damper, which answers with 7000 * 0.1 =
        // 700 downwards.
        leftRocker.r_0.der = Vector{0, 0, 0.1};
        left.push(time);
    };
    const std::string report = reportOf(compress);
    EXPECT_NE(report.find("division by zero"), std::string::npos) << report;
    EXPECT_NE(report.find("leftSpring.motion.r_rel"), std::string::npos) << report;

    left.spring.motion.zeroProtect = true;
    compress();
    EXPECT_EQ(left.summary.springLength, 1e-8);
    EXPECT_EQ(spring.v_rel, 0);
    EXPECT_GT(left.summary.springForce, 10'000);
    // The spring reports more than 10,000, but without length it has no direction, so its force
    // doesn't reach the rocker.
    expectNear(left.linkage.rockerFrame.f, {0, 0, -700}, 1e-9, "only the damper");
}

TEST_F(Struts, ReportDampersWithoutLengthOrAlongTheirJoint) {
    // The damper's base now sits in the rocker's origin, so placing the rocker places the base.
    // parameters() isn't called again, which keeps it there.
    left.damper.fixedTranslation_DamperBase.r = {0, 0, 0};
    const Vector top = left.damper.fixedTranslation_DamperTop.r;
    const auto baseAt = [&](const Vector& place) {
        atRest(leftRocker, place);
        return reportOf([&] { left.push(time); });
    };
    // First the base is right at the top, then 0.1 away from it along the joint's first axis. That
    // gives the damper a length, but its second axis can't be found from two parallel directions.
    const std::string together = baseAt(top), along = baseAt(top + 0.1 * left.damper.motion.n1_a);
    EXPECT_NE(together.find("Distance between frame_a and frame_b of a JointUPS joint"), std::string::npos)
        << together;
    EXPECT_NE(together.find("vehicle.frontAxle.summary.leftDamperLength > 1E-15"), std::string::npos)
        << together;
    EXPECT_NE(along.find("noEvent(vehicle.frontAxle.inboardSuspension.leftDamper.motion.length2_n2_a > "
                         "1E-10)"),
              std::string::npos)
        << along;
}
