/*
 * Checks the brakes while things turn: from pedal to force, from force to friction torque, and
 * from there to the wheel. The friction is like a bristle with a stretch z. Calling torque() gives
 * the torque for the present w_rel and z and also brings the rate z.der, which a caller has to
 * integrate. The first tests set these values directly, and the last one takes them from a car
 * whose linkages move.
 */
#include "brakes/brakes.h"
#include "moving_linkages.h"
#include "wheels/wheel.h"

class MovingBrakes : public testing::Test {
protected:
    MovingLinkages model;
    Vehicle& vehicle = model.car.vehicle;
    Brakes& brakes = vehicle.brakes;
    Brake& brake = brakes.brake_1;
    BrakeFriction::Element& friction = brake.brake.friction;
};

TEST_F(MovingBrakes, FollowThePedal) {
    struct Case {
        double pedal, front, rear;
    };
    // The force is proportional to the pedal, also below zero: 0.05 * 4000 = 200 in front and 0.05
    // * 2000 = 100 behind.
    for (const auto& [pedal, front, rear] : {Case{0.05, 200, 100}, {0.1, 400, 150}, {-0.01, -40, -20}}) {
        brakes.press(pedal);
        const Brakes::Summary& summary = brakes.summary;
        // The vector just bundles three checks: the sum in front, the sum behind, and no
        // difference between left and right in front.
        const Vector sums{summary.brakeForce1 + summary.brakeForce2,
                          summary.brakeForce3 + summary.brakeForce4,
                          summary.brakeForce1 - summary.brakeForce2};
        expectNear(sums, {2 * front, 2 * rear, 0}, 1e-12, "forces");
    }
}

TEST_F(MovingBrakes, StickElasticallyAndSlip) {
    struct Case {
        double force, w_rel, z, torque, der_z;
    };
    // The numbers follow from a stiffness of 1e5, a damping of 1e4 and a largest stretch of 0.01.
    // In the third case z.der = 0.001 * (1 - 0.0005 / 0.01) = 9.5e-4 and the torque is -(50 + 9.5)
    // = -59.5. The force caps the torque, so 50 leaves -50, and a force of zero or less leaves
    // none, while z goes on moving.
    const Case cases[] = {{200, -50, -0.01, 200, 0},           {200, 0, -0.001, 100, 0},
                          {200, 0.001, 0.0005, -59.5, 9.5e-4}, {50, 0.001, 0.0005, -50, 9.5e-4},
                          {0, 0.001, 0.0005, 0, 9.5e-4},       {-10, 0.001, 0.0005, 0, 9.5e-4}};
    for (const Case& c : cases) {
        friction.w_rel = c.w_rel;
        friction.z = c.z;
        EXPECT_NEAR(friction.torque(c.force), c.torque, 1e-12) << c.force;
        EXPECT_NEAR(friction.z.der, c.der_z, 1e-15) << c.force;
    }
}

TEST_F(MovingBrakes, StartStretchedWhereTheySlip) {
    // Fast slip starts with the full stretch in its direction. Slow slip, or a brake that does not
    // press, starts with none.
    const std::array<double, 3> cases[] = {
        {200, -50, -0.01}, {200, 0.005, 0}, {200, 50, 0.01}, {0, 50, 0}, {-1, -50, 0}};
    for (const auto& [force, w_rel, z] : cases) {
        // A start that left z alone would be noticed, because NaN equals no expected value.
        friction.z = NAN;
        friction.w_rel = w_rel;
        brakes.summary.brakeForce1 = force;
        friction.start(brakes.summary.brakeForce1, brakes.brake_1.relation);
        EXPECT_EQ(friction.z, z) << force << " " << w_rel;
    }
}

// The friction's stretch settles within 0.1 ms, so the steps are short.
TEST_F(MovingBrakes, StopAWheelAndHoldIt) {
    const double step = 1e-6;
    double w = 78, phi = 0, heat = 0, push = 0;
    friction.z = -0.01;
    // Integrates a wheel of inertia 1 with explicit Euler steps. The result is the time at which
    // done holds, or the whole time if it never does. The torque must be calculated first, since
    // it brings the z.der used at the end of the step.
    const auto run = [&](double time, const auto& done) {
        for (int i = 0; i < time / step; i++) {
            friction.w_rel = -w;
            const double torque = friction.torque(200);
            heat += -friction.w_rel * torque * step;
            w += (push - torque) * step;
            phi += w * step;
            friction.z = friction.z + friction.z.der * step;
            if (done()) return i * step;
        }
        return time;
    };
    // 200 slows the wheel from 78 to rest in 78 / 200 = 0.39 s, and the heat is its energy, 78 *
    // 78 / 2 = 3042.
    EXPECT_NEAR(run(1, [&] { return w <= 0; }), 0.390, 5e-4);
    EXPECT_NEAR(heat, 3042, 0.1);
    const auto never = [] { return false; };
    run(1.61, never);
    push = 50;
    const double before = phi;
    run(1, never);
    // The held wheel gives way until the stretch carries the push: z = 50 / 1e5 = 0.0005. As z
    // grows more slowly the nearer it is to 0.01, the wheel turns by -0.01 * ln(1 - 0.05) =
    // 0.000513.
    EXPECT_NEAR(phi - before, 0.000513, 5e-7);
    EXPECT_NEAR(w, 0, 1e-6);
}

// In the whole car: the caliper turns with the wheel carrier.
TEST_F(MovingBrakes, ActBetweenCarrierAndWheel) {
    const std::tuple<Brake&, const SuspensionLinkage&, Wheel&> corners[] = {
        {brakes.brake_1, vehicle.frontAxle.leftLinkage, vehicle.wheel_1},
        {brakes.brake_2, vehicle.frontAxle.rightLinkage, vehicle.wheel_2},
        {brakes.brake_3, vehicle.rearAxle.leftLinkage, vehicle.wheel_3},
        {brakes.brake_4, vehicle.rearAxle.rightLinkage, vehicle.wheel_4}};
    model.moveCar(Branch::nearestToGuess);
    model.rideTo(0.5);
    brakes.press(0.05);
    for (const auto& [brake, linkage, wheel] : corners) {
        // Against a wheel this fast the brake slips fully, so its torque equals its force. The
        // speed has to be there before start(), which chooses the stretch.
        wheel.rim.mass.w = 50;
        wheel.rim.mass.phi = 0.25;
        brake.start(linkage, wheel);
        brake.applyForces(linkage, wheel);
        brake.show(wheel);
        const auto& hub = linkage.upright.upright.hubBearing_2;
        const double force = brake.connection.force, w_rel = hub.phi.der - 50;
        EXPECT_EQ(brake.brake.friction.w_rel, w_rel);
        EXPECT_NEAR(brake.connection.torque, force, 1e-12);
        EXPECT_NEAR(brake.brake.lossPower, -w_rel * force, 1e-9);
        EXPECT_EQ(brake.brake.friction.slipAngle, hub.phi - 0.25 - brake.brake.friction.z);
        expectNear(brake.reactionPoint, wheel.carrier.r_0, 0, "caliper");    // as the car's data have it
    }
    EXPECT_NEAR(brakes.summary.brakeTorque2, 200, 1e-12);
    EXPECT_NEAR(brakes.summary.brakeTorque3, 100, 1e-12);
}
