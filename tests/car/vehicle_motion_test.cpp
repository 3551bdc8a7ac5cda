/*
 * Sets the joints of a chassis by hand and checks the frame, the speeds and the loads that follow.
 * Three sliding joints move it along the axes of a start frame, then three turning joints rotate
 * it about z, x and y in that order. Positions are computed before speeds, and derivatives are
 * compared with central differences. The last tests go the other way, from forces in the joints to
 * torques at the start point and the world's origin.
 */
#include "body/vehicle_motion.h"
#include "mechanics/kinematics.h"
#include "values.h"

class Chassis : public testing::Test {
protected:
    Declarations declarations;
    Frame frame{"chassisFrame"};
    FrameRates rates{"chassisFrame.R"};
    // The motion is tied to the frame and the rates, so both are declared before it, and the
    // values come after all components.
    VehicleMotion motion{"motion", frame, rates};
    Values values{declarations};

    Chassis() {
        // With an unturned start frame at the origin, the joints move along the world's axes;
        // tests that need another start change these two.
        motion.r0_start = {0, 0, 0};
        motion.startFrame = nullRotation().T;
    }
    // Each joint runs at a constant speed that equals the factor of t in its position, as s = 1 +
    // 10t goes with v = 10. The differences below rely on this.
    void at(double t) {
        motion.prismatic_x.s = 1 + 10 * t;
        motion.prismatic_x.v = 10;
        motion.prismatic_y.s = 2 + 0.5 * t;
        motion.prismatic_y.v = 0.5;
        motion.prismatic_z.s = 0.25 - 0.1 * t;
        motion.prismatic_z.v = -0.1;
        motion.revolute_z.phi = 0.3 + 0.6 * t;
        motion.revolute_z.w = 0.6;
        motion.revolute_x.phi = 0.1 + 0.4 * t;
        motion.revolute_x.w = 0.4;
        motion.revolute_y.phi = -0.2 + 0.5 * t;
        motion.revolute_y.w = 0.5;
        motion.place();
        motion.move();
    }
};

TEST_F(Chassis, FollowsItsJoints) {
    at(0);
    expectNear(frame.r_0, {1, 2, 0.25}, 1e-15, "r_0");
    expectNear(frame.r_0.der, {10, 0.5, -0.1}, 1e-15, "v_0");
    // The angles are 0.3 about z, then 0.1 about x, then -0.2 about y. The last component, for
    // example, is sin(0.2) * cos(0.1) = 0.198669 * 0.995004 = 0.197677.
    expectNear(frame.R.T.e_x, {0.9421546635, 0.2706814884, 0.1976768117}, 5e-11, "x axis");
    // About y, the last joint gives 0.5 and the turn about z adds 0.6 * sin(0.1) = 0.0599.
    expectNear(frame.R.w, {0.5106327181, 0.5599000500, 0.5056344640}, 5e-11, "w");
}

// Each row of each matrix changes as its derivative says, and all joints together turn the chassis.
TEST_F(Chassis, ShowsItsJoints) {
    motion.startFrame = planarRotation({0, 0.6, 0.8}, 0.7).T;
    const double h = 1e-5;
    for (VehicleMotion::Turning* R :
         {&motion.yaw, &motion.roll, &motion.pitch, &motion.beforeRoll, &motion.behindRoll}) {
        // at() does not suffice here: moveJoints() brings the matrices of the single joints up to
        // date. The return type makes a copy, which the next call cannot change.
        const auto after = [&](double t) -> Matrix {
            at(t);
            motion.moveJoints();
            return R->T;
        };
        const Matrix a = after(h), b = after(-h);
        // Back to t = 0 for the derivatives, and for the checks behind the loop, which use the
        // state left by the last round.
        after(0);
        expectNear(R->der.e_x, (a.e_x - b.e_x) / (2 * h), 1e-9, "x axis");
        expectNear(R->der.e_y, (a.e_y - b.e_y) / (2 * h), 1e-9, "y axis");
        expectNear(R->der.e_z, (a.e_z - b.e_z) / (2 * h), 1e-9, "z axis");
    }
    const Matrix start = motion.startFrame;
    // The way is built up as lifted by z, then driven by x, then moved by y. At t = 0 the y joint
    // still adds 2, with speed 0.5, and the step from lifted to driven is the 1 of the x joint.
    expectNear(motion.driven + 2 * start.e_y, frame.r_0, 1e-15, "way");
    expectNear(motion.driven.der + 0.5 * start.e_y, frame.r_0.der, 1e-15, "speed");
    EXPECT_NEAR(dot(motion.driven - motion.lifted, start.e_x), 1, 1e-15);

    // behindRoll holds the turns about z and x together, so the pitch is multiplied from the left
    // to reach the chassis.
    const Matrix chassis = motion.pitch.T * Matrix(motion.behindRoll.T);
    expectNear(chassis.e_x, frame.R.T.e_x, 1e-15, "x axis");
    expectNear(chassis.e_z, frame.R.T.e_z, 1e-15, "z axis");
    expectNear(motion.pitch.T * Vector(motion.behindRoll.w) + motion.pitch.w, frame.R.w, 1e-15, "w");
}

TEST_F(Chassis, MovesFromATurnedStartPoint) {
    motion.r0_start = {5, -3, 1};
    motion.startFrame = planarRotation({0, 0.6, 0.8}, 0.7).T;
    const double h = 1e-5;
    at(h);
    // Kept as plain values, since at(-h) moves the frame that they come from.
    const Vector r_0 = frame.r_0;
    const Matrix T = frame.R.T;
    at(-h);
    const Vector v_0 = (r_0 - frame.r_0) / (2 * h);
    const Vector der_x = (T.e_x - frame.R.T.e_x) / (2 * h), der_z = (T.e_z - frame.R.T.e_z) / (2 * h);
    at(0);
    expectNear(frame.r_0, Vector{5, -3, 1} + transpose(motion.startFrame) * Vector{1, 2, 0.25}, 1e-15, "r_0");
    expectNear(frame.r_0.der, v_0, 1e-8, "v_0");
    const Matrix der_T = derivative(frame.R.T, frame.R.w);
    expectNear(der_T.e_x, der_x, 1e-8, "x axis");
    expectNear(der_T.e_z, der_z, 1e-8, "z axis");
}

TEST_F(Chassis, AdvancesWithTheSpeedsOfItsJoints) {
    at(0);
    // The speeds of the joints set by at() become the derivatives of their positions, even with an
    // empty argument.
    motion.changeStates({});
    expectNear({motion.prismatic_x.s.der, motion.prismatic_y.s.der, motion.prismatic_z.s.der},
               {10, 0.5, -0.1}, 0, "places");
    expectNear({motion.revolute_x.phi.der, motion.revolute_y.phi.der, motion.revolute_z.phi.der},
               {0.4, 0.5, 0.6}, 0, "angles");
}

TEST_F(Chassis, IsLoadedThroughItsJoints) {
    motion.prismatic_z.f_constant = 100;
    motion.revolute_x.tau_constant = 1;
    motion.revolute_y.tau_constant = 2;
    motion.revolute_z.tau_constant = 3;
    motion.externalLoads();
    // The cut carries the opposite of what the joint applies: 100 becomes -100.
    EXPECT_EQ(motion.revolute_z.cut.f.z, -100);
    EXPECT_EQ(motion.revolute_z.cut.t.z, -3);
    // Along the chain z, x, y a cut also shows the torque of the next joint: -1 from the x joint
    // here, and -2 from the y joint in the cut of x.
    EXPECT_EQ(motion.revolute_z.cut.t.x, -1);
    EXPECT_EQ(motion.revolute_x.cut.t.y, -2);
}

// Forces along the joints that push the chassis turn it about the start point.
TEST_F(Chassis, HandsTorquesBackToTheStartPoint) {
    const Vector force{10, -20, 30}, way{1, 2, 3}, torque{0, 0, 5};
    motion.prismatic_x.f_constant = force.x;
    motion.prismatic_y.f_constant = force.y;
    motion.prismatic_z.f_constant = force.z;
    motion.revolute_z.tau_constant = torque.z;
    motion.prismatic_x.s = way.x;
    motion.prismatic_y.s = way.y;
    motion.prismatic_z.s = way.z;
    // The forces run along the axes of the start point and the torque is about z, so this angle
    // must not change the result.
    motion.revolute_z.phi = 0.5;
    motion.externalLoads();
    motion.applyForces();
    motion.showTorques();
    // The way crossed with the force is {120, 0, -40}; with the torque of 5 about z and the sign
    // turned, {-120, 0, 35}.
    expectNear(motion.torqueAtStart, -1 * (cross(way, force) + torque), 1e-13, "torque");

    // The start point lies 2 m ahead of the world's origin, and its x axis points to the left.
    motion.toStartPoint.r = {2, 0, 0};
    motion.toStartPoint.R_rel = planarRotation({0, 0, 1}, 1.5707963267948966);
    motion.showTorques();
    // The quarter turn takes {10, -20, 30} to {20, 10, 30} and the way {1, 2, 3} to {-2, 1, 3}.
    // From the origin the lever is {0, 1, 3}, so the torque there is {0, 60, -20} + {0, 0, 5}.
    const Vector inWorld{20, 10, 30}, fromOrigin = Vector{2, 0, 0} + Vector{-2, 1, 3};
    expectNear(motion.cutAtOrigin.f, inWorld, 1e-13, "force");
    expectNear(motion.cutAtOrigin.t, cross(fromOrigin, inWorld) + torque, 1e-13, "torque at the origin");
}
