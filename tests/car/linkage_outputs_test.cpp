/*
 * Loads the four corners with outside forces and checks what the linkages then show: joint,
 * bearing and shim forces, and the places of joints. Most expected values come from statics or
 * from a second path to the same quantity, not from stored numbers. Shims are set first, then
 * parameters() is called, and then the car is moved and its forces are solved. Two tests read
 * their results through the names of the declared variables or compare many pairs of points, so
 * they cover whole groups of parts at once.
 */
#include "corners_in_motion.h"
#include <map>
#include <set>

TEST(ArmForces, ShareTheLoadOfAnArm) {
    Declarations declarations;
    ArmForces arm{"arm"};
    Values values{declarations};
    arm.TCA = nullRotation().T;
    arm.r_1_2_CA = {0.4, 0, 0};
    arm.r_1_OJ_CA = {-0.2, 0.3, 0};
    arm.r_2_OJ_CA = {0.2, 0.3, 0};
    // The load acts at the outer joint. Its x part is halved between the inner joints, 50 each.
    // About joint 1 it has the moment -0.2 * 200 - 0.3 * 100 = -70, which joint 2 at x = -0.4
    // balances with 175, so 25 of the 200 remain for joint 1.
    arm.split({{100, 200, 0}, {}}, {}, arm.r_1_OJ_CA);
    expectNear(arm.f_arm_1, {50, 25, 0}, 1e-12, "inner joint 1");
    expectNear(arm.f_arm_2, {50, 175, 0}, 1e-12, "inner joint 2");

    // The split divides by these three lengths. Each is made zero in turn and then restored, so
    // that the report names that one.
    for (Real* length : {&arm.r_1_2_CA.x, &arm.r_1_OJ_CA.y, &arm.r_2_OJ_CA.y}) {
        const double itsValue = *length;
        *length = 0;
        EXPECT_EQ(reportOf([&] {
                      arm.split({}, {}, {0, 0, 0});
                  }),
                  "\nModel error - division by zero: (1.0) / (" + nameOf(*length) + ") = (1) / (0)\n");
        *length = itsValue;
    }
}

// Corners whose wheels are pushed, with arms that give way.
class LinkageOutputs : public testing::Test {
protected:
    CornersInMotion model;
    // No number occurs twice, so a swapped axis or a wrong part of a load changes the results.
    const OutsideForces forces{
        {{300, -200, 500}, {7, -5, 9}}, {{-150, 400, 900}, {0, -12, 17}}, {{3, -8, 5}, {0.4, 0.7, -0.2}}, 60};

    // Finds the acceleration of the lower arm at which its joint carries no torque. The torque is
    // linear in der_w, so two trials are enough: with 6 at 0 and 4 at 1 the root is 6 / (6 - 4) =
    // 3. The torque has to depend on der_w, or this divides by zero. The last call leaves the
    // corner loaded with the solution.
    void solve(CornerMechanics& corner) {
        const auto balance = [&](double der_w) {
            const CornerAccelerations<double> a = corner.accelerate<double>({}, {}, der_w);
            return corner.load(a, balancedRod(corner, a)).joint;
        };
        const double none = balance(0);
        balance(none / (none - balance(1)));
    }
    void giveShims() {
        // Only the left setup is written, yet PlaceTheJoints expects these values at each corner
        // it visits. Call this before parameters(), which spreads the shims over the linkages.
        for (Axle* axle : model.car.vehicle.axles) {
            SharedSetup& shims = axle->setup.left.shared;
            shims.shim_4 = 0.003;
            shims.shim_11 = {0.001, -0.002, 0.003};
            shims.shim_13 = {-0.002, 0.004, -0.001};
            shims.shim_14 = 0.002;
            shims.shim_15 = 0.004;
            shims.shim_16 = -0.003;
            shims.shim_18 = 0.005;
            shims.angle_17 = 0.01;
            shims.angle_20 = -0.02;
        }
    }
    void ride(double t) {
        model.rideTo(t);
        for (int i = 0; i < 4; i++) {
            // The outside forces have to be in place before solve(), and the outputs after it read
            // the loads that its last trial left.
            model.setForces(i, forces);
            solve(model.mechanics[i]);
            SuspensionLinkage& linkage = model.mechanics[i].linkage;
            linkage.trackrod.trackrod.checkDirection();
            linkage.trackrod.move();
            linkage.showForces();
        }
        model.declarations.move();
    }
};

// Both inner joints do together what the hinge does.
TEST_F(LinkageOutputs, HoldTheArmsInTheirInnerJoints) {
    for (Axle* axle : model.car.vehicle.axles)
        axle->setup.left.shim_2 = axle->setup.right.shim_2 = 0;    // the split knows no shims
    model.parameters();
    ride(0.5);
    for (SuspensionLinkage* l : model.corners) {
        // The load of the hinge is taken at inner joint 1, which is why joint 2 alone accounts for
        // its torque below.
        const std::pair<ControlArm&, Load<double>> arms[] = {
            {l->upperControlArm, l->upperControlArmMounts.upperControlArmMount.cut_b},
            {l->lowerControlArm, l->lowerControlArmMounts.joint_1.motion.cut_b}};
        for (const auto& [arm, hinge] : arms) {
            SCOPED_TRACE(nameOf(arm));
            const ArmForces& joints = arm.forceCalculation;
            const Vector f_1 = joints.f_arm_1, f_2 = joints.f_arm_2, toJoint_2 = arm.r0IJ_2 - arm.r0IJ_1;
            // Two zero forces would pass the balances below without proving much.
            EXPECT_GT(length(f_1), 5);
            expectNear(f_1 + f_2, -1 * hinge.f, 1e-9, "force");
            expectNear(cross(toJoint_2, f_2), -1 * hinge.t, 1e-9, "torque");
            // Along the line between the joints the balance does not say who carries what. The
            // split gives each the same share, so the difference of the two forces has no part in
            // that direction.
            EXPECT_NEAR(dot(f_1 - f_2, toJoint_2), 0, 1e-9);
        }
        const ArmForces& upper = l->upperControlArm.forceCalculation;
        const Matrix toWorld = transpose(l->upperControlArm.frame.R.T);
        // The forces are given in the axes of the arm. They go to the world and on to the chassis,
        // where the direction of the shim is given.
        const Vector onChassis = l->chassisFrame.R.T * (toWorld * (upper.f_arm_1 + upper.f_arm_2));
        EXPECT_NEAR(l->upperControlArmMounts.shimForce,
                    -dot(l->upperControlArmMounts.adjustment.adjust_2.e, onChassis), 1e-9);
    }
}

// At rest, with all its accelerations zero.
TEST_F(LinkageOutputs, ShowWhatBearingAndShimsBear) {
    // The flag turns the sign of the bearing's force and arrow. It is set ahead of parameters() in
    // each round.
    for (const bool positive : {true, false}) {
        for (SuspensionLinkage* l : model.corners) l->upright.upright.hubBearing_2.positiveSign = positive;
        model.parameters();
        model.moveCar();
        for (int i = 0; i < 4; i++) {
            CornerMechanics& corner = model.mechanics[i];
            SuspensionLinkage& l = corner.linkage;
            SCOPED_TRACE(nameOf(l));
            model.setForces(i, forces);
            // Nothing accelerates and the rod gets a force of zero, so no search for a balance is
            // needed as in solve().
            corner.load(corner.accelerate<double>({}, {}, 0), 0.0);
            l.showForces();

            Vector onWheel{};
            for (const Action& action : model.actions(corner, forces)) {
                // Frames are told apart by address. Only what acts on the wheel carrier or on the
                // caliper goes through the bearing.
                if (&action.frame == &corner.wheel.carrier ||
                    &action.frame == &corner.brake.caliper.body.frame_a)
                    onWheel = onWheel + action.load.f;
            }
            const UprightBody& upright = l.upright.upright;
            const double sign = positive ? -1 : 1;
            expectNear(upright.hubBearing_2.force, sign * onWheel, 1e-9, "bearing");
            // The arrow is drawn with 0.001 per unit of force: a force of 300 gives a length of
            // 0.3.
            expectNear(upright.hubBearing_2.arrow, sign * 0.001 * onWheel, 1e-12, "arrow");

            // The wheel's force is turned back from the axes of the carrier to those of the
            // upright, and the pushrod's share is taken off.
            const Vector onHub =
                transpose(l.upright.toWheelCarrier().T) * onWheel - l.rockerPushrod.pushrod.rod1.cut_a.f;
            EXPECT_NEAR(upright.shimForce_7, dot(upright.adjuster_7.adjust.e, onHub), 1e-9);

            const UniversalSpherical& trackrod = l.trackrod.trackrod;
            const Vector along = l.rollControlFrame.R.T * (trackrod.r0_b - trackrod.r0_a);
            expectNear(l.trackrod.aux_c, along / length(along), 1e-14, "aux_c");
            // The shim bears the part of the rod's force along its own direction. For a rod along
            // (0, 0.3, 0.4), a shim along (0, 1, 0) and a force of 100, that is 100 * 0.3 / 0.5 =
            // 60.
            EXPECT_NEAR(upright.shimForce_6,
                        trackrod.f_rod * dot(upright.adjuster_6.adjust.e, along) / length(along), 1e-9);
        }
    }
}

// The force and the torque about the world's origin that a part takes at one of its ends.
static Load<double> atOrigin(const std::map<std::string, double>& values, const std::string& end) {
    // Joins three scalar variables to a vector. With the row "[1, " it reads the first row of a
    // matrix instead. A name that does not exist makes at() throw.
    const auto vector = [&](const std::string& name, const char* row = "[") -> Vector {
        const std::string element = end + name + row;
        return {values.at(element + "1]"), values.at(element + "2]"), values.at(element + "3]")};
    };
    // R.T leads from the world to the frame, so its transpose leads back.
    const Matrix toWorld =
        transpose({vector(".R.T", "[1, "), vector(".R.T", "[2, "), vector(".R.T", "[3, ")});
    // Moving the load to the origin adds the lever's torque: a force of (0, 0, 10) at (0.5, 0, 0)
    // gives (0, -5, 0).
    return Load<double>{toWorld * vector(".f"), toWorld * vector(".t")}.at(vector(".r_0"));
}

// Masses, or other parts, hang on these between their ends.
static bool hasOtherEnds(const std::string& part) {
    // Names are relative to the corner. A part that is joined to something between frame_a and
    // frame_b belongs here, because its two ends alone do not balance.
    static const std::set<std::string> parts{"lowerControlArm.body", "upperControlArm.body",
                                             "upright.upright", "upright.outerJoints.upright",
                                             "rockerPushrod.pushrod"};
    return parts.contains(part);
}

TEST_F(LinkageOutputs, BalanceEveryPartBetweenItsEnds) {
    giveShims();
    model.parameters();
    ride(0.5);
    for (const SuspensionLinkage* l : model.corners) {
        SCOPED_TRACE(nameOf(*l));
        std::map<std::string, double> values;
        for (size_t i = 0; i < model.declarations.variables.size(); i++) {
            const std::string name(model.declarations.record(i).name);
            if (name.starts_with(nameOf(*l) + '.'))
                values[name.substr(nameOf(*l).size() + 1)] = model.declarations.value(i);
        }
        int parts = 0;
        for (const auto& [name, force] : values) {
            if (!name.ends_with(".frame_b.f[1]")) continue;
            // The ending ".frame_b.f[1]" has 13 characters. What is left names the part, whose
            // frame_a is looked up next.
            const std::string part = name.substr(0, name.size() - 13);
            if (!values.contains(part + ".frame_a.f[1]") || hasOtherEnds(part)) continue;
            const Load<double> a = atOrigin(values, part + ".frame_a"),
                               b = atOrigin(values, part + ".frame_b");
            expectNear(a.f + b.f, {0, 0, 0}, 1e-9, part.c_str());
            expectNear(a.t + b.t, {0, 0, 0}, 1e-9, part.c_str());
            parts++;
        }
        EXPECT_GT(parts, 50);
    }
}

TEST_F(LinkageOutputs, PlaceTheJoints) {
    giveShims();
    model.parameters();
    ride(0.5);
    for (SuspensionLinkage* l : model.corners) {
        SCOPED_TRACE(nameOf(*l));
        const UprightStruts& struts = l->upright.upright.struts;
        // The upper joint is reached once over the upright and once over the outer joints, and
        // both ways must end in the same point. The struts are checked likewise.
        expectNear(l->upright.upperJoint, l->upright.outerJoints.upright.r0_b, 1e-12, "upper joint");
        expectNear(struts.upperJointToTrackrod, struts.toTrackrod, 1e-12, "trackrod");
        expectNear(struts.trackrodToWheel, struts.toWheel, 1e-12, "wheel");
        expectNear(struts.upperJointToWheel, struts.toWheel, 1e-12, "wheel");

        const Vector w = l->upright.upright.wheelTurns;
        // The axes of the carrier are a quarter turn about z away from those of the upright: (1,
        // 2, 3) reads (2, -1, 3) there.
        expectNear(l->upright.upright.hubBearing_2.wheelCarrier.R.w, {w.y, -w.x, w.z}, 1e-13, "w");

        // The second inner joint of an arm stays where its mount has it.
        const UpperControlArmMounts& upper = l->upperControlArmMounts;
        const LowerControlArmMounts& lower = l->lowerControlArmMounts;
        const MountJoint& joint = lower.joint_1;
        // Joint 2 lies on the axis of the hinge, so the turning arm does not move it, and its
        // place follows from the mount and the design positions alone.
        expectNear(l->upperControlArm.innerJoint_2,
                   position(upper.mount, upper.fixedTranslation1.r + upper.r0J_2 - upper.r0J_1), 1e-12,
                   "upper inner joint");
        expectNear(l->lowerControlArm.innerJoint_2,
                   position(joint.frame_a, joint.toJoint_a.r + lower.r0J_2 - lower.r0J_1), 1e-12,
                   "lower inner joint");

        const TwoRodLoop& pushrod = l->rockerPushrod.pushrod;
        // Each shim separates two points that would coincide without it. The three shims of a
        // mount form a chain, where one starts at the point behind the one before.
        const struct {
            const char* name;
            Vector from, to;
            double shim;
        } shims[] = {
            {"shim_2", l->upperControlArm.linkEnd, l->upright.outerJoints.upright.r0_b, l->setup.shim_2},
            {"shim_18", l->lowerControlArm.linkEnd, l->upright.outerJoints.upright.r0_a, 0.005},
            {"shim_11[1]", upper.shims_a, upper.adjustment.behindShim_1, 0.001},
            {"shim_11[2]", upper.adjustment.behindShim_1, upper.adjustment.behindShim_2, 0.002},
            {"shim_11[3]", upper.adjustment.behindShim_2, upper.mount.r_0, 0.003},
            {"shim_13[1]", lower.shims_a, lower.adjustment.behindShim_1, 0.002},
            {"shim_13[2]", lower.adjustment.behindShim_1, lower.adjustment.behindShim_2, 0.004},
            {"shim_13[3]", lower.adjustment.behindShim_2, joint.frame_a.r_0, 0.001},
            {"shim_15", struts.behindShim_6, l->trackrod.trackrod.r0_b, 0.004},
            {"shim_3", pushrod.rod1ShapeEnd, pushrod.rod1.r0_b, l->setup.shim_3},
            {"shim_4", l->rockerPushrod.rod2_b, pushrod.rod1.r0_b, 0.003}};
        // A distance has no sign, but a shim may be negative.
        for (const auto& [name, from, to, shim] : shims)
            EXPECT_NEAR(length(to - from), std::abs(shim), 1e-12) << name;
    }
}
