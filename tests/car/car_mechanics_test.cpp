#include "moving_car.h"
#include <random>
#include <set>

// A car that swings, rides on its springs and steers, with shims everywhere and forces at all places.
class CarInMotion : public testing::Test {
protected:
    MovingCar model;
    Vehicle& vehicle = model.vehicle;
    std::mt19937 random{5};
    double any(double size) { return std::uniform_real_distribution(-size, size)(random); }
    Vector anyVector(double size) { return {any(size), any(size), any(size)}; }
    Load<double> anyLoad(double f, double t) { return {anyVector(f), anyVector(t)}; }

    std::array<OutsideForces, 4> forces;
    Load<double> air = anyLoad(300, 50), road = anyLoad(100, 30),
                 inboard[2] = {anyLoad(900, 200), anyLoad(900, 200)};

    CarInMotion() {
        for (SuspensionLinkage* linkage : model.corners) {
            linkage->camber = any(0.03);
            linkage->toe = any(0.03);
            for (Real* shim : {&linkage->setup.shim_1, &linkage->setup.shim_2, &linkage->setup.shim_5,
                               &linkage->setup.shim_7})
                *shim = any(0.003);
        }
        for (CornerMechanics& corner : model.mechanics) corner.wheel.rim.offset.r = anyVector(0.03);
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
            joint.motion.phi = joint.phi_start + any(0.05);
            joint.motion.w = any(1);
        }
        model.hands.position = any(1);
        model.hands.speed = any(3);
        model.hands.speed.der = any(20);
        model.engine.flywheel.rotatingBody.w = 300;
        model.gearset.inputShaft.w = 280;
        for (int i = 0; i < 4; i++) {
            model.mechanics[i].wheel.rim.mass.w = 25 + any(3);
            model.mechanics[i].wheel.beltFlangeTorque = any(100);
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
    for (const bool initializes : {false, true}) {
        CarSystem& system = initializes ? *model.car.systemAtStart : *model.car.systemInMotion;
        ASSERT_TRUE(model.solve(system));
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
    ASSERT_TRUE(model.solve());
    std::vector<std::tuple<std::string, Vector, const RealVector*>> speeds;
    const auto watch = [&](const auto& component, const RealVector& acceleration, const RealVector& speed) {
        speeds.emplace_back(nameOf(component), acceleration, &speed);
    };
    for (CornerMechanics& corner : model.mechanics) {
        SuspensionLinkage& l = corner.linkage;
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
    for (const auto& [name, acceleration, speed] : speeds) after.push_back(*speed);
    model.restore(before);
    model.moveOn(-h);
    for (size_t i = 0; i < speeds.size(); i++) {
        const auto& [name, acceleration, speed] = speeds[i];
        expectNear(acceleration, (after[i] - *speed) / (2 * h), 1e-4, name.c_str());
    }
}
