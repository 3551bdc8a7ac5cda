/*
 * Moves one wheel of a whole car by hand. A test places the wheel's carrier, lets move find the
 * contact with the road, and then calls later steps such as press, handOn or show, which build on
 * what move left in the wheel. Results are read from the wheel's members or its bus and compared
 * with numbers worked out apart; failures are compared as text, with "none" for a run without one.
 */
#include "brakes/brakes.h"
#include "instance/sim_instance.h"
#include "road/road.h"
#include "system/atmosphere.h"
#include "wheels/wheel.h"
#include "whole_car.h"

// A wheel whose carrier stands and moves as the test says.
class WheelOnTheRoad : public testing::Test {
protected:
    WholeCar model;
    Road& road = model.car.road;
    Wheel& wheel = model.car.vehicle.wheel_1;
    Frame& carrier = wheel.carrier;
    ModelCallArguments call = model.arguments();

    WheelOnTheRoad() {
        model.parameters();
        standAt({0, -7.025, 0.26});
        wheel.rim.mass.w = 0;
    }
    // Upright, and the car's left is the inside of the circle.
    void standAt(const Vector& centre, const Vector& velocity = {0, 0, 0}) {
        // Forgets the last contact, so that several placements in one test do not build on each
        // other.
        wheel.contact.startValues(road);
        carrier.r_0 = centre;
        carrier.r_0.der = velocity;
        // The rows are the carrier's axes in the world: x, the axle, points along world y, and y
        // points along -x, against the drive. The angular velocity is zero; a test that needs one
        // sets it afterwards.
        carrier.R = {{{0, 1, 0}, {-1, 0, 0}, {0, 0, 1}}, {0, 0, 0}};
    }
    std::string report(auto work) { return reportOf(work); }
};

TEST_F(WheelOnTheRoad, CarriesWhatCompressesItsTyre) {
    const struct {
        // The tyre touches below 0.2641. At 0.26 it is pressed by 0.0041, which gives 859.57 N,
        // and sinking at 0.1 adds 50 N. At 0.264, rising at 2 would give 20.97 - 1000 N; the load
        // stops at 0, while contact stays true. At 0.3 there is no contact, and the rate is 0
        // though the wheel sinks.
        double height, sinking, load, compression, rate;
        bool contact;
    } cases[] = {{0.26, 0, 209651 * 0.0041, 0.0041, 0, true},
                 {0.26, 0.1, 209651 * 0.0041 + 500 * 0.1, 0.0041, 0.1, true},
                 {0.264, -2, 0, 1e-4, -2, true},
                 {0.3, 1, 0, 0, 0, false}};
    for (const auto& c : cases) {
        standAt({0, -7.025, c.height}, {0, 0, -c.sinking});
        wheel.move(call, road);
        wheel.press(road);
        wheel.publish(road);
        EXPECT_NEAR(wheel.forceApplication.resolveForcesAndTorques.f_1.z, c.load, 1e-6);
        EXPECT_NEAR(wheel.bus.contactPoint.penetrationDepth, c.compression, 1e-12);
        EXPECT_NEAR(wheel.bus.contactPoint.penetrationVelocity, c.rate, 1e-9);
        EXPECT_EQ(wheel.bus.contactPoint.contact, c.contact);
    }
}

TEST_F(WheelOnTheRoad, KnowsItsSpeedsAndCamber) {
    const Vector axle{-std::sin(0.1) * std::cos(0.05), std::cos(0.1) * std::cos(0.05), std::sin(0.05)};
    standAt({0.2, -7, 0.26}, {5, 0.3, -0.1});
    carrier.R.T = brakmor::from_nxy(axle, {-1, 0, 0}).T;
    // The angular velocity is chosen in world axes, but the carrier keeps it in its own, so the
    // matrix turns it first.
    carrier.R.w = carrier.R.T * Vector{0.1, 0.2, 0.8};
    wheel.move(call, road);
    EXPECT_NEAR(wheel.bus.contactPoint.v_x, 4.994685242471, 5e-9);
    EXPECT_NEAR(wheel.bus.contactPoint.v_y, -0.1745307753042, 1e-9);
    EXPECT_NEAR(wheel.bus.contactPoint.gamma, 0.05, 1e-15);

    wheel.tyreForces.gammaMax = 0.01;
    wheel.press(road);
    EXPECT_EQ(wheel.tyreForces.slipForces.gamma, 0.01);
}

TEST_F(WheelOnTheRoad, HandsTheRoadsForcesToItsCarrier) {
    wheel.move(call, road);
    // Written by hand in place of press, so that handOn is tested alone. The carrier gets the
    // reaction in its own axes: x is -(-371.70), y is 473.42 because that axis points back, and z
    // is -500.
    wheel.forceApplication.resolveForcesAndTorques.f_1 = {473.4152368, -371.6967951, 500};
    wheel.forceApplication.resolveForcesAndTorques.t_1 = {-3.207814045, -2.028361176, 0.7295242102};
    wheel.handOn();
    expectNear(wheel.forceApplication.forceAndTorque.frame_b.f, {371.6967951, 473.4152368, -500}, 1e-9, "f");
    // The torque about the axle goes to the belt, not to the carrier, whose x part below is 0:
    // 0.26 * 473.4152 + 2.0284 = 125.1163. The lever is the height of the centre, not the free
    // radius of 0.2641.
    EXPECT_NEAR(wheel.beltFlangeTorque, 125.116, 5e-4);

    // The lateral force leans the wheel, with the radius as its lever.
    expectNear(wheel.forceApplication.forceAndTorque.frame_b.t,
               {0, -3.207814045 - 0.26 * 371.6967951, -0.7295242102}, 1e-6, "t");
}

TEST_F(WheelOnTheRoad, ShowsWhereAndHowItStands) {
    standAt({0.2, -7, 0.26}, {5, 0.3, -0.1});
    carrier.R.T = brakmor::from_nxy({-0.05, 0.99, 0.1}, {-1, 0, 0}).T;
    wheel.move(call, road);
    auto& applied = wheel.forceApplication.forceAndTorque;
    applied.N_to_m = 500;
    applied.Nm_to_m = 50;
    applied.frame_b.f = {100, -200, 1500};
    applied.frame_b.t = {0, 10, -5};
    AligningTorque& aligning = wheel.tyreForces.slipForces.aligningTorque;
    aligning.lmuyV = 0.5;
    wheel.bus.tyreForces.kappaMax = wheel.bus.tyreForces.alphaMax = 0.1;
    wheel.show({0, 0, 0});

    FindContactPoint& point = wheel.contact.findContactPoint;
    expectNear(point.linePlaneIntersection.r0, point.rG_0, 1e-14, "r0");
    // The height is measured square to the road, z along the leaning wheel: with a lean of about
    // 0.1 rad, 0.26 becomes 0.2613.
    EXPECT_NEAR(point.height, dot(carrier.r_0 - point.rG_0, point.n_z), 1e-14);
    EXPECT_GT(point.z - point.height, 1e-3);    // the wheel leans
    expectNear(applied.f_in_m, {0.2, -0.4, 3}, 1e-15, "f_in_m");
    expectNear(applied.t_in_m, {0, 0.2, -0.1}, 1e-15, "t_in_m");
    EXPECT_NEAR(aligning.lmuyPrime, 10. / 11, 1e-15);

    const std::string lmuyV = "vehicle.wheel_1.tyreForces.slipForces.aligningTorque.lmuyV",
                      scale = "vehicle.wheel_1.forceApplication.forceAndTorque.N_to_m";
    const auto display = [&] { wheel.show({0, 0, 0}); };
    // Makes 1 + 9 * lmuyV zero. Neither this fault nor the next is undone, and report gives one
    // error, so each new fault must be one that show meets earlier: N_to_m before the contact, the
    // contact before lmuyV. Another order within show changes the texts.
    aligning.lmuyV = -1. / 9;
    EXPECT_EQ(report(display), "\nModel error - division by zero: (10*" + lmuyV + ") / (1+9*" + lmuyV +
                                   ") = (-1.11111) / (0)\n");
    point.n = {1, 0, 0};
    point.n_z = {0, 0, 1};
    const std::string text = report(display);
    EXPECT_TRUE(text.starts_with("\nModel error - division by zero: ((("));
    EXPECT_NE(text.find(") / ((" + nameOf(carrier.r_0.x) + "+vehicle.wheel_1.contact.findContactPoint.n[1]-"),
              std::string::npos)
        << text;
    applied.N_to_m = 0;
    EXPECT_EQ(report(display), "\nModel error - division by zero: (1.0) / (" + scale + ") = (1) / (0)\n");
}

TEST_F(WheelOnTheRoad, IsHeldBackByTheAir) {
    model.car.atmosphere.rho = 1.2;
    Aerodynamics& air = wheel.aerodynamics.ideal3D;
    for (Real* factor : {&air.Ad, &air.Cd, &air.Al, &air.Cl, &air.Ay, &air.Cy}) *factor = 1;
    air.Cy = 0.5;
    air.centre.r0CP = {0.1, 0, 0};
    // In the carrier's axes x sees v / 5 and y sees -v. With 0.5 * 1.2 = 0.6, v = 10 gives a drag
    // of -0.6 * 2 * 2 = -2.4 and a lateral force of 0.6 * 0.5 * 100 = 30. Writing v * |v| keeps
    // the sign for rolling back.
    for (const double v : {10.0, -10.0}) {    // forward, then back
        standAt({0, -7.025, 0.26}, {v, v / 5, 0});
        wheel.air(model.car.atmosphere);
        EXPECT_NEAR(wheel.summary.fLat, 0.3 * v * std::abs(v), 1e-12);    // the axis points back
        EXPECT_NEAR(wheel.summary.fDrag, -0.024 * v * std::abs(v), 1e-12);
        EXPECT_EQ(wheel.summary.fLift, wheel.summary.fDrag);
        expectNear(wheel.aerodynamics.torque, {0, 0.1 * wheel.summary.fLift, -0.1 * wheel.summary.fLat},
                   1e-12, "torque");
    }
}

TEST_F(WheelOnTheRoad, SpinsWithItsDisc) {
    Brake& brake = model.car.vehicle.brakes.brake_1;
    wheel.tyreBelt.beltMass.internal.inertia.I_11 = 0.5;
    wheel.rim.mass.internal.inertia.I_11 = 2;
    brake.disc.body.internal.inertia.I_11 = 0.25;
    // The carrier itself speeds up by 3 rad/s2 about the axle. The rim's speed is counted from it,
    // so 5 of the 8 rad/s2 remain for w.der.
    brake.caliper.body.z_a.x = 3;
    brake.connection.torque = 11;
    wheel.beltFlangeTorque = -33;
    wheel.spin(brake);
    EXPECT_NEAR(wheel.rim.mass.w.der, 5, 1e-14);    // 22 N.m turn 2.75 kg.m2 with 8 rad/s2
    EXPECT_NEAR(wheel.rimFlangeTorque, 11 + 0.25 * 8 + 2 * 8, 1e-13);
    EXPECT_NEAR(wheel.rimFlangeTorque + wheel.beltTurns + wheel.beltFlangeTorque, 0, 1e-13);

    // Cancels the 2 and 0.25 of rim and disc, so no inertia is left to divide by.
    wheel.tyreBelt.beltMass.internal.inertia.I_11 = -2.25;
    EXPECT_NE(
        report([&] { wheel.spin(brake); })
            .find("Scalar system is always singular, it may be possible to evaluate parameters to avoid "
                  "this, for der(vehicle.wheel_1.rim.mass.w) = "),
        std::string::npos);
}

TEST_F(WheelOnTheRoad, ReportsWhatCannotBe) {
    const auto check = [&] { wheel.check(); };
    EXPECT_EQ(report(check), "none");
    wheel.contact.penetrationDepth.uMin = 0.3;
    EXPECT_EQ(report(check), "  Limiter: Limits must be consistent. However, uMax (=0.2641) < uMin (=0.3)\n"
                             "  Failed condition: vehicle.wheel_1.contact.penetrationDepth.uMax >= "
                             "vehicle.wheel_1.contact.penetrationDepth.uMin\n");
    // The lower limit is still too high, yet the mass alone is reported, since check meets it
    // first and the report ends there.
    wheel.tyreBelt.beltMass.internal.m = -1;
    EXPECT_EQ(report(check), "  Mass value in rotating is less than zero\n"
                             "  Failed condition: vehicle.wheel_1.tyreBelt.beltMass.internal.m >= 0\n");

    wheel.contact.findContactPoint.n = {1, 0, 0};
    wheel.contact.findContactPoint.n_z = {0, 0, 1};
    const std::string plane = "vehicle.wheel_1.contact.findContactPoint.linePlaneIntersection",
                      cosine = plane + ".nLine*" + plane + ".nPlane";
    EXPECT_EQ(report([&] { wheel.contact.watch(); }),
              "  Vector is parallel to plane, there is no intersection, from instance Constant_Radius." +
                  plane + "\n  Failed condition: " + cosine + " > 1E-60 or " + cosine + " < -1E-60\n");
}

// At an event the program tries to get there in steps. After the failure everything works again.
TEST_F(WheelOnTheRoad, CannotLieFlat) {
    std::string log;
    // The callback belongs to the shared instance and refers to the local log, so it has to be
    // taken off again before this test returns.
    simInstance().log.messageCallback = [&](int, const std::string& text) {
        log += text + "\n";
        return 0;
    };
    const auto roll = [&](bool event, const Vector& axle) {
        log.clear();
        call.statusWord = 0;
        call.computedLevel = 1;
        model.instance.eventModeWord = event;
        wheel.contact.startValues(road);
        carrier.R.T.e_x = axle;
        return reportOf([&] { wheel.move(call, road); }) == "none";
    };
    for (const bool event : {false, true}) {
        EXPECT_TRUE(roll(false, {0, 1, 0}));
        EXPECT_EQ(log, "");
        // An axle that points straight up lays the wheel parallel to the road, which leaves no
        // lowest point to find.
        EXPECT_FALSE(roll(event, {0, 0, 1}));
        EXPECT_EQ(call.statusWord, Status::modelError);
        EXPECT_EQ(carrier.R.T.e_x.z, 1);
        EXPECT_NE(log.find("Failed to solve nonlinear system"), std::string::npos);
        EXPECT_NE(log.find("Tag: simulation.nonlinear[1]"), std::string::npos);
        EXPECT_EQ(log.find("Trying homotopy") != std::string::npos, event);
    }
    EXPECT_TRUE(roll(true, {0, 1, 0}));
    simInstance().log.messageCallback = {};
}

TEST_F(WheelOnTheRoad, RollsOnWhileTheModelWantsToEnd) {
    // A wish to terminate is no failure: move must still find the contact and leave the status
    // alone.
    call.statusWord = Status::terminate;
    standAt({0.2, -7, 0.26});
    wheel.move(call, road);
    EXPECT_EQ(call.statusWord, Status::terminate);
    const FindContactPoint& point = wheel.contact.findContactPoint;
    expectNear(point.rG_0 + point.z * point.n, {0.2, -7, 0.26}, 1e-12, "centre");
}
