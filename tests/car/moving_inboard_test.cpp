/*
 * Checks the inboard suspension against itself while the whole car rides along a prescribed
 * motion. One test takes differences of places and speeds over a short time and compares them with
 * the speeds and accelerations that the model computes. The other adds up forces and power over
 * rockers and chassis. Both go through at(t), which leaves the model at time t with its forces
 * applied, so what they read belongs to the last time set.
 */
#include "moving_linkages.h"

// The whole car moves, and the springs' seats stand beside the dampers.
class MovingInboardSuspension : public testing::Test {
protected:
    MovingLinkages model;
    FrontAxle& frontAxle = model.car.vehicle.frontAxle;
    RearAxle& rearAxle = model.car.vehicle.rearAxle;
    InboardSuspension& front = frontAxle.inboardSuspension;
    RearInboardSuspension& rear = rearAxle.inboardSuspension;
    AntiRollBar& bar = rear.antiRoll;
    std::array<InboardSuspension*, 2> suspensions{&front, &rear};
    std::array<Strut*, 4> struts{&front.leftStrut, &front.rightStrut, &rear.leftStrut, &rear.rightStrut};
    const Frame& chassis = model.car.vehicle.chassisFrame;

    MovingInboardSuspension() {
        for (Strut* strut : struts) {
            // Seats off the damper's line give the spring a length and speed of its own, so a
            // mix-up of the two would show.
            strut->spring.fixedTranslation_SpringTop.r = {0.01, 0.03, -0.02};
            strut->spring.fixedTranslation_SpringBase.r = {-0.02, 0.01, 0.04};
        }
        bar.jointUPSPR.revolute.r_b.x = 0.004;    // a shim
    }
    void at(double t) {
        model.rideTo(t);
        for (InboardSuspension* suspension : suspensions) suspension->applyForces(t);
    }

    using Numbers = std::vector<double>;
    static void add(Numbers& numbers, const Vector& v) { numbers.insert(numbers.end(), {v.x, v.y, v.z}); }
    static void add(Numbers& numbers, const Matrix& m) {
        for (const Vector& row : {m.e_x, m.e_y, m.e_z}) add(numbers, row);
    }
    // Each entry here has its rate at the same index in turning(). The lists are compared by index
    // alone, so an entry added to one needs its partner in the other.
    Numbers places() const {
        Numbers n{bar.jointUPSPR.revolute.phi};
        add(n, Matrix(bar.rightHalf.R.T));
        for (const Strut* strut : struts) {
            n.insert(n.end(), {strut->summary.damperLength, strut->summary.springLength});
            add(n, Matrix(strut->damper.motion.R_ib.T));
        }
        return n;
    }
    Numbers turning() const {
        Numbers n{bar.jointUPSPR.revolute.w};
        // The nine elements of a rotation matrix have rates that follow from the matrix and its
        // angular velocity, which ties w to the matrix that places() lists.
        add(n, derivative(bar.rightHalf.R.T, bar.rightHalf.R.w));
        for (const Strut* strut : struts) {
            n.insert(n.end(), {strut->damper.damperModel.v_rel, strut->spring.springModel.v_rel});
            const RealOrientation& R = strut->damper.motion.R_ib;
            add(n, derivative(R.T, R.w));
        }
        return n;
    }
    Numbers speeds() const {
        Numbers n{bar.jointUPSPR1.revolute.w, bar.jointUPSPR.revolute.w};
        add(n, Vector(bar.rightHalf.R.w));
        for (const Strut* strut : struts) {
            n.insert(n.end(), {strut->damper.damperModel.v_rel, strut->spring.springModel.v_rel});
            add(n, Vector(strut->damper.motion.R_ib.w));
        }
        return n;
    }
    // Partner of speeds(), entry by entry. The values are up to date only after watch() has run
    // with the accelerations of chassis and rockers.
    Numbers accelerations() const {
        Numbers n{bar.jointUPSPR1.revolute.w.der, bar.jointUPSPR.revolute.w.der};
        add(n, Vector(bar.rightAcceleration));
        for (const Strut* strut : struts) {
            n.insert(n.end(), {strut->damper.damperModel.v_rel.der, strut->spring.springModel.v_rel.der});
            add(n, Vector(strut->damper.z_ib));
        }
        return n;
    }

    static constexpr double step = 1e-5;
    // Central difference, whose error shrinks with the square of the step, about 1e-10 here, far
    // below the 1e-6 that is allowed. The last at(t) puts the model back, so callers can go on
    // reading it at t.
    Numbers change(auto numbers, double t) {
        at(t + step);
        Numbers after = numbers();
        at(t - step);
        const Numbers before = numbers();
        for (size_t i = 0; i < after.size(); i++) after[i] = (after[i] - before[i]) / (2 * step);
        at(t);
        return after;
    }
    // The first three numbers come from the velocity in the world, the others from the angular
    // velocity in the frame's own axes, and the results stay in those axes.
    FrameAcceleration<double> acceleration(const Frame& frame, double t) {
        const Numbers a = change(
            [&] {
                Numbers n;
                add(n, Vector(frame.r_0.der));
                add(n, Vector(frame.R.w));
                return n;
            },
            t);
        return {{a[0], a[1], a[2]}, {a[3], a[4], a[5]}};
    }
    static void expectEqual(const Numbers& numbers, const Numbers& expected) {
        // Stops before the loop could read past the end of the shorter list.
        ASSERT_EQ(numbers.size(), expected.size());
        for (size_t i = 0; i < numbers.size(); i++) EXPECT_NEAR(numbers[i], expected[i], 1e-6) << i;
    }

    // The load is in the frame's axes but r_0.der is in the world's, so the velocity is turned
    // first. The angular velocity is in the frame's axes already.
    static double power(const Load<double>& load, const Frame& frame) {
        return dot(load.f, frame.R.T * frame.r_0.der) + dot(load.t, frame.R.w);
    }
};

TEST_F(MovingInboardSuspension, HasTheSpeedsAndAccelerationsOfItsPlaces) {
    for (const double t : {0.0, 0.5, 1.3}) {
        const Numbers ofPlaces = change([&] { return places(); }, t);
        expectEqual(turning(), ofPlaces);

        const Numbers ofSpeeds = change([&] { return speeds(); }, t);
        const FrameAcceleration<double> ofChassis = acceleration(chassis, t);
        for (Strut* strut : struts) {
            // The ride prescribes no accelerations, so those of the rockers are measured and put
            // in by hand. All this differencing moves the model and so has to be done before
            // watch().
            RigidBody& rocker = strut->linkage.rockerPushrod.rockerBody;
            const FrameAcceleration<double> a = acceleration(rocker.frame_a, t);
            rocker.a_0 = a.a_0;
            rocker.z_a = a.z_a;
        }
        for (InboardSuspension* suspension : suspensions) suspension->watch(ofChassis);
        expectEqual(accelerations(), ofSpeeds);
    }
}

// Rockers and chassis get what the springs give and dampers leave over.
TEST_F(MovingInboardSuspension, KeepsForcesAndPowerInBalance) {
    for (const double t : {0.0, 0.5, 1.3}) {
        at(t);
        // What springs and bar give counts as positive, what dampers take as negative. A spring
        // force of 2000 at a speed of 0.1 gives 200, and a damper force of 500 at that speed takes
        // 50, which leaves 150 for rockers and chassis.
        double received = 0, given = -bar.arbTorque * bar.jointUPSPR.revolute.w;
        Vector sum{0, 0, 0};
        const auto receives = [&](const Frame& frame, const Load<double>& load) {
            received += power(load, frame);
            sum = sum + transpose(frame.R.T) * load.f;
        };
        for (const Strut* strut : struts) {
            receives(strut->linkage.rockerPushrod.rockerBody.frame_a, strut->linkage.rockerFrame);
            given += strut->summary.springForce * strut->spring.springModel.v_rel -
                     strut->damper.damperModel.f * strut->damper.damperModel.v_rel;
        }
        // The chassis feels the opposite of the load held in chassisFrame, hence the minus sign.
        receives(chassis, -Load<double>(front.chassisFrame));
        receives(chassis, -Load<double>(rear.chassisFrame));
        // Without power in play the balance below would hold as 0 = 0 and prove nothing.
        EXPECT_GT(std::fabs(given), 1);
        EXPECT_NEAR(received, given, 1e-6) << t;
        expectNear(sum, {0, 0, 0}, 1e-8, "forces");
    }
}
