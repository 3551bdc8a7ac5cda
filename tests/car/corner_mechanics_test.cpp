/*
 * Checks the accelerations and forces that the four corners compute against results gained in
 * other ways: difference quotients of speeds, the change of momentum, and the power of the forces.
 * The model rides along a path in time, which sets the positions and speeds of chassis, rack and
 * joints. A corner then works in two steps: accelerate turns the accelerations of its mounts into
 * those of its parts, and load turns these, with a force in the upright's rod, into forces.
 */
#include "corners_in_motion.h"

// Corners with shims everywhere, a wheel beside its hub, camber and toe.
class Corners : public testing::Test {
protected:
    CornersInMotion model;
    // In the order rocker, tyre, air and brake torque. No two numbers are equal, so a component in
    // the wrong place changes the result.
    const OutsideForces forces{{{300, -200, 500}, {7, -5, 9}},
                               {{-150, 400, 900}, {30, -12, 17}},
                               {{3, -8, 5}, {0.4, 0.7, -0.2}},
                               60};

    Corners() {
        double size = 0.004;
        // Each shim gets the last size times -0.98: -0.00392, then 0.0038416, and so on. The fold
        // runs from left to right and size lives on between calls, so signs alternate and no two
        // shims are alike.
        const auto set = [&](auto&... shims) { ((shims = size *= -0.98), ...); };
        for (Axle* axle : model.car.vehicle.axles) {
            SharedSetup& both = axle->setup.left.shared;
            set(both.shim_4, both.shim_11.x, both.shim_11.y, both.shim_11.z, both.shim_13.x, both.shim_13.y,
                both.shim_13.z, both.shim_14, both.shim_15, both.shim_16, both.angle_17, both.shim_18,
                both.angle_20);
            for (SuspensionSetup* own : {&axle->setup.left, &axle->setup.right})
                set(own->shim_1, own->shim_2, own->shim_3, own->shim_5, own->shim_6, own->shim_7);
            for (SuspensionLinkage* linkage : {&axle->leftLinkage, &axle->rightLinkage}) {
                linkage->camber = -0.03;
                linkage->toe = 0.02;
            }
        }
        for (CornerMechanics& corner : model.mechanics) {
            corner.wheel.rim.offset.r = {0.02, -0.01, 0.03};
            corner.brake.rCaliper = {0.01, 0.12, 0.02};
        }
        // Comes after the shims, angles and offsets, so that what it derives from them takes them
        // in. Wheel speeds and forces follow, as they are not part of the setup.
        model.parameters();
        for (int i = 0; i < 4; i++) {
            // Spinning wheels bring gyroscopic torques into the balances, and a different speed at
            // each corner shows when corners are mixed up.
            model.mechanics[i].wheel.rim.mass.w = 25 + i;
            model.setForces(i, forces);
        }
    }

    // The leading :: is needed, since inside the class the plain name finds this method. The
    // vector is a callable, evaluated again after each ride to a nearby time.
    Vector change(auto vector, double t) {
        return ::change([&](double time) { model.rideTo(time); }, vector, t);
    }
    // The accelerations that the ride gives a corner, as difference quotients.
    CornerAccelerations<double> accelerate(CornerMechanics& corner, double t, auto... belt) {
        // Takes the speed by reference, so that the inner lambda reads what the latest ride wrote.
        // A copy would stay constant and give a zero acceleration.
        const auto of = [&](const RealVector& speed) { return change([&]() -> Vector { return speed; }, t); };
        const Frame& chassis = corner.linkage.chassisFrame;
        const Vector steering = of(corner.linkage.steeringFrame.r_0.der);
        const RealWithDer& w = corner.linkage.lowerControlArmMounts.joint_1.motion.w;
        const double der_w = change([&] { return Vector{w, 0, 0}; }, t).x;
        return corner.accelerate<double>({of(chassis.r_0.der), of(chassis.R.w)}, steering, der_w, belt...);
    }
};

TEST_F(Corners, AccelerateAsTheySpeedUp) {
    for (CornerMechanics& corner : model.mechanics) {
        SCOPED_TRACE(nameOf(corner.linkage));
        const CornerAccelerations<double> a = accelerate(corner, 0.5);
        const SuspensionLinkage& l = corner.linkage;
        const std::tuple<const char*, const FrameAcceleration<double>&, const Frame&> frames[] = {
            {"lower arm", a.lowerArm, l.lowerControlArm.frame},
            {"upper arm", a.upperArm, l.upperControlArm.frame},
            {"upright", a.upright.frame, l.upright.upright.bodyFrame.frame_a},
            {"hub body", a.upright.hubBody, l.upright.upright.bodyHub.frame_a},
            {"hub", a.upright.hub, l.upright.frameHub},
            {"wheel carrier", a.carrier, corner.wheel.carrier},
            {"rocker", a.rocker, l.rockerPushrod.rockerBody.frame_a},
            {"pushrod", a.pushrod, l.rockerPushrod.pushrodBody.frame_a}};
        for (const auto& [name, acceleration, frame] : frames) {
            expectNear(acceleration.a_0, change([&]() -> Vector { return frame.r_0.der; }, 0.5), 1e-6, name);
            expectNear(acceleration.z_a, change([&]() -> Vector { return frame.R.w; }, 0.5), 1e-6, name);
        }
        // The offset leads from the belt to the carrier, so the belt lies at (-0.02, 0.01, -0.03)
        // in the carrier's axes.
        const Vector toBelt = -1 * corner.wheel.rim.offset.r;
        expectNear(a.belt, change([&] { return velocity(corner.wheel.carrier, toBelt); }, 0.5), 1e-6, "belt");

        // A solved belt takes the carrier along.
        const Vector ahead{1, 2, 3};
        // With a belt acceleration given, the corner no longer derives it from the upright. It
        // reports the difference, here (1, 2, 3), and shifts the carrier by the same amount, as
        // its rotation is unchanged.
        const CornerAccelerations<double> solved = accelerate(corner, 0.5, a.belt + ahead);
        expectNear(solved.beltFromUpright, ahead, 1e-12, "belt from upright");
        expectNear(solved.carrier.a_0, a.carrier.a_0 + ahead, 1e-12, "wheel carrier");
    }
}

// What a corner needs from the car is the change of its momentum, less its weight and all outside forces.
TEST_F(Corners, NeedWhatChangesTheirMomentum) {
    for (CornerMechanics& corner : model.mechanics) {
        SCOPED_TRACE(nameOf(corner.linkage));
        const CornerAccelerations<double> a = accelerate(corner, 0.5);
        const CornerLoads<double> loads = corner.load(a, 123.0);    // whatever the upright's rod does

        const SuspensionLinkage& l = corner.linkage;
        std::vector<Action> actions = model.actions(corner, forces);
        // The three loads can be added without levers because they are all taken about the origin
        // of the chassis frame. The track rod's load stays apart, since it acts at the steering
        // frame, which moves with the rack.
        actions.push_back({l.chassisFrame, {0, 0, 0}, loads.lowerArm + loads.upperArm + loads.rocker});
        actions.push_back({l.steeringFrame, {0, 0, 0}, loads.trackrod});
        // The masses are asked for through a lambda, so that their motion is gathered anew at each
        // time, while the actions are those at 0.5.
        expectMomentum([&](double t) { model.rideTo(t); }, [&] { return model.masses(corner); }, actions,
                       0.5);
    }
}

// At rest, what is left over about the lower arm's joint is the power of all forces while it turns with 1
// rad/s.
TEST_F(Corners, BalanceTheirLevers) {
    model.rideTo(0.3);
    VehicleMotion& motion = model.car.vehicle.motion;
    for (Real* speed : {&motion.prismatic_x.v, &motion.prismatic_z.v, &motion.revolute_x.w,
                        &motion.revolute_y.w, &motion.revolute_z.w})
        *speed = 0;
    model.rackSpeed = 0;
    for (SuspensionLinkage* linkage : model.corners) linkage->lowerControlArmMounts.joint_1.motion.w = 0;
    for (CornerMechanics& corner : model.mechanics) {
        SCOPED_TRACE(nameOf(corner.linkage));
        RealWithDer& w = corner.linkage.lowerControlArmMounts.joint_1.motion.w;
        // With this joint alone turning at 1 rad/s, the linkage gives every part its matching
        // speed, so the power in watts equals the torque about the joint in N.m.
        w = 1;
        model.moveCar();
        double power = 0;
        for (const Action& action : model.actions(corner, forces)) power += action.power();
        // Back to rest before the loads are computed; otherwise they would include the forces that
        // hold the parts on their circles.
        w = 0;
        model.moveCar();
        const CornerAccelerations<double> rest = corner.accelerate<double>({}, {}, 0);
        // The balanced rod force leaves nothing over at the upper arm, so the joint holds the
        // whole remainder. It follows from a straight line through two trials: leftovers of 6
        // without force and 4 with 1 N would give 6 / (6 - 4) = 3 N.
        EXPECT_NEAR(corner.load(rest, balancedRod(corner, rest)).joint, -power, 1e-10);
    }
}

// All that a corner hands on, for its unknowns: chassis (6), rack (3), lower arm, belt (3) and rod.
TEST_F(Corners, HaveAColumnForEachUnknown) {
    model.rideTo(0.5);
    for (CornerMechanics& corner : model.mechanics) {
        expectColumns<14>([&]<class T>(const std::array<T, 14>& x) {
            const CornerAccelerations<T> a = corner.accelerate<T>(
                {{x[0], x[1], x[2]}, {x[3], x[4], x[5]}}, {x[6], x[7], x[8]}, x[9], {x[10], x[11], x[12]});
            const CornerLoads<T> loads = corner.load(a, x[13]);
            // Eleven results depend on the fourteen unknowns: rod, joint, and three each for
            // force, torque and the belt's lead. The loads enter as one sum, so an error that
            // moves force between two of them does not show here.
            std::vector<T> all{loads.rod, loads.joint};
            const Load<T> sum = loads.lowerArm + loads.upperArm + loads.rocker + loads.trackrod;
            for (const Vector3<T>& v : {sum.f, sum.t, a.beltFromUpright})
                all.insert(all.end(), {v.x, v.y, v.z});
            return all;
        });
    }
}

// What a corner computes is what it writes again after it was lost.
TEST_F(Corners, StoreTheirAccelerationsAndForces) {
    model.rideTo(0.5);
    for (CornerMechanics& corner : model.mechanics) {
        const int stored =
            storedBy(model.values, [&] { corner.load(corner.accelerate<double>({}, {}, 0), 0.0); });
        // The count is the same at all four corners. Letting accelerate or load fill one variable
        // more or less changes it, and this number has to follow.
        EXPECT_EQ(stored, 482) << nameOf(corner.linkage);    // next to the joint's acceleration, a derivative
    }
}

TEST_F(Corners, NameTheirForces) {
    CornerMechanics& corner = model.mechanics[3];
    // Fills the named variables first, for the balances read them by name. Corner 3 belongs to the
    // rear right linkage, brake_4 and wheel_4, which is why these prefixes are given; the names in
    // the rows are the part behind a prefix.
    corner.load(accelerate(corner, 0.5), 123.0);

    expectBalances(
        model.declarations, {"vehicle.rearAxle.rightLinkage.", "vehicle.brakes.brake_4.", "vehicle.wheel_4."},
        {{"+rockerPushrod.pushrod.frame_ib.t", "-rockerFrame.t", "+rockerPushrod.rockerBody.frame_a.t"},
         {"+rockerPushrod.pushrod.revolute.frame_b.t", "+rockerPushrod.pushrod.rod2.frame_a.t",
          "-rockerFrame.t", "+rockerPushrod.rockerBody.frame_a.t"},
         {"+rockerPushrod.pushrod.revolute.frame_b.f", "+rockerPushrod.pushrod.rod1.frame_b.f",
          "-rockerFrame.f", "+rockerPushrod.rockerBody.frame_a.f"},
         {"+rim.offset.fixedTranslation.frame_a.f", "+tyreBelt.beltMass.internal.bearingFrame.f",
          "+forceApplication.forceAndTorque.frame_b.f"},
         {"+rim.offset.fixedTranslation.frame_a.t", "+tyreBelt.beltMass.internal.bearingFrame.t",
          "+forceApplication.forceAndTorque.frame_b.t"},
         {"+upright.frameHub.t", "-upright.upright.adjuster_7.frame_b.t",
          "-upright.upright.applyCamberToe.frame_a.t"},
         {"+upright.upright.compliance.frame_a.f", "-rockerPushrod.pushrod.rod1.frame_a.f",
          "-upright.upright.bodyHub.frame_a.f", "-upright.upright.applyCamberToe.frame_a.f"},
         {"+upright.upright.compliance.frame_b.t", "+upright.upright.adjuster_7.frame_a.t",
          "+upright.upright.bodyHub.frame_a.t"},
         {"+upright.jointAggregation1.fuprightFrame", "+upright.upright.bodyFrame.frame_a.f",
          "+upright.upright.compliance.frame_a.f"},
         {"+upright.upright.toUprightFrame.frame_a.t", "-upright.upright.bodyFrame.frame_a.t",
          "-upright.upright.compliance.frame_a.t"},
         {"+upright.upright.adjuster_16.frame_b.t", "+upright.upright.toUprightFrame.frame_a.t",
          "+upright.upright.fixedTranslationC.frame_a.t"},
         {"+upright.outerJoints.steeringPivot.frame_b.f", "-upright.jointAggregation1.fuprightFrame",
          "+trackrod.trackrod.frame_b.f"},
         {"+lowerControlArmMounts.joint_1.motion.frame_b.f", "+lowerControlArm.body.frame_a.f",
          "+upright.outerJoints.upright.frame_a.f"},
         {"+lowerControlArmMounts.joint_1.motion.frame_b.t", "+lowerControlArm.body.frame_a.t",
          "+lowerControlArm.link_1.frame_a.t"},
         {"+upperControlArmMounts.upperControlArmMount.frame_b.f", "+upperControlArm.body.frame_a.f",
          "+upright.outerJoints.upperControlArm.f"},
         {"+upperControlArmMounts.upperControlArmMount.frame_b.t", "+upperControlArm.body.frame_a.t",
          "+upperControlArm.link_1.frame_a.t"}});
}
