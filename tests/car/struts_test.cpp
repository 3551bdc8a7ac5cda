#include "inboard/inboard_suspension.h"
#include "suspension/front_axle.h"
#include "swing.h"
#include "whole_car.h"

// Dampers with their springs at the front, between a chassis and rockers that the tests move.
class Struts : public testing::Test {
protected:
    WholeCar model;
    FrontAxle& axle = model.car.vehicle.frontAxle;
    Strut &left = axle.inboardSuspension.leftStrut, &right = axle.inboardSuspension.rightStrut;
    double time = 0;

    Struts() {
        axle.setup.left.preload_9 = 0.0103741521015763;
        axle.setup.right.preload_9 = 0.0082675451412797;
        model.parameters();
        axle.leftLinkage.chassisFrame.r_0 = Vector{0, 0, 0};
        axle.leftLinkage.chassisFrame.r_0.der = {0, 0, 0};
        axle.leftLinkage.chassisFrame.R = nullRotation();
    }
    static Frame& rocker(Strut& strut) { return strut.linkage.rockerPushrod.rockerBody.frame_a; }

    void move(Strut& strut) {
        strut.move();
        strut.push(time);
    }
    // The rocker stands at an angle and turns with 1 rad/s.
    void turn(Strut& strut, double phi) {
        const RockerPushrod& its = strut.linkage.rockerPushrod;
        rocker(strut).r_0 = Vector(its.r0RP);
        rocker(strut).r_0.der = {0, 0, 0};
        rocker(strut).R = planarRotation(its.pushrod.revolute.e, phi, 1);
        move(strut);
    }
    double moment(const Strut& strut) {
        return dot(strut.linkage.rockerPushrod.pushrod.revolute.e, strut.linkage.rockerFrame.t);
    }
};

TEST_F(Struts, PushTheRocker) {
    struct Case {
        Strut& strut;
        double phi, length, speed, spring, damper, moment;
    };
    const Case cases[] = {
        {left, -0.1, 0.217211618075, -0.077832025781, 166.389347132, -544.824180465, -55.355189615},
        {left, 0, 0.209214456647, -0.082057131852, 726.190647110, -574.399922962, -106.722731894},
        {left, 0.1, 0.200811630712, -0.085938866301, 1314.388462514, -601.572064105, -164.655475535},
        {right, 0, 0.209214456647, 0.082057131852, 578.728159890, 574.399922962, 0.355162708}};
    for (const Case& c : cases) {
        turn(c.strut, c.phi);
        const double digits = 5e-10;
        EXPECT_NEAR(c.strut.summary.damperLength, c.length, 5e-13) << c.phi;
        EXPECT_NEAR(c.strut.summary.springLength, c.length, 5e-13) << c.phi;
        EXPECT_NEAR(c.strut.damper.damperModel.v_rel, c.speed, 5e-13) << c.phi;
        EXPECT_NEAR(c.strut.spring.springModel.v_rel, c.speed, 5e-13) << c.phi;
        EXPECT_NEAR(c.strut.summary.springForce, c.spring, digits) << c.phi;
        EXPECT_NEAR(c.strut.damper.damperModel.f, c.damper, digits) << c.phi;
        EXPECT_NEAR(c.strut.summary.damperForce, -c.damper, digits) << c.phi;
        EXPECT_NEAR(moment(c.strut), c.moment, digits) << c.phi;
    }
}

TEST_F(Struts, FollowTheSwingingCar) {
    const Swing chassis{{0, 0, 0}, {0.01, 0.02, -0.01}, {0.6, 0, 0.8}};
    const Swing hub{{0, 0.617064, 0}, {0.01, 0.005, 0.03}, {0, 0.8, -0.6}};
    RockerPushrod& rockerPushrod = axle.leftLinkage.rockerPushrod;
    chassis.set(axle.leftLinkage.chassisFrame, 0.3);
    hub.set(axle.leftLinkage.upright.frameHub, 0.3);
    rockerPushrod.place();
    rockerPushrod.move();
    move(left);
    rockerPushrod.accelerate(chassis.acceleration(0.3), hub.acceleration(0.3));
    left.accelerate(chassis.acceleration(0.3));
    EXPECT_NEAR(left.summary.damperLength, 0.206427500852, 5e-13);
    EXPECT_NEAR(left.damper.damperModel.v_rel, -0.018695186814, 5e-13);
    EXPECT_NEAR(left.damper.damperModel.v_rel.der, 0.114410092, 5e-10);
    EXPECT_NEAR(left.summary.springForce, 921.277552749, 5e-10);
    EXPECT_NEAR(left.damper.damperModel.f, -130.866307695, 5e-10);
    expectNear(axle.leftLinkage.rockerFrame.f, {-12.758304, 581.235316, -876.931831}, 5e-7, "rockerFrame.f");
}
