/*
 * Checks the equations of motion of the whole car from several independent sides. The first
 * fixture gives the car random but repeatable data, speeds and loads; its tests look at what the
 * solved equations leave over, at finite differences of speed and momentum, and at the sums of
 * forces where parts meet. The second fixture keeps the declared data and compares with known
 * numbers for standing, turning, falling and driving off. In both, states are set first, then
 * settle() brings positions and speeds up to date, then solve() finds accelerations and forces.
 */
#include "accelerating_car.h"
#include "connections.h"
#include "system/atmosphere.h"
#include "transmission/engine_mounts.h"
#include <algorithm>
#include <map>
#include <random>

// A car that swings, rides on its springs and steers, with shims everywhere and forces at all places.
class CarInMotion : public testing::Test {
protected:
    AcceleratingCar model;
    Vehicle& vehicle = model.vehicle;
    // The fixed seed makes each run draw the same numbers. A further draw shifts the ones after
    // it, and so changes the car that the tests see.
    std::mt19937 random{5};
    double any(double size) { return std::uniform_real_distribution(-size, size)(random); }
    Vector anyVector(double size) { return {any(size), any(size), any(size)}; }
    Load<double> anyLoad(double f, double t) { return {anyVector(f), anyVector(t)}; }

    std::array<OutsideForces, 4> forces;
    // These initialisers draw numbers, so random has to be declared above them: members are
    // initialised in the order of their declaration.
    Load<double> air = anyLoad(300, 50), road = anyLoad(100, 30),
                 inboard[2] = {anyLoad(900, 200), anyLoad(900, 200)};

    CarInMotion() {
        for (SuspensionLinkage* linkage : model.corners) {
            linkage->camber = any(0.03);
            linkage->toe = any(0.03);
        }
        for (Axle* axle : vehicle.axles) {
            // One value serves both sides of the axle, unlike the shims in the loop below.
            axle->setup.left.shared.shim_16 = any(0.003);
            for (SuspensionSetup* setup : {&axle->setup.left, &axle->setup.right})
                for (Real* shim : {&setup->shim_1, &setup->shim_2, &setup->shim_5, &setup->shim_7})
                    *shim = any(0.003);
        }
        for (CornerMechanics& corner : model.mechanics) corner.wheel.rim.offset.r = anyVector(0.03);
        // Camber, toe, shims and rim offsets are data, so they must be complete before this call.
        // Speeds and loads follow in choose(), which needs the derived values, such as phi_start.
        model.parameters();
        model.instance.initCallWord = 0;
        choose();
    }

    void choose() {
        VehicleMotion& motion = model.motion;
        for (VehicleMotion::Rotation* joint : {&motion.revolute_x, &motion.revolute_y, &motion.revolute_z}) {
            joint->phi = any(0.3);
            joint->w = any(1);
        }
        for (VehicleMotion::Translation* joint :
             {&motion.prismatic_x, &motion.prismatic_y, &motion.prismatic_z})
            joint->v = any(10);
        for (SuspensionLinkage* linkage : model.corners) {
            MountJoint& joint = linkage->lowerControlArmMounts.joint_1;
            // The angle stays within 0.05 of where the linkage starts, so the suspension moves
            // without being taken far from its declared position.
            joint.motion.phi = joint.phi_start + any(0.05);
            joint.motion.w = any(1);
        }
        model.hands.position = any(1);
        model.hands.speed = any(3);
        // The motion of the hands is given from outside, up to its acceleration. It is an input of
        // the equations and not one of their unknowns.
        model.hands.speed.der = any(20);
        // Engine and gearbox turn at different speeds, 300 and 280, so there is slip between them.
        model.engine.flywheel.rotatingBody.w = 300;
        model.gearset.inputShaft.w = 280;
        for (int i = 0; i < 4; i++) {
            model.mechanics[i].wheel.rim.mass.w = 25 + any(3);
            model.mechanics[i].wheel.beltFlangeTorque = any(100);
            // These loads are kept as well as set, because the momentum test has to add up the
            // same ones again.
            forces[i] = {anyLoad(900, 20), anyLoad(900, 30), anyLoad(20, 3), any(200)};
            model.setForces(i, forces[i]);
        }
        model.setTorques(40, 30);
        model.bearing.slidingTorque(7);
        store(vehicle.body.airCut, air);
        store(model.motion.revolute_y.cut, road);
        store(vehicle.frontAxle.inboardSuspension.chassisFrame, inboard[0]);
        store(vehicle.rearAxle.inboardSuspension.chassisFrame, inboard[1]);
        model.settle();
    }
};

TEST_F(CarInMotion, LeavesNothingOver) {
    // The equations at the start and those in motion are separate systems. Each solution is put
    // back into the mechanics, and what remains of every balance must vanish but for rounding.
    for (const bool initializes : {false, true}) {
        CarSystem& system = initializes ? *model.car.systemAtStart : *model.car.systemInMotion;
        model.solve(system);
        const CarLeftOver<double> left = CarMechanics(model.car, initializes).leftOver(model.solution(), 0);
        expectNear(left.chassis.f, {0, 0, 0}, 1e-6, "force on the chassis");
        expectNear(left.chassis.t, {0, 0, 0}, 1e-6, "torque on the chassis");
        expectNear(left.housing, {0, 0, 0}, 1e-8, "gearbox");
        for (const auto& corner : left.corners) {
            EXPECT_NEAR(corner.rod, 0, 1e-7);
            EXPECT_NEAR(corner.joint, 0, 1e-7);
            expectNear(corner.belt, {0, 0, 0}, 1e-8, "belt");
        }
        for (const double torque : {left.flywheel, left.variator, left.zeroGear, left.outputShaft,
                                    left.differential, left.wheel_4, left.wheel_3})
            EXPECT_NEAR(torque, 0, 1e-8);
    }
}

// The car that the solution moves on has the speeds that the accelerations say.
TEST_F(CarInMotion, SpeedsUpAsItAccelerates) {
    model.solve();
    // The acceleration is stored as a copy and the speed as a pointer. Moving the car changes the
    // speed in place, while the acceleration must remain that of the middle state.
    std::vector<std::tuple<std::string, Vector, const RealVector*>> speeds;
    const auto watch = [&](const auto& component, const RealVector& acceleration, const RealVector& speed) {
        speeds.emplace_back(nameOf(component), acceleration, &speed);
    };
    for (CornerMechanics& corner : model.mechanics) {
        SuspensionLinkage& l = corner.linkage;
        // Linear acceleration is compared with the velocity of the body's frame, angular
        // acceleration with the rotation speed of the same frame. Both pairs must be in the same
        // axes for the difference below to make sense.
        for (const RigidBody* body : std::initializer_list<const RigidBody*>{
                 &l.lowerControlArm.body.body, &l.upperControlArm.body.body, &l.upright.upright.bodyFrame,
                 &l.rockerPushrod.rockerBody, &l.rockerPushrod.pushrodBody, &corner.brake.caliper.body}) {
            watch(*body, body->a_0, body->frame_a.r_0.der);
            watch(*body, body->z_a, body->frame_a.R.w);
        }
    }
    watch(vehicle.chassisFrame, model.chassisAcceleration, vehicle.chassisFrame.r_0.der);
    watch(vehicle.chassisFrame, model.motion.z_a, vehicle.chassisFrame.R.w);
    const Rack& rack = model.steering.steeringLinkage;
    watch(rack, rack.rack.body.a_0, rack.rack.body.frame_a.r_0.der);

    constexpr double h = 1e-5;
    const std::vector<double> before = model.state();
    std::vector<Vector> after;
    model.moveOn(h);
    // The speeds are copied before the car goes back, as the pointers will show other values then.
    for (const auto& [name, acceleration, speed] : speeds) after.push_back(*speed);
    // Both steps have to start from the same state. Without this the second one would just undo
    // the first.
    model.restore(before);
    model.moveOn(-h);
    for (size_t i = 0; i < speeds.size(); i++) {
        const auto& [name, acceleration, speed] = speeds[i];
        // This is a central difference, (speed at h - speed at -h) / (2 h). Its error shrinks with
        // the square of h, so h = 1e-5 leaves little beside the tolerance.
        expectNear(acceleration, (after[i] - *speed) / (2 * h), 1e-4, name.c_str());
    }
}

// The momentum of all masses changes by their weights and by the known forces.
TEST_F(CarInMotion, FollowsTheForcesOnIt) {
    model.solve();
    std::vector<MovingMass> masses = model.otherMasses();
    // What the cuts hold acts on the chassis with the opposite sign, so the four loads are added
    // up and turned round.
    std::vector<Action> actions{{vehicle.chassisFrame, {}, -(air + road + inboard[0] + inboard[1])}};
    // This loop must run before the masses of the corners join the list. Those come with
    // model.actions() below, and a weight from here as well would count twice.
    for (const MovingMass& mass : masses) actions.push_back(mass.weight());
    for (int i = 0; i < 4; i++) {
        std::ranges::copy(model.masses(model.mechanics[i]), std::back_inserter(masses));
        std::ranges::copy(model.actions(model.mechanics[i], forces[i]), std::back_inserter(actions));
    }
    double total = 0;
    for (const MovingMass& mass : masses) total += mass.m;
    // A part that is missing from the list would be missing from momentum and weight alike, and
    // the comparison of forces might not show it. The total mass does.
    EXPECT_NEAR(total, 228.3, 0.05);    // the thin rods weigh nothing

    const std::vector<double> before = model.state();
    // Each call goes back to the stored state first, so the result depends on t alone and not on
    // earlier calls.
    const auto at = [&](double t) {
        model.restore(before);
        model.moveOn(t);
    };
    const Vector force = sumOf(actions).f;
    expectNear(change(
                   at, [&] { return momentumOf(masses).linear; }, 0.0),
               force, 1e-5, "force");
}

// The start leaves the belts on the uprights and the zero-gear clutch without slip, as they are later too.
TEST_F(CarInMotion, StartsAsItGoesOn) {
    CarSystem &start = *model.car.systemAtStart, &motion = *model.car.systemInMotion;
    model.solve(start);
    std::map<std::string, double> values;
    // The values are copied under their names before the second system is solved, because the two
    // systems order and count their unknowns differently.
    for (const Real* variable : start.variables()) values[nameOf(*variable)] = *variable;
    model.solve(motion);
    EXPECT_EQ(motion.variables().size(), values.size() + 1);    // that slip
    for (const Real* variable : motion.variables()) {
        const std::string name = nameOf(*variable);
        // The one variable that the start does not have is not in the map. Looking it up inserts
        // 0, so it is compared with 0, and that is what a clutch without slip needs. The count
        // above is taken before this insertion.
        EXPECT_NEAR(*variable, values[name], 1e-6) << name;    // the slip does not accelerate
    }
}

// Where the car's parts meet, the sums on both sides balance.
TEST_F(CarInMotion, BalancesItsConnections) {
    model.solve();
    // The sums need the forces of the solution, and the declarations are brought up to date after
    // them, because the balances are read there by name.
    vehicle.connections.sum(vehicle);
    model.declarations.move();
    // Names with + are added and names with - subtracted, and each list must come to zero. The
    // force on the rear axle's subFrame, for example, equals the sum of those on its left and
    // right linkage.
    expectBalances(model.declarations, {"vehicle."},
                   {{"+body.frontSubFrame[1].f", "+frontAxle.subFrame[1].f", "+mounts.frame_a.f"},
                    {"+frontSubframe.subFrame.f", "+frontAxle.subFrame[1].f", "+mounts.frame_a.f"},
                    {"+frontSubframe.bodyFrame.t", "+body.frontSubFrame[1].t"},
                    {"+rearSubframe.subFrame.f", "+rearAxle.subFrame[1].f"},
                    {"+rearSubframe.bodyFrame.t", "+body.rearSubFrame[1].t"},
                    {"+rearAxle.subFrame[1].f", "-rearAxle.leftLinkage.subFrame[1].f",
                     "-rearAxle.rightLinkage.subFrame[1].f"},
                    {"+rearAxle.subFrame[1].t", "-rearAxle.leftLinkage.subFrame[1].t",
                     "-rearAxle.rightLinkage.subFrame[1].t"},
                    {"+frontAxle.chassisFrame[1].t", "-frontAxle.steering.chassisFrame[1].t",
                     "-frontAxle.leftLinkage.chassisFrame[1].t", "-frontAxle.rightLinkage.chassisFrame[1].t",
                     "-frontAxle.inboardSuspension.chassisFrame[1].t"}});

    const Connections& sums = vehicle.connections;
    const Driveline& driveline = vehicle.driveline;
    // The torque of the arms is put together from two places: x and z are unknowns of the
    // connection, and y comes from the axle itself. The mounts likewise need the driveline's
    // torque about y on top of their own cut.
    const Vector arms{sums.frontAxleTorque.variables[0], vehicle.frontAxle.armTorque,
                      sums.frontAxleTorque.variables[1]};
    const Vector mounts = vehicle.mounts.cut_a.t + Vector{0, driveline.mountTorque, 0};
    expectNear(sums.frontSubFrame.t + arms + mounts, {0, 0, 0}, 1e-9, "torque on the chassis");

    // The wheel's carrier holds the hubs of wheel and brake. Their x axis is the axle.
    const Load<double> hubs = inChassis(Load<double>(vehicle.wheel_4.hubCut) +
                                        Load<double>(vehicle.brakes.wheelHub_4.bearingFrame));
    const UprightCuts& upright = vehicle.rearAxle.rightLinkage.upright.upright.cuts;
    expectNear(upright.camberToe_b.f, -1 * hubs.f, 1e-9, "force on the carrier");
    expectNear(upright.camberToe_b.t, -1 * hubs.t, 1e-9, "torque on the carrier");
    // About the axle the torques of wheel, brake and drive shaft cancel. Wheel 4 belongs to the
    // right hub and wheel 3 to the left.
    EXPECT_NEAR(vehicle.wheel_4.hubFlangeTorque + vehicle.brakes.wheelHub_4.torque + driveline.rightHubTorque,
                0, 1e-9);
    EXPECT_NEAR(vehicle.wheel_3.hubFlangeTorque + vehicle.brakes.wheelHub_3.torque + driveline.leftHubTorque,
                0, 1e-9);
}

// What goes into a part of a wheel or a brake at its joints is what its body needs. # is the wheel's number.
TEST_F(CarInMotion, BalancesTheJointsOfItsWheels) {
    model.solve();
    vehicle.connections.sum(vehicle);
    // The rim's offset puts a distance between these frames, so a force at one end also makes a
    // torque at the other. Forces alone can be added up here.
    const std::vector<std::string> withLever[] = {
        {"+wheel_#.rim.hubFlange.bearingFrame", "+wheel_#.rim.rimFlange.bearingFrame",
         "-wheel_#.rim.mass.flange_a.bearingFrame"},
        {"+wheel_#.rim.offset.frame_a", "+wheel_#.rim.offset.frame_b"}};
    // These frames lie at one place, so their torques cancel as their forces do.
    const std::vector<std::string> atOnePlace[] = {
        {"+wheel_#.hubFlange.bearingFrame", "-wheel_#.rim.hubFlange.bearingFrame",
         "-wheel_#.aerodynamics.chassisFrame"},
        {"+wheel_#.tyreBelt.rimFlange.bearingFrame", "+wheel_#.tyreBelt.beltFlange.bearingFrame",
         "-wheel_#.tyreBelt.beltMass.flange_a.bearingFrame"},
        {"+wheel_#.tyreBelt.beltFlange.bearingFrame", "+wheel_#.forceApplication.beltFlange.bearingFrame"},
        {"+brakes.wheelHub_#.bearingFrame", "-brakes.brake_#.hub.bearingFrame"},
        {"+brakes.brake_#.hub.bearingFrame", "-brakes.brake_#.caliper.frame_a",
         "-brakes.brake_#.disc.flange_a.bearingFrame"},
        {"+brakes.brake_#.caliper.frame_a", "+brakes.brake_#.caliper.frame_b",
         "-brakes.brake_#.caliper.body.frame_a"},
        {"+brakes.brake_#.caliper.frame_b", "+brakes.brake_#.torqueReaction.frame_a"}};

    std::vector<std::vector<std::string>> balances;
    const auto ofEachWheel = [&](std::vector<std::string> balance, const char* load) {
        for (const char number : {'1', '2', '3', '4'}) {
            balances.push_back(balance);
            // The load is appended and the # replaced in one go: +wheel_#.rim.offset.frame_a
            // becomes +wheel_3.rim.offset.frame_a.f. One replacement is enough, as each name
            // contains a single #.
            for (std::string& frame : balances.back()) (frame += load)[frame.find('#')] = number;
        }
    };
    // This makes 2 * 4 balances with a lever and 7 * 4 * 2 without, 64 in all.
    for (const auto& balance : withLever) ofEachWheel(balance, ".f");
    for (const auto& balance : atOnePlace) {
        ofEachWheel(balance, ".f");
        ofEachWheel(balance, ".t");
    }
    expectBalances(model.declarations, {"vehicle."}, balances);
}

class DeclaredCar : public testing::Test {
protected:
    AcceleratingCar model;
    Vehicle& vehicle = model.vehicle;

    // The first three are put on the car: the spring's force and what the road does upwards and to
    // the left. The last three are the rod forces expected in return.
    struct Forces {
        double spring, up, toTheLeft, pushrod, trackrod, upright;
    };
    // The speeds are put into the car, while chassis is the acceleration expected of it.
    struct Ride {
        double yawRate, wheelSpeed, flywheel;
        Vector chassis;
        Forces corners[4];    // from front left to rear right
    };
    // The road's forces carry the car: 518.71 + 433.88 + 642.93 + 643.34 = 2238.86, which is 228.3
    // * 9.80665. Changing the mass or one of the forces therefore upsets the equilibrium that the
    // tests expect.
    static constexpr Ride standing{0,
                                   0,
                                   0,
                                   {0, 0, 0},
                                   {{711.42, 518.71, 0, -543.93, 156.88, -9.46},
                                    {564.63, 433.88, 0, -431.66, 124.04, -7.03},
                                    {871.48, 642.93, 0, 844.54, -109.87, -33.95},
                                    {872.14, 643.34, 0, 845.18, -109.95, -33.98}}};
    // The upward forces add up to the same weight, but the outer, right wheels take more of it.
    // The sideways ones, 2 * 305.05 + 2 * 411.91 = 1433.92, give 228.3 about 6.28, close to the
    // expected 6.300.
    static constexpr Ride turning{0.9,
                                  26,
                                  300,
                                  {-0.722, 6.300, 0},
                                  {{502.03, 405.91, 305.05, -383.84, 59.57, -10.29},
                                   {767.14, 546.57, 305.05, -586.48, 198.88, -6.23},
                                   {664.82, 516.79, 411.91, 644.27, -77.34, -33.79},
                                   {1077.38, 769.58, 411.91, 1044.07, -132.02, -33.39}}};

    void start(const Ride& ride) {
        model.motion.revolute_z.w = ride.yawRate;
        model.engine.flywheel.rotatingBody.w = ride.flywheel;
        for (CornerMechanics& corner : model.mechanics) corner.wheel.rim.mass.w = ride.wheelSpeed;
        // The directions of the springs and of the wheels' axes are needed below, so the positions
        // must be settled before any force is put on.
        model.settle();
        CutLoad* const inboard[] = {&vehicle.frontAxle.inboardSuspension.chassisFrame,
                                    &vehicle.rearAxle.inboardSuspension.chassisFrame};
        // Two corners add their push to the cut of one axle, so it has to begin at zero. Otherwise
        // loads of an earlier start would remain in it.
        for (CutLoad* cut : inboard) store(*cut, Load<double>{});
        for (int i = 0; i < 4; i++) {
            const Forces& forces = ride.corners[i];
            const Load<double> push = pressApart(i, forces.spring, {0, forces.toTheLeft, forces.up});
            // Integer division finds the axle: corners 0 and 1 belong to the front, 2 and 3 to the
            // rear. What the first corner left in the cut is kept and the second one added.
            const Load<double> before = *inboard[i / 2];
            store(*inboard[i / 2], before + push);
        }
    }
    // A spring presses on the rocker with forces and on the chassis with the opposite, which is the result.
    Load<double> pressApart(int i, double force, const Vector& road) {
        const SuspensionLinkage& l = model.mechanics[i].linkage;
        const InboardSuspension& inboard =
            i < 2 ? vehicle.frontAxle.inboardSuspension
                  : static_cast<InboardSuspension&>(vehicle.rearAxle.inboardSuspension);
        const Frame& rocker = l.rockerPushrod.rockerBody.frame_a;
        // The spring's ends are given for the left side and onItsSide() carries them over to this
        // corner. The lower end is counted from the rocker's pivot, because the rocker's frame
        // lies there.
        const Vector base = l.onItsSide(inboard.r0DB_L) - l.rockerPushrod.r0RP;
        const Vector top = l.onItsSide(inboard.r0DT_L);
        const Vector line = position(rocker, base) - position(l.chassisFrame, top);
        // Dividing by the length makes push exactly as large as force. It points from the chassis
        // to the rocker, and the two ends must not coincide.
        const Vector push = force / std::sqrt(dot(line, line)) * line;
        // The force is turned into the axes of the body it acts on, and at() accounts for its
        // lever there, since the frame's origin is not where the spring is fastened.
        const Load<double> onRocker = Load<double>{rocker.R.T * push, {}}.at(base);
        model.setForces(i, {onRocker, {model.mechanics[i].wheel.carrier.R.T * road, {}}, {}, 0});
        return Load<double>{l.chassisFrame.R.T * push, {}}.at(top);
    }
};

TEST_F(DeclaredCar, Falls) {
    for (CarSystem* system : {&*model.car.systemAtStart, &*model.car.systemInMotion}) {
        // Nothing but weight acts, so each part falls alike: the joints and rods carry no load and
        // the chassis does not turn.
        model.solve(*system);
        expectNear(model.chassisAcceleration, {0, 0, -9.80665}, 1e-9, "chassis");
        expectNear(model.motion.z_a, {0, 0, 0}, 1e-9, "angular acceleration");
        for (const auto& corner : model.solution().corners) {
            EXPECT_NEAR(corner.joint, 0, 1e-9);
            EXPECT_NEAR(corner.rod, 0, 1e-9);
        }
    }
}

// With the forces of springs, dampers and tyres when it stands and when it turns to the left.
TEST_F(DeclaredCar, PressesItsRods) {
    for (const DeclaredCar::Ride& ride : {standing, turning}) {
        start(ride);
        model.solve();
        for (int i = 0; i < 4; i++) {
            const SuspensionLinkage& l = model.mechanics[i].linkage;
            SCOPED_TRACE(nameOf(l));
            EXPECT_NEAR(l.rockerPushrod.pushrod.rod1.f_rod, ride.corners[i].pushrod, 0.5);
            EXPECT_NEAR(l.trackrod.trackrod.f_rod, ride.corners[i].trackrod, 0.5);
            EXPECT_NEAR(l.upright.outerJoints.upright.f_rod, ride.corners[i].upright, 0.5);
            // The springs balance the road's forces, so the arms must not speed up. A value away
            // from zero shows forces that do not fit together.
            EXPECT_NEAR(l.lowerControlArmMounts.joint_1.motion.w.der, 0, 0.05);
        }
        expectNear(model.chassisAcceleration, ride.chassis, 0.05, "chassis");
        expectNear(model.motion.z_a, {0, 0, 0}, 0.05, "angular acceleration");
    }
}

// A state that is varied for a Jacobian brings what the same state brings otherwise, also just before the
// right front trackrod would lose its hold.
TEST_F(DeclaredCar, VariesStatesNearASingularPosition) {
    start(standing);
    const RevoluteWithLengthConstraint& pivot = model.corners[1]->upright.outerJoints.steeringPivot;
    Real& steering = model.hands.position;
    double between = 0;
    // Approaches the last position that still holds by halving the step. If the limit were 5.5,
    // then 8 fails, 4 holds, 6 fails and 5 holds. The result is always a position that held, at
    // most a tiny step short of the limit.
    for (double step = 8; step > 1e-9; step /= 2) {
        steering = between + step;
        // Holding takes two things: settling reports nothing, and the pivot keeps a small distance
        // from the point where k1a vanishes.
        const bool holds = reportOf([&] { model.settle(); }) == "none";
        if (holds && pivot.k1a > 1e-6 * pivot.k1) between = steering;
    }
    const double varied = between - 1e-6;
    const auto rodAt = [&](double position, int perturbed) {
        steering = position;
        model.settle();
        // The flag is set after settling, so that it is solve() that meets a varied state.
        model.IUSER.perturbed = perturbed;
        model.solve();
        return double(model.corners[1]->upright.outerJoints.upright.f_rod);
    };
    // The varied state is solved in the ordinary way first, as the reference. The middle state
    // comes last, so that the varied solve below follows directly on it, as it does for a
    // Jacobian.
    const double rod = rodAt(varied, 0), before = rodAt(between, 0);
    // The change must stand clear of rounding, or the comparison of the two changes would mean
    // nothing.
    EXPECT_GT(std::abs(rod - before), 1e-6 * std::abs(rod));
    // The changes are compared and not the forces themselves, because a Jacobian is made of such
    // differences. They may differ by a thousandth.
    EXPECT_NEAR(rodAt(varied, 1) - before, rod - before, 1e-3 * std::abs(rod - before));
}

TEST_F(DeclaredCar, DrivesOff) {
    start(standing);
    model.setTorques(0, 20);
    model.solve();
    const CarMotion<double> motion = model.solution();
    // The speeds fit the ratios of the drive: 296.5 / 98.99 is about 3 between the shafts, and
    // 98.99 / 33.0 is 3 again from the output shaft to the wheels.
    EXPECT_NEAR(motion.gearset.inputShaft, 296.5, 0.1);
    EXPECT_NEAR(motion.gearset.outputShaft, 98.99, 0.1);
    EXPECT_NEAR(motion.wheel_3, 33.0, 0.1);
    EXPECT_NEAR(motion.wheel_4, 33.0, 0.1);
    EXPECT_NEAR(motion.flywheel, -330.4, 0.1);
    EXPECT_NEAR(motion.driveShaftTorque, -56.94, 0.1);
    // The x axis points forwards and the y axis to the left, so a negative value lifts the nose.
    EXPECT_NEAR(motion.chassis.z_a.y, -2.89, 0.1);
}

TEST_F(DeclaredCar, FeelsAirAndConstantForces) {
    model.car.atmosphere.density();
    VehicleMotion& motion = model.motion;
    motion.prismatic_x.v = 20;
    // The body sees the new speed only once the motion has been passed on, so this comes before
    // its forces.
    motion.move();
    vehicle.body.applyForces(model.car.atmosphere);
    expectNear(vehicle.body.airCut.f, {86.67475820, 0, 0}, 1e-7, "air");
    // The air presses with a lever of 0.2: 86.675 * 0.2 = 17.335 about y.
    expectNear(vehicle.body.airCut.t, {0, 17.33495164, 0}, 1e-8, "torque of the air");
    vehicle.body.showAir(model.car.atmosphere);
    EXPECT_NEAR(vehicle.body.airSummary.power, 20 * 86.67475820, 1e-6);
    EXPECT_NEAR(vehicle.body.airSummary.pressure, 86.67475820 / (0.6 * 0.6), 1e-6);

    model.car.atmosphere.v = {15, 0, 0};    // a wind from behind
    vehicle.body.applyForces(model.car.atmosphere);
    // The car does 20 and the wind 15, which leaves 5 or a quarter of the speed. The force goes
    // with its square, hence 1/16.
    expectNear(vehicle.body.airCut.f, {86.67475820 / 16, 0, 0}, 1e-7, "air with wind");
    model.car.atmosphere.v = {0, 0, 0};
    vehicle.body.applyForces(model.car.atmosphere);

    motion.prismatic_x.f_constant = 100;
    motion.revolute_z.phi = 0.3;
    motion.applyForces();
    // The force of 100 keeps its direction in space while the car is turned by 0.3: 100 * cos(0.3)
    // = 95.53 and 100 * sin(0.3) = 29.55. The cut holds the opposite of what acts on the chassis.
    expectNear(motion.revolute_y.cut.f, {-95.53364891, 29.55202067, 0}, 1e-8, "constant force");

    // A torque about the vertical axis reaches a chassis that rolls and pitches through joints that turn
    // freely about their own axes but for the torques given there.
    motion.prismatic_x.f_constant = 0;
    motion.revolute_x.phi = 0.2;
    motion.revolute_y.phi = -0.1;
    motion.revolute_x.tau_constant = 1;
    motion.revolute_y.tau_constant = 2;
    motion.revolute_z.tau_constant = 3;
    motion.externalLoads();
    motion.applyForces();
    // The joints follow one another as yaw, roll and pitch. Going back from the chassis, the
    // transposed matrices undo pitch first and then roll, and after each step the component about
    // the next joint's own axis must be the torque given there: 2, then 1, then 3.
    const Orientation roll = motion.revolute_x.about({1, 0, 0}), pitch = motion.revolute_y.about({0, 1, 0});
    const Vector onChassis = -1 * Vector(motion.revolute_y.cut.t),
                 beforePitch = transpose(pitch.T) * onChassis;
    EXPECT_NEAR(onChassis.y, 2, 1e-12);
    EXPECT_NEAR(beforePitch.x, 1, 1e-12);
    EXPECT_NEAR((transpose(roll.T) * beforePitch).z, 3, 1e-12);
}
