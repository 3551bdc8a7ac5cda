#include "moving_linkages.h"
#include <map>

// Everything moves, and each declared derivative is the difference quotient of what it is named after.
class MovingCar : public testing::Test {
protected:
    MovingLinkages model;

    static constexpr double step = 1e-5;
    struct Derivative {
        std::string name;
        size_t self, of;
        int order;
    };
    std::vector<Derivative> derivatives;

    MovingCar() {
        const std::vector<Declaration>& variables = model.declarations.variables;
        std::map<std::string, size_t> numbers;
        for (size_t i = 0; i < variables.size(); i++) numbers[model.declarations.record(i).name] = i;
        for (const auto& [name, i] : numbers) {
            const int order = variables[i].order;
            const bool belongs = name.find("leftLinkage.") != std::string::npos ||
                                 name.find("rightLinkage.") != std::string::npos ||
                                 name.starts_with("totalMass.");
            if (order == 0 || !belongs) continue;
            // der(x, 2) is that of der(x), der(x) that of x.
            std::string of = name;
            if (order == 2) {
                of.replace(of.rfind(", 2)"), 4, ")");
            } else {
                of.erase(of.rfind("der("), 4).pop_back();
            }
            derivatives.push_back({name, i, numbers.at(of), order});
        }
    }

    void at(double t) {
        VehicleMotion& motion = model.car.vehicle.motion;
        const auto turn = [&](VehicleMotion::Rotation& joint, double amplitude, double frequency) {
            joint.phi = amplitude * std::sin(frequency * t);
            joint.w = amplitude * frequency * std::cos(frequency * t);
        };
        turn(motion.revolute_x, 0.1, 3);
        turn(motion.revolute_y, -0.08, 2);
        turn(motion.revolute_z, 0.5, 1);
        motion.prismatic_x.s = 3 * t;
        motion.prismatic_x.v = 3;
        motion.prismatic_z.s = 0.1 * t * t;
        motion.prismatic_z.v = 0.2 * t;
        model.rack = 0.02 * std::sin(2 * t);
        model.rackSpeed = 0.04 * std::cos(2 * t);
        for (int i = 0; i < 4; i++) {
            MountJoint& joint = model.corners[i]->lowerControlArmMounts.joint_1;
            joint.motion.phi = joint.phi_start + 0.06 * std::sin((2 + i) * t);
            joint.motion.w = 0.06 * (2 + i) * std::cos((2 + i) * t);
        }
        model.moveCar();
        for (SuspensionLinkage* corner : model.corners) {
            corner->lowerControlArmMounts.joint_1.turn();
            UniversalSpherical& trackrod = corner->trackrod.trackrod;
            const RealOrientation& chassis = corner->chassisFrame.R;
            const Vector outerJoint =
                velocity(corner->rollControlFrame, corner->upright.outerJoints.steeringPivot.r_b);
            trackrod.place(chassis, trackrod.r0_a, trackrod.r0_b);
            trackrod.move(chassis, trackrod.r0_a.der, outerJoint);
        }
    }
    std::vector<double> values(double t) {
        at(t);
        std::vector<double> values;
        for (size_t i = 0; i < model.declarations.variables.size(); i++)
            values.push_back(model.declarations.value(i));
        return values;
    }
    std::vector<double> differences(double t) {
        std::vector<double> after = values(t + step);
        const std::vector<double> before = values(t - step);
        for (size_t i = 0; i < after.size(); i++) after[i] = (after[i] - before[i]) / (2 * step);
        return after;
    }
};

TEST_F(MovingCar, TurnsItsJoints) {
    std::vector<const RevoluteWithLengthConstraint*> joints;
    for (SuspensionLinkage* corner : model.corners) {
        joints.push_back(&corner->upperControlArmMounts.upperControlArmMount);
        joints.push_back(&corner->upright.outerJoints.steeringPivot);
        joints.push_back(&corner->rockerPushrod.pushrod.revolute);
    }
    for (const double t : {0.0, 0.5, 1.3}) {
        std::vector<double> before, after;
        at(t - step);
        for (const auto* joint : joints) before.push_back(joint->phi);
        at(t + step);
        for (const auto* joint : joints) after.push_back(joint->phi);
        at(t);
        for (size_t i = 0; i < joints.size(); i++)
            EXPECT_NEAR(joints[i]->w, (after[i] - before[i]) / (2 * step), 1e-8) << i;
    }
}

TEST_F(MovingCar, HasItsSpeeds) {
    for (const double t : {0.0, 0.5, 1.3}) {
        const std::vector<double> quotients = differences(t);
        at(t);
        size_t compared = 0;
        for (const Derivative& d : derivatives) {
            if (d.order == 2 || d.name.find("der(w") != std::string::npos) continue;    // accelerations
            EXPECT_NEAR(model.declarations.value(d.self), quotients[d.of], 1e-8) << d.name;
            compared++;
        }
        EXPECT_GT(compared, 4 * 250u);
    }
}

// Accelerations come from the mechanics of the whole car. Here they are difference quotients of the speeds.
TEST_F(MovingCar, KnowsHowItsOrientationsAccelerate) {
    std::vector<std::pair<Real&, const Real&>> accelerations;
    const auto accelerate = [&](RealVector& acceleration, const RealVector& speed) {
        accelerations.push_back({acceleration.x, speed.x});
        accelerations.push_back({acceleration.y, speed.y});
        accelerations.push_back({acceleration.z, speed.z});
    };
    accelerate(model.car.vehicle.motion.z_a, model.car.vehicle.chassisFrame.R.w);
    for (SuspensionLinkage* corner : model.corners) {
        OuterJoints& joints = corner->upright.outerJoints;
        RigidBody &arm = corner->lowerControlArm.body.body, &upright = corner->upright.upright.bodyFrame;
        accelerate(arm.z_a, arm.frame_a.R.w);
        accelerate(upright.z_a, upright.frame_a.R.w);
        accelerate(joints.rodAcceleration, joints.upright.frame_ia.R.w);
        accelerate(joints.upright.z_rel_ia, joints.upright.R_rel_ia.w);
        accelerate(joints.upright.rRod_a.der2, joints.upright.rRod_a.der);
        accelerations.push_back({joints.steeringPivot.w.der, joints.steeringPivot.w});
        MountJoint::Motion& joint = corner->lowerControlArmMounts.joint_1.motion;
        accelerations.push_back({joint.w.der, joint.w});
    }

    for (const double t : {0.0, 0.5, 1.3}) {
        std::vector<double> change;
        at(t + step);
        for (const auto& [acceleration, speed] : accelerations) change.push_back(speed);
        at(t - step);
        for (size_t i = 0; i < change.size(); i++)
            accelerations[i].first = (change[i] - accelerations[i].second) / (2 * step);
        const std::vector<double> quotients = differences(t);
        at(t);
        const Vector chassis = model.car.vehicle.motion.z_a;
        model.car.vehicle.motion.accelerate();
        for (SuspensionLinkage* corner : model.corners) {
            corner->rates.accelerate(chassis);
        }
        size_t compared = 0;
        for (const Derivative& d : derivatives) {
            const double value = model.declarations.value(d.self);
            if (d.order != 2 || std::isnan(value)) continue;    // the loops' own ones come with the mechanics
            EXPECT_NEAR(value, quotients[d.of], 1e-7) << d.name;
            compared++;
        }
        EXPECT_EQ(compared, 6 + 4 * (5 * 6 + 3 * 9 + 14 + 1 + 3u));
    }
}
