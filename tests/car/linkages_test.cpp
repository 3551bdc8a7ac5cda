#include "moving_linkages.h"

class Linkages : public testing::Test {
protected:
    MovingLinkages model;
    SuspensionLinkage& frontLeft = *model.corners[0];
};

TEST_F(Linkages, StandAtTheStart) {
    struct Start {
        double upperArm, upperArmSpeed, pivot, pivotSpeed, rockerLimit, rockerSpeed;
        Vector carrier;
        double carrierSpeed, pushrodLever, uprightLever, trackrodLever;
    };
    const Start starts[] = {{0.0272569002,
                             -1.150602897,
                             0.0181888978,
                             -0.802794082,
                             2e-7,
                             -2.209068248,
                             {-0.0065126407, 0.6250050836, 0.0114249624},
                             -0.3139842462,
                             -0.107323907,
                             0.269767502,
                             -0.070424628},
                            {-0.0287670525,
                             -1.150669867,
                             -0.0182288190,
                             -0.801125039,
                             2e-7,
                             -2.208647058,
                             {-0.0065138155, -0.6249948383, 0.0118323594},
                             0.3140120424,
                             0.107333718,
                             -0.269757466,
                             0.070414291},
                            {0.0377584101,
                             -1.153953839,
                             -0.0036450883,
                             0.050917055,
                             1e-11,
                             1.637638080,
                             {-1.5466888509, 0.5976488751, 0.0109896464},
                             -0.2947855977,
                             -0.113950797,
                             0.244283020,
                             -0.092323338},
                            {-0.0377585795,
                             -1.153953857,
                             0.0036450890,
                             0.050917066,
                             1e-11,
                             1.637638176,
                             {-1.5466888511, -0.5976488738, 0.0109896876},
                             0.2947855994,
                             0.113950797,
                             -0.244283017,
                             0.092323338}};
    for (SuspensionLinkage* corner : model.corners) corner->lowerControlArmMounts.joint_1.motion.w = 1;
    model.moveCar();
    for (int i = 0; i < 4; i++) {
        SCOPED_TRACE(i);
        SuspensionLinkage& corner = *model.corners[i];
        const RevoluteWithLengthConstraint& upperArm = corner.upperControlArmMounts.upperControlArmMount;
        const RevoluteWithLengthConstraint& pivot = corner.upright.outerJoints.steeringPivot;
        const RevoluteWithLengthConstraint& rocker = corner.rockerPushrod.pushrod.revolute;
        const Frame& carrier = corner.upright.upright.hubBearing_2.wheelCarrier;
        EXPECT_NEAR(upperArm.phi, starts[i].upperArm, 1e-10);
        EXPECT_NEAR(upperArm.w, starts[i].upperArmSpeed, 1e-9);
        EXPECT_NEAR(pivot.phi, starts[i].pivot, 1e-10);
        EXPECT_NEAR(pivot.w, starts[i].pivotSpeed, 1e-9);
        EXPECT_NEAR(rocker.phi, 0, starts[i].rockerLimit);
        EXPECT_NEAR(rocker.w, starts[i].rockerSpeed, 1e-9);
        expectNear(carrier.r_0, starts[i].carrier, 1e-10, "wheel carrier");
        EXPECT_NEAR(carrier.r_0.der.z, starts[i].carrierSpeed, 1e-10);
        EXPECT_NEAR(corner.rockerPushrod.pushrod.aux, starts[i].pushrodLever, 1e-9);
        EXPECT_NEAR(corner.upright.outerJoints.aux1, starts[i].uprightLever, 1e-9);
        EXPECT_NEAR(corner.trackrod.aux2, starts[i].trackrodLever, 1e-9);
    }
}
