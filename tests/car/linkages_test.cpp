/*
 * Each test gives the suspension of a car new inputs, such as lower arm angles, rack travel, shims
 * or the motion of the car itself, lets the model work out where its links stand, and compares
 * frames, joint angles and speeds with known numbers or with geometry. Inputs are written straight
 * into the model and take effect through moveCar(). After a change of shims, toe or camber,
 * parameters() has to run before it. The corners are ordered front left, front right, rear left,
 * rear right, and many checks pair a left corner with the right one after it.
 */
#include "moving_linkages.h"

class Linkages : public testing::Test {
protected:
    MovingLinkages model;
    // These references point into model, so model has to be declared above them. The test
    // framework builds a new fixture for each test, so no test sees the inputs of another.
    SuspensionLinkage& frontLeft = *model.corners[0];
    MountJoint::Motion& frontLeftArm = frontLeft.lowerControlArmMounts.joint_1.motion;

    // Hands out a reference into the model, not a copy. The next moveCar() changes what it shows,
    // so a value needed for later comparison has to be copied first.
    static const Frame& wheelCarrier(const SuspensionLinkage& corner) {
        return corner.upright.upright.hubBearing_2.wheelCarrier;
    }
};

// With every lower arm turning at 1 rad/s, the other speeds are also the ratios of their joints to
// the lower arm.
TEST_F(Linkages, StandAtTheStart) {
    struct Start {
        // rockerLimit is a tolerance, not an angle: the rockers are expected at zero, within 2e-7
        // at the front and 1e-11 at the rear.
        double upperArm, upperArmSpeed, pivot, pivotSpeed, rockerLimit, rockerSpeed;
        Vector carrier;
        // The levers say how fast the length of a rod would change if its joint alone turned.
        // HoldTheirJointsByRodsOfFixedLength checks the same values against difference quotients.
        double carrierSpeed, pushrodLever, uprightLever, trackrodLever, mountAngle;
    };
    // One row for each entry of model.corners, in the same order. Left and right are close to
    // mirror images but differ in late digits, as in 0.0272569 and -0.0287671 for the front upper
    // arms, so each side has numbers of its own.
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
                             -0.070424628,
                             0.0355215943},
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
                             0.070414291,
                             -0.0355216301},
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
                             -0.092323338,
                             0.0174531986},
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
                             0.092323338,
                             -0.0174531986}};
    // Only the speed is set; the arms keep their starting angles. The same positive speed lowers a
    // left carrier and raises a right one, hence carrier speeds of -0.314 and +0.314 at the front.
    for (SuspensionLinkage* corner : model.corners) corner->lowerControlArmMounts.joint_1.motion.w = 1;
    model.moveCar();
    for (int i = 0; i < 4; i++) {
        SCOPED_TRACE(i);
        SuspensionLinkage& corner = *model.corners[i];
        const RevoluteWithLengthConstraint& upperArm = corner.upperControlArmMounts.upperControlArmMount;
        const RevoluteWithLengthConstraint& pivot = corner.upright.outerJoints.steeringPivot;
        const RevoluteWithLengthConstraint& rocker = corner.rockerPushrod.pushrod.revolute;
        const Frame& carrier = wheelCarrier(corner);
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
        EXPECT_NEAR(corner.upright.upright.hubBearing_2.phi, starts[i].mountAngle, 1e-10);
    }
}

TEST_F(Linkages, SteerAndSpring) {
    // The first move gives the standing position that the change in height below is measured from.
    model.moveCar();
    const RevoluteWithLengthConstraint& pivot = frontLeft.upright.outerJoints.steeringPivot;
    const double height = wheelCarrier(frontLeft).r_0.z;
    // Seen from the pivot's starting angle of 0.0182, a rack travel of 0.01 turns it by -0.137 and
    // one of -0.01 by +0.140, so the two directions are not quite symmetric.
    const std::pair<double, double> steered[] = {{0.01, -0.118883358}, {-0.01, 0.157868630}};
    for (const auto& [rack, angle] : steered) {
        model.rack = rack;
        model.moveCar();
        EXPECT_NEAR(pivot.phi, angle, 1e-9) << rack;
    }
    // The rack returns to zero before the arm moves, so that steering has no part in the change of
    // height.
    model.rack = 0;
    // A left arm raises its wheel when its angle falls. At the starting ratio of -0.314 per
    // radian, a turn of -0.1 gives about 0.0314, close to the 0.031434 expected below.
    frontLeftArm.phi = frontLeftArm.phi - 0.1;
    model.moveCar();
    EXPECT_NEAR(wheelCarrier(frontLeft).r_0.z - height, 0.031434, 5e-7);
    EXPECT_NEAR(frontLeft.rockerPushrod.pushrod.revolute.phi, 0.223070, 5e-7);
}

// Brackets the end of the rack's usable travel within 0.0001: the loop still closes at -0.0590 and
// no longer does at -0.0591.
TEST_F(Linkages, ReportARackThatTheTrackrodCannotReach) {
    model.rack = -0.0590;
    // The text "none" stands for a move that reported nothing, so this is the check that the last
    // reachable position gives no complaint.
    EXPECT_EQ(reportOf([&] { model.moveCar(); }), "none");
    model.rack = -0.0591;
    const std::string report = reportOf([&] { model.moveCar(); });
    // The full path of the joint is part of the expected text, because the report has to say which
    // of the loops cannot close. The spaces in front and the line break at the end are matched
    // too.
    EXPECT_NE(
        report.find("  Failed condition: vehicle.frontAxle.leftLinkage.upright.outerJoints.steeringPivot.k1a "
                    "> 1E-10\n"),
        std::string::npos)
        << report;
    EXPECT_NE(report.find("\nSingular position of loop (either no or two analytic solutions;\n"),
              std::string::npos);
}

// Every shim and each component of the vector shims gets a different value, so a mix-up of two of
// them would show in the results.
TEST_F(Linkages, FollowAllShims) {
    Axle& axle = model.car.vehicle.frontAxle;
    for (SuspensionSetup* setup : {&axle.setup.left, &axle.setup.right}) {
        setup->shim_1 = 0.001;
        setup->shim_2 = 0.002;
        setup->shim_3 = 0.003;
        setup->shim_5 = 0.005;
        setup->shim_6 = 0.006;
        setup->shim_7 = 0.007;
    }
    SharedSetup& shared = axle.setup.left.shared;
    shared.shim_4 = 0.004;
    shared.shim_11 = {0.0011, 0.0012, 0.0013};
    shared.shim_13 = {0.0014, 0.0015, 0.0016};
    shared.shim_14 = 0.0017;
    shared.shim_15 = 0.0018;
    shared.shim_16 = 0.0019;
    shared.angle_17 = 0.01;
    shared.shim_18 = 0.0021;
    shared.angle_20 = 0.02;
    // Works the new shims into the model. It has to come after the last of them and before
    // moveCar(), which would otherwise use the old geometry.
    model.parameters();

    // The lower arms turn in opposite senses, which moves both wheels down. The results still are
    // not mirror images, with carriers at y = 0.6225 and -0.6255, so both sides are listed.
    const struct {
        double lowerArm;
        Vector carrier, angles;
    } expected[] = {
        {0.05, {0.0023319232, 0.6225205571, -0.0115230219}, {-0.0633890468, -0.0367093471, -0.1257170790}},
        {-0.05, {0.0109971974, -0.6254618122, -0.0170983112}, {0.0621686525, 0.0104477870, 0.0873180685}}};
    for (int i : {0, 1}) model.corners[i]->lowerControlArmMounts.joint_1.motion.phi = expected[i].lowerArm;
    model.moveCar();
    for (int i : {0, 1}) {
        const SuspensionLinkage& corner = *model.corners[i];
        // Not a vector in space: three unrelated joint angles are packed together so that one call
        // can compare them.
        const Vector angles{corner.upperControlArmMounts.upperControlArmMount.phi,
                            corner.upright.outerJoints.steeringPivot.phi,
                            corner.rockerPushrod.pushrod.revolute.phi};
        expectNear(wheelCarrier(corner).r_0, expected[i].carrier, 1e-10,
                   i ? "right carrier" : "left carrier");
        expectNear(angles, expected[i].angles, 1e-10, i ? "right angles" : "left angles");
    }
}

// All six coordinates of the car, the rack and one arm are displaced and most of them move too, so
// a term missing from the chain of positions or velocities changes the numbers.
TEST_F(Linkages, GoWithTheCar) {
    VehicleMotion& motion = model.car.vehicle.motion;
    motion.prismatic_x.s = 1;
    motion.prismatic_y.s = 2;
    motion.prismatic_z.s = 0.25;
    motion.prismatic_x.v = 10;
    motion.prismatic_y.v = 0.5;
    motion.prismatic_z.v = -0.1;
    motion.revolute_z.phi = 0.3;
    motion.revolute_x.phi = 0.1;
    motion.revolute_y.phi = -0.2;
    motion.revolute_z.w = 0.6;
    motion.revolute_x.w = 0.4;
    motion.revolute_y.w = 0.5;
    model.rack = 0.01;
    model.rackSpeed = 0.1;
    frontLeftArm.phi = 0.03;
    frontLeftArm.w = 0.5;
    model.moveCar();

    const Frame& carrier = wheelCarrier(frontLeft);
    // In world coordinates. The carrier lies 0.624 from the car's origin at (1, 2, 0.25), about as
    // far as the 0.625 it has at the start, since turning the car does not change distances.
    expectNear(carrier.r_0, {0.8305656235, 2.5975761081, 0.3099695681}, 1e-10, "carrier");
    expectNear(carrier.r_0.der, {9.8705051989, 0.4202414741, 0.0287837976}, 1e-10, "its velocity");
    // R.w is resolved in the axes of the frame it belongs to, not in those of the world, so these
    // components cannot be compared directly with the speeds of the car.
    expectNear(frontLeft.rollControlFrame.R.w, {0.4012993673, 0.6590691419, -1.3185847346}, 1e-10, "upright");
    expectNear(frontLeft.rockerPushrod.pushrodBody.frame_a.R.w, {0.2354629077, -0.5779432816, -0.7149416548},
               1e-10, "pushrod");
    EXPECT_NEAR(frontLeft.rockerPushrod.pushrod.revolute.w, -0.6689782618, 1e-10);
}

// The length of the rod that holds a joint, if only the joint turned by an angle. The joint lies at r in
// frame a.
static double rodLength(const RevoluteWithLengthConstraint& joint, const Frame& a, const Vector& r,
                        const Vector& otherEnd, double angle) {
    // The matrix leads from frame a into the turned axes, so its transpose brings r_b back into
    // frame a. Then position() takes the point to the world, where otherEnd is given. The joint
    // itself is left alone, so trial angles need no new moveCar().
    const Matrix turned = planarRotation(joint.e, joint.phi + angle).T;
    return length(position(a, r + transpose(turned) * joint.r_b) - otherEnd);
}

// Tests the loops without stored results: each rod must keep its length in every position, and the
// lever the model reports must be the slope of that length over the joint's angle.
TEST_F(Linkages, HoldTheirJointsByRodsOfFixedLength) {
    VehicleMotion& motion = model.car.vehicle.motion;
    motion.prismatic_x.s = 7;
    motion.revolute_z.phi = 2;
    motion.revolute_x.phi = 0.1;
    // Covers both directions of travel and the middle. The rack goes along at an eighth of it,
    // -0.015, 0 and 0.01, so that steering and springing act together.
    for (const double travel : {-0.12, 0.0, 0.08}) {
        model.rack = travel / 8;
        // Right arms count their angle the other way round, so the sign changes to move both
        // wheels of an axle alike.
        for (SuspensionLinkage* corner : model.corners)
            corner->lowerControlArmMounts.joint_1.motion.phi = corner->corner.left ? travel : -travel;
        model.moveCar();
        for (SuspensionLinkage* corner : model.corners) {
            const OuterJoints& joints = corner->upright.outerJoints;
            const UpperControlArmMounts& mounts = corner->upperControlArmMounts;
            const TwoRodLoop& pushrod = corner->rockerPushrod.pushrod;
            // Each entry joins a joint with the frame it sits in, its place in that frame, the far
            // end of its rod in the world, and the lever. The list is built anew after each move
            // because the points are copies. The lever is often kept in another part than its
            // joint: the upper arm's is aux1 of the outer joints.
            const struct {
                const RevoluteWithLengthConstraint& joint;
                const Frame& frame;
                Vector r, otherEnd;
                double lever;
            } loops[] = {
                {mounts.upperControlArmMount, mounts.mount, {0, 0, 0}, joints.upright.r0_a, joints.aux1},
                {joints.steeringPivot,
                 joints.upright.frame_ia,
                 {0, 0, 0},
                 corner->trackrod.trackrod.r0_a,
                 corner->trackrod.aux2},
                {pushrod.revolute, corner->chassisFrame, corner->rockerPushrod.r0RP, pushrod.rod1.r0_a,
                 pushrod.aux}};
            for (const auto& [joint, frame, r, otherEnd, lever] : loops) {
                // With no extra turn this is the rod as the model has placed it. Even with the car
                // 7 m from the origin, rounding stays below the tolerance.
                EXPECT_NEAR(rodLength(joint, frame, r, otherEnd, 0), joint.lengthConstraint, 1e-13);
                // A central difference. Its own error goes with h squared, about 1e-10, and
                // rounding of roughly 1e-15 divided by 2e-5 adds some 5e-11. A much smaller h
                // would let the rounding grow past the tolerance.
                const double h = 1e-5, longer = rodLength(joint, frame, r, otherEnd, h),
                             shorter = rodLength(joint, frame, r, otherEnd, -h);
                EXPECT_NEAR(lever, (longer - shorter) / (2 * h), 1e-8);
            }
        }
    }
}

// Gives a right corner the mirrored inputs of the left one and expects the mirrored motion, which
// needs no stored numbers.
TEST_F(Linkages, AreMirrorImages) {
    for (Axle* axle : model.car.vehicle.axles) {
        SharedSetup& shared = axle->setup.left.shared;
        shared.shim_4 = 0.004;
        shared.shim_11 = {0.0011, 0.0012, 0.0013};
        // The middle component is zero here, and angle_17 and angle_20 keep their values.
        // FollowAllShims covers all three with values of their own.
        shared.shim_13 = {0.0014, 0, 0.0016};
        shared.shim_14 = 0.0017;
        shared.shim_15 = 0.0018;
        shared.shim_16 = 0.0019;
        shared.shim_18 = 0.0021;
        axle->setup.left.shim_6 = 0.006;
        // Copies the whole left setup, so it has to follow the last change to it.
        axle->setup.right = axle->setup.left;
        // Toe and camber belong to the linkages and not to the setup, so the copy above does not
        // carry them over.
        axle->leftLinkage.toe = axle->rightLinkage.toe = 0.01;
        axle->leftLinkage.camber = axle->rightLinkage.camber = -0.02;
    }
    model.parameters();
    VehicleMotion& motion = model.car.vehicle.motion;
    // Only forward speed and pitch are used, since they leave the car's plane of symmetry where it
    // is. A roll or yaw would make the comparison of world positions fail.
    motion.prismatic_x.v = 10;
    motion.revolute_y.phi = 0.05;
    motion.revolute_y.w = 0.3;

    const auto mirrored = [](const Vector& v) { return Vector{v.x, -v.y, v.z}; };
    for (int left : {0, 2}) {
        // All three are in world axes. The angular velocity is turned out of its frame's own axes
        // first, because those axes differ between the two sides.
        struct Place {
            Vector r_0, v_0, w;
        };
        // Moves the whole car with inputs for one side but reads one corner. It returns copies,
        // since the call for the other side overwrites the same model.
        const auto places = [&](int corner, double side) {
            model.rack = 0.01 * side;
            model.rackSpeed = 0.2 * side;
            SuspensionLinkage& linkage = *model.corners[corner];
            linkage.lowerControlArmMounts.joint_1.motion.phi = 0.05 * side;
            linkage.lowerControlArmMounts.joint_1.motion.w = -2 * side;
            model.moveCar();
            std::vector<Place> places;
            // The type of the list has to be spelled out: wheelCarrier() gives a pointer to const
            // and the other entries do not, so it could not be deduced.
            for (const Frame* f : std::initializer_list<const Frame*>{
                     &linkage.upperControlArm.frame, &linkage.rollControlFrame,
                     &linkage.rockerPushrod.rockerBody.frame_a, &linkage.rockerPushrod.pushrodBody.frame_a,
                     &wheelCarrier(linkage)})
                places.push_back({f->r_0, f->r_0.der, transpose(f->R.T) * f->R.w});
            return places;
        };
        const std::vector<Place> leftPlaces = places(left, 1), rightPlaces = places(left + 1, -1);
        for (size_t i = 0; i < leftPlaces.size(); i++) {
            SCOPED_TRACE(i);
            expectNear(rightPlaces[i].r_0, mirrored(leftPlaces[i].r_0), 1e-14, "position");
            expectNear(rightPlaces[i].v_0, mirrored(leftPlaces[i].v_0), 1e-13, "velocity");
            // An angular velocity mirrors the opposite way: y stays while x and z change sign. The
            // pitch speed of 0.3 about y, for instance, is the same for both sides.
            expectNear(rightPlaces[i].w, -1 * mirrored(leftPlaces[i].w), 1e-12, "angular velocity");
        }
    }
}

TEST_F(Linkages, FindTheSolutionsOfTheirLoops) {
    model.car.vehicle.frontAxle.manualOverride = false;
    model.car.vehicle.rearAxle.manualOverride = false;
    std::vector<RevoluteWithLengthConstraint*> joints;
    for (SuspensionLinkage* corner : model.corners) {
        joints.push_back(&corner->upperControlArmMounts.upperControlArmMount);
        joints.push_back(&corner->upright.outerJoints.steeringPivot);
        joints.push_back(&corner->rockerPushrod.pushrod.revolute);
    }
    // Starts all twelve joints, three at each corner, on the wrong one of their two solutions.
    for (RevoluteWithLengthConstraint* joint : joints) joint->positiveBranch = !joint->branch;
    model.parameters();
    // Makes sure that parameters() has not already put the choice right, so that the last check
    // can be credited to moveCar().
    for (RevoluteWithLengthConstraint* joint : joints) EXPECT_NE(joint->positiveBranch, joint->branch);
    model.moveCar(Branch::nearestToGuess);
    for (RevoluteWithLengthConstraint* joint : joints) EXPECT_EQ(joint->positiveBranch, joint->branch);
}
