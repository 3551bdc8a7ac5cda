#include "corners_in_motion.h"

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
        for (Axle* axle : {(Axle*)&model.car.vehicle.frontAxle, (Axle*)&model.car.vehicle.rearAxle}) {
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
        for (CornerMechanics& corner : model.mechanics) corner.wheel.rim.offset.r = {0.02, -0.01, 0.03};
        model.parameters();
        for (int i = 0; i < 4; i++) {
            CornerMechanics& corner = model.mechanics[i];
            model.brakeMasses(corner.brake, 0.006);
            corner.brake.caliper.body.r_CM_a = {0.01, 0.12, 0.02};
            corner.wheel.rim.mass.w = 25 + i;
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
    CornerAccelerations<double> accelerate(CornerMechanics& corner, double t) {
        const auto of = [&](const RealVector& speed) { return change([&]() -> Vector { return speed; }, t); };
        const Frame& chassis = corner.linkage.chassisFrame;
        const Vector steering = of(corner.linkage.steeringFrame.r_0.der);
        const RealWithDer& w = corner.linkage.lowerControlArmMounts.joint_1.motion.w;
        const double der_w = change([&] { return Vector{w, 0, 0}; }, t).x;
        return corner.accelerate<double>({of(chassis.r_0.der), of(chassis.R.w)}, steering, der_w);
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

        Load<double> sum{};
        const auto add = [](Load<double>& total, const Frame& frame, const Vector& r,
                            const Load<double>& load) {
            const Vector f = transpose(frame.R.T) * load.f;
            total = total + Load<double>{f, cross(position(frame, r), f) + transpose(frame.R.T) * load.t};
        };
        const SuspensionLinkage& l = corner.linkage;
        add(sum, l.chassisFrame, {0, 0, 0}, loads.lowerArm + loads.upperArm + loads.rocker);
        add(sum, l.steeringFrame, {0, 0, 0}, loads.trackrod);
        const Vector toBelt = -1 * corner.wheel.rim.offset.r;
        add(sum, l.rockerPushrod.rockerBody.frame_a, {0, 0, 0}, forces.rocker);
        add(sum, corner.wheel.carrier, toBelt, {forces.tyre.f, {0, forces.tyre.t.y, forces.tyre.t.z}});
        add(sum, corner.wheel.carrier, {0, 0, 0}, forces.air + Load<double>{{}, {forces.brakeTorque, 0, 0}});
        for (const MovingMass& mass : model.masses(corner)) {
            const Vector weight{0, 0, -9.80665 * mass.m};
            sum = sum + Load<double>{weight, cross(position(mass.frame, mass.centre), weight)};
        }
        expectNear(sum.f, expected.f, 1e-5, "force");
        expectNear(sum.t, expected.t, 1e-5, "torque");
    }
}
