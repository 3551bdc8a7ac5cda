/*
 * Puts a wheel carrier at a given point above the road and checks the ground path that belongs to
 * it. The fixture's find() searches for the coordinates from fixed starting values, after which
 * the tests read them and the contact vectors from ground. Known numbers, geometric relations and
 * central differences serve as references: the differences check the Jacobian of the search and
 * the rates from follow().
 */
#include "road/road.h"
#include "wheels/wheel.h"
#include "whole_car.h"

class GroundCoordinatesOfAPoint : public testing::Test {
protected:
    WholeCar model;
    Road& road = model.car.road;
    Frame& carrier = model.car.vehicle.wheel_1.carrier;
    GroundPath& ground = model.car.vehicle.wheel_1.contact.findContactPoint;
    ModelCallArguments call = model.arguments();

    // The parameters must be computed before the first search, which uses the road and the wheel.
    GroundCoordinatesOfAPoint() { model.parameters(); }

    // From the start of the road.
    void find(const Vector& point, const Vector& axis) {
        // Every search begins at the same values, so a result does not depend on the point found
        // before it.
        ground.startValues(road);
        ground.z = 0.26;
        carrier.r_0 = point;
        carrier.R.T.e_x = axis;
        ground.find(call, road, carrier.r_0, carrier.R.T.e_x);
    }
    Vector coordinates() const { return {ground.w, ground.z, ground.s}; }
};

// A unit vector, since cos²(0.05) * (sin²(0.1) + cos²(0.1)) + sin²(0.05) = 1.
static const Vector leaning{-std::sin(0.1) * std::cos(0.05), std::cos(0.1) * std::cos(0.05), std::sin(0.05)};

TEST_F(GroundCoordinatesOfAPoint, TellWhereItIs) {
    // In the first case road and axis are level, so z is simply the height of the point, 0.26.
    // Banking moves all three coordinates.
    const struct {
        Vector point, axis;
        double banking;
        Vector expected;
    } cases[] = {{{0, -7.025, 0.26}, {0, 1, 0}, 0, {-0.6, 0.26, 0}},
                 {{0.2, -7, 0.26}, leaning, 0, {-0.635121038447974, 0.2603253388862, 0.21678485371907}},
                 {{0.2, -7, 0.26}, leaning, 0.1, {-0.638132213776886, 0.324120509107469, 0.213975739821292}}};
    for (const auto& c : cases) {
        road.banking = c.banking;
        find(c.point, c.axis);
        expectNear(coordinates(), c.expected, 1e-12, "coordinates");
        // Going from the contact point by z along the normal must lead back to the given point.
        expectNear(ground.rG_0 + ground.z * ground.n, c.point, 1e-12, "point");
        // With an axis given, the normal found is the one perpendicular to it.
        EXPECT_NEAR(dot(ground.n, c.axis), 0, 1e-15);
        EXPECT_NEAR(dot(ground.n_x_Contact, ground.n_z), 0, 1e-15);
    }
}

TEST_F(GroundCoordinatesOfAPoint, FollowTheNormalWithoutAnAxis) {
    road.banking = 0.1;
    ground.startValues(road);
    carrier.r_0 = {5, -6, 0.25};
    ground.find(call, road, carrier.r_0);
    EXPECT_NEAR(ground.w, 0.208247381, 5e-10);
    EXPECT_NEAR(ground.z, 0.230360797, 5e-10);
}

TEST_F(GroundCoordinatesOfAPoint, HaveExactDerivatives) {
    road.banking = 0.2;
    const Vector point{3, -6, 0.4};
    const double h = 1e-6;
    for (const GroundCoordinates::Axis& axis :
         {GroundCoordinates::Axis(leaning), GroundCoordinates::Axis()}) {
        // The order has to be that of the Jacobian's columns, as i counts both below.
        Real* const unknowns[] = {&ground.w, &ground.z, &ground.s};
        ground.w = 0.3;
        ground.z = 0.35;
        ground.s = 4;
        const auto residual = [&] { return ground.residual(road.at(ground.s, ground.w), point, axis); };
        // The result is dropped. The call brings ground to the present unknowns before jacobian(),
        // which receives no point.
        residual();
        const std::array<Vector, 3> jacobian = ground.jacobian(road.at(ground.s, ground.w), axis);
        for (int i = 0; i < 3; i++) {
            const double x = *unknowns[i];
            *unknowns[i] = x + h;
            const Vector above = residual();
            *unknowns[i] = x - h;
            const Vector below = residual();
            *unknowns[i] = x;
            // Rounding of about 1e-16 divided by a step of 1e-6 leaves errors near 1e-10, below
            // the tolerance.
            expectNear(jacobian[i], (above - below) / (2 * h), 1e-9, "column");
        }
    }
}

// The point moves with velocity v, the axis turns with the angular velocity w of the world's axes.
TEST_F(GroundCoordinatesOfAPoint, KnowHowFastTheyChange) {
    const Vector point{0.2, -7, 0.26}, v{5, 0.3, -0.1}, w{0.1, 0.2, 0.8}, der_axis = cross(w, leaning);
    const struct {
        double banking;
        Vector expected;
    } cases[] = {{0, {-0.1830765576883, -0.0985688175345, 5.448183352823}},
                 {0.1, {-0.1913031014218, -0.07904880940694, 5.445049298252}}};
    for (const auto& c : cases) {
        road.banking = c.banking;
        find(point, leaning);
        // Needs the search just made for the same point and axis, because the rates are those of
        // its solution.
        const std::optional<Vector> velocity = ground.follow(call, road, v, leaning, der_axis);
        ASSERT_TRUE(velocity);
        expectNear({ground.der_w, ground.der_z, ground.der_s}, c.expected, 1e-9, "rates");

        const double h = 1e-5;
        // Copied before moveTo() searches again with the same object.
        const Vector der_n = ground.der_n, der_x = ground.der_n_x_Contact;
        const auto moveTo = [&](double t) {
            // Moves along the tangents, by 5e-5 in x for h. The axis then leaves unit length only
            // in second order, which cancels in the central difference.
            find(point + t * v, leaning + t * der_axis);
            return std::array<Vector, 3>{ground.rG_0, ground.n, ground.n_x_Contact};
        };
        const auto after = moveTo(h), before = moveTo(-h);
        expectNear(*velocity, (after[0] - before[0]) / (2 * h), 1e-7, "velocity");
        expectNear(der_n, (after[1] - before[1]) / (2 * h), 1e-7, "der_n");
        expectNear(der_x, (after[2] - before[2]) / (2 * h), 1e-7, "der_n_x_Contact");
    }
}
