/*
 * Tests how the turn of the steering wheel runs down the column to the rack, and how the rack's
 * force comes back to the hands. Positions and speeds follow from move() or at(), accelerations
 * from accelerate(), and handTorque() uses what these left in the model. Several tests move the
 * whole chassis and compare speeds with difference quotients, or expect lengths and angles within
 * the column to stay as they were.
 */
#include "moving_steering.h"

TEST_F(MovingSteering, MovesTheRack) {
    EXPECT_EQ(column.shaft.resolveRotations.ratio, -1);
    EXPECT_EQ(column.shaft.resolveRotations1.ratio, -1);
    hands.position = 7;
    hands.speed = 1;
    hands.speed.der = 2;
    steering.move(hands);
    steering.accelerate(hands);
    // The pinion divides by 200: 7 / 200 = 0.035, and likewise 1 / 200 and 2 / 200 for speed and
    // acceleration.
    EXPECT_DOUBLE_EQ(rack.s, 0.035);
    EXPECT_DOUBLE_EQ(rack.v, 0.005);
    EXPECT_DOUBLE_EQ(rack.v.der, 0.01);

    const Frame& chassis = model.car.vehicle.chassisFrame;
    for (const SuspensionLinkage* linkage : {&axle.leftLinkage, &axle.rightLinkage}) {
        // Turned back into the chassis's axes, both ends have moved by the rack's travel along y
        // and by nothing else.
        const Vector end = chassis.R.T * (linkage->steeringFrame.r_0 - chassis.r_0);
        expectNear(end - linkage->trackrod.r0J1, {0, 0.035, 0}, 1e-15, "trackrod");
    }
    expectNear(rack.rack.body.frame_a.r_0, axle.leftLinkage.steeringFrame.r_0, 0, "rack");
}

TEST_F(MovingSteering, AddsTheOffsetsOfItsJoints) {
    column.joint_b.offset = 0.1;
    column.shaft.phaseOffset = 0.02;
    column.joint_a.offset = 0.003;
    hands.position = 1;
    steering.move(hands);
    // The upper joint's offset is subtracted, the phase added and the lower joint's offset
    // subtracted: 1 - 0.1 + 0.02 - 0.003 = 0.917, which moves the rack by 0.004585.
    EXPECT_NEAR(column.phi_a, 0.9 + 0.02 - 0.003, 1e-15);
    EXPECT_NEAR(rack.s, (0.9 + 0.02 - 0.003) / 200, 1e-15);
}

TEST_F(MovingSteering, HoldsTheColumnWhileTheChassisMoves) {
    EXPECT_NEAR(column.bendAngle, 0.60554466360497, 5e-15);
    for (const double t : {0.0, 0.5, 1.3}) {
        at(t);
        // Both ends of the shaft ride on the chassis, so its length is constant however the
        // chassis moves, and the plunge has no speed.
        EXPECT_NEAR(column.shaft.rod1Length, 0.43364675256676, 5e-15);
        EXPECT_NEAR(column.shaft.s_plunge.der, 0, 1e-12);
        EXPECT_NEAR(column.w_rel, 0, 1e-14);
        steering.findTurns();
        EXPECT_NEAR(column.bendAngle, 0.60554466360497, 5e-15);
    }
}

TEST_F(MovingSteering, SpeedsAreDerivatives) {
    const Frame& bearing = steering.steeringWheelModel.bearing;
    const Frame& shaft = column.shaft.body.frame_a;
    const RealOrientation& rim = steering.steeringWheelModel.wheelRim.R;
    const auto places = [&](double t) {
        at(t);
        // The order must match that of the speeds below, as they are compared by index.
        return std::array<Vector, 7>{bearing.r_0,   column.joint_a.r_0, column.joint_b.r_0, bearing.R.T.e_y,
                                     shaft.R.T.e_x, shaft.R.T.e_z,      rim.T.e_y};
    };
    // Central differences err by about h squared, 1e-10, and by rounding of about 1e-11, both well
    // below the tolerance of 1e-8.
    const double h = 1e-5;
    for (const double t : {0.0, 0.5, 1.3}) {
        const std::array<Vector, 7> after = places(t + h), before = places(t - h);
        // places() left the model at t - h, so it has to return to t before the speeds are read.
        at(t);
        const Matrix shaftTurn = derivative(shaft.R.T, shaft.R.w);
        const Vector speeds[] = {bearing.r_0.der,
                                 column.joint_a.v_0,
                                 column.joint_b.v_0,
                                 derivative(bearing.R.T, bearing.R.w).e_y,
                                 shaftTurn.e_x,
                                 shaftTurn.e_z,
                                 derivative(rim.T, rim.w).e_y};
        for (int i = 0; i < 7; i++)
            expectNear(speeds[i], (after[i] - before[i]) / (2 * h), 1e-8, std::to_string(i).c_str());
    }
}

TEST_F(MovingSteering, ShowsTheBendOfItsJoints) {
    at(0);
    EXPECT_NEAR(column.shaft.jointAngle_a, std::acos(-column.shaft.shaft.eRod_a.x), 1e-14);

    const Frame& chassis = model.car.vehicle.chassisFrame;
    const Vector lower = chassis.R.T * (column.shaft.shaft.r0_a - chassis.r_0), wheel = steering.r0SWC;
    for (const double aside : {0.0, 0.004, 0.1}) {    // of a straight column
        const Vector joint = (lower + wheel) / 2 + Vector{0, aside, 0};
        steering.r0SCUJ = joint;
        // The new joint is a parameter: everything derived from it is renewed first, then the car
        // is placed and the turns are found again, before at() moves it.
        model.parameters();
        model.moveCar(Branch::nearestToGuess);
        steering.findTurns();
        at(0);
        const Vector below = column.shaft.shaft.eRod_a, above = wheel - joint;
        // Near a straight column acos would turn a rounding error of 1e-16 into an angle of 1e-8,
        // more than the tolerance. atan2 keeps small angles exact.
        const double bend = std::atan2(length(cross(below, above)), dot(below, above));
        EXPECT_NEAR(column.shaft.jointAngle_b, bend, 1e-9);
        EXPECT_EQ(bend < 1e-9, aside == 0);
    }
}

// Hands and rack force share their power, and inertia takes the rest.
TEST_F(MovingSteering, BringsTheForceOfTheRackToTheHands) {
    at(0);
    steering.steeringLinkage.slideCut.f = {100, -1000, 50};
    // Without angular acceleration of shaft and wheel bearing, just the hands' own acceleration
    // meets the inertia.
    column.shaft.body.z_a = {0, 0, 0};
    steering.steeringWheelModel.z_a = {0, 0, 0};
    hands.speed.der = 0;
    steering.accelerate(hands);
    // One radian moves the rack by 1 / 200 = 0.005, so -1000 along y gives -5, while x and z do no
    // work.
    EXPECT_NEAR(steering.handTorque(hands), -1000 * 0.005, 1e-12);
    EXPECT_EQ(axle.fRack, 1000);
    hands.speed.der = 30;
    steering.accelerate(hands);
    // The wheel's 0.02 and two shaft ends of 5e-6 each take 0.02001 * 30 = 0.6003, which leaves
    // -4.3997.
    EXPECT_NEAR(steering.handTorque(hands), -5 + (0.02 + 2 * 5e-6) * 30, 1e-12);
    steering.steeringWheelModel.z_a = {2, 0, 0};
    EXPECT_NEAR(steering.handTorque(hands), -5 + (0.02 + 2 * 5e-6) * 30 + 0.02 * 2, 1e-12);
}

TEST_F(MovingSteering, ReportsAPinionWithoutRatio) {
    steering.ratio = 0;
    // A ratio of zero passes here and fails only once the rack's travel is solved for.
    model.parameters();
    const std::string report = reportOf([&] { at(0); });
    EXPECT_NE(report.find("Scalar system is always singular"), std::string::npos) << report;
    EXPECT_NE(report.find("for vehicle.frontAxle.steering.steeringLinkage.prismatic.s = ( -("),
              std::string::npos)
        << report;
}
