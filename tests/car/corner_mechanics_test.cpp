#include "corners_in_motion.h"
#include "inboard/inboard_suspension.h"
#include <map>

// Corners with shims everywhere, a wheel beside its hub, camber and toe.
class Corners : public testing::Test {
protected:
    CornersInMotion model;
    static constexpr double h = 1e-5;
    const OutsideForces forces{{{300, -200, 500}, {7, -5, 9}},
                               {{-150, 400, 900}, {30, -12, 17}},
                               {{3, -8, 5}, {0.4, 0.7, -0.2}},
                               60};

    Corners() {
        double size = 0.004;
        const auto set = [&](auto&... shims) { ((shims = size *= -0.98), ...); };
        Axle* const axles[] = {&model.car.vehicle.frontAxle, &model.car.vehicle.rearAxle};
        for (Axle* axle : axles) {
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
        model.parameters();
        for (int i = 0; i < 4; i++) {
            model.mechanics[i].wheel.rim.mass.w = 25 + i;
            model.setForces(i, forces);
        }
    }

    Vector change(auto vector, double t) {
        model.rideTo(t + h);
        const Vector after = vector();
        model.rideTo(t - h);
        const Vector before = vector();
        model.rideTo(t);
        return (after - before) / (2 * h);
    }
    // The accelerations that the ride gives a corner, as difference quotients.
    CornerAccelerations<double> accelerate(CornerMechanics& corner, double t, auto... belt) {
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
        const Vector toBelt = -1 * corner.wheel.rim.offset.r;
        expectNear(a.belt, change([&] { return velocity(corner.wheel.carrier, toBelt); }, 0.5), 1e-6, "belt");

        // A solved belt takes the carrier along.
        const Vector ahead{1, 2, 3};
        const CornerAccelerations<double> solved = accelerate(corner, 0.5, a.belt + ahead);
        expectNear(solved.beltFromUpright, ahead, 1e-12, "belt from upright");
        expectNear(solved.carrier.a_0, a.carrier.a_0 + ahead, 1e-12, "wheel carrier");
    }
}

// What a corner needs from the car is the change of its momentum, less its weight and all outside forces.
TEST_F(Corners, NeedWhatChangesTheirMomentum) {
    struct Momentum {
        Vector linear, angular;    // about the world's origin
    };
    for (CornerMechanics& corner : model.mechanics) {
        SCOPED_TRACE(nameOf(corner.linkage));
        const auto momentum = [&] {
            Momentum sum{};
            for (const MovingMass& mass : model.masses(corner)) {
                const Vector p = mass.m * velocity(mass.frame, mass.centre);
                sum.linear = sum.linear + p;
                const Vector own = mass.inertia * mass.frame.R.w + Vector{mass.spin, 0, 0};
                sum.angular = sum.angular + cross(position(mass.frame, mass.centre), p) +
                              transpose(mass.frame.R.T) * own;
            }
            return sum;
        };
        Load<double> expected{change([&] { return momentum().linear; }, 0.5),
                              change([&] { return momentum().angular; }, 0.5)};
        const CornerAccelerations<double> a = accelerate(corner, 0.5);
        const CornerLoads<double> loads = corner.load(a, 123.0);    // whatever the upright's rod does

        const SuspensionLinkage& l = corner.linkage;
        std::vector<Action> actions = model.actions(corner, forces);
        actions.push_back({l.chassisFrame, {0, 0, 0}, loads.lowerArm + loads.upperArm + loads.rocker});
        actions.push_back({l.steeringFrame, {0, 0, 0}, loads.trackrod});
        Load<double> sum{};
        for (const Action& action : actions) sum = sum + action.inWorld();
        expectNear(sum.f, expected.f, 1e-5, "force");
        expectNear(sum.t, expected.t, 1e-5, "torque");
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
        w = 1;
        model.moveCar();
        double power = 0;
        for (const Action& action : model.actions(corner, forces)) power += action.power();
        w = 0;
        model.moveCar();
        const CornerAccelerations<double> rest = corner.accelerate<double>({}, {}, 0);
        EXPECT_NEAR(corner.load(rest, balancedRod(corner, rest)).joint, -power, 1e-10);
    }
}

// All that a corner hands on, for its unknowns: chassis (6), rack (3), lower arm, belt (3) and rod.
template <class T> static std::vector<T> handedOn(CornerMechanics& corner, const std::array<T, 14>& x) {
    const CornerAccelerations<T> a = corner.accelerate<T>({{x[0], x[1], x[2]}, {x[3], x[4], x[5]}},
                                                          {x[6], x[7], x[8]}, x[9], {x[10], x[11], x[12]});
    const CornerLoads<T> loads = corner.load(a, x[13]);
    std::vector<T> all{loads.rod, loads.joint};
    const Load<T> sum = loads.lowerArm + loads.upperArm + loads.rocker + loads.trackrod;
    for (const Vector3<T>& v : {sum.f, sum.t, a.beltFromUpright}) all.insert(all.end(), {v.x, v.y, v.z});
    return all;
}

TEST_F(Corners, HaveAColumnForEachUnknown) {
    model.rideTo(0.5);
    for (CornerMechanics& corner : model.mechanics) {
        const std::vector<double> none = handedOn<double>(corner, {});
        for (int unknown = 0; unknown < 14; unknown++) {
            std::array<double, 14> x{};
            std::array<Columns, 14> columns;
            x[unknown] = 1;
            columns[unknown] = Columns::unknown(unknown % 2);
            const std::vector<double> one = handedOn(corner, x);
            const std::vector<Columns> column = handedOn(corner, columns);
            for (size_t row = 0; row < one.size(); row++) {
                EXPECT_NEAR(column[row][unknown % 2], one[row] - none[row], 1e-9) << unknown << ' ' << row;
                EXPECT_EQ(column[row][1 - unknown % 2], 0);
            }
        }
    }
}

// What a corner computes is what it writes again after it was lost.
TEST_F(Corners, StoreTheirAccelerationsAndForces) {
    model.rideTo(0.5);
    for (CornerMechanics& corner : model.mechanics) {
        int stored = 0;
        for (double& value : model.values[Kind::auxiliary]) {
            const double before = std::exchange(value, NAN);
            corner.load(corner.accelerate<double>({}, {}, 0), 0.0);
            stored += !std::isnan(value);
            value = before;
        }
        EXPECT_EQ(stored, 481) << nameOf(corner.linkage);    // next to the joint's acceleration, a derivative
    }
}

// Where frames meet, the forces and torques that they name add up to zero.
TEST_F(Corners, NameTheirForces) {
    CornerMechanics& corner = model.mechanics[0];
    corner.load(accelerate(corner, 0.5), 123.0);

    std::map<std::string, double> values;
    for (size_t i = 0; i < model.declarations.variables.size(); i++) {
        const double value = model.declarations.value(i);
        const std::string name = model.declarations.record(i).name;
        for (const std::string holder : {"rearAxle.rightLinkage.", "brakes.brake_4.", "wheel_4."}) {
            if (name.starts_with("vehicle." + holder)) values[name.substr(8 + holder.size())] = value;
        }
    }

    const std::vector<std::string> balances[] = {
        {"+rockerPushrod.pushrod.frame_ib.t", "-rockerFrame.t", "+rockerPushrod.rockerBody.frame_a.t"},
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
         "+upperControlArm.link_1.frame_a.t"}};
    for (const std::vector<std::string>& balance : balances) {
        int components = 0;
        for (const char* component : {"[1]", "[2]", "[3]"}) {
            double sum = 0;
            bool named = true;
            for (const std::string& term : balance) {
                const auto value = values.find(term.substr(1) + component);
                named = named && value != values.end();
                if (named) sum += term[0] == '+' ? value->second : -value->second;
            }
            if (!named) continue;
            EXPECT_NEAR(sum, 0, 1e-10) << balance[0] << component;
            components++;
        }
        EXPECT_GE(components, 2) << balance[0];
    }
}

// The car as it is declared, with the forces of springs, dampers and tyres when it stands and when it turns.
TEST(CornersOfTheCar, PressTheirRods) {
    CornersInMotion model;
    struct Forces {
        double spring, up, toTheLeft, pushrod, trackrod, upright;
    };
    struct {
        double yawRate, wheelSpeed;
        Vector chassis;
        Forces corners[4];    // rear right, rear left, front right, front left
    } const cases[] = {{0,
                        0,
                        {0, 0, 0},
                        {{872.14, 643.34, 0, 845.18, -109.95, -33.98},
                         {871.48, 642.93, 0, 844.54, -109.87, -33.95},
                         {564.63, 433.88, 0, -431.66, 124.04, -7.03},
                         {711.42, 518.71, 0, -543.93, 156.88, -9.46}}},
                       {0.9,
                        26,
                        {-0.722, 6.300, 0},
                        {{1077.38, 769.58, 411.91, 1044.07, -132.02, -33.39},
                         {664.82, 516.79, 411.91, 644.27, -77.34, -33.79},
                         {767.14, 546.57, 305.05, -586.48, 198.88, -6.23},
                         {502.03, 405.91, 305.05, -383.84, 59.57, -10.29}}}};
    const Vehicle& car = model.car.vehicle;
    const InboardSuspension* inboard[] = {&car.rearAxle.inboardSuspension, &car.frontAxle.inboardSuspension};
    for (const auto& c : cases) {
        model.car.vehicle.motion.revolute_z.w = c.yawRate;
        model.moveCar();
        for (int i = 0; i < 4; i++) {
            const Forces& forces = c.corners[i];
            CornerMechanics& corner = model.mechanics[i];
            SuspensionLinkage& l = corner.linkage;
            SCOPED_TRACE(nameOf(l));
            const Frame& rocker = l.rockerPushrod.rockerBody.frame_a;
            const Vector base = l.onItsSide(inboard[i / 2]->r0DB_L) - l.rockerPushrod.r0RP;
            const Vector spring =
                position(rocker, base) - position(l.chassisFrame, l.onItsSide(inboard[i / 2]->r0DT_L));
            const Vector push = rocker.R.T * (forces.spring / std::sqrt(dot(spring, spring)) * spring);
            const Vector road = corner.wheel.carrier.R.T * Vector{0, forces.toTheLeft, forces.up};
            model.setForces(i, {{push, cross(base, push)}, {road, {}}, {}, 0});
            corner.wheel.rim.mass.w = c.wheelSpeed;

            const FrameAcceleration<double> chassis{c.chassis, {}};
            const Vector rack = acceleration(l.chassisFrame, chassis, l.trackrod.r0A);
            const CornerAccelerations<double> a = corner.accelerate<double>(chassis, rack, 0);
            const CornerLoads<double> loads = corner.load(a, balancedRod(corner, a));
            EXPECT_NEAR(l.rockerPushrod.pushrod.rod1.f_rod, forces.pushrod, 0.5);
            EXPECT_NEAR(l.trackrod.trackrod.f_rod, forces.trackrod, 0.5);
            EXPECT_NEAR(l.upright.outerJoints.upright.f_rod, forces.upright, 0.5);
            EXPECT_NEAR(loads.joint, 0, 0.05);    // the arms stay still
        }
    }
}
