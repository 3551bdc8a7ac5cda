/*
 * Tests accelerations and loads of the steering while the chassis, the column and the hands move.
 * The fixture sets the model to one moment, gets the chassis's acceleration from numeric change of
 * its speeds, and passes it through accelerate() and then load(). The results are held against
 * independent ones: numeric derivatives of speeds, the change of momentum of the masses, and
 * balances of the named forces. The last test counts the values that one call stores.
 */
#include "mechanics_checks.h"
#include "moving_steering.h"

// The moving steering with loads of the trackrods, and with masses beside their axes.
class SteeringMechanics : public MovingSteering {
protected:
    const Frame& chassis = model.car.vehicle.chassisFrame;
    SteeringWheel& wheel = steering.steeringWheelModel;
    // Force first, then torque. All components differ from zero, so that a lost or swapped one
    // shows up in the sums.
    const Load<double> rightTrackrod{{30, -400, 20}, {5, 1, -3}}, leftTrackrod{{-20, 500, 45}, {-2, 4, 6}};
    static constexpr double time = 0.4;

    SteeringMechanics() {
        // Off the axis in all three directions, so that the wheel's turning also accelerates its
        // centre of mass. It needs parameters() afterwards to take effect.
        wheel.wheelCentre.r_CM = {0.02, 0.01, -0.03};
        model.parameters();
        at(time);
    }
    Vector change(auto vector) {
        return ::change([&](double t) { at(t); }, vector, time);
    }
    // The acceleration isn't given anywhere, so it comes from the chassis's speed and angular
    // velocity around the tested time.
    Load<double> load() {
        const FrameAcceleration<double> a{change([&]() -> Vector { return chassis.r_0.der; }),
                                          change([&]() -> Vector { return chassis.R.w; })};
        column.shaft.shaft.f_rod = 70;    // presses both ends apart
        return load(a);
    }
    // accelerate() has to run first, because load() takes the accelerations of the rack's ends
    // that it returns.
    Load<double> load(const FrameAcceleration<double>& a) {
        return steering.load(a, steering.accelerate(a), rightTrackrod, leftTrackrod, hands);
    }
    std::array<MovingMass, 3> masses() const {
        const PlungingShaft& shaft = column.shaft;
        MovingMass ofShaft = MovingMass::of(shaft.body);
        // Both ends of the shaft turn relative to its body, so their spin is added to the body's:
        // the common speed times the sum of their inertias.
        ofShaft.spin = shaft.shaft_a.w * (shaft.shaft_a.nJ + shaft.shaft_b.nJ);
        return {MovingMass::of(rack.rack.body),
                MovingMass::of(wheel.wheelCentre, wheel.bearing, {}, hands.speed), ofShaft};
    }
};

TEST_F(SteeringMechanics, AcceleratesAsItSpeedsUp) {
    load();
    const Frame& shaft = column.shaft.body.frame_a;
    // The speeds are held by reference, as change() moves the model and reads them anew. Copies
    // would stay constant and give zero.
    const std::tuple<const char*, const RealVector&, const RealVector&> speeds[] = {
        {"right end of the rack", axle.rightRackEnd, axle.rightLinkage.steeringFrame.r_0.der},
        {"left end of the rack", rack.rack.body.a_0, axle.leftLinkage.steeringFrame.r_0.der},
        {"wheel", wheel.a_0, wheel.bearing.r_0.der},
        {"wheel's bearing", wheel.z_a, wheel.bearing.R.w},
        {"lower joint", column.joint_a.a_0, column.joint_a.v_0},
        {"upper joint", column.joint_b.a_0, column.joint_b.v_0},
        {"shaft", column.shaft.body.a_0, shaft.r_0.der},
        {"turning shaft", column.shaft.body.z_a, shaft.R.w}};
    for (const auto& [name, acceleration, speed] : speeds)
        expectNear(acceleration, change([&]() -> Vector { return speed; }), 1e-6, name);
}

TEST_F(SteeringMechanics, NeedsWhatChangesItsMomentum) {
    const Load<double> needed = load();
    // The trackrods' loads enter negated, because load() takes them with the opposite sign to the
    // one with which they act on these masses.
    std::vector<Action> actions{{chassis, {}, needed},
                                {axle.rightLinkage.steeringFrame, {}, -rightTrackrod},
                                {axle.leftLinkage.steeringFrame, {}, -leftTrackrod}};
    for (const MovingMass& mass : masses()) actions.push_back(mass.weight());

    // The hands, the pinion and the joints turn wheel and shaft about their axes.
    const PlungingShaft& shaft = column.shaft;
    const double ends = shaft.shaft_a.J + shaft.shaft_b.J;
    const Vector ofHands{wheel.wheelCentre.internal.inertia.I_11 * hands.speed.der, 0, 0};
    // The inertia of the ends meets their whole acceleration about the axis: that relative to the
    // shaft's body plus that of the body itself.
    const Vector ofJoints{ends * (shaft.shaft_a.w.der + shaft.body.z_a.x), 0, 0};
    actions.push_back({wheel.bearing, {}, {{}, ofHands}});
    actions.push_back({shaft.body.frame_a, {}, {{}, ofJoints}});
    expectMomentum([&](double t) { at(t); }, [&] { return masses(); }, actions, time);
}

TEST_F(SteeringMechanics, HasAColumnForEachUnknown) {
    // Ten unknowns: three linear and three angular accelerations of the chassis, then two force
    // components at each trackrod, x and y on the right, x and z on the left. The twelve results
    // are the sum of force and torque and the accelerations of both rack ends.
    expectColumns<10>([&]<class T>(const std::array<T, 10>& x) {
        const FrameAcceleration<T> a{{x[0], x[1], x[2]}, {x[3], x[4], x[5]}};
        const RackEnds<T> ends = steering.accelerate(a);
        const Load<T> sum =
            steering.load(a, ends, Load<T>{{x[6], x[7], 0}, {}}, Load<T>{{x[8], 0, x[9]}, {}}, hands);
        return std::vector<T>{sum.f.x,      sum.f.y,     sum.f.z,      sum.t.x,
                              sum.t.y,      sum.t.z,     ends.right.x, ends.right.y,
                              ends.right.z, ends.left.x, ends.left.y,  ends.left.z};
    });
}

TEST_F(SteeringMechanics, NamesItsForces) {
    // load() gets these torques as arguments, but the balances read named values, so the linkages
    // must hold the same torques.
    axle.rightLinkage.steeringTorque = rightTrackrod.t;
    axle.leftLinkage.steeringTorque = leftTrackrod.t;
    load();
    const std::string steering = "vehicle.frontAxle.steering.";
    expectBalances(
        model.declarations,
        {"vehicle.frontAxle.", steering, steering + "steeringLinkage.", steering + "steeringWheelModel.",
         steering + "shaftPlungingTwoCV_LowerSteeringColumn."},
        {{"+rack.frameTranslation.frame_a.t", "+leftLinkage.steeringFrame.t", "+rack.body.frame_a.t"},
         {"+fromRackMount.frame_b.t", "+rightLinkage.steeringFrame.t", "+rack.frame_b.t"},
         {"+shaft.shaft.frame_ia.t", "+shaft.body.frame_a.t", "+shaft.shaft_a.frame_a.t",
          "+shaft.shaft_b.frame_a.t"},
         {"+fixedTranslation.frame_b.f", "+shaft.shaft.frame_b.f", "+wheelCentre.internal.bearingFrame.f"},
         {"+fixedTranslation.frame_b.t", "+steeringColumn.shaftLength.fixedTranslation.frame_a.t",
          "+wheelCentre.internal.bearingFrame.t"}});
}

TEST_F(SteeringMechanics, StoresItsAccelerationsAndForces) {
    // With a given acceleration of zero, load() needs no numeric change, so no moves of the model
    // are mixed into the count.
    const int stored = storedBy(model.values, [&] { load({}); });
    EXPECT_EQ(stored, 158);
}
