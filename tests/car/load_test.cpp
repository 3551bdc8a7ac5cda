/*
 * Checks the force and torque that a moving body needs against the change of its momentum, and the
 * way such loads are written into declared variables. The fixture moves one frame along a known
 * curve; difference quotients over time supply both the accelerations given to loadOf() and the
 * momentum changes it is compared with.
 */
#include "mechanics/cut_load.h"
#include "mechanics_checks.h"

// A frame that tumbles along a curve. Its accelerations are difference quotients.
struct Tumbling : testing::Test {
    // Has to come first and values last: the parts between them are entered in declarations, and
    // values is built from the finished list.
    Declarations declarations;
    World world{"world"};
    SystemMass system{"system"};
    Frame frame{"frame"};
    RigidBody body{"body", {.own = parameter()}};
    SpinningBody rotor{"rotor", {.r_CM = parameter(), .across = parameter(), .products = parameter()}};
    Values values{declarations};

    void at(double t) {
        const Orientation yaw = planarRotation({0, 0.6, 0.8}, 2 * t, 2);
        const Orientation roll = planarRotation({0.8, 0, -0.6}, std::sin(3 * t), 3 * std::cos(3 * t));
        frame.r_0 = {std::sin(t), t * t, 2 * t};
        frame.r_0.der = {std::cos(t), 2 * t, 2};
        // The roll follows the yaw, so the yaw's angular velocity is first turned into the rolled
        // axes; then both can be added.
        frame.R = Orientation{roll.T * yaw.T, roll.T * yaw.w + roll.w};
    }
    Vector change(auto vector, double t) {
        return ::change([&](double time) { at(time); }, vector, t);
    }
    // The first part is in world axes, the second in those of the frame.
    FrameAcceleration<double> acceleration(double t) {
        return {change([&]() -> Vector { return frame.r_0.der; }, t),
                change([&]() -> Vector { return frame.R.w; }, t)};
    }

    // What moves a mass: the change of its momentum and of its angular momentum about its centre, less its
    // weight.
    void expectMomentum(const Load<double>& load, double m, const Vector& c, auto angularMomentum, double t) {
        // Copied before the differences below move the frame.
        const Matrix T = frame.R.T;
        // Gravity acts along -z, so even a mass at rest needs an upward force of m * g.
        const Vector force = m * (change([&] { return velocity(frame, c); }, t) + Vector{0, 0, world.g});
        const Vector torque = change([&] { return transpose(frame.R.T) * angularMomentum(); }, t);
        expectNear(load.f, T * force, 1e-7, "f");
        // The torque is taken about the frame's origin, hence the share of the force at arm c.
        expectNear(load.t, T * torque + cross(c, T * force), 1e-7, "t");
    }
};

TEST_F(Tumbling, ForcesChangeMomentum) {
    body.mass.m = 2;
    body.mass.r_CM = {0.1, -0.2, 0.3};
    body.mass.r_CM_InLocal = true;
    body.mass.n_x = {0.6, 0.8, 0};
    body.mass.n_y = {0, 0, 1};
    body.mass.inertia.I_11 = 0.5;
    body.mass.inertia.I_22 = 0.7;
    body.mass.inertia.I_33 = 0.9;
    body.mass.inertia.I_21 = 0.1;
    body.mass.inertia.I_31 = -0.05;
    body.mass.inertia.I_32 = 0.02;
    body.rOrigin = {0.3, 0, 0.1};
    body.sphereDiameter = 0.1;
    system.assignSystem();
    body.dependentParameters(system, world);

    rotor.setMass(3, 0.6, 0.4);
    rotor.inertia.I_21 = 0.03;
    rotor.r_CM = {0.05, 0.01, 0.02};
    rotor.innerCopy(world);
    for (const double t : {0.2, 0.9}) {
        const FrameAcceleration<double> a = acceleration(t);
        // The inertia holds in the body's own axes, so the speed is turned into them and the
        // result back.
        const auto ofBody = [&] { return transpose(body.R.T) * (body.I * (body.R.T * frame.R.w)); };
        expectMomentum(loadOf(body, frame.R, a), 2, body.r_CM_a, ofBody, t);
        // The spin of 25 about x adds 0.6 * 25 = 15 to the angular momentum.
        const auto ofRotor = [&] { return rotor.internal.I * frame.R.w + Vector{0.6 * 25, 0, 0}; };
        expectMomentum(loadOf(rotor, 25, frame.R, a), 3, rotor.r_CM, ofRotor, t);
    }
}

TEST(Load, IsStoredWhereVariablesAreDeclared) {
    Declarations declarations;
    CutLoad frame{"frame"};
    Elements<2, 3> torque{"end.t", cutTorque};
    Values values{declarations};
    const Load<double> load{{1, 2, 3}, {4, 5, 6}};
    store(frame, load);
    store(torque, load.t);
    EXPECT_EQ(declarations.record(6).name, std::string("end.t[2]"));
    // The frame takes places 0 to 5; places 6 and 7 repeat torque components 5 and 6.
    for (size_t i = 0; i < 8; i++) EXPECT_EQ(declarations.value(i), i < 6 ? i + 1 : i - 1);
    // A load of Columns leaves the stored numbers as they are.
    store(frame, Load<Columns>{});
    EXPECT_EQ(frame.f.x, 1);

    // At the end of a bar of one metre along x.
    expectNear(load.at({1, 0, 0}).t, {4, 2, 8}, 0, "t");
}
