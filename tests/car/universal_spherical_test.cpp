/*
 * Tests a rod with a universal joint at its start and a free far end, from building through
 * positions, speeds and accelerations to the load. The stages build on each other: build() fixes
 * the shape, place() the directions, move() their speeds, and accelerate() and the load methods
 * work on what these left in the rod. Speeds and accelerations are compared with central
 * differences of the stage before.
 */
#include "mechanics/kinematics.h"
#include "mechanics/universal_spherical.h"
#include "values.h"

// A rod whose lower end is fixed in a frame that swings and turns, while its upper end goes its own way.
class Rod : public testing::Test {
protected:
    Declarations declarations;
    Frame frame{"frame"};
    UniversalSpherical rod{"rod", 1};
    Values values{declarations};

    Rod() {
        rod.n1_a = {1, 0.1, -0.2};
        rod.build({0.1, -0.05, 0.5}, "square");
    }

    static Vector end(double t) { return {0.1 + 0.2 * std::sin(t), 0.1 * t, 0.5 + 0.05 * std::cos(3 * t)}; }
    // This has to stay the exact derivative of end(t), as 0.05 * cos(3t) gives -0.15 * sin(3t);
    // otherwise the difference checks fail without a fault in the rod.
    static Vector endSpeed(double t) { return {0.2 * std::cos(t), 0.1, -0.15 * std::sin(3 * t)}; }

    static Vector start(double t) { return {1 + 2 * t, 0.3, -0.1}; }
    static constexpr Vector startSpeed{2, 0, 0};

    // The rod has a length of its own: it points where the end is, seen from its start.
    void at(double t) {
        // The last argument is the derivative of the angle: 0.3 * sin(2t) gives 0.6 * cos(2t).
        frame.R = planarRotation({0.6, 0, 0.8}, 0.3 * std::sin(2 * t), 0.6 * std::cos(2 * t));
        const double length = std::sqrt(dot(end(t), end(t)));
        const Vector along = end(t) / length;
        // Only the direction of end(t) counts: at t = 0 it is about 0.559 long, while the rod is
        // built with sqrt(0.2625), about 0.512. Scaling it keeps the distance of the ends
        // constant, and unitDerivative below supplies the matching speed.
        rod.place(frame.R, start(t), start(t) + rod.rodLength * along);
        rod.move(frame.R, startSpeed,
                 startSpeed + rod.rodLength * unitDerivative(along, length, endSpeed(t)));
    }
};

TEST_F(Rod, KnowsHowItWasBuilt) {
    rod.n1_a = {0, 0, 1};
    rod.build({0, 2, 0}, "square");
    EXPECT_EQ(rod.rodLength, 2);
    // The columns are the rod's direction {0, 1, 0}, the axis across n1_a and the rod, {0, 0, 1} x
    // {0, 1, 0} = {-1, 0, 0}, and the cross product of these two, {0, 0, 1}.
    expectNear(rod.R_rel_ia2.e_x, {0, -1, 0}, 0, "row 1");
    expectNear(rod.R_rel_ia2.e_y, {1, 0, 0}, 0, "row 2");
    expectNear(rod.R_rel_ia2.e_z, {0, 0, 1}, 0, "row 3");

    // A rod without length fails first, and the second argument is the text that the report puts
    // under the root.
    EXPECT_EQ(reportOf([&] {
                  rod.build({0, 0, 0}, "a*a");
              }),
              "\nModel error - division by zero: (1.0) / (sqrt(a*a)) = (1) / (0)\n");
    EXPECT_EQ(
        reportOf([&] {
            // This rod has length 1 but lies along n1_a = {0, 0, 1}, so the cross product of the
            // two is zero and cannot be normalized.
            rod.build({0, 0, -1}, "a*a");
        }),
        "\nModel error - division by zero: (1.0) / (sqrt(rod.n2_ia[1]*rod.n2_ia[1]+rod.n2_ia[2]*rod.n2_ia[2]"
        "+rod.n2_ia[3]*rod.n2_ia[3])) = (1) / (0)\n");
}

TEST_F(Rod, StandsAsBuiltInTheSamePlace) {
    frame.R = nullRotation();
    // The ends are {0.1, -0.05, 0.5} apart, just as built, so with an unturned frame_a the rod's
    // frame is unturned too.
    rod.place(frame.R, {1, 2, 3}, {1.1, 1.95, 3.5});
    expectNear(rod.frame_ia.R.T.e_x, {1, 0, 0}, 1e-15, "row 1");
    expectNear(rod.frame_ia.R.T.e_y, {0, 1, 0}, 1e-15, "row 2");
    expectNear(rod.frame_ia.R.T.e_z, {0, 0, 1}, 1e-15, "row 3");
}

TEST_F(Rod, CarriesItsFrameAlong) {
    for (const double t : {0.0, 0.4, 1.1}) {
        at(t);
        const Vector along = end(t) / std::sqrt(dot(end(t), end(t)));
        // T leads from the world into the rod's axes; transposed, it brings the direction fixed in
        // the rod back into the world.
        expectNear(transpose(rod.frame_ia.R.T) * rod.eRod_ia, along, 1e-15, "rod");
        // Axis 1 stays in frame_a, so axis 2, fixed on the rod, stands across it.
        EXPECT_NEAR(dot(transpose(rod.frame_ia.R.T) * rod.e2_ia, transpose(frame.R.T) * rod.n1_a), 0, 1e-15);
    }
}

TEST_F(Rod, SpeedsAreDerivatives) {
    struct Directions {
        Vector rod, n2, e2, e3;
        double length, square;
        Matrix T;
    };
    // Returns copies, since the next call of at() overwrites the fields of the rod.
    const auto directions = [&](double t) {
        at(t);
        return Directions{rod.eRod_a,      rod.n2_a,         rod.e2_a,        rod.e3_a,
                          rod.length_n2_a, rod.length2_n2_a, rod.frame_ia.R.T};
    };
    // With this step the error of a central difference, of order h * h = 1e-10, and the rounding,
    // about 1e-16 / 1e-5 = 1e-11, both stay well below the tolerance of 1e-8.
    const double h = 1e-5;
    for (const double t : {0.0, 0.4, 1.1}) {
        const Directions after = directions(t + h), before = directions(t - h);
        // The differences left the rod at t - h; it has to return to t before its own derivatives
        // are read.
        at(t);
        expectNear(rod.eRod_a.der, (after.rod - before.rod) / (2 * h), 1e-8, "eRod_a");
        expectNear(rod.n2_a.der, (after.n2 - before.n2) / (2 * h), 1e-8, "n2_a");
        expectNear(rod.e2_a.der, (after.e2 - before.e2) / (2 * h), 1e-8, "e2_a");
        expectNear(rod.e3_a.der, (after.e3 - before.e3) / (2 * h), 1e-8, "e3_a");
        EXPECT_NEAR(rod.length_n2_a.der, (after.length - before.length) / (2 * h), 1e-8);
        EXPECT_NEAR(rod.length2_n2_a.der, (after.square - before.square) / (2 * h), 1e-8);
        const Matrix der_T = derivative(rod.frame_ia.R.T, rod.frame_ia.R.w);
        expectNear(der_T.e_x, (after.T.e_x - before.T.e_x) / (2 * h), 1e-8, "row 1");
        expectNear(der_T.e_y, (after.T.e_y - before.T.e_y) / (2 * h), 1e-8, "row 2");
        expectNear(der_T.e_z, (after.T.e_z - before.T.e_z) / (2 * h), 1e-8, "row 3");
    }
}

TEST_F(Rod, AccelerationsAreDerivatives) {
    const double h = 1e-5;
    for (const double t : {0.0, 0.4, 1.1}) {
        // Each entry pairs a sum, starting from zero, with the velocity it is taken from. The
        // order matters: entries 0 and 4 become the inputs of accelerate() below, the others are
        // what it has to reach.
        std::vector<std::pair<Vector, const RealVector*>> expected{
            {{}, &rod.rRod_0.der}, {{}, &rod.rRod_a.der}, {{}, &rod.w_rel_ia1},
            {{}, &rod.R_rel_ia.w}, {{}, &frame.R.w},      {{}, &rod.frame_ia.R.w}};
        for (const double side : {1, -1}) {
            at(t + side * h);
            // The two rounds add v(t + h) / (2h) and subtract v(t - h) / (2h), which leaves the
            // central difference.
            for (auto& [change, velocity] : expected) change = change + side / (2 * h) * *velocity;
        }
        at(t);
        // Takes the angular acceleration of frame_a and the acceleration of the far end relative
        // to the start, and returns the angular acceleration of the rod's frame.
        const Vector z_ia = rod.accelerate(frame, expected[4].first, expected[0].first);
        expectNear(rod.rRod_a.der2, expected[1].first, 1e-7, "rRod_a");
        expectNear(rod.w_rel_ia1.der, expected[2].first, 1e-7, "w_rel_ia1");
        expectNear(rod.z_rel_ia, expected[3].first, 1e-7, "R_rel_ia.w");
        expectNear(z_ia, expected[5].first, 1e-7, "frame_ia.R.w");
    }
}

// Both ends together carry the load, and the universal joint takes no torque about its axes.
TEST_F(Rod, CarriesALoad) {
    at(0.4);
    const Load<double> carried{{3, -4, 5}, {0.6, 0.7, -0.8}};
    // The far force is made of a part across the rod, which follows from the carried load, and a
    // given part along it, here 20. Hence forceAcross() comes first.
    const Vector across = rod.forceAcross(carried), far = rod.forceAtEnd(across, 20.0);
    // The load is given in the rod's axes; own is the same load in those of frame_a, where near
    // and far are expressed.
    const Load<double> near = rod.load(carried, far), own = carried.behind(rod.R_rel_ia.T);
    expectNear(near.f + far, own.f, 1e-14, "force");
    // The far force acts at the lever rRod_a, so its moment about the start counts in the balance.
    expectNear(near.t + cross(rod.rRod_a, far), own.t, 1e-14, "torque");
    EXPECT_NEAR(dot(near.t, rod.n1_a), 0, 1e-14);
    EXPECT_NEAR(dot(near.t, rod.e2_a), 0, 1e-14);
    EXPECT_NEAR(dot(far, rod.eRod_a), -20, 1e-13);    // it is pressed
    expectNear(rod.cut_a.t, near.t, 0, "frame_a.t");
}

TEST_F(Rod, CannotPointAlongAxis1) {
    frame.R = nullRotation();
    // From the origin to n1_a the rod lies along axis 1, so the squared length of the cross
    // product is practically 0 and misses the limit of 1E-10.
    const std::string report = reportOf([&] { rod.place(frame.R, {0, 0, 0}, rod.n1_a); });
    EXPECT_NE(report.find("Failed condition: rod.length2_n2_a > 1E-10\n"), std::string::npos) << report;
    EXPECT_NE(report.find("joint defined via parameter \"n1_a\" is parallel to vector\n"), std::string::npos);
    // Ends in the same place give no direction at all. The report must begin with the division, so
    // it comes ahead of the check for parallel axes.
    EXPECT_EQ(reportOf([&] {
                  rod.place(frame.R, {1, 1, 1}, {1, 1, 1});
              }).find("\nModel error - division by zero: (1.0) / (sqrt("),
              0u);
}
